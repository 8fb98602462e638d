#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/monster_steps.h"
#include "game/combat/monsters/shot_pattern.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/action_text.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/names.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"
#include "game/core/sound_manager.h"
#include "game/run/board_builder.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>

// One shot.

float Monster::ShotSpeed() const {
    return bulletSpeed * (1 - ItemEffects::OwnedValue(Abilities::slowShots)) *
           (1 - PlayerSkillSet::OwnedFactor(Skills::slowShots));
}

void Monster::TuneShot(ProjectileBase& bullet) const {
    bullet.maxBounces = bounceCount;
    bullet.endOnExpire = finishOnExpire;
    bullet.homing = shot.homing;
    bullet.split = shot.split;
    if (shot.lifetime > 0) bullet.lifetime = shot.lifetime;
    if (shot.finish.empty()) return;
    bullet.onEnd.Add([&bullet, action = shot.finish, text = shot.finishArgument] { CallAction(bullet, action, text); });
}

Ref<ProjectileBase> Monster::Shoot(const std::string& prefab, const Aim& aim) {
    if (dead) return nullptr;
    ShotStart start{.place = aim.place,
                    .rotation = aim.rotation,
                    .damage = DamageOf(*this, HitKind::Shot),
                    .speed = ShotSpeed(),
                    .target = aim.target,
                    .randomSpeed = aim.randomSpeed};
    if (!aim.target && HasLivingTarget()) start.target = GetHero()->transform.Position();
    const auto bullet = Fire(prefab, start);
    if (!bullet) return nullptr;
    TuneShot(*bullet);
    if (std::exchange(lastShotTime, GameTime()) < GameTime())  // a fan sounds once
        SoundManager::PlaySoundAt(fmt::format(Sounds::monsterShot, prefab), aim.place);
    return bullet;
}

void SetBulletPrefab(Monster& monster, const std::string& prefab) { monster.bulletPrefab = prefab; }

void SetBulletSpeed(Monster& monster, float speed) { monster.bulletSpeed = speed; }
void SetBounceCount(Monster& monster, int count) { monster.bounceCount = count; }
void SetShotLifetime(Monster& monster, float seconds) { monster.shot.lifetime = seconds; }
void SetShotFinishOnExpire(Monster& monster, bool expires) { monster.finishOnExpire = expires; }

void SetShotHoming(Monster& monster) {
    if (monster.GetHero()) monster.shot.homing = {true, monster.GetHero()->gameObject};
}

static void SetFinish(Monster& monster, const std::string& action, const std::string& argument) {
    monster.shot.finish = action;
    monster.shot.finishArgument = argument;
}
void SetShotFinishA(Monster& monster, const std::string& zone) { SetFinish(monster, "SpawnGroundEffect", zone); }
void SetShotFinishB(Monster& monster, const std::string& zone) { SetFinish(monster, "SpawnBlast", zone); }

void SetSplitPlan(Monster& monster, Repeats count, float damageFactor, int generations, float delay) {
    monster.shot.split = {true, count, damageFactor, generations, delay};
}

void ClearShotFinish(Monster& monster) { SetFinish(monster, "", ""); }
void ClearHitEffect(Monster& monster) { monster.shot.effect = {}; }
void ClearShotHoming(Monster& monster) { monster.shot.homing = {}; }
void ResetShotLifetime(Monster& monster) { monster.shot.lifetime = -1; }
void ClearSplitPlan(Monster& monster) { monster.shot.split = {}; }

static Ref<ProjectileBase> ShootAnywhere(Monster& monster, bool randomSpeed, float slowest, float fastest) {
    Monster::Aim aim = AimOf(monster, Service<Random>().Range(-45.0f, 45.0f));
    aim.randomSpeed = randomSpeed;
    const auto bullet = monster.Shoot(monster.bulletPrefab, aim);
    if (bullet && fastest > 0) bullet->speedFactor = Service<Random>().Range(slowest, fastest);
    return bullet;
}

void ScatterShot(Monster& monster, Repeats count, bool randomSpeed, float slowest, float fastest) {
    for (int i = 0; i < count; ++i) ShootAnywhere(monster, randomSpeed, slowest, fastest);
}

void ScatterSpawn(Monster& monster, Repeats count, int, float slowest, float fastest) {
    for (int i = 0; i < count; ++i)
        if (const auto bullet = ShootAnywhere(monster, false, slowest, fastest)) SpawnSideBurst(*bullet, i);
}

void FanShot(Monster& monster, const std::vector<float>& angles) {
    for (const float angle : angles) monster.Shoot(monster.bulletPrefab, AimOf(monster, angle));
}

void ShootAtHero(Monster& monster, Repeats count) {
    for (int i = 0; i < count; ++i) {
        Monster::Aim aim = AimOf(monster, 0, 1);
        if (i > 0) aim.target = monster.PickMovePoint(MonsterClass::Flyer);
        monster.Shoot(monster.bulletPrefab, aim);
    }
}

void ShootRingPattern(Monster& monster, int directions) {
    ItemEffects::FirePattern({.prefab = monster.bulletPrefab,
                              .directions = directions,
                              .damage = DamageOf(monster, HitKind::Shot),
                              .bounces = monster.bounceCount,
                              .middle = monster.firePoint->transform.Position()});
    SoundManager::PlaySoundAt(fmt::format(Sounds::monsterShot, monster.bulletPrefab), monster.transform.Position());
}

void BurstShot(Monster& monster, Repeats count, float interval, float spread, float step, bool randomSpeed, bool ends) {
    Monster::Aim first = AimOf(monster, 0, 1);
    first.randomSpeed = randomSpeed;
    monster.Shoot(monster.bulletPrefab, first);
    monster.attack.Reset();
    Timeline& burst = Tweens::Start(monster.gameObject);
    for (int i = 1; i < count; ++i) {
        const float yaw = step == -1 ? Service<Random>().Range(-spread, spread) : step * i;
        burst.Interval(interval).Callback([&monster, rotation = AimOf(monster, yaw).rotation] {
            monster.Shoot(monster.bulletPrefab, {AimOf(monster, 0, 1).place, rotation});
        });
    }
    if (ends) burst.OnKill(EndAfter(monster));
}

void FireFromMuzzle(Monster& monster, const std::string& prefab, bool anywhere, float ahead, float right, float yaw) {
    Monster::Aim aim = AimOf(monster, yaw, ahead, right);
    if (anywhere) aim.target = BoardBuilder::CellToWorld(BoardBuilder::get_Instance().RandomFreeCell());
    monster.Shoot(prefab, aim);
}

void FireAtHeroAngle(Monster& monster, const std::string& prefab, float ahead, float right) {
    if (!monster.GetHero()) return;
    const Vec3 way = GameUtil::Direction(monster.GetHero()->transform.Position() - monster.transform.Position());
    const float cosine = std::clamp(glm::dot(way, GameUtil::Forward(monster.transform)), -1.0f, 1.0f);
    FireFromMuzzle(monster, prefab, false, ahead, right, glm::degrees(std::acos(cosine)));
}

void FireTimedVolley(Monster& monster, const std::string& prefab, bool anywhere, Repeats count, float ahead,
                     float right, float seconds, float spread) {
    Timeline& volley = Tweens::Start(monster.gameObject);
    for (int i = 0; i < count; ++i)
        volley.Interval(seconds / static_cast<float>(count)).Callback([=, &monster] {
            FireFromMuzzle(monster, prefab, anywhere, ahead, right, Service<Random>().Range(-spread, spread));
        });
}

// Volleys.

void Monster::FireVolley() {
    if (dead) return;
    lastActionTime = GameTime();
    for (const auto& [yaw, offset] : volley.Shots()) {
        Aim aim = AimOf(*this, yaw);
        aim.place += transform.Rotation() * offset;
        Shoot(bulletPrefab, aim);
    }
}

void FireVolleyCode(Monster& monster, const std::string& code) {
    Volley& volley = monster.volley;
    int* const counts[] = {&volley.forwardShots, &volley.forwardFanPairs, &volley.sideShotPairs,
                           &volley.backFanPairs, &volley.backShots,       &volley.lines};
    for (std::size_t i = 0; i < std::min(code.size(), std::size(counts)); ++i)
        *counts[i] = Value(code.substr(i, 1)).As<int>();
    monster.FireVolley();
    Timeline& others = Tweens::Start(monster.gameObject);
    for (int i = 1; i < volley.lines; ++i) others.Interval(0.3f).Callback([&monster] { monster.FireVolley(); });
}

// Things that it puts down before itself.

void SpawnProjectileAtMuzzle(Monster& monster, const std::string& prefab, float yaw) {
    const auto shot = Fire(prefab, {.place = monster.firePoint->transform.Position(),
                                    .rotation = monster.transform.Rotation() * FromEuler({0, yaw, 0}),
                                    .damage = monster.CreateDamage()});
    if (shot) shot->transform.localPosition.y = ObjectPool::HeightOf(prefab);
}

void SpawnZoneAtMuzzle(Monster& monster, const std::string& prefab, float yaw) {
    DamageZone::Leave(prefab, monster.CreateDamage(), monster.firePoint->transform.Position(),
                      monster.transform.Rotation() * FromEuler({0, yaw, 0}));
}

void RollRepeats(Monster& monster, int least, int most) {
    int& count = monster.skill.repeatTarget;
    if (count == 0) count = Service<Random>().Range(least, most + 1);
}
