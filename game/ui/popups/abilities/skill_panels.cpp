/*
 * Runs a pact from offer to result. After the video the hero is healed and a skill is drawn; the
 * next panel adds it, shows it, and goes on with a tap. Each skill is added before the first is
 * shown, so closing early costs none.
 */
#include "game/ui/popups/abilities/skill_panels.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/player_skill_set.h"
#include "game/core/sound_manager.h"
#include "game/level/level_drop_table.h"
#include "game/run/game_root.h"
#include "game/save/saved_value.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/names.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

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
    if (!PlayerSkillSet::HasPositive(Skills::blankCard)) return CloseTop();
    PanelManager::SwitchPanel<SkillChoicePanel>(PanelId::SkillChoice, true)
        .Build(SkillChoicePanel::Kind::Ability, SkillChoicePanel::Occasion::BlankCard);
}

void SkillOfferPanel::OnEnter() {
    greeting = Service<Random>().Range(1, 4);
    // 15 percent of his full health: 30 for 200. Without a hero the last value stays.
    if (GameRoot::get_Instance().hero) health = RoundToInt(0.15 * Hero().maxHp);
    BasePanel::OnEnter();
}

// The first one ever is always a good one.
static std::vector<int> DrawPact() {
    constexpr int openCoat = 501;
    SavedValue<bool> hadFirst("first_pact_signed");
    // The exchange marks the first pact as used and returns the old mark. It is used up even if he
    // already has the skill; then the common draw follows.
    if (!std::exchange(hadFirst.Value(), true)) {
        hadFirst.Save();
        if (!PlayerSkillSet::Has(openCoat)) return {openCoat};
    }
    // Only the first skill among the drops counts; without one the result is empty.
    for (const LevelDrop& each : LevelDropTable::BuildLevelDrops(SkillRow::Pact))
        if (each.kind == LevelDrop::Skill) return {each.id};
    return {};
}

void SkillOfferPanel::Claim() {
    RewardVideoOffer::Start(Offers::pact, [this] {
        // He is healed before the draw, so he gets the health even when no skill comes and the
        // panel just closes.
        Hero().Heal(health);
        const std::vector<int> skills = DrawPact();
        if (skills.empty()) return CloseTop();
        PanelManager::SwitchPanel<SkillGainedPanel>(PanelId::SkillGained, true).ShowNext(skills);
    });
}
