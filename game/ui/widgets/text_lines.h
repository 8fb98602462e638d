#pragma once

#include "engine/scene/wired_event.h"
#include "engine/ui/ui.h"

enum class TextLine { Foot, Through, Below };

// A line along the Text beside it: below it, or through a former price.
class TextUnderline : public Graphic {
public:
    TextUnderline();

    TextLine kind = TextLine::Below;
    bool usesTextColor = true;  // else its own

    void Dim() { strength *= 0.7f; }
    void Restore() { strength = std::min(1.0f, strength / 0.7f); }

    void Paint(CanvasPainter& painter, const Placed& at) const override;

private:
    float strength = 1;
};

// Lets a finger press the links in the Text beside it: "I accept the <link=terms>terms of use</link>."
class LinkText : public Graphic {
public:
    LinkText();

    WiredCall onLink;  // gets the link's name

    struct Link {
        std::string name;
        std::vector<RectTransform::Corners> boxes;  // one for each line that it stands on, seen from the pivot
    };
    std::vector<Link> Links() const;

    void Awake() override;
    void Paint(CanvasPainter& painter, const Placed& at) const override;

private:
    void Tap(Vec2 place);
};
