#pragma once

#include "game/ui/base_panel.h"

// Notes in the debug log what happens to it.
class LoggedPanel : public BasePanel {
public:
    void OnEnter() override;
    void OnExit() override;
    void OnPause() override;
    void OnResume() override;

    void OpenFirstPanel();
};

// Has nothing but its text, and two buttons that close it.
class PlainPanel : public LoggedPanel {
public:
    void Accept();
    void Decline();
};

// Lies above everything while something outside the game takes its time: PanelManager::ShowOverlay. What never comes is
// given up after half a minute, since nobody can touch anything else.
class WaitingPanel : public BasePanel {
public:
    Ref<GameObject> spinnerA, spinnerB;

    void Update() override;
    Timeline& PlayEnterAnimation() override;
};
