/*
 * Moves a monster for one step, aims from its muzzle and finds foes around it, for actions that do
 * so again and again. Drive goes through Push, so both end in the unit's own Slide.
 */
#include "game/combat/monsters/monster_steps.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/core/geometry.h"
#include "game/core/rays.h"
#include "game/run/names.h"

#include <fmt/format.h>

void Read(const Value& from, Repeats& to, const Place&) {
    constexpr int most = 200;
    const int count = from.As<int>();
    // Only the upper end is checked: 200 passes, 201 throws.
    if (count > most) ThrowBadData(fmt::format("{} is more than {} times", count, most));
    to.count = count;
}

Timeline& WithoutPushes(Monster& monster, Timeline& action) {
    // The exchange runs while the callback is being built, so the monster is immune at once. The
    // kill puts back the value from before, so one that was immune already stays so.
    return action.OnKill([&monster, before = std::exchange(monster.pushImmune, true)] { monster.pushImmune = before; });
}

void Push(Unit& unit, Vec3 velocity) { unit.Slide(velocity * DeltaTime()); }

void Drive(Monster& monster, float speed) { Push(monster, GameUtil::Forward(monster.transform) * speed); }

std::vector<Ref<Unit>> FoesAround(const Monster& monster, float reach, int rays) {
    return Unit::FindOnRays({.origin = GameUtil::WithY(monster.transform.Position(), 1),
                             .rotation = monster.transform.Rotation(),
                             .count = rays,
                             .length = reach,
                             .mask = LayerMask(Layers::hero)});
}

Monster::Aim AimOf(const Monster& monster, float yaw, float ahead, float right) {
    const Transform& muzzle = monster.firePoint->transform;
    // The shift follows the muzzle's own axes, not the turned ones: with yaw 90 and ahead 1 a shot
    // starts one unit before the muzzle and flies off sideways.
    return {.place = muzzle.Position() + GameUtil::Forward(muzzle) * ahead + GameUtil::Right(muzzle) * right,
            .rotation = muzzle.Rotation() * FromEuler({0, yaw, 0})};
}
