#pragma once

#include "game/ui/base_panel.h"

// Panel 16: one large button, behind which the very first run begins.
class StartStagePanel : public BasePanel {
public:
    void Awake() override;
    void Hide() { SetVisible(false); }
    void OnStart();
};
