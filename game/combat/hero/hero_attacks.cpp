#include "game/combat/hero/hero_attacks.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"

static bool HasAimAtAll() { return ItemEffects::HasItem(Abilities::aimAtAll); }

void HeroAttacks::SetBurstPattern(bool single) {
    burstPattern = single ? std::vector{4} : std::vector{0, 1};
    burstCount = single ? 5 : 2;
}

void HeroAttacks::SetRangeBonus(int bonus) {
    const int amount = bonus - std::exchange(rangeBonus, bonus);
    if (amount == 0) return;
    hero.attackRange.baseValue += amount;
    hero.attackRange.Reset();
    const auto ring = hero.gameObject.Find(Parts::range);
    if (!ring) return;
    ring->transform.localScale += Vec3(amount * 0.4f);
    ring->SetActive(hero.attackRange.current < 50);  // else it would lie beyond the board
}

int HeroAttacks::ChooseSkill() {
    int attack = 0;
    if (!burstPattern.empty()) {
        const bool isCritical = hero.stats.ApplyMissAndBonuses(false, hero.CreateDamage()).critMultiplier > 1;
        if (!isCritical) burstCursor = (burstCursor + 1) % burstPattern.size();
        attack = isCritical ? burstCount : burstPattern[burstCursor];
    }
    switch (hero.heroKind) {
        case HeroId::Smith:
            return isReady ? AttackOf(HasAimAtAll() ? Abilities::aimAtAll : Abilities::fanOfBombs, attack) : attack;
        case HeroId::Stargazer: return ChooseForElement(attack);
        case HeroId::Jester: return ChooseForCharge();
        default: return attack;
    }
}

int HeroAttacks::AttackOf(int ability, int usual) const {
    const int* index = attackIndexById.Find(ability);
    return index ? *index : usual;
}

int HeroAttacks::ChooseForElement(int usual) const {
    constexpr std::array abilities = {Abilities::comets, Abilities::shields, Abilities::beams, Abilities::rings};
    if (const int chosen = hero.elements.Chosen(); isReady && chosen >= 0) return AttackOf(abilities.at(chosen), usual);
    const bool isClose =
        ItemEffects::HasItem(Abilities::closeTarget) && hero.targeting.DistanceTo(*hero.currentTarget) <= 8;
    return isClose ? AttackOf(Abilities::closeTarget, usual) : usual;
}

int HeroAttacks::ChooseForCharge() const {
    const bool isFar = hero.targeting.DistanceTo(*hero.currentTarget) > hero.attackRange.current;
    if (!hero.driver->HasJustMoved()) return isFar ? -1 : 1;
    if (isFar) return 5;
    if (!hero.charge.burstActive) return 1;
    return ItemEffects::HasItem(Abilities::secondSpin) ? 4 : ItemEffects::HasItem(Abilities::groundStrike) ? 6 : 2;
}

// The special attack.

// Only while he owns an ability that gives it.
bool HeroAttacks::HasSpecial() const {
    return specialCooldownBase > 0 && (hero.heroKind != HeroId::Stargazer || skillEffects.Count() > 0);
}

void HeroAttacks::UpdateSpecialReadiness() {
    if (hero.heroKind == HeroId::Jester) return;                                     // his gauge has that mark
    if (hero.driver->mode != HeroDriver::Mode::Move) lastAttackTime += DeltaTime();  // only walking counts
    const auto waited = static_cast<float>(GameTime() - lastAttackTime);
    const bool ready = HasSpecial() && !hero.dead && waited > specialCooldownBase;
    if (ready != isReady && (hero.canAttack || !ready)) {
        isReady = ready;
        hero.gameObject.Find(Parts::specialReady)->SetActive(ready);
        if (hero.heroKind == HeroId::Stargazer) hero.elements.ShowReel(ready);
    }
    if (hero.heroKind == HeroId::Smith)
        hero.attackRange.current = isReady && HasAimAtAll() ? 500 : hero.attackRange.baseValue;
    if (HasSpecial()) hero.hpBar->SetTimerFill(waited / specialCooldownBase);
    hero.hpBar->SetTimerVisible(HasSpecial() && !isReady);
}

void HeroAttacks::OnVolleyFired() {
    if (ItemEffects::HasItem(Abilities::sweepingThrow)) hero.retreat.SweepStrike(6, 0.2f);
    if (isReady && ItemEffects::HasItem(Abilities::fanOfBombs)) FanShot(10, -30, 30);
    else ShootOtherTargets(isReady ? 100 : ItemEffects::get_Instance().count3007);
}

void HeroAttacks::FanShot(int count, float fromAngle, float toAngle) {
    lastAttackTime = GameTime();
    const std::size_t variants = ItemEffects::get_Instance().shotVariants.size();
    const float more = ItemEffects::ValueOf(Abilities::fanOfBombs) * (static_cast<float>(variants) - 1);
    const Transform& from = hero.firePoint->transform;
    Random& random = Service<Random>();
    for (int i = 0; i < count; ++i) {
        const Quat rotation = from.Rotation() * FromEuler({0, fromAngle + (toAngle - fromAngle) * i / count, 0});
        const Vec3 aim = from.Position() + rotation * Vec3(0, 0, random.Range(5.0f, 40.0f));
        DamageInfo damage = hero.CreateDamage({.isShot = true}).Scale((more + 1) * 1.2f);
        hero.shooting.FireProjectile({.damage = damage,
                                      .position = from.Position(),
                                      .rotation = rotation,
                                      .aim = aim,
                                      .speed = random.Range(15.0f, 20.0f),
                                      .forceVariant = true});
    }
}

// Draws as many of the others in range as are wanted.
void HeroAttacks::ShootOtherTargets(int count) {
    if (count <= 0) return;
    std::vector<Ref<Unit>> others = hero.targeting.InRange();
    std::erase(others, hero.currentTarget);
    int left = static_cast<int>(others.size()), wanted = std::min(count, left);
    if (wanted <= 0) return;
    const DamageInfo damage = hero.CreateDamage({.isShot = true});
    for (const Ref<Unit>& each : others) {
        if (Service<Random>().Range(0, left--) >= wanted) continue;
        --wanted;
        hero.shooting.FireProjectile({.damage = damage,
                                      .position = hero.firePoint->transform.Position(),
                                      .rotation = hero.firePoint->transform.Rotation(),
                                      .aim = each->transform.Position()});
    }
}
