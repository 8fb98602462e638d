#include "game/core/popup_text.h"
#include "engine/motion/tweens.h"
#include "engine/ui/ui.h"
#include "game/core/object_pool.h"

void PopupText::Show(const HitDisplay& shownDisplay, int shownNumber) {
    display = shownDisplay;
    number = shownNumber;
    label->text = std::to_string(number);
    Tweens::Start(gameObject).Interval(0.55f).Callback([this] { ObjectPool::Recycle(gameObject); });
}
