#pragma once

#include "game/ui/base_panel.h"

// Panel 17 asks whether the game may talk to its servers. Whoever declines can't go on.
class AgreementPanel : public BasePanel {
public:
    bool hasPolicy = false;  // somewhere on the web: see config.json

    void OnEnter() override;
    void SetOnAgreed(std::function<void()> call) { onAgreed = std::move(call); }

    void Agree();
    void Decline();
    void OpenPolicy();

private:
    std::function<void()> onAgreed;
};
