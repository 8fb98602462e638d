#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/sound/sound.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/sound_manager.h"
#include "game/framework/event_bus.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/services/accounts/cloud_save_manager.h"

// Hits.

// What is won is over: nothing hurts him on his way out, whatever still flies or pricks.
static bool IsRoomWon() {
    const LevelController& room = LevelController::get_Instance();
    return (room.roomFinished || room.IsFight()) && EntityList::get_Instance().Find() == 0;
}

int PlayerController::TakeHit(DamageInfo damage) {
    if (dead || IsRoomWon()) return 0;
    damage.amount = Reduce(damage);
    if (damage.amount <= 0) return 0;
    int taken = 0;
    Guard(this, "TakeHit", [&] { taken = Unit::TakeHit(std::move(damage)); });
    if (heroKind == HeroId::Jester && taken > 0) charge.AddCharge(charge.gainFactor * 25);
    if (taken <= 0 && hp != 0) return 0;

    SoundManager::PlaySound(Sounds::heroHurt);
    if (ItemEffects::HasItem(Abilities::quickExit))
        ApplyEffect({.kind = EffectKind::Haste, .value = ItemEffects::ValueOf(Abilities::quickExit), .duration = 1});
    if (animator) animator->Play(States::hit);
    if (hp <= 0) {
        if (ItemEffects::HasItem(Abilities::spareLife)) UseSpareLife();
        else Die();
    }
    RecalcStats();
    return taken;
}

int PlayerController::Reduce(const DamageInfo& damage) const {
    const ItemEffects& items = ItemEffects::get_Instance();
    int amount = damage.amount;
    if (damage.kind != HitKind::Self && damage.statusId == StatusId::None)
        amount = std::max(amount - stats.bonusDamage, 1);
    if (damage.kind == HitKind::Shot) {
        if (ItemEffects::HasItem(Abilities::shotGuard)) amount -= items.bonus22;
        amount = std::max(amount - stats.stat5Flat, 1);
    } else if (damage.kind == HitKind::Contact) {
        if (ItemEffects::HasItem(Abilities::touchGuard)) amount -= items.bonus21;
        if (PlayerSkillSet::Has(Skills::thickSkin))
            amount -=
                DataTable<SkillRow>::Need(Skills::thickSkin).amount * (LevelController::get_Instance().level / 20);
        amount = std::max(amount - stats.stat6Flat, 1);
    }
    if (damage.source && damage.source->IsBoss()) amount -= stats.stat23Flat;
    const int guard = moving ? Abilities::walkingGuard : Abilities::standingGuard;
    if (ItemEffects::HasItem(guard)) amount = RoundToInt(ItemEffects::ValueOf(guard) * amount);
    return amount;
}

void PlayerController::UseSpareLife() {
    Service<Clock>().slowMotion = 0.3f;
    Tweens::Start(gameObject).Interval(0.15f).OnKill([] { Service<Clock>().slowMotion = 1; });
    Unit::Heal(maxHp);
    experience.healthAtStart = hp;
    ItemEffects::Remove(Abilities::spareLife);
    EffectPlayer::PlayIfRegistered(UnitEffectKind::ExtraLife, gameObject);
}

void PlayerController::OnDodge() {
    if (ItemEffects::HasItem(Abilities::blastOnDodge))
        DamageZone::Leave(Prefabs::dodgeBlast, CreateDamage(), transform.Position(), transform.Rotation());
    if (stats.healOnDodge > 0) Heal(RoundToInt(stats.healOnDodge * maxHp));
}

int PlayerController::SurviveLethal(int& applied) {
    if (canSurviveLethal && hp > 1) {
        const int left = Service<Random>().Range(1, hp + 1);
        applied -= left;
        canSurviveLethal = false;
        return left;
    }
    if (!PlayerSkillSet::HasPositive(Skills::survival)) return 0;
    PlayerSkillSet::Consume(Skills::survival);
    experience.healthAtStart = maxHp;
    ApplyEffect({.kind = EffectKind::Invulnerable, .duration = 2});
    return maxHp;
}

bool PlayerController::RollDodge() {
    return !LevelController::get_Instance().FindModifier(RoomModifiers::noDodge) && Unit::RollDodge();
}

bool PlayerController::RollLethal() { return Service<Random>().Chance(stats.stat24Total); }

int PlayerController::HealingOf(int amount) const {
    const int healed = RoundToInt((stats.stat25 + ItemEffects::get_Instance().healBonus) * amount);
    return static_cast<int>((PlayerSkillSet::get_Instance().healBonus + 1) * healed);
}

void PlayerController::Heal(int amount, Healing how) {
    if (dead || amount == 0) return;
    if (how == Healing::Usual) {
        SoundManager::PlaySound(Sounds::heal);
        EffectPlayer::PlayById(Abilities::healing, gameObject);
    }
    Unit::Heal(HealingOf(amount), how);
    RecalcStats();
    if (HealthShare() > 0.5f) canSurviveLethal = true;
}

// Death and revival.

void PlayerController::Die() {
    SoundManager::PlaySound(Sounds::heroDeath);
    EndAction();
    StopMoving();
    dead = true;
    hitCollider->SetEnabled(false);
}

// On another computer the player may have come further with him. Whoever isn't signed in is not asked to now.
static void AskForBestRoom(int hero) {
    const auto take = [hero](bool success, const CloudSaveManager::Entries&) {
        const std::int64_t room = success ? CloudSaveManager::GetOwnScore().value_or(0) : 0;
        if (room <= GameDataManager::farthestRoom) GameDataManager::RaiseBest(hero, static_cast<int>(room));
    };
    CloudSaveManager::LoadLeaderboard(GameRoot::GetAchievementKey(), take, false);
}

void PlayerController::AfterDeath() {
    Tweens::Start(gameObject).Interval(0.3f).Callback([] { EventBus::Send(Events::heroDied); });
    if (LevelController::get_Instance().mode == GameMode::Endless) AskForBestRoom(heroKind);
}

void PlayerController::Revive() {
    --GameRoot::get_Instance().revivesLeft;
    experience.reviveVideo = HeroGains::VideoOffer::NotDrawn;
    canSurviveLethal = true;
    SoundManager::PlaySound(Sounds::revive);
    dead = false;
    if (animator) animator->Play(States::revive);
    hitCollider->SetEnabled(true);
    hp = maxHp;
    experience.healthAtStart = hp;
    Unit::Heal(maxHp);
    RecalcStats();
    ApplyEffect({.kind = EffectKind::Invulnerable, .duration = 2});
    EffectPlayer::PlayIfRegistered(UnitEffectKind::ExtraLife, gameObject);
    if (experience.levelUpPending) experience.PlayLevelUp();
}

// What takes the controls from the player.

void PlayerController::Stun(float seconds) { HoldStill(EffectKind::Stun, UnitEffectKind::Stun, seconds); }
void PlayerController::ControlKind4(float seconds) { HoldStill(EffectKind::Pin, UnitEffectKind::Pin, seconds); }

void PlayerController::HoldStill(EffectKind kind, UnitEffectKind visual, float seconds) {
    if (dead) return;
    EndAction();
    driver->SetMode(HeroDriver::Mode::Stand);
    if (animator) animator->Play(States::idle);
    driver->Hold(HeroDriver::Holder::Status);
    AddStatus({.kind = kind, .duration = seconds}, visual);
    AddStatus({.kind = EffectKind::Held, .duration = seconds, .onEnd = [this] {
                   driver->Release(HeroDriver::Holder::Status);
               }});
}

void PlayerController::ControlKind3(float seconds) {
    if (dead) return;
    driver->speedFactor = -1;
    AddStatus({.kind = EffectKind::Confuse, .duration = seconds, .onEnd = [this] { driver->speedFactor = 1; }},
              UnitEffectKind::Confuse);
}

void PlayerController::StumbleCheck() {  // every 2 s while he walks
    if (!Service<Random>().Chance(DataTable<SkillRow>::Need(Skills::stumbling).factor)) return;
    PlayerSkillSet::NotifyChanged(Skills::stumbling);
    ApplyEffect({.kind = EffectKind::Stun, .duration = 1});
}
