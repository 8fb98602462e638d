#pragma once

#include "engine/scene/component.h"

// The place of an interface object: a rectangle on its parent's. (0, 0) of the parent is its lower left, (1, 1) its
// upper right. The object's localPosition is where the pivot lies, seen from the parent's pivot, so tweens may move it.
// An asset's "position" is seen from the anchors instead, and when those move, the object goes with them.
class RectTransform : public Component {
public:
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};
    Vec2 pivot{0.5f, 0.5f};
    Vec2 sizeDelta{100, 100};  // size beyond the span of the anchors

    Vec2 Size() const;
    void SetSize(Vec2 size);
    Vec2 AnchoredPosition() const;  // of the pivot, seen from the anchors
    void SetAnchoredPosition(Vec2 position);

    struct Corners {
        Vec2 min{0, 0}, max{0, 0};

        Vec2 Middle() const { return (min + max) / 2.0f; }
    };
    Corners Box() const { return {-pivot * Size(), (1.0f - pivot) * Size()}; }  // seen from the pivot
    Corners OnCanvas() const;                                                   // canvas units from the lower left
    bool Contains(Vec2 canvasPoint) const;
    Vec2 ToLocal(Vec2 canvasPoint) const;  // seen from the pivot

    void Awake() override { FollowAnchors(); }
    void FollowAnchors() const;  // before localPosition is used, if anything may have changed its size

private:
    const RectTransform* Above() const;
    Vec2 SpanOfAnchors() const;

    mutable Vec2 anchor{0, 0};  // where it was when localPosition was right, seen from the parent's pivot
    mutable const Transform* anchoredIn = nullptr;
    mutable Ref<RectTransform> above;
};
