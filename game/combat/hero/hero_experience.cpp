#include "game/combat/hero/hero_experience.h"
#include "engine/base/rounding.h"
#include "engine/motion/tweens.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/progress/names.h"
#include "game/run/level_controller.h"

void HeroExperience::AddExperience(int coins, float amount) {
    const float gained = (ItemEffects::get_Instance().expFactorBonus + hero.stats.expFactor) * amount;
    exp += gained;
    totalExp += gained;
    CheckLevelUp();
    if (LevelController::get_Instance().mode == GameMode::Endless) levelCap = runLevel + 10;
    runCoins += coins;
    if (levelUpPending && shownLevel < runLevel) PlayLevelUp();
    EventBus::Send(Events::heroProgress);
}

static int ExpNeeded(int level) {
    const int beyondTable = level >= 12 ? level / 10 * 54 : 0;
    const int inTable = DataTable<LevelUpRow>::Need(std::min(level, 11)).expNeeded;
    return std::max(inTable, 1) + beyondTable;  // with none, levels would never end
}

// One more level is possible at the cap, but only once.
void HeroExperience::CheckLevelUp() {
    if (runLevel > levelCap || exp < expNeeded) return;
    do {
        ++runLevel;
        if (LevelController::get_Instance().mode == GameMode::Endless) ++levelCap;
        hero.Heal(hero.stats.levelUpHeal);
        levelUpPending = true;
        exp -= expNeeded;
        expNeeded = static_cast<float>(ExpNeeded(runLevel));
    } while (exp >= expNeeded && runLevel < levelCap);
}

void HeroExperience::PlayLevelUp() {
    exp = static_cast<float>(RoundToInt(exp));
    Timeline& show = Tweens::Start(hero.gameObject);
    if (runLevel > 1)
        show.Interval(0.1f)
            .Callback([this] { EffectPlayer::PlayByName(Prefabs::levelUp, hero.gameObject); })
            .Interval(0.2f)
            .Callback([] { SoundManager::PlaySound(Sounds::levelUp); });
    show.Interval(0.8f).Callback([this] { OpenAbilityChoice(); });
}

void HeroExperience::OpenAbilityChoice() {
    if (hero.dead || !std::exchange(levelUpPending, false)) return;
    shownLevel = runLevel;
    EventBus::Send(Events::choiceDue);
}

void HeroExperience::ResumeAbilityChoice() {
    if (levelUpPending) return PlayLevelUp();  // it waits behind other questions
    levelUpPending = pickedLevel < runLevel;
    OpenAbilityChoice();
}

void HeroExperience::ResetRoomCounters() {
    beforeRoom = *this;
    healthAtStart = hero.hp;
    hero.stats.shotCounter = 0;
    hero.SetBlockCharges(PlayerSkillSet::HasPositive(Skills::block) ? 1 : 0);
    hero.SetCharges116(PlayerSkillSet::HasPositive(Skills::sureCrits) ? 3 : 0);
}
