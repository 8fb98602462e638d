#include "game/data/program/app_config.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/run_rows.h"

void RegisterRun(Types& types) {
    types.Add<RunState>()
        .Saved<&RunState::mode, &RunState::chapterId, &RunState::level, &RunState::roomId, &RunState::roomFinished>()
        .Saved<&RunState::offers, &RunState::visitedRooms, &RunState::recentBosses, &RunState::chapterSequence>()
        .Saved<&RunState::runValue, &RunState::itemDropCount, &RunState::equipDropCount>();
    types.Add<BoardBuilder>()
        .Fields<&BoardBuilder::map, &BoardBuilder::layouts, &BoardBuilder::obstacles, &BoardBuilder::themeObstacles>();
    types.Add<RoomConfig>()
        .Fields<&RoomConfig::chapter, &RoomConfig::kind, &RoomConfig::prefabNumber>()
        .Fields<&RoomConfig::layout, &RoomConfig::bossGroups>();
    types.Add<ModifierRow>().Fields<&ModifierRow::minLevel, &ModifierRow::kind, &ModifierRow::value>();
    types.Add<ChallengeRow>().Fields<&ChallengeRow::health, &ChallengeRow::attack>();
    types.Add<LevelStats>().Fields<&LevelStats::attack, &LevelStats::health>();
}

void StartRun(Services& services) {
    services.Add<GameRoot>().debugMode = AppConfigJson::Get("debugMode").ToBool();
    services.Start(&LevelController::SetUp);
}
