#include "app/stage.h"
#include "bench/milliseconds.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/tasks.h"

#include <fmt/core.h>

// What screens ask of a player with 2,000 pieces of gear, in milliseconds.

static void Measure(const char* what, auto&& call) {
    constexpr int times = 200;
    const double all = MillisecondsOf([&] {
        for (int i = 0; i < times; ++i) call();
    });
    fmt::print("{:<14}{:.3f}\n", what, all / times);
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
