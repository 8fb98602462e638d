#include "game/ui/popups/abilities/run_choices.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/level/names.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/abilities/skill_gained_panel.h"

void RunChoices::Awake() {
    using Choice = SkillChoicePanel;
    const auto open = [](Choice::Kind kind, Choice::Occasion occasion) {
        return [=] { PanelManager::PushPanel<Choice>(PanelId::SkillChoice).Build(kind, occasion); };
    };
    EventBus::Listen(this, Events::heroLevelUp, Choice::OpenForLevel);
    EventBus::Listen(this, Events::skillEarned, open(Choice::Kind::Skill, Choice::Occasion::Boss));
    EventBus::Listen(this, Events::blankCardLeft, open(Choice::Kind::Ability, Choice::Occasion::BlankCard));
    EventBus::Listen(this, Events::skillFound,
                     [](int id) { PanelManager::PushPanel<SkillGainedPanel>(PanelId::SkillGained).ShowNext({id}); });
}
