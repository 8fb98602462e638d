#include "engine/base/clock.h"
#include "engine/system/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/interface.h"

static Ref<GameObject> FindTouched(Vec2 place) {
    const std::vector<Placed> graphics = Service<Interface>().Graphics();
    for (auto each = graphics.rbegin(); each != graphics.rend(); ++each)
        if (each->touchable && each->graphic->blocksTouches && each->Contains(place)) return each->graphic->gameObject;
    return nullptr;
}

bool Pointer::IsOverInterface(Vec2 canvasPoint) { return bool(FindTouched(canvasPoint)); }

void Pointer::Update() {
    const Input& input = Service<Input>();
    const bool moved = input.position != last;
    lastClick.age += Service<Clock>().unscaledDelta;
    if (input.touchEnded && input.touching) End(input.ended);  // and came down again
    if (input.touchBegan) Begin(input.began);
    if (input.touching) Drag(input.position);
    if (input.touchLost) LetGo();
    if (input.touchEnded && !input.touching) End(input.ended);
    if (!input.touching && moved) {
        const auto below = FindTouched(input.position);
        Service<Interface>().hovered = below ? below->GetInParents<Button>() : nullptr;
    }
    last = input.position;
    if (input.wheel != Vec2(0)) Roll(input.wheel);
}

void Pointer::Roll(Vec2 wheel) const {
    for (auto each = FindTouched(last); each; each = each->Parent())
        if (const auto list = each->Get<ScrollView>(); list && list->Roll(wheel)) return;
}

bool Pointer::IsMeant(const Button& touched, Vec2 place) const {
    constexpr float moment = 0.35f, sameSpot = 20;
    const bool isSecond = lastClick.age < moment && glm::distance(lastClick.place, place) < sameSpot;
    return !isSecond || lastClick.button.Get() == &touched;
}

void Pointer::Begin(Vec2 place) {
    LetGo();  // a long frame may have heard the end of one press and all of the next
    began = last = place;
    const auto touched = FindTouched(place);
    if (!touched) return;
    button = touched->GetInParents<Button>();
    if (button && !IsMeant(*button, place)) {
        button = nullptr;
        lastClick.age = 0;  // a third press of the same finger isn't meant either
    }
    if (button) {
        reach = button->gameObject.GetInParents<RectTransform>()->OnCanvas();
        button->Press();
    }
    for (Ref<GameObject> each = touched; each && handlers.empty(); each = each->Parent())
        for (const auto& component : each->Components())
            if (component->IsActive() && dynamic_cast<TouchHandler*>(component.get())) handlers.push_back(*component);
    Tell(&TouchHandler::OnTouchDown, place);
}

void Pointer::Drag(Vec2 place) {
    if (place == last) return;
    constexpr float longestSlip = 60;  // whoever goes farther steers, or pulls a list
    if (glm::distance(began, place) > longestSlip) LetGo();
    const bool isInReach = glm::clamp(place, reach.min, reach.max) == place;
    if (button && !isInReach && !button->gameObject.GetInParents<RectTransform>()->Contains(place)) LetGo();
    Tell(&TouchHandler::OnTouchDrag, place);
    last = place;
}

void Pointer::End(Vec2 place) {
    Drag(place);  // what it has gone since the last frame
    Tell(&TouchHandler::OnTouchUp, place);
    handlers.clear();
    const auto released = std::exchange(button, nullptr);
    if (!released) return;
    if (released->IsPressed()) lastClick = {released, place, 0};
    else if (!released->interactable) onRefused.Send();
    released->Release();
}

void Pointer::LetGo() {
    if (const auto left = std::exchange(button, nullptr)) left->Cancel();
}

void Pointer::Tell(void (TouchHandler::*event)(const Touch&), Vec2 place) {
    for (const Ref<Component>& each : std::vector(handlers))
        if (auto* handler = dynamic_cast<TouchHandler*>(each.Get()))
            Guard(each.Get(), "touch", [&] { (handler->*event)({place, place - last}); });
}
