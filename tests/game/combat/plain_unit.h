#pragma once

#include "game/combat/units/unit.h"
#include "tests/test_world.h"

// Neither hero nor monster, and without a figure.
inline Unit& AddPlainUnit(TestWorld& world, int health) {
    Unit& unit = *world.SpawnJson(R"({ "Unit": {}, "SphereCollider": {}, "Rigidbody": {} })").Get<Unit>();
    unit.maxHp = health;
    unit.InitUnit("monster bar");
    unit.SetHp(health);
    return unit;
}
