#include "game/ui/screen_input_blocker.h"
#include "engine/motion/tweens.h"
#include "game/ui/panel_manager.h"

static void Block(GameObject& parent, float delay, std::function<void()> action) {
    GameObject& blocker = parent.AddChild("Blocker");
    blocker.Add<RectTransform>().sizeDelta = {8000, 8000};
    blocker.Add<Graphic>().color = {0, 0, 0, 0};
    blocker.Add<Button>().SetEnabled(false);  // else the touch would press one above it: some panels are buttons
    Tweens::Start(blocker).Unscaled().Interval(delay).Callback([&blocker, action = std::move(action)] {
        blocker.Destroy();
        action();
    });
}

void ScreenInputBlocker::Show(std::function<void()> action, float delay) {
    Block(PanelManager::NoticeLayer(), delay, std::move(action));
}

void ScreenInputBlocker::GuardPanel(GameObject& panel, float delay) {
    Block(panel, delay, [] {});
}
