#include "game/ui/small_panels.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

void LoggedPanel::OnEnter() {
    BasePanel::OnEnter();
    LogNote(panelKey + " opens");
}

void LoggedPanel::OnExit() {
    BasePanel::OnExit();
    LogNote(panelKey + " closes");
}

void LoggedPanel::OnPause() {
    BasePanel::OnPause();
    LogNote(panelKey + " is covered");
}

void LoggedPanel::OnResume() {
    BasePanel::OnResume();
    LogNote(panelKey + " is on top again");
}

void LoggedPanel::OpenFirstPanel() { PanelManager::PushPanel(PanelId::Logged); }

void PlainPanel::Accept() { PanelManager::PopPanel(); }

void PlainPanel::Decline() { PanelManager::PopPanel(); }

void WaitingPanel::Update() {
    constexpr float turn = 90 * Clock::fixedStep;  // degrees a frame: a slow machine shows it
    gameObject.BringToFront();
    spinnerA->transform.Rotate({0, 0, -turn});
    spinnerB->transform.Rotate({0, 0, turn});
}

Timeline& WaitingPanel::PlayEnterAnimation() {
    constexpr float longest = 30;  // seconds
    Tweens::Kill(gameObject);
    content->transform.localScale = Vec3(1);
    return Tweens::Start(gameObject).Unscaled().Interval(longest).Callback([this] { OnExit(); });
}
