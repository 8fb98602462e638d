#include "game/ui/widgets/number_popup.h"
#include "engine/base/clock.h"
#include "engine/ui/ui.h"

#include <algorithm>

constexpr float shrinkTime = 0.5f, endTime = 2;  // seconds after it has appeared
constexpr float shrinkage = 12;                  // of the letters

void NumberPopup::Awake() { fullSize = gameObject.Get<Text>()->size; }

void NumberPopup::OnEnable() {
    startTime = GameTime();
    Update();
}

void NumberPopup::Update() {
    Text& text = *gameObject.Get<Text>();
    const auto age = static_cast<float>(GameTime() - startTime);
    text.size = fullSize - shrinkage * std::min(age / shrinkTime, 1.0f);
    const float left = std::clamp((endTime - age) / (endTime - shrinkTime), 0.0f, 1.0f);
    text.color.alpha = static_cast<std::uint8_t>(255 * left);
    if (left == 0) gameObject.SetActive(false);
}

void NumberPopup::Show(int value) {
    gameObject.SetActive(false);
    gameObject.SetActive(true);
    gameObject.Get<Text>()->text = std::to_string(value);
}

void NumberPopupPool::Show(int value) {
    const auto popups = gameObject.GetAllInChildren<NumberPopup>();
    const auto sleeping = std::ranges::find_if(popups, [](const auto& each) { return !each->IsActive(); });
    (sleeping != popups.end() ? *sleeping : popups.at(0))->Show(value);
}
