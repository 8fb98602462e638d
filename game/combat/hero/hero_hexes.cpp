#include "game/combat/hero/hero_hexes.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/run/names.h"

#include <fmt/format.h>
#include <glm/common.hpp>

void HeroHexes::RefreshElementStrikes() {
    static constexpr std::pair<int, StatusId> givers[] = {
        {5001, StatusId::Burn}, {5002, StatusId::Frost}, {5004, StatusId::Poison}, {5003, StatusId::Lightning}};
    if (!ItemEffects::HasItem(Abilities::elementStrikes)) return;
    for (const auto& [ability, element] : givers)
        if (ItemEffects::HasItem(ability)) pendingStrikes.push_back(element);
}

void HeroHexes::Step() {
    constexpr float strikeInterval = 0.3f, drainInterval = 0.5f;  // seconds
    if (hero.dead) return;
    if (ItemEffects::HasItem(Abilities::lifeDrain) && GameTime() - lastDrainTime >= drainInterval) {
        lastDrainTime = GameTime();
        DrainLife();
    }
    if (ItemEffects::HasItem(Abilities::deepBreath)) TakeBreath();
    if (pendingStrikes.empty() || GameTime() - lastStrikeTime < strikeInterval) return;
    lastStrikeTime = GameTime();
    const auto monsters = EntityList::get_Instance().Seen();
    if (monsters.empty()) return pendingStrikes.clear();
    ElementStrike(pendingStrikes.front(), Service<Random>().Pick(monsters)->transform.Position());
    pendingStrikes.erase(pendingStrikes.begin());
}

// The more often he has the ability, the sooner it comes again.
void HeroHexes::TakeBreath() {
    const int count = ItemEffects::get_Instance().counts.Find(Abilities::deepBreath)->count;
    if (GameTime() - lastBreathTime < 14 - 2 * count) return;
    lastBreathTime = GameTime();
    hero.ApplyEffect({.kind = EffectKind::Invulnerable, .duration = 2});
}

void HeroHexes::ElementStrike(StatusId element, Vec3 place) {
    hero.orbs.SendAway(0.5f);
    EffectPlayer::SpawnAndPlay(fmt::format(Prefabs::elementStrike, MemberName(element)), place);
    const DamageInfo damage = hero.CreateDamage().Scale(ItemEffects::ValueOf(Abilities::elementStrikes));
    Tweens::Start(hero.gameObject).Interval(0.4f).Callback([=] {
        for (const Ref<Collider>& each : Physics::Overlap(place, 2.5f, LayerMask(Layers::walker, Layers::flyer)))
            if (const auto unit = each->gameObject.Get<Unit>()) {
                unit->TakeHit(damage);
                unit->ApplyStatusHits({element});
            }
    });
}

// A little from everybody around. It flies to him, and heals him when it is there.
void HeroHexes::DrainLife() {
    constexpr float seconds = 1;
    const int strength = DataTable<AbilityRow>::Need(Abilities::lifeDrain).intValue;
    int sum = 0;
    for (const Ref<Unit>& each : hero.strikes.FindInFan(180, hero.attackRange.current)) {
        const int amount = RoundToInt(Service<Random>().Range(0.8f, 1.2f) * strength);
        sum += amount;
        each->TakeHit({.amount = amount, .source = hero, .showHitReaction = false, .ignoreHitCooldown = true});
        const auto drop =
            PooledEffectGroup::Spawn(Prefabs::drainedLife, GameUtil::WithY(each->transform.Position(), 1));
        if (!drop) continue;
        const auto fly = [this, drop] {
            const Vec3 goal = GameUtil::WithY(hero.transform.Position(), 1);
            drop->transform.SetPosition(glm::mix(drop->transform.Position(), goal, 0.1f));
        };
        Tweens::Start(drop).FixedStep().Interval(seconds).OnUpdate(fly).Callback(
            [drop] { ObjectPool::Recycle(*drop); });
    }
    if (sum > 0)
        Tweens::Start(hero.gameObject).Interval(seconds).Callback([this, sum] {
            hero.Heal(sum, Unit::Healing::Unseen);
        });
}
