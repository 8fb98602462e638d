#include "game/ui/popups/abilities/run_choices.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/level/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/abilities/skill_gained_panel.h"

void RunChoices::Awake() {
    EventBus::Listen(this, Events::choiceDue, SkillChoicePanel::OpenIfDue);
    EventBus::Listen(this, Events::skillFound,
                     [](int id) { PanelManager::PushPanel<SkillGainedPanel>(PanelId::SkillGained).ShowNext({id}); });
}
