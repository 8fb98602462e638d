#pragma once

#include "engine/ui/controls.h"
#include "game/ui/facts.h"

#include <optional>

// Pages side by side in the ScrollView beside it, which comes to rest on one of them.
class ScrollSnapList : public Component {
public:
    int pageCount = 0;    // 0: one for each child of the content
    float itemWidth = 0;  // of a page; 0: that of the view
    std::string page;     // a fact with the number of the page, so that tabs can show and choose it, too
    Signal<int> onIndexChanged;

    void Setup(int pages);   // and starts with the first one
    void SnapTo(int index);  // glides there
    void JumpTo(int index);
    void SnapToCurrent() { SnapTo(currentIndex); }
    int get_CurrentIndex() const { return currentIndex; }

    void Awake() override { view = gameObject.Get<ScrollView>(); }
    void LateUpdate() override;  // when lists have made their cells

private:
    void LayOut(int pages);
    void FollowFact();
    void SetIndex(int index);
    Vec2 PlaceOf(int index) const { return {static_cast<float>(index) * view->snap, 0}; }

    Ref<ScrollView> view;
    int laidOut = 0;  // pages
    int currentIndex = 0;
    std::optional<Fact> fact;
    bool isBound = false;
};
