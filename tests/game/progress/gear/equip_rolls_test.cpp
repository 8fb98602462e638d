#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "tests/test_world.h"

#include <algorithm>

TEST(Materials, BelongToTheirSlots) {
    TestWorld world;
    const struct {
        int slot, item;
        const char* picture;
    } cases[] = {
        {0, ItemIds::None, "icons/uncertainty"},    {1, ItemIds::LampOil, "figures/materials/1"},
        {4, ItemIds::Felt, "figures/materials/4"},  {5, ItemIds::Plank, "figures/materials/9"},
        {6, ItemIds::Lace, "figures/materials/10"}, {7, ItemIds::None, "icons/uncertainty"},
    };
    for (const auto& each : cases) {
        const auto slot = static_cast<EquipSlot>(each.slot);
        EXPECT_EQ(EquipData::GetMaterialIconPath(slot), each.picture);
        EquipData::GrantMaterial(slot, 3, false);
        EXPECT_EQ(GameDataManager::GetItemCount(each.item), each.item == ItemIds::None ? 0 : 3) << each.slot;
    }
}

TEST(Qualities, StandOutStepByStep) {
    const int steps[] = {-1, -1, 0, 0, 1, 2, -1};
    for (int quality = 0; quality < 7; ++quality) EXPECT_EQ(EquipData::LookupStep(quality), steps[quality]) << quality;
}

TEST(PickEquip, TakesOnlyWhatFits) {
    TestWorld world;
    const Rewards second = EquipData::SetChestTier(2, 1);
    EXPECT_EQ(EquipData::ListEquip(second, {.tierLevel = 10}).size(), second.size());
    EXPECT_TRUE(EquipData::ListEquip(DataTable<ChestRow>::Need(1).paidRewards, {.tierLevel = 10}).empty())
        << "the table itself has changed";
    std::array<int, 4> qualities{};
    for (int i = 0; i < 900; ++i) {
        const auto drawn =
            EquipData::PickEquip(second, {.slot = EquipSlot::Coat, .quality = EquipData::RollQuality(1, 3)});
        ASSERT_TRUE(drawn.id / 100 == 1 && drawn.id % 10 == 4) << drawn.id;
        ++qualities[drawn.id / 10 % 10 + 1];
    }
    EXPECT_NEAR(qualities[1], 500, 60);
    EXPECT_NEAR(qualities[2], 300, 60);
    EXPECT_NEAR(qualities[3], 100, 60);
    EXPECT_THROW(EquipData::PickEquip(second, {.quality = 5}), std::logic_error);

    EXPECT_EQ(EquipData::FindItemIdByRowId(14), -1);
    const EquipItem& coat = EquipData::OnItemGained(EquipData::CreateItem(EquipType::Health, 2, true, 0), false);
    EXPECT_EQ(EquipData::FindItemIdByRowId(coat.data->id), coat.id);
}
