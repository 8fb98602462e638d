#pragma once

#include "engine/ui/controls.h"

// Pages side by side in the ScrollView beside it, which comes to rest on one of them.
class ScrollSnapList : public Component {
public:
    int pageCount = 10;
    float itemWidth = 0;  // of a page; 0: that of the view
    Signal<int> onIndexChanged;

    void Setup(int pages);
    void SnapTo(int page);  // glides there
    void JumpTo(int page);
    void SnapToCurrent() { SnapTo(currentIndex); }
    int get_CurrentIndex() const { return currentIndex; }

    void Start() override;
    void Update() override;

private:
    void SetIndex(int page);
    Vec2 PlaceOf(int page) const { return {static_cast<float>(page) * view->snap, 0}; }

    Ref<ScrollView> view;
    int currentIndex = -1;  // none yet
};
