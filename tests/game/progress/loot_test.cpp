#include "game/data/tables/level_row.h"
#include "game/progress/gear/equip_data.h"
#include "tests/test_world.h"

#include <fmt/ranges.h>

#include <numeric>

// A player for four weeks, with five runs a day and five days for each chapter. He wears what will be the stronger piece
// once both are raised to the same level. Whoever changes gear, drops or chapters sees here what it does to him.
TEST(Loot, IsWornForAMonth) {
    TestWorld world;
    constexpr int players = 100, days = 28, runsADay = 5, daysForAChapter = 5;
    constexpr int monstersAtFirst = 30, monstersLater = 120;  // in a run
    std::array<float, 4> changes{};                           // a week, without the first piece of each slot
    for (int i = 0; i < players; ++i) {
        std::array<int, slotCount + 1> worn{};  // base values
        for (int day = 0; day < days; ++day) {
            const int chapter = day / daysForAChapter + 1;
            const LevelRow& row = *DataTable<LevelRow>::Get(chapter);
            for (int run = 0; run < runsADay; ++run) {
                int finds = 0;
                for (int monster = 0; monster < (day == 0 ? monstersAtFirst : monstersLater); ++monster)
                    finds += Service<Random>().Chance(row.itemDropChance);
                for (finds = std::min(finds, ForMode(row.capsKind5, GameMode::Adventure)); finds > 0; --finds) {
                    const EquipSpec find = EquipData::RollEquipDrop(chapter, GameMode::Adventure);
                    const int id = 10 * find.level + 10 * (find.quality - 1) + find.type;
                    const int value = DataTable<EquipRow>::Get(id)->baseValue;
                    if (value <= worn[find.type]) continue;
                    if (worn[find.type] > 0) changes[day / 7] += 1.0f / players;
                    worn[find.type] = value;
                }
            }
        }
    }
    const float mean = std::accumulate(changes.begin(), changes.end(), 0.0f) / changes.size();
    const std::string weeks = fmt::format("changes in each week: {:.1f}", fmt::join(changes, ", "));
    EXPECT_TRUE(mean >= 8 && mean <= 10) << weeks;
    EXPECT_GE(*std::ranges::min_element(changes), 6) << weeks;
}
