// What screens ask of a player with 2,000 pieces of gear, in milliseconds.

#include "app/stage.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/tasks.h"

#include <fmt/core.h>

#include <chrono>

static void Measure(const char* what, auto&& call) {
    constexpr int times = 200;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < times; ++i) call();
    const std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
    fmt::print("{:<14}{:.3f}\n", what, spent.count() / times);
}

int main() {
    Stage stage({});
    for (int i = 0; i < 2000; ++i)
        EquipData::OnItemGained(EquipData::CreateItem(static_cast<EquipType>(i % 6 + 1), i % 5 + 1, false, i % 50),
                                false);
    EquipData::EquipBest();
    Measure("totals", [] { EquipData::GetMainTotals(), EquipData::GetAffixTotals(); });
    Measure("best gear", [] { EquipData::HasBetterItem(); });
    Measure("sorted list", [] { EquipData::ListItems({}); });
    Measure("merge groups", [] { EquipData::GetMergeGroups(); });
    Measure("red dot", [] { Tasks::HasClaimable(); });
}
