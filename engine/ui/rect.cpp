#include "engine/ui/rect.h"
#include "engine/ui/ui.h"

const RectTransform* RectTransform::Above() const {
    if (transform.parent != anchoredIn || !above) {
        const Ref<GameObject> parent = gameObject.Parent();
        above = parent ? parent->GetInParents<RectTransform>() : nullptr;
    }
    return above.Get();
}

Vec2 RectTransform::SpanOfAnchors() const {
    const RectTransform* parent = Above();
    return parent ? (anchorMax - anchorMin) * parent->Size() : Vec2(0);
}

Vec2 RectTransform::Size() const { return SpanOfAnchors() + sizeDelta; }

void RectTransform::SetSize(Vec2 size) {
    sizeDelta = size - SpanOfAnchors();
    FollowAnchors();
}

void RectTransform::FollowAnchors() const {
    const RectTransform* parent = Above();
    const Vec2 now = parent ? (glm::mix(anchorMin, anchorMax, pivot) - parent->pivot) * parent->Size() : Vec2(0);
    const bool moved = anchoredIn && transform.parent != anchoredIn;  // to another parent, where it is right as it is
    if (!moved) transform.localPosition += Vec3(now - anchor, 0);
    anchor = now;
    anchoredIn = transform.parent;
}

Vec2 RectTransform::AnchoredPosition() const {
    FollowAnchors();
    return Vec2(transform.localPosition) - anchor;
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    FollowAnchors();
    transform.localPosition = Vec3(position + anchor, transform.localPosition.z);
}

// The canvas lies in the world with its pivot at its object's place.
static Vec2 LowerLeft(const RectTransform& rect) {
    const auto canvas = rect.gameObject.GetInParents<Canvas>();
    const auto whole = canvas ? canvas->gameObject.Get<RectTransform>() : nullptr;
    return whole ? Vec2(whole->transform.Position()) - whole->pivot * whole->Size() : Vec2(0);
}

RectTransform::Corners RectTransform::OnCanvas() const {
    for (auto each = Ref<const RectTransform>(this); each; each = each->Above()) each->FollowAnchors();
    const Vec2 size = Size(), start = LowerLeft(*this);
    const Vec2 one = Vec2(transform.ToWorld(Vec3(-pivot * size, 0))) - start;
    const Vec2 other = Vec2(transform.ToWorld(Vec3((1.0f - pivot) * size, 0))) - start;
    return {glm::min(one, other), glm::max(one, other)};
}

bool RectTransform::Contains(Vec2 canvasPoint) const {
    const Vec2 size = Size(), share = ToLocal(canvasPoint) / size + pivot;
    return share.x >= 0 && share.y >= 0 && share.x <= 1 && share.y <= 1;
}

Vec2 RectTransform::ToLocal(Vec2 canvasPoint) const {
    return transform.ToLocal(Vec3(canvasPoint + LowerLeft(*this), 0));
}
