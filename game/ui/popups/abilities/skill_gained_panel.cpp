/*
 * Shows gained skills one by one, a tap for each, and then asks for any choice that is due.
 */
#include "game/ui/popups/abilities/skill_gained_panel.h"
#include "game/combat/run/player_skill_set.h"
#include "game/core/sound_manager.h"
#include "game/ui/popups/abilities/names.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"

// Add runs before anything is shown, and its false marks the skill as cancelled.
SkillGainedPanel::Gained SkillGainedPanel::Gain(int skill) { return {skill, !PlayerSkillSet::Add(skill)}; }

void SkillGainedPanel::Show(std::vector<Gained> skills) {
    pendingSkills = std::move(skills);
    ShowNext();
}

void SkillGainedPanel::ShowNext() {
    // Throws on an empty list, so Show needs at least one skill.
    const Gained next = pendingSkills.at(0);
    pendingSkills.erase(pendingSkills.begin());
    skill = SkillCell(next.skill);
    isCancelled = next.isCancelled;
    SoundManager::PlaySound(Sounds::gain);
}

void SkillGainedPanel::Continue() {
    if (!pendingSkills.empty()) return ShowNext();
    CloseTop();
    SkillChoicePanel::OpenIfDue();  // for a blank card
}
