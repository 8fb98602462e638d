#include "engine/ui/interface.h"
#include "engine/base/assets.h"
#include "engine/picture/picture.h"
#include "engine/scene/scene.h"
#include "engine/ui/controls.h"

#include <algorithm>

static constexpr float thicknessPressed = 3;
static constexpr float lighterHovered = 0.15f;

Interface::Interface() { Service<Assets>().LoadInto(shapes, "look/shapes.json"); }

Vec2 Plane::ToLocal(Vec2 onCanvas) const {
    const Vec2 way = onCanvas - origin;
    const float area = right.x * up.y - right.y * up.x;
    return Vec2(way.x * up.y - way.y * up.x, right.x * way.y - right.y * way.x) / area;
}

Plane Plane::Below(const Transform& child) const {
    const Vec2 x = child.localRotation * Vec3(child.localScale.x, 0, 0);
    const Vec2 y = child.localRotation * Vec3(0, child.localScale.y, 0);
    return {(*this)(child.localPosition), right * x.x + up * x.y, right * y.x + up * y.y};
}

static bool IsIn(const RectTransform::Corners& area, Vec2 point) {
    return point.x >= area.min.x && point.x <= area.max.x && point.y >= area.min.y && point.y <= area.max.y;
}

// A plane without area gives results that are no numbers, so no comparison with them holds.
bool Placed::Contains(Vec2 onCanvas) const { return IsIn(clip, onCanvas) && IsIn(box, plane.ToLocal(onCanvas)); }

void Placed::ClipTo(const RectTransform::Corners& area) {
    const Vec2 one = plane(area.min), other = plane(area.max);
    clip.min = glm::max(clip.min, glm::min(one, other));
    clip.max = glm::min(clip.max, glm::max(one, other));
}

static void FollowButton(Placed& at, const Button& button) {
    if (!button.changesLook) return;
    at.disabled = !button.interactable;
    at.lighter = &button == Service<Interface>().hovered.Get() ? lighterHovered : 0;
    const auto face = button.IsPressed() ? button.gameObject.Get<Image>() : nullptr;
    at.sunk = face ? std::max(0.0f, face->Thickness() - thicknessPressed) : 0;
    at.plane.origin -= at.plane.up * at.sunk;
}

template <class T>
static void Note(const T*& place, const Component& component) {
    if (!place) place = dynamic_cast<const T*>(&component);
}

void Branch::Refresh() {
    if (std::exchange(changes, object->Changes()) == object->Changes()) return;
    graphics.clear();
    for (const auto& each : object->Components()) {
        if (const auto* graphic = dynamic_cast<const Graphic*>(each.get())) graphics.push_back(graphic);
        Note(rect, *each);
        Note(button, *each);
        Note(group, *each);
        Note(mask, *each);
    }
    std::vector<Branch> before = std::exchange(below, {});
    for (const auto& child : object->Children()) {
        const auto known = std::ranges::find(before, child->id, &Branch::id);
        below.push_back(known == before.end() ? Branch(*child) : std::move(*known));
        below.back().Refresh();
    }
}

// Goes down the tree with everything that the objects above have said.
static void Collect(const Branch& branch, Placed at, std::vector<Placed>& found) {
    if (branch.button && branch.button->IsActive()) FollowButton(at, *branch.button);
    if (branch.group && branch.group->IsActive()) {
        at.alpha *= branch.group->alpha;
        at.touchable &= branch.group->blocksTouches;
    }
    if (at.alpha <= 0 && !at.touchable) return;
    for (const Graphic* each : branch.graphics) {
        if (!each->IsActive()) continue;
        Placed& placed = found.emplace_back(at);
        placed.graphic = each;
        placed.alpha *= each->color.alpha / 255.0f;
    }
    if (branch.mask && branch.mask->IsActive()) at.ClipTo(at.box);
    at.sunk = 0;  // only the button itself is thinner
    for (const Branch& child : branch.below) {
        if (!child.object->IsActive()) continue;
        Placed below = at;
        if (child.rect) child.rect->FollowAnchors();
        below.plane = at.plane.Below(child.object->transform);
        if (child.rect) below.box = child.rect->Box();
        Collect(child, below, found);
    }
}

static Plane PlaneOf(const Canvas& canvas, const RectTransform& rect, Ref<Camera> camera) {
    if (!canvas.inWorld) return {rect.pivot * rect.Size()};
    const Vec3 place = canvas.transform.Position();
    const Vec2 origin = camera->ToScreen(place);
    const float scale = camera->CanvasUnits() * canvas.unitsPerPixel;
    if (!canvas.onGround) return {origin, {scale, 0}, {0, scale}};
    return {origin, {scale, 0}, camera->ToScreen(place + Vec3(0, 0, canvas.unitsPerPixel)) - origin};
}

std::vector<Placed> Interface::Graphics() {
    std::vector<Tree*> sorted;
    for (Tree& each : canvases) sorted.push_back(&each);
    std::ranges::stable_sort(sorted, {}, [](const Tree* each) {
        return std::tuple(!each->canvas->inWorld, !each->canvas->onGround, each->canvas->order);
    });
    std::vector<Placed> found;
    const Ref<Camera> camera = Scene::Find<Camera>();
    for (Tree* each : sorted) {
        const Canvas& canvas = *each->canvas;
        if (canvas.inWorld && !camera) continue;
        each->root.Refresh();
        const RectTransform& rect = *each->root.rect;
        Collect(each->root,
                Placed{.plane = PlaneOf(canvas, rect, camera), .box = rect.Box(), .onGround = canvas.onGround}, found);
    }
    return found;
}
