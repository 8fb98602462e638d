#pragma once

#include "engine/ui/ui.h"

class ToggleGroup;

class Toggle : public Component {
public:
    bool on = false;       // to change it: Set
    Ref<GameObject> mark;  // shown while it is on
    Ref<ToggleGroup> group;
    WiredEvent onClick;  // by a finger, after onChange
    Signal<bool> onChange;

    void Set(bool value, bool silently = false);
    void Awake() override;
};

// At most one of its toggles is on. The old one tells of its end before the new one tells of its start.
class ToggleGroup : public Component {
public:
    bool allowsNone = false;
    Ref<Toggle> current;
};

class Slider : public Component, public TouchHandler {
public:
    float value = 0, min = 0, max = 1;  // to change the value: Set
    Ref<Image> fill;
    Ref<RectTransform> handle;  // none: nobody can drag it
    Signal<float> onChange;

    void Set(float value, bool silently = false);
};

// A window onto a larger content, which a finger moves. A view inside another one passes on what it cannot use.
class ScrollView : public Component, public TouchHandler {
public:
    Ref<RectTransform> content;
    bool horizontal = false, vertical = true;
    float snap = 0;  // distance between the places where it comes to rest; 0: anywhere
    Vec2 velocity{0, 0};
    Signal<Vec2> onScroll;

    Vec2 NormalizedPosition() const;  // (0, 0): the content's lower left shows
    void SetNormalizedPosition(Vec2 position);
    void Stop();
};

class Mask : public Component {};  // shows its children only inside its rectangle

// Places its children one after the other.
class Layout : public Component {
public:
    enum class Kind { Horizontal, Vertical, Grid };

    Kind kind = Kind::Vertical;
    Vec2 spacing{0, 0};
    Vec2 cell{0, 0};  // size of each child; 0: its own
    float padding = 0;
    bool fitsContent = false;  // takes the size that its children need
    bool centered = false;

    void Rebuild();  // now, instead of before the frame is drawn
};

// The finger on the interface.
class Pointer {
public:
    static Ref<GameObject> Selected();  // what was pressed last
    static bool IsOverInterface(Vec2 canvasPoint);

    void Update();  // part of a frame: passes what Input knows to buttons and touch handlers
};
