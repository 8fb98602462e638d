#include "game/ui/popups/gear/sliding_sheet.h"
#include "engine/motion/tweens.h"
#include "engine/ui/ui.h"
#include "game/core/sound_manager.h"
#include "game/ui/names.h"

void SlidingSheet::OnDisable() {
    shown = false;
    gameObject.SetActive(false);
}

void SlidingSheet::SlideTo(bool show, std::function<void()> then) {
    if (std::exchange(shown, show) == show) return;
    GameObject& sheet = *gameObject.Find("Sheet");
    const auto shade = gameObject.Find("Shade")->Get<Graphic>();
    if (!height) height = sheet.transform.localPosition.y;
    const float below = *height - sheet.Get<RectTransform>()->Size().y;
    constexpr float dark = 80 / 255.0f, seconds = 0.2f;

    sheet.transform.localPosition.y = show ? below : *height;
    shade->color = {0, 0, 0, static_cast<std::uint8_t>(show ? 0 : 80)};
    Tweens::Kill(sheet);
    Tweens::Start(sheet)
        .Unscaled()
        .Append(MoveLocalYTo(sheet, show ? *height : below).In(seconds).With(Ease::OutQuad))
        .Join(FadeTo(shade, show ? dark : 0).In(seconds))
        .OnComplete([then] {
            if (then) then();
        });
}

void SlidingSheet::Close() {
    SoundManager::PlaySound(Sounds::close);
    SlideTo(false, [this] { gameObject.SetActive(false); });
}
