#include "game/core/effects/color_flash.h"
#include "engine/motion/tweens.h"
#include "engine/picture/picture.h"

void ColorFlash::Flash() {
    if (!target) target = gameObject.GetInChildren<Figure>();
    if (flashCount < 0) flashCount = 3;
    target->flashColor = flashColor;
    const auto blink = [figure = target](float progress) { figure->flash = progress < 0.5f ? 1 : 0; };
    Tweens::Start(target).Append(Tween{blink, 2 * interval, Ease::Linear, flashCount});
}
