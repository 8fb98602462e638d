#include "game/level/try_out.h"
#include "engine/base/clock.h"
#include "engine/scene/prefab.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/shots/projectile_base.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/level/names.h"
#include "game/run/level_controller.h"

#include <fmt/format.h>

void TryOut::Awake() {
    ApplyPrefab(Hero().gameObject, fmt::format(Prefabs::hero, hero));
    EventBus::Listen(this, Events::heroDied, [] { Hero().Revive(); });
}

void TryOut::Start() {
    for (const int each : abilities) ItemEffects::Apply(each);
    Begin();
}

void TryOut::Begin() {
    room.map = map;
    room.bossGroups = {{monster}};
    LevelController& level = LevelController::get_Instance();
    level.currentRoom = &room;
    level.level = 1;
    level.EnterRoom(true);
}

void TryOut::Launch(const std::string& shot) {
    const Transform& muzzle = Hero().firePoint->transform;
    Fire(shot, {.place = muzzle.Position(), .rotation = muzzle.Rotation(), .damage = Hero().CreateDamage()});
}

void TryOut::Update() {
    rest = LevelController::get_Instance().roomFinished ? rest + DeltaTime() : 0;
    if (rest > 3) Begin();
}
