#include "game/progress/gear/equip_purchases.h"
#include "game/data/program/app_config.h"
#include "game/progress/game_data_manager.h"
#include "tests/test_world.h"

namespace {
class GearPurchases : public testing::Test {
protected:
    EquipItem& Gain(int quality, int level = 1) {
        EquipItem& item = EquipData::OnItemGained(EquipData::CreateItem(EquipType::Attack, quality, false, 0), true);
        item.SetLevel(level);
        item.Save();
        return item;
    }
    void SetTierPrice(const std::string& price) {
        Service<AppConfigJson>().root = JsonUtil::Parse(fmt::format(R"({{"settings": {{"tierPrice": "{}"}}}})", price));
    }

    TestWorld world;
};
}

TEST_F(GearPurchases, ATierUpLeavesThePieceWhatItWas) {
    EquipItem& item = Gain(bestQuality, 12);
    item.stars = 2;
    item.rerollCount = 5;
    EquipData::Equip(item, true);
    EquipData::SetLocked(item, true);
    const int id = item.id, value = item.value, affix = item.affixes[1].rowId;
    SetTierPrice("300|200");
    EXPECT_EQ(GetTierPrice(item).full, 900);
    GameDataManager::AddGems(599, false);
    EXPECT_EQ(BuyTier(item), Purchase::NoGems);
    GameDataManager::AddGems(1, false);
    EXPECT_EQ(BuyTier(item), Purchase::Done);

    world.Restart();
    const EquipItem& raised = *EquipData::GetWorn(EquipSlot::Lantern);
    EXPECT_EQ(raised.id, id);
    EXPECT_EQ(raised.data->tierLevel, 10);
    EXPECT_GT(raised.value, value);
    EXPECT_TRUE(raised.locked);
    EXPECT_EQ(std::tuple(raised.level, raised.stars, raised.rerollCount, raised.affixes[1].rowId),
              std::tuple(12, 2, 5, affix));
    EXPECT_EQ(GameDataManager::GetGems(), 0);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::GemDraws), 1);
}

TEST_F(GearPurchases, OnlyTheBestRisesATierAndNotBeyondTheTop) {
    GameDataManager::AddGems(10'000, false);
    EXPECT_EQ(BuyTier(Gain(bestQuality - 1)), Purchase::NotPossible);
    EquipItem& item = Gain(bestQuality);
    for (const char* price : {"", "x|200", "-5|-5", "100|200|300"}) {
        SetTierPrice(price);
        EXPECT_EQ(GetTierPrice(item).now, 400) << price;
    }
    for (int tier = 10; tier <= topTierLevel; tier += 10) EXPECT_EQ(BuyTier(item), Purchase::Done);
    EXPECT_EQ(BuyTier(item), Purchase::AtLimit);
    EXPECT_EQ(GameDataManager::GetGems(), 10'000 - 4 * 400);
}

TEST_F(GearPurchases, TheBestOfAGroupLivesOn) {
    EquipData::Items pieces = {Gain(3, 2), Gain(3), Gain(3, 4), Gain(3)};
    EXPECT_EQ(EquipData::GetMergeGroups().at(0).at(0), pieces[2]);
    pieces.push_back(Gain(3));
    EquipData::Equip(*pieces[4], true);
    EXPECT_EQ(EquipData::GetMergeGroups().size(), 1);
    EXPECT_EQ(EquipData::GetMergeGroups()[0][0], pieces[4]);
    EquipData::SetLocked(*pieces[0], true);
    EXPECT_EQ(EquipData::GetMergeCounts(), (std::map<const EquipRow*, int>{{pieces[0]->data, 4}}));

    const Merged merged = MergeSets(EquipData::GetMergeGroups());
    const UpgradeCostRow paid = EquipData::GetCumulativeCost(4);
    ASSERT_EQ(merged.refunds.size(), 2);
    EXPECT_EQ(merged.refunds[0].count, static_cast<int>(paid.materials * 0.9));
    EXPECT_EQ(merged.refunds[1].count, static_cast<int>(paid.coins * 0.8));
    EXPECT_EQ(merged.made.at(0)->level, 1);

    const EquipData::Items byHand = {Gain(1), Gain(1, 3), Gain(1)};  // in any order
    EquipData::Equip(*byHand[2], true);
    EXPECT_TRUE(MergeSets({byHand}).made.at(0)->equipped);
}
