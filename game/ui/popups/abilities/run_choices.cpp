/*
 * Turns two events into panels. A found skill is the hero's at once, but its panel waits in a list
 * while he is dead. Found skills go before choices.
 */
#include "game/ui/popups/abilities/run_choices.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/level/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"

void RunChoices::Awake() {
    EventBus::Listen(this, Events::choiceDue, [this] { Open(); });
    EventBus::Listen(this, Events::skillFound, [this](int id) {
        found.push_back(SkillGainedPanel::Gain(id));
        Open();
    });
}

void RunChoices::Open() {
    if (Hero().dead) return;  // RevivePanel asks again
    if (found.empty()) return SkillChoicePanel::OpenIfDue();
    // The exchange empties the list as it hands it over, so no skill is shown twice.
    PanelManager::PushPanel<SkillGainedPanel>(PanelId::SkillGained).Show(std::exchange(found, {}));
}
