#include "game/ui/popups/abilities/skill_gained_panel.h"
#include "game/combat/run/player_skill_set.h"
#include "game/core/sound_manager.h"
#include "game/ui/popups/abilities/names.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"

void SkillGainedPanel::ShowNext(const std::vector<int>& skills) {
    pendingSkills.clear();
    for (const int each : skills) pendingSkills.push_back({each, !PlayerSkillSet::Add(each)});
    Show();
}

void SkillGainedPanel::Show() {
    const Gained next = pendingSkills.at(0);
    pendingSkills.erase(pendingSkills.begin());
    skill = SkillCell(next.skill);
    isCancelled = next.isCancelled;
    SoundManager::PlaySound(Sounds::gain);
}

void SkillGainedPanel::Continue() {
    if (!pendingSkills.empty()) return Show();
    CloseTop();
    SkillChoicePanel::OpenIfDue();  // for a blank card
}
