#include "game/level/fall_zone.h"
#include "engine/base/rounding.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

void FallZone::OnTriggerEnter(Collider& other) {
    if (other.gameObject.tag != Tags::hero) return;
    Hero().TakeHit({.amount = RoundToInt(0.3f * Hero().maxHp)});
    LevelController::get_Instance().ReleaseColliders();
}
