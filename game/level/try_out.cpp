#include "game/level/try_out.h"
#include "engine/base/clock.h"
#include "engine/scene/prefab.h"
#include "game/combat/hero/player_controller.h"
#include "game/level/names.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"

#include <fmt/format.h>

void TryOut::Awake() { ApplyPrefab(Hero().gameObject, fmt::format(Prefabs::hero, hero)); }

void TryOut::Begin() {
    room.bossGroups = {{monster}};
    LevelController& level = LevelController::get_Instance();
    level.currentRoom = &room;
    level.level = 0;
    level.roomFinished = false;
    GameRoot& root = GameRoot::get_Instance();
    if (root.levelObject) root.levelObject->gameObject.DestroyNow();
    root.levelObject = Spawn(Prefabs::emptyRoom).Get<BoardBuilder>();
    root.levelObject->Setup(room, true);
    Hero().transform.SetPosition(BoardBuilder::CellToWorld({3, BoardBuilder::columns / 2}));
}

void TryOut::Update() {
    rest = LevelController::get_Instance().roomFinished ? rest + DeltaTime() : 0;
    if (rest > 3) Begin();
}
