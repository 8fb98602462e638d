#include "game/progress/gear/equip_purchases.h"
#include "game/data/program/app_config.h"
#include "game/progress/day_counter_keys.h"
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

TEST_F(GearPurchases, EachLevelMergeAndTierAddsSomething) {
    const auto value = [](const EquipRow& row, int level) {
        const auto piece = EquipData::CreateItem(row.type, row.quality, true, row.tierLevel);
        piece->SetLevel(level);
        return piece->value;
    };
    for (const auto& [id, row] : DataTable<EquipRow>::get_Rows())
        for (int level = 1; level <= EquipItem::highestLevel; ++level) {
            const int now = value(row, level);
            EXPECT_GT(value(row, level + 1), now) << id << " at level " << level;
            const EquipRow* next =
                row.quality < bestQuality ? DataTable<EquipRow>::Get(id + 10) : EquipData::GetNextTier(row);
            if (next) {
                EXPECT_GT(value(*next, level), now) << id;
            }
        }
}

TEST_F(GearPurchases, ADieNeverBringsTheSameAgain) {
    EquipItem& item = Gain(3);
    for (int i = 0; i < 2000; ++i) {
        const EquipAffix before = item.affixes.at(0);
        EquipData::RerollAffix(item, 0);
        const EquipAffix& now = item.affixes[0];
        ASSERT_NE(std::tuple(now.Row().stat, now.value, now.ratio),
                  std::tuple(before.Row().stat, before.value, before.ratio));
    }
}

TEST_F(GearPurchases, TheBestOfAGroupLivesOnTheLeastFeedThem) {
    const EquipData::Items pieces = {Gain(3, 15), Gain(3), Gain(3, 25), Gain(3), Gain(3, 20)};
    using Groups = std::vector<EquipData::Items>;
    EXPECT_EQ(EquipData::GetMergeGroups(), (Groups{{pieces[2], pieces[1], pieces[3]}}));
    pieces[1]->rerollCount = 90;
    pieces[1]->Save();
    EXPECT_EQ(EquipData::GetMergeGroups(), (Groups{{pieces[1], pieces[0], pieces[3]}}));
    EquipData::Equip(*pieces[3], true);
    EquipItem& sixth = Gain(3, 2);
    EXPECT_EQ(EquipData::GetMergeGroups(), (Groups{{pieces[1], pieces[0], sixth}, {pieces[3], pieces[2], pieces[4]}}));
}

TEST_F(GearPurchases, AMergeKeepsTheFirstAndPaysTheLevelsOfTheOthers) {
    const EquipData::Items three = {Gain(3), Gain(3, 4), Gain(3)}, locked = {Gain(3)};
    EquipData::SetLocked(*locked[0], true);
    EXPECT_EQ(EquipData::GetMergeCounts(), (std::map<const EquipRow*, int>{{three[0]->data, 3}}));
    three[0]->rerollCount = 90;
    const int affix = three[0]->affixes.at(0).rowId;
    EquipData::Equip(*three[2], true);

    const Merged merged = MergeSets({three});
    const UpgradeCostRow paid = EquipData::GetCumulativeCost(4);
    ASSERT_EQ(merged.refunds.size(), 2);
    EXPECT_EQ(merged.refunds[0].count, static_cast<int>(paid.materials * 0.9));
    EXPECT_EQ(merged.refunds[1].count, static_cast<int>(paid.coins * 0.8));
    const EquipItem& made = *merged.made.at(0);
    EXPECT_EQ(std::tuple(made.level, made.rerollCount, made.affixes.at(0).rowId), std::tuple(1, 90, affix));
    EXPECT_TRUE(made.equipped);
}
