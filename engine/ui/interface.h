#pragma once

#include "engine/base/ordered_map.h"
#include "engine/base/services.h"
#include "engine/ui/ui.h"

// How a card, a button or a bar is drawn: a row of assets/look/shapes.json. In canvas units.
struct Shape {
    float radius = 0;  // of its corners; at most half of its shorter side
    Color top, bottom;
    float border = 0;  // inside the edge
    Color borderColor = {};
    float thickness = 0;  // of the cardboard that shows below it
    Color edgeColor = {};
    float shadow = 0;  // how far it reaches
    Color shadowColor{0x1C, 0x0F, 0x12, 107};
    float shine = 0;  // on the upper rim, 0 to 1
};

// A plane on the canvas, moved, turned and stretched by all that is above it.
struct Plane {
    Vec2 origin{0, 0}, right{1, 0}, up{0, 1};

    Vec2 operator()(Vec2 local) const { return origin + right * local.x + up * local.y; }
    Vec2 ToLocal(Vec2 onCanvas) const;
    Plane Below(const Transform& child) const;
};

// A graphic as it is seen now.
struct Placed {
    const Graphic* graphic = nullptr;
    Plane plane = {};                                           // its origin is the pivot
    RectTransform::Corners box = {};                            // on the plane
    RectTransform::Corners clip{{-1e6f, -1e6f}, {1e6f, 1e6f}};  // on the canvas; nothing shows outside
    float alpha = 1;                                            // of the whole, that of its colour included
    bool touchable = true;
    bool onGround = false;  // as its canvas

    // As the button above it wants it.
    bool disabled = false;
    float lighter = 0;  // 0 to 1
    float sunk = 0;     // this much of its thickness does not show

    bool Contains(Vec2 onCanvas) const;
    void ClipTo(const RectTransform::Corners& area);  // on its plane
};

class Mask;

// An object on a canvas, and those of its components that matter for its look. To find them takes longer than to draw what
// they say, so they are only sought when something has come, gone or moved.
struct Branch {
    explicit Branch(const GameObject& object) : object(&object), id(object.id), changes(object.Changes() - 1) {}
    void Refresh();

    const GameObject* object;
    int id;
    unsigned changes;  // of the object, when its parts were sought
    const RectTransform* rect = nullptr;
    const Button* button = nullptr;
    const CanvasGroup* group = nullptr;
    const Mask* mask = nullptr;
    std::vector<const Graphic*> graphics = {};
    std::vector<Branch> below = {};
};

// All canvases in use, and what lies on them.
class Interface {
public:
    Interface();  // after Assets

    struct Tree {
        const Canvas* canvas;
        Branch root;
    };
    std::vector<Tree> canvases;
    OrderedMap<std::string, Shape> shapes;
    Ref<Button> hovered;  // below the mouse

    std::vector<Placed> Graphics();  // in drawing order
};
