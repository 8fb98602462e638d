#pragma once

#include "engine/ui/ui.h"

// A short message above everything. It rises, holds and goes by itself: PanelManager::ShowToast.
// The next panel ends it, so that it never lies across that. What is said about a panel is said once that has been pushed:
//     PanelManager::PushPanel(PanelId::Refill);
//     PanelManager::Refuse(tooTired, Toast::aboveCard);
class Toast : public Component {
public:
    enum Style { Quiet, Loud };  // Loud: on a card of its own, and in large letters; the next message ends it
    static constexpr float aboveMiddle = 300;  // the usual height
    static constexpr float aboveCard = 440;    // covers no line of most panels
    static constexpr float belowCard = -560;   // covers nothing of a stranger's; at home the menu is there

    Ref<Text> text;

    void Awake() override;
    void Show(const std::string& message, Style newStyle);

private:
    Style style = Quiet;
};
