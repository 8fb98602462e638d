#include "engine/base/clock.h"
#include "engine/ui/controls.h"

#include <glm/exponential.hpp>
#include <glm/geometric.hpp>

static constexpr float startsMoving = 20;    // canvas units; a shorter way is a click
static constexpr float beyondLimits = 0.4f;  // share of the finger's way there
static constexpr float slowdown = 2;         // of a free movement, a second
static constexpr float pull = 12;            // towards the resting place, a second

static Vec2 UpperLeft(const RectTransform& rect) { return {rect.Box().min.x, rect.Box().max.y}; }

static const RectTransform& WindowOf(const RectTransform& content) {
    return *content.gameObject.Parent()->GetInParents<RectTransform>();
}

Vec2 ScrollView::Room() const {
    const Vec2 room = glm::max(content->Size() - WindowOf(*content).Size(), Vec2(0));
    return {horizontal ? room.x : 0, vertical ? room.y : 0};
}

Vec2 ScrollView::Offset() const {
    content->FollowAnchors();
    const Vec2 offset = Vec2(content->transform.localPosition) + UpperLeft(*content) - UpperLeft(WindowOf(*content));
    return {-offset.x, offset.y};
}

void ScrollView::SetOffset(Vec2 offset) {
    const Vec2 move = offset - Offset();
    const Vec2 allowed{horizontal ? -move.x : 0, vertical ? move.y : 0};
    if (allowed == Vec2(0)) return;
    content->transform.localPosition += Vec3(allowed, 0);
    onScroll.Send(NormalizedPosition());
}

Vec2 ScrollView::NormalizedPosition() const {
    const Vec2 room = Room(), offset = Offset();
    return {room.x > 0 ? offset.x / room.x : 0, room.y > 0 ? 1 - offset.y / room.y : 1};
}

void ScrollView::Stop() {
    velocity = {0, 0};
    gliding = false;
    goal.reset();
}

void ScrollView::GlideTo(Vec2 offset) {
    velocity = {0, 0};
    gliding = true;
    goal = glm::clamp(offset, Vec2(0), Room());
}

bool ScrollView::Roll(Vec2 wheel) {
    constexpr float notch = 120;  // canvas units
    if (!content || snap > 0 || Room() == Vec2(0)) return false;
    if (hold != Hold::None) return true;
    const Vec2 way = vertical ? Vec2(wheel.x, -wheel.y) : Vec2(wheel.x - wheel.y, 0);  // most mice have one wheel
    GlideTo(goal.value_or(Offset()) + way * notch);
    return true;
}

int ScrollView::Page() const {
    const Vec2 place = goal.value_or(Offset());
    return snap > 0 ? static_cast<int>(std::lround((horizontal ? place.x : place.y) / snap)) : 0;
}

void ScrollView::Update() {
    if (!content) return;
    const float seconds = Service<Clock>().unscaledDelta;
    if (hold == Hold::Moves) {
        velocity *= std::exp(-pull * seconds);  // a finger that rests before it lets go throws nothing
        return;
    }
    const Vec2 offset = Offset(), target = glm::clamp(goal.value_or(offset), Vec2(0), Room());
    if (!gliding) return SetOffset(target);  // the content has changed
    Vec2 next = offset;
    for (int axis = 0; axis < 2; ++axis) {
        const bool pulled = goal || offset[axis] != target[axis];
        if (pulled) next[axis] = glm::mix(target[axis], offset[axis], std::exp(-pull * seconds));
        else next[axis] += velocity[axis] * seconds;
        velocity[axis] *= pulled ? 0 : std::exp(-slowdown * seconds);
    }
    if (glm::length(velocity) < 5 && glm::distance(next, target) < 0.5f) {
        next = target;
        Stop();
    }
    SetOffset(next);
}

void ScrollView::LateUpdate() {
    if (!content || fitsUpTo <= 0) return;
    if (const auto layout = content->gameObject.Get<Layout>()) layout->LateUpdate();
    const auto window = gameObject.Get<RectTransform>();
    window->SetSize({window->Size().x, std::min(content->Size().y, fitsUpTo)});
}

void ScrollView::OnTouchDown(const Touch&) {
    Stop();
    hold = Hold::Waits;
    way = {0, 0};
}

void ScrollView::OnTouchDrag(const Touch& touch) {
    const auto outer = gameObject.Parent()->GetInParents<ScrollView>();
    way += touch.delta;
    if (hold == Hold::Waits) {
        if (glm::length(way) < startsMoving) return;
        const bool sideways = std::abs(way.x) > std::abs(way.y);
        hold = (sideways ? horizontal : vertical) || !outer ? Hold::Moves : Hold::PassesOn;
        if (hold == Hold::PassesOn) outer->OnTouchDown(touch);
    }
    if (hold == Hold::PassesOn && outer) return outer->OnTouchDrag({touch.position, std::exchange(way, Vec2(0))});
    // Whoever hasn't gone far along the list may only have pressed a button with a shaky finger.
    const Vec2 useful{horizontal ? way.x : 0, vertical ? way.y : 0};
    if (glm::length(useful) >= startsMoving) Service<Pointer>().LetGo();
    const Vec2 delta{-touch.delta.x, touch.delta.y}, offset = Offset(), room = Room();
    Vec2 next = offset + delta;
    for (int axis = 0; axis < 2; ++axis)
        if (next[axis] < 0 || next[axis] > room[axis]) next[axis] = offset[axis] + delta[axis] * beyondLimits;
    SetOffset(next);
    if (const float seconds = Service<Clock>().unscaledDelta; seconds > 0)
        velocity = glm::mix(velocity, delta / seconds, 0.5f);
}

// The first place is left sooner than the others: after a third of the way.
static float RestingPlace(float place) {
    constexpr float leavesFirst = 1 / 3.0f;
    return place < 1 ? static_cast<float>(place > leavesFirst) : std::round(place);
}

void ScrollView::OnTouchUp(const Touch& touch) {
    if (hold == Hold::PassesOn)
        if (const auto outer = gameObject.Parent()->GetInParents<ScrollView>()) outer->OnTouchUp(touch);
    gliding = hold == Hold::Moves;
    hold = Hold::None;
    if (snap <= 0) return;
    const Vec2 place = (Offset() + velocity * 0.2f) / snap;
    GlideTo(Vec2(RestingPlace(place.x), RestingPlace(place.y)) * snap);
}
