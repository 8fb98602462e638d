/*
 * Registers the components of the ability panels, with the fields and methods that are open to the
 * type registry. Members are given as pointers in template arguments, so renaming one without
 * changing it here fails to compile. A new member gives no such warning: it stays out of the
 * registry until it is added to this list.
 */
#include "game/ui/popups/abilities/gained_token.h"
#include "game/ui/popups/abilities/run_abilities_panel.h"
#include "game/ui/popups/abilities/run_choices.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/abilities/skill_gained_panel.h"
#include "game/ui/popups/abilities/sliding_choice_panel.h"

void RegisterAbilityPanels(Types& types) {
    types.Add<SkillChoicePanel, BasePanel>()
        .Fields<&SkillChoicePanel::kind, &SkillChoicePanel::occasion, &SkillChoicePanel::nextLevel>()
        .Fields<&SkillChoicePanel::hero, &SkillChoicePanel::cards, &SkillChoicePanel::owned>()
        .Fields<&SkillChoicePanel::canChoose, &SkillChoicePanel::canRedraw>()
        .Methods<&SkillChoicePanel::OnChoicePicked, &SkillChoicePanel::OnRedrawClick>();
    // These three are plain components and name no base; the panels name BasePanel.
    types.Add<RunChoices>();
    types.Add<GainedToken>();
    types.Add<PulseRing>().Fields<&PulseRing::period>();
    types.Add<SlidingChoicePanel, BasePanel>()
        .Fields<&SlidingChoicePanel::hero, &SlidingChoicePanel::left, &SlidingChoicePanel::right>()
        .Methods<&SlidingChoicePanel::OnChoose>();
    types.Add<SkillGainedPanel, BasePanel>()
        .Fields<&SkillGainedPanel::skill, &SkillGainedPanel::isCancelled>()
        .Methods<&SkillGainedPanel::Continue>();
    types.Add<RunAbilitiesPanel, BasePanel>().Fields<&RunAbilitiesPanel::badges, &RunAbilitiesPanel::rooms>();
}
