#pragma once

#include "engine/base/services.h"
#include "engine/ui/ui.h"

#include <optional>

class ToggleGroup;

// A Button, which it brings along, that stays on or off.
class Toggle : public Component {
public:
    bool on = false;       // to change it: Set
    Ref<GameObject> mark;  // shown while it is on
    Ref<ToggleGroup> group;
    WiredEvent onClick;  // by a finger, after onChange
    Signal<bool> onChange;

    void Set(bool value, bool silently = false);
    void Awake() override;

private:
    void Show(bool silently);
};

// At most one of its toggles is on. The old one tells of its end before the new one tells of its start.
class ToggleGroup : public Component {
public:
    bool allowsNone = false;
    Ref<Toggle> current;
};

class Slider : public Component, public TouchHandler {
public:
    float value = 0, min = 0, max = 1;
    Ref<Image> fill;
    Ref<RectTransform> handle;  // moves on its parent; none: nobody can drag it
    Signal<float> onChange;     // from Set, and by a finger

    void Set(float value);

    void OnEnable() override { LateUpdate(); }
    void LateUpdate() override;  // shows the value
    void OnTouchDown(const Touch& touch) override { OnTouchDrag(touch); }
    void OnTouchDrag(const Touch& touch) override;
};

// A window onto a larger content, which a finger moves; the window is the content's parent. A view inside another one
// passes on the movements that it has no use for.
class ScrollView : public Component, public TouchHandler {
public:
    Ref<RectTransform> content;
    bool horizontal = false, vertical = true;
    float snap = 0;      // distance between the places where it comes to rest; 0: anywhere
    float fitsUpTo = 0;  // it is as high as its content, but no higher than this; 0: as high as it is
    Vec2 velocity{0, 0};
    Signal<Vec2> onScroll;  // the new NormalizedPosition

    Vec2 Offset() const;  // how far the content has moved to the left and up
    Vec2 Room() const;    // how far it can
    void SetOffset(Vec2 offset);
    void GlideTo(Vec2 offset);
    bool Roll(Vec2 wheel);  // by a mouse wheel, as Input has it; false: this is no list that can move
    void Stop();
    Vec2 NormalizedPosition() const;  // (0, 0): the content's lower left shows

    int Page() const;  // the snapping place where it rests or comes to rest
    bool IsHeld() const { return hold == Hold::Moves; }

    void Update() override;
    void LateUpdate() override;
    void OnTouchDown(const Touch& touch) override;
    void OnTouchDrag(const Touch& touch) override;
    void OnTouchUp(const Touch& touch) override;

private:
    enum class Hold { None, Waits, Moves, PassesOn };  // what a finger does with it
    Hold hold = Hold::None;
    Vec2 way{0, 0};            // of the finger since it came down
    bool gliding = false;      // by itself
    std::optional<Vec2> goal;  // where it glides; none: as far as it was thrown
};

// Shows its children only inside its rectangle.
class Mask : public Component {};

enum class LayoutKind { Horizontal, Vertical, Grid };

// Places its children one after the other, from the upper left, whenever one of them or its own size changes. In
// between, tweens may move them.
class Layout : public Component {
public:
    LayoutKind kind = LayoutKind::Vertical;
    Vec2 spacing{0, 0};
    Vec2 cell{0, 0};  // size of each child; 0: its own
    float padding = 0;
    bool fitsContent = false;  // is as long as its children need; a grid, as high
    bool centered = false;

    void Rebuild();  // now, instead of before the frame is drawn

    void OnEnable() override { Rebuild(); }
    void LateUpdate() override;

private:
    std::vector<Ref<RectTransform>> Items() const;  // brought to their sizes
    void Arrange(const std::vector<Ref<RectTransform>>& items);

    using Sizes = std::vector<std::pair<const RectTransform*, Vec2>>;  // its own first
    Sizes SizesOf(const std::vector<Ref<RectTransform>>& items) const;
    Sizes arranged;  // when it did
};

// The finger on the interface.
class Pointer {
public:
    static Ref<GameObject> Selected() { return Service<Pointer>().selected; }  // the button that was pressed last
    static bool IsOverInterface(Vec2 canvasPoint);

    void Update();  // part of a frame: passes what Input knows to buttons and touch handlers
    void LetGo();   // the finger moves something now, so the button below it is not meant

    Signal<const Button&> onClick;  // of every button, before its own
    Signal<> onRefused;             // a finger wanted to click a grey one

    // For a moment after a click, its place belongs to the clicked button alone: the second press of a double click is
    // not meant for what has appeared there.
    struct Click {
        Ref<Button> button = {};  // none: whatever lies there now is new
        Vec2 place{0, 0};
        float age = 1e6f;  // seconds
    };
    Click lastClick;

private:
    friend class Button;
    void Begin(Vec2 place);
    void Drag(Vec2 place);
    void End(Vec2 place);
    bool IsMeant(const Button& touched, Vec2 place) const;
    void Roll(Vec2 wheel) const;
    void Tell(void (TouchHandler::*event)(const Touch&), Vec2 place);

    Ref<GameObject> selected;
    Ref<Button> button;
    std::vector<Ref<Component>> handlers;  // who follow the finger
    Vec2 began{0, 0}, last{0, 0};          // where the finger came down, and where it is
    RectTransform::Corners reach;          // where the button lay then: it may shrink below the finger
};
