#pragma once

#include "engine/motion/tweens.h"
#include "game/combat/monsters/monster.h"

// For actions that go on for a while. Death and control effects end them, since they belong to the monster's object.

template <class Step>
Timeline& EachStep(Monster& monster, float seconds, Step step) {  // fixed ones
    return Tweens::Start(monster.gameObject).FixedStep().Interval(seconds).OnUpdate(step);
}

// No push disturbs it until that ends.
Timeline& WithoutPushes(Monster& monster, Timeline& action);

// For OnKill: lets the skill end with the action, unless the monster itself has come to its end.
inline auto EndAfter(Monster& monster) {
    return [self = Ref(monster)] {
        if (self && !self->dead) self->EndAction();
    };
}

inline DamageInfo DamageOf(Monster& monster, HitKind kind) {
    DamageInfo damage = monster.CreateDamage();
    damage.SetKind(kind);
    return damage;
}

void Push(Unit& unit, Vec3 velocity);       // for one step
void Drive(Monster& monster, float speed);  // for one step, wherever it looks

// Where its muzzle points, turned by an angle; `ahead` units before it and so many to its right.
Monster::Aim AimOf(const Monster& monster, float yaw = 0, float ahead = 0, float right = 0);

// Whoever of the hero's side is that near, as so many rays all round find him.
std::vector<Ref<Unit>> FoesAround(const Monster& monster, float reach, int rays = 270);
