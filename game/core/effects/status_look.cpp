#include "game/core/effects/status_look.h"
#include "engine/picture/picture.h"
#include "game/core/value_bar.h"

#include <algorithm>

static void Glaze(const Ref<GameObject>& unit, Color color) {
    if (const auto figure = unit ? unit->GetInChildren<Figure>() : nullptr) figure->glaze = color;
}

void StatusLook::OnEnable() { LateUpdate(); }  // before the first number appears

// In every frame, since another one may have ended and taken its coat along.
void StatusLook::LateUpdate() {
    const Ref<GameObject> unit = gameObject.Parent();
    Glaze(unit, glaze);
    if (unit) PlaceMark(*unit);
}

void StatusLook::OnDisable() {
    const Ref<GameObject> unit = gameObject.Parent();
    Glaze(unit, {255, 255, 255, 0});
    if (const auto bar = unit ? unit->GetInChildren<ValueBar>() : nullptr) bar->sideSlotsOnly = 0;
}

// All that a unit has stand side by side.
void StatusLook::PlaceMark(const GameObject& unit) const {
    const auto bar = unit.GetInChildren<ValueBar>();
    if (!mark || !bar) return;
    mark->SetActive(bar->gameObject.IsActive());  // none over whoever has fallen or dug in
    bar->sideSlotsOnly = 1;
    constexpr float width = 1.35f, height = 2.5f;
    const auto all = unit.GetAllInChildren<StatusLook>(false);
    const auto place = std::find_if(all.begin(), all.end(), [this](const auto& each) { return each.Get() == this; });
    const auto fromMiddle = float(place - all.begin()) - float(all.size() - 1) / 2;
    mark->transform.localScale = 1.0f / gameObject.transform.Scale();  // effects grow with their unit, marks don't
    mark->transform.SetPosition(bar->transform.Position() + Vec3(fromMiddle * width, height, -0.05f));
}
