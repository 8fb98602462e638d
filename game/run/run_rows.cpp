#include "game/run/run_rows.h"

#include <algorithm>

bool RoomConfig::ParseField(const FieldDescriptor& field) {
    if (!field.isRowEnd) return false;
    const auto isSpan = [](const std::vector<int>& each) { return each.size() == 2; };
    const auto place = static_cast<std::size_t>(layout) - 1;
    const bool hasMonsters = place < bossGroups.size() && !bossGroups[place].empty();
    if (isSpan(levelRange) && std::ranges::all_of(endlessRanges, isSpan) && (hasMonsters || !HasFight())) return false;
    chapter = 0;
    ThrowBadData("this room is never drawn, since it lacks its monsters or the numbers under which it may come");
}

LevelStats LevelStats::Get(int level) {
    if (const LevelStats* row = DataTable<LevelStats>::Get(level)) return *row;
    LevelStats stats;
    stats.attack = (level - 1) * 60 + level / 50 * 120 + 500;
    const float steps = static_cast<float>((level - 5) / 10) * 0.3f + 8.5f;
    const float growth = (level * 0.001f + 1) * static_cast<float>(15 * level - 15);
    stats.health = static_cast<std::int64_t>(double{steps} * double{growth} + 1800);
    return stats;
}
