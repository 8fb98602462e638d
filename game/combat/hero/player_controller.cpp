#include "game/combat/hero/player_controller.h"
#include "game/combat/names.h"
#include "game/run/game_root.h"

PlayerController& Hero() { return *GameRoot::get_Instance().hero; }

void PlayerController::Awake() {
    Unit::Awake();
    GameRoot::get_Instance().hero = this;
}

void PlayerController::Start() {
    InitUnit(Prefabs::heroBar);
    SetHp(maxHp);
}
