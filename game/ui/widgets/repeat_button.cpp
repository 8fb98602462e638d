#include "game/ui/widgets/repeat_button.h"
#include "engine/base/clock.h"

void RepeatButton::Start() {
    button = gameObject.Get<Button>();
    button->onDown.Add(this, [this] { held = 0, fired = false; });
}

void RepeatButton::Update() {
    if (!button->IsPressed() || !button->IsInteractable() || (once && fired)) return;
    held += Service<Clock>().unscaledDelta;
    if (held < repeatInterval) return;
    held -= repeatInterval;
    fired = true;
    onRepeat.Send();
}
