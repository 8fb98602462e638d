#include "game/combat/hero/hero_elements.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "engine/motion/tweens.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/item_reel.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/shots/lobbed_bomb.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/effects/camera_shake.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/run/game_root.h"
#include "game/run/names.h"

#include <fmt/format.h>

// What he calls, and with which element.

void HeroElements::SetUp() {
    reel = ObjectPool::Spawn(Prefabs::reel, hero.gameObject)->Get<ItemReel>();
    reel->gameObject.SetActive(false);
}

void HeroElements::ShowReel(bool shown) {
    if (shown) reel->Show();
    else reel->gameObject.SetActive(false);
}

int HeroElements::Chosen() const { return hero.attacks.skillEffects.Count() > 0 ? reel->GetSelectedItem() : -1; }

static Vec3 AimPoint(const PlayerController& hero) {
    Random& random = Service<Random>();
    const Vec3 target = hero.HasTarget() ? hero.currentTarget->transform.Position() : hero.targeting.lastTargetPosition;
    return target + Vec3(random.Range(-1.0f, 1.0f), 0, random.Range(-1.0f, 1.0f));
}

void HeroElements::UseElementSkill(int element) {
    if (reel && reel->IsActive()) reel->Collect();
    Call(element);
    if (!ItemEffects::HasItem(Abilities::twinElements)) return;
    Tweens::Start(hero.gameObject).Interval(0.3f).Callback([this, element] {
        if (!hero.dead) Call(element);
    });
}

void HeroElements::Call(int element) {
    constexpr std::array sounds = {Sounds::comet, Sounds::shieldUp, Sounds::lightning, Sounds::poison};
    const HitEffect* known = hero.attacks.skillEffects.Find(element);
    if (!known) return;
    SoundManager::PlaySound(sounds.at(element));
    HitEffect effect = *known;
    effect.caster = hero;
    effect.casterFlag = true;
    if (element == Comet) effect.point = AimPoint(hero);
    if (element == Shield) {
        for (const int each : {Abilities::quickElements, Abilities::twinElements})
            if (ItemEffects::HasItem(each)) effect.value *= ItemEffects::ValueOf(each);
        effect.onBroken = [this, effect] { BreakShield(effect); };
    }
    hero.ApplyEffect(effect);
}

// His shield turns to frost as it breaks.
void HeroElements::BreakShield(const HitEffect& effect) {
    SoundManager::PlaySound(Sounds::frost);
    const DamageInfo damage =
        hero.CreateDamage({.amount = RoundToInt(effect.value * hero.maxHp * 2), .statusId = StatusId::Frost});
    if (effect.level == 2) {
        EffectPlayer::SpawnAndPlay(Prefabs::frostWave, GameUtil::WithY(hero.transform.Position(), 1),
                                   hero.transform.Rotation());
        for (const Ref<Unit>& each : hero.strikes.FindInFan(180, 9)) {
            each->TakeHit(damage);
            each->ApplyStatusHits({StatusId::Frost});
        }
    }
    if (effect.level >= 3) FireFrostRing(damage);
    if (effect.level >= 5)
        Tweens::Start(hero.gameObject).Interval(0.15f).Callback([this, damage] { FireFrostRing(damage); });
}

// How they strike.

static void FireRing(const PlayerController& hero, const std::string& prefab, ShotStart start,
                     const std::function<void(ProjectileBase&)>& tune) {
    constexpr int count = 16;
    start.place = GameUtil::WithY(hero.transform.Position(), hero.firePoint->transform.Position().y);
    for (int i = 0; i < count; ++i) {
        start.rotation = hero.transform.Rotation() * FromEuler({0, static_cast<float>(i * (360 / count)), 0});
        if (const auto shot = Fire(prefab, start)) tune(*shot);
    }
}

void HeroElements::FireFrostRing(const DamageInfo& damage) {
    FireRing(hero, hero.bulletPrefab, {.damage = damage, .speed = 20, .statusIds = {StatusId::Frost}},
             [](ProjectileBase& shot) {
                 shot.gameObject.layer = Layers::heroFreeShot;
                 shot.penetration = 1;
             });
}

void HeroElements::Strike(const HitEffect& effect) {
    if (effect.kind == EffectKind::Comet) CometStrike(effect);
    if (effect.kind == EffectKind::Fan) FanStrike(effect);
    if (effect.kind == EffectKind::Ring) BulletRing(effect);
}

static DamageInfo DamageOf(const HitEffect& effect, StatusId status) {
    return effect.caster->CreateDamage({.isShot = effect.casterFlag, .statusId = status}).Scale(effect.value);
}

// At level 5, the same comes once more, a moment later and a little smaller.
static void Echo(Unit& unit, HitEffect effect) {
    effect.level = 4;
    Tweens::Start(unit.gameObject).Interval(0.15f).Callback([&unit, effect] { unit.ApplyEffect(effect); });
}

void HeroElements::CometStrike(const HitEffect& effect) {
    const auto shot = Fire(fmt::format(Prefabs::comet, std::min(effect.level, 3)),
                           FromTheSky(effect.point, DamageOf(effect, StatusId::Burn)));
    auto* comet = dynamic_cast<LobbedBomb*>(shot.Get());
    if (!comet) return;
    comet->onEnd.Add([comet, level = effect.level] {
        SoundManager::PlaySound(Sounds::blast);
        GameRoot::get_Instance().camera->Shake(0.76f);
        if (level >= 3) comet->Split({.count = 3, .damageFactor = 0.1f});
    });
    if (effect.level >= 2)
        comet->AddExtraBlast({.prefab = Prefabs::firePuddle,
                              .damageFactor = 0.2f * hero.stats.StatusFactor(StatusId::Burn),
                              .duration = 4,
                              .status = StatusId::Burn});
    const auto others = EntityList::get_Instance().Seen();
    if (effect.level < 5 || others.empty()) return;
    HitEffect next = effect;
    next.point = Service<Random>().Pick(others)->transform.Position();
    Echo(hero, next);
}

void HeroElements::FanStrike(const HitEffect& effect) {
    const struct {
        int beams;
        bool stuns;
        float halfAngle, range;
    } levels[] = {{3, false, 10, 20}, {3, true, 10, 20}, {3, true, 10, 30}, {3, true, 10, 30}, {20, true, 60, 45}};
    if (effect.level < 1 || effect.level > 5) return;
    const auto& fan = levels[effect.level - 1];

    std::vector<Ref<GameObject>> beams;
    for (int i = 0; i <= fan.beams; ++i) {
        const auto beam = PooledEffectGroup::Spawn(Prefabs::beam);
        if (!beam) break;
        const float yaw = i * 2 * fan.halfAngle / fan.beams - fan.halfAngle;
        const Vec3 way = FromEuler({0, yaw, 0}) * GameUtil::Forward(hero.transform);
        const Vec3 start = hero.firePoint->transform.Position();
        beam->Get<Line>()->points = {start, start + way * fan.range};
        beams.push_back(beam);
    }
    Tweens::Start(hero.gameObject).Interval(0.3f).OnKill([beams] {
        for (const auto& each : beams)
            if (each) ObjectPool::Recycle(*each);
    });
    for (const Ref<Unit>& unit : hero.strikes.FindInFan(fan.halfAngle + 5, fan.range)) {
        unit->TakeHit(DamageOf(effect, StatusId::Lightning));
        unit->ApplyStatusHits({StatusId::Lightning});
        if (fan.stuns) unit->ApplyEffect({.kind = EffectKind::Stun, .duration = 1});
    }
}

// At level 2 they go through everybody, and from level 3 on they come back.
void HeroElements::BulletRing(const HitEffect& effect) {
    ShotStart start{.damage = DamageOf(effect, StatusId::Poison)};
    if (effect.level >= 1) start.statusIds = {StatusId::Poison};
    FireRing(hero, effect.prefab, start, [level = effect.level](ProjectileBase& shot) {
        shot.gameObject.layer = level >= 2 ? Layers::heroFreeShot : Layers::heroShot;
        shot.penetration = level >= 2;
        if (level < 3) return;
        shot.lifetime = 2;
        Tweens::Start(shot.gameObject).FixedStep().Interval(1).Callback([&shot] { shot.speedFactor = -1; });
    });
    if (effect.level >= 5) Echo(hero, effect);
}
