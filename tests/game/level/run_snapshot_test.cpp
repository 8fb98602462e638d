#include "game/combat/run/item_effects.h"
#include "game/data/player/game_progress.h"
#include "game/run/level_controller.h"
#include "tests/test_world.h"

// What a continued run draws again is not in its save.
TEST(RunSnapshot, LeavesOutWhatIsDrawnAgain) {
    TestWorld world;
    LevelController& run = LevelController::get_Instance();
    run.visitedRooms = run.recentBosses = run.chapterSequence = {1, 2, 3};
    run.roomsPerChapter = 20;
    ItemEffects::get_Instance().ownedIds = {7};
    ItemEffects::get_Instance().counts[7] = {.count = 1, .floatAmount = 0.5f};
    const struct {
        int level;
        bool cleared;
        std::vector<int> rooms, bosses, chapters;
    } cases[] = {
        {20, false, {1}, {1, 2}, {1, 2, 3}},
        {21, false, {1}, {1, 2, 3}, {1, 2}},
        {21, true, {1, 2}, {1, 2, 3}, {1, 2, 3}},
    };
    for (const auto& each : cases) {
        run.level = each.level;
        run.roomCleared = each.cleared;
        GameProgress::SaveLevelState();
        GameProgress& saved = Service<GameProgress>();
        saved.Reload();
        EXPECT_EQ(saved.visitedRooms.value, each.rooms) << each.level;
        EXPECT_EQ(saved.recentBosses.value, each.bosses) << each.level;
        EXPECT_EQ(saved.chapterSequence.value, each.chapters) << each.level;
        EXPECT_EQ(saved.ownedItems.value, std::vector{7});
        EXPECT_EQ(saved.itemCounts.value[7].floatAmount, 0.5f);
    }
}
