#include "game/data/program/app_config.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/run_rows.h"

void RegisterRun(Types& types) {
    types.Add<LevelDrop>()
        .Saved<&LevelDrop::weight, &LevelDrop::kind, &LevelDrop::id, &LevelDrop::count, &LevelDrop::amount>();
    types.Add<RunState>()
        .Saved<&RunState::mode, &RunState::chapterId, &RunState::isIntroduction, &RunState::level, &RunState::roomId>()
        .Saved<&RunState::roomFinished, &RunState::offers, &RunState::offerLevel, &RunState::visitedRooms>()
        .Saved<&RunState::recentBosses, &RunState::chapterSequence, &RunState::difficultyTier>()
        .Saved<&RunState::forcedNextRoom, &RunState::waiting, &RunState::met, &RunState::eventId>()
        .Saved<&RunState::goods, &RunState::picked>()
        .Saved<&RunState::hadCharms, &RunState::hadTeapot, &RunState::lastFinishedLevel, &RunState::pendingJumpLevel>()
        .Saved<&RunState::skillChoices>()
        .Saved<&RunState::runValue, &RunState::itemDropCount, &RunState::equipDropCount>();
    types.Add<BoardBuilder>()
        .Fields<&BoardBuilder::map, &BoardBuilder::layouts, &BoardBuilder::obstacles, &BoardBuilder::themeObstacles>()
        .Fields<&BoardBuilder::traps, &BoardBuilder::ambientEffects>();
    types.Add<WeightedId>().Fields<&WeightedId::weight, &WeightedId::id>();
    types.Add<RoomConfig>()
        .Fields<&RoomConfig::chapter, &RoomConfig::kind, &RoomConfig::levelRange, &RoomConfig::endlessRanges>()
        .Fields<&RoomConfig::flags, &RoomConfig::tier, &RoomConfig::map, &RoomConfig::mirrored, &RoomConfig::layout>()
        .Fields<&RoomConfig::bossGroups, &RoomConfig::health, &RoomConfig::showFloorDecor, &RoomConfig::entries>()
        .Fields<&RoomConfig::withholdsLeap, &RoomConfig::showsAimLine>();
    types.Add<ModifierRow>()
        .Fields<&ModifierRow::minLevel, &ModifierRow::kind, &ModifierRow::value>()
        .Fields<&ModifierRow::uselessAbilities, &ModifierRow::uselessSkills>();
    types.Add<ChallengeRow>().Fields<&ChallengeRow::health, &ChallengeRow::attack>();
    types.Add<LevelStats>().Fields<&LevelStats::attack, &LevelStats::health>();
}

void StartRun(Services& services) {
    services.Add<GameRoot>().debugMode = AppConfigJson::Get("debugMode").ToBool();
    services.Start(&LevelController::SetUp);
}
