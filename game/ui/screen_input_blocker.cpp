#include "game/ui/screen_input_blocker.h"
#include "engine/motion/tweens.h"
#include "game/ui/panel_manager.h"

void ScreenInputBlocker::Show(std::function<void()> action, float delay) {
    GameObject& blocker = PanelManager::NoticeLayer().AddChild("Blocker");
    blocker.Add<RectTransform>().sizeDelta = {8000, 8000};
    blocker.Add<Graphic>().color = {0, 0, 0, 0};
    Tweens::Start(blocker).Unscaled().Interval(delay).Callback([&blocker, action = std::move(action)] {
        blocker.Destroy();
        action();
    });
}

void ScreenInputBlocker::GuardQuestion() {
    Show([] {}, 0.35f);
}
