#include "engine/base/assets.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/heroes/abilities.h"
#include "game/progress/heroes/hero_numbers.h"
#include "game/progress/item_ids.h"
#include "game/progress/prices.h"
#include "game/progress/reward_grant.h"
#include "game/progress/run_start.h"
#include "game/progress/tasks.h"
#include "game/run/game_root.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

namespace {
class WealthTest : public testing::Test {
protected:
    GameDataManager& Player() { return GameDataManager::get_Instance(); }
    EquipItem& Gain(EquipType type, int quality, int tierLevel = 0) {
        return EquipData::OnItemGained(EquipData::CreateItem(type, quality, false, tierLevel), true);
    }
    void EndAndStart() {
        world.Run(0.02s);  // the end of a frame notes new keys
        world.Restart();
    }
    void GiveMuch() {
        GameDataManager::AddCoins(1'000'000, false);
        for (int item = 2; item <= 10; ++item) GameDataManager::AddItem(item, 1000, false);
    }

    TestWorld world;
};
}

TEST_F(WealthTest, PricesGrowInSteps) {
    const struct {
        const char* what;
        int amount, price;
    } cases[] = {{Prices::endlessRevival, 49, 30}, {Prices::endlessRevival, 149, 36}, {Prices::endlessRun, 2, 150},
                 {Prices::endlessRun, 9, 200},     {Prices::jumpForGems, 225, 10},    {Prices::callBack, 28, 56}};
    for (const auto& each : cases) EXPECT_EQ(GetPrice(each.what, each.amount), each.price) << each.what;
    EXPECT_THROW(GetPrice("nothing"), std::out_of_range);
    const_cast<PriceRow*>(DataTable<PriceRow>::Get(Prices::run))->count = -1;  // as newer data may say
    EXPECT_EQ(BuyRun({}), RunAnswer::Started);
}

TEST_F(WealthTest, RefusesWhatCannotBePaid) {
    EXPECT_TRUE(GameDataManager::AddCoins(30, false));
    EXPECT_FALSE(GameDataManager::AddCoins(-50, false));
    EXPECT_EQ(GameDataManager::GetCoins(), 30);
    EXPECT_EQ(DayCounterKeys::GetTotal(Counter::CoinsSpent), 0);
    EXPECT_TRUE(GameDataManager::AddGems(10, false));
    EXPECT_FALSE(GameDataManager::AddGems(-11, false));
    EXPECT_TRUE(GameDataManager::AddGems(-10, false));
    EXPECT_EQ(GameDataManager::GetGems(), 0);
    EXPECT_TRUE(GameDataManager::AddItem(9, 2, false));
    EXPECT_FALSE(GameDataManager::ConsumeItem(9, 3));
    EXPECT_EQ(GameDataManager::GetItemCount(9), 2);
    EXPECT_EQ(world.Log(), "item 9: 2 cannot change by -3\n");
    EXPECT_FALSE(GameDataManager::AddCoins(std::numeric_limits<std::int64_t>::max(), false));
    GameDataManager::AddCoins(5'000'000'000, false);  // more than 32 bits
    Rewards wrong = {{{}, RewardKind::Coins, 0, 70}, {{}, RewardKind::Equipment, 1, -1}};
    EXPECT_THROW(GrantRewards(wrong), std::invalid_argument);
    EndAndStart();
    EXPECT_EQ(GameDataManager::GetCoins(), 5'000'000'030);
}

TEST_F(WealthTest, LevelsRiseAndOpenRewards) {
    const int first = GameDataManager::GetExperienceNeeded();
    GameDataManager::AddExperience(first - 1);
    EXPECT_EQ(Player().playerLevel.Value().level, 1);
    GameDataManager::AddExperience(6);
    EXPECT_EQ(Player().playerLevel.Value().level, 2);
    EXPECT_EQ(Player().playerLevel.Value().experience, 5);
    EXPECT_EQ(GameDataManager::CountPendingLevelRewards(), 1);
    GameDataManager::AddExperience(100'000'000);
    EXPECT_EQ(Player().playerLevel.Value().level, GameDataManager::maxPlayerLevel);
    GameDataManager::AddIdExperience(3, 100'000'000);
    EXPECT_EQ(Player().idLevels.Value()[3].level, GameDataManager::maxIdLevel);
    EXPECT_EQ(GameDataManager::GetIdUnlocksBetween(3, 8, 10), (std::vector{3017, 3013, 3016, 3027}));
    EXPECT_TRUE(GameDataManager::HasUnseenUnlock(3));
    for (const auto& [key, record] : TableRegistry<AbilityRecord>::get_Records())
        if (record->data->kind == 3) GameDataManager::UnlockItem(record->data->id);  // and seen
    EndAndStart();
    EXPECT_FALSE(GameDataManager::HasUnseenUnlock(3));
    EXPECT_TRUE(TableRegistry<AbilityRecord>::Get(3013)->unlocked);
    EXPECT_FALSE(TableRegistry<AbilityRecord>::Get(2014)->unlocked);
}

TEST_F(WealthTest, EachLevelAllowsOneUpgradeStep) {
    EXPECT_FALSE(GameDataManager::AdvanceChapter());  // no coins
    GiveMuch();
    EXPECT_TRUE(GameDataManager::AdvanceChapter());
    EXPECT_FALSE(GameDataManager::AdvanceChapter());
    EXPECT_EQ(Player().chapterData.Value().bonuses.at(UpgradeKind::Health), 25);
}

TEST_F(WealthTest, PaysCoinsByDistanceToTheFarthestChapter) {
    ConfigTableLoader::GetBestProgress(GameMode::Adventure) = BestProgressRecord{10, 1};
    const struct {
        int chapter, room;
        GameMode mode;
        int experience;
    } cases[] = {
        {10, 30, GameMode::Adventure, 100}, {8, 30, GameMode::Adventure, 60},   {5, 30, GameMode::Hard, 40},
        {12, 30, GameMode::Heroic, 140},    {10, 31, GameMode::Adventure, 101}, {10, 90, GameMode::Endless, 160},
        {10, 200, GameMode::Endless, 200},
    };
    for (const auto& each : cases)
        EXPECT_EQ(GameDataManager::LevelCoinReward(each.chapter, each.room, each.mode), each.experience)
            << each.chapter << ' ' << each.room;
    Player().levelRewardsOff = true;
    EXPECT_EQ(GameDataManager::LevelCoinReward(10, 30, GameMode::Adventure), 0);
}

TEST_F(WealthTest, HeroesAreBoughtAndChosen) {
    EXPECT_EQ(GameDataManager::GetUnlockedRecordIds(), std::vector{2});
    EXPECT_FALSE(GameDataManager::BuyRecord(3));  // no gems
    GameDataManager::AddGems(500, false);
    EXPECT_TRUE(GameDataManager::BuyRecord(3));
    EXPECT_FALSE(GameDataManager::BuyRecord(3));
    EXPECT_EQ(GameDataManager::GetGems(), 0);
    GameDataManager::SelectItem(3);
    GameDataManager::SelectItem(5);  // a trial; it is still locked
    GameDataManager::EnsureSelection();
    EXPECT_EQ(Player().selection, 3);
}

TEST_F(WealthTest, HeroesAreTrainedForMeeples) {
    constexpr int hero = HeroId::Lamplighter, guest = HeroId::Jester;
    const int price = HeroUpgradeStore::GetUpgradeCost(1);
    const HeroNumbers before = HeroNumbers::Of(hero);
    GameDataManager::AddItem(ItemIds::Meeple, price - 1, false);
    EXPECT_FALSE(HeroUpgradeStore::Train(hero)) << "one is missing";
    GameDataManager::AddItem(ItemIds::Meeple, 1, false);
    EXPECT_FALSE(HeroUpgradeStore::Train(guest)) << "he isn't here yet";
    EXPECT_TRUE(HeroUpgradeStore::Train(hero));
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Meeple), 0);
    EXPECT_GT(HeroNumbers::Of(hero).health, before.health);
    EXPECT_GT(HeroNumbers::Of(hero).attack, before.attack);
    EXPECT_EQ(HeroNumbers::Own(hero).health, before.health);

    HeroUpgradeStore::AddLevel(hero, 98);
    GameDataManager::AddItem(ItemIds::Meeple, 1000, false);
    EXPECT_TRUE(HeroUpgradeStore::Train(hero));
    EXPECT_FALSE(HeroUpgradeStore::Train(hero)) << "there is nothing left to teach";
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Meeple), 1000 - HeroUpgradeStore::GetUpgradeCost(100));
    EXPECT_EQ(DayCounterKeys::GetTotal(Counter::HeroUpgrades), 2);
}

TEST_F(WealthTest, GearIsWornRaisedAndTakenApart) {
    GiveMuch();
    EquipItem& weak = Gain(EquipType::Attack, 2);
    EquipItem& strong = Gain(EquipType::Attack, 5, 40);
    EXPECT_EQ(EquipData::GetMainTotals().at(EquipType::Attack).value, 0);
    EXPECT_EQ(weak.affixes.size(), 1);
    EXPECT_EQ(strong.affixes.size(), 3);
    EquipData::Equip(weak, true);
    EXPECT_TRUE(EquipData::HasBetterItem());
    EXPECT_EQ(EquipData::EquipBest()[EquipType::Attack], strong.value - weak.value);
    EXPECT_FALSE(EquipData::HasBetterItem());
    EXPECT_EQ(EquipData::GetMainTotals().at(EquipType::Attack).value, strong.value);
    EXPECT_EQ(EquipData::GetWorn(EquipSlot::Lantern), &strong);

    const std::int64_t before = GameDataManager::GetCoins();
    const LevelPrice price = GetLevelPrice(weak);
    EXPECT_EQ(BuyLevel(weak), Purchase::Done);
    EXPECT_EQ(GameDataManager::GetCoins(), before - price.coins);
    while (BuyLevel(weak) == Purchase::Done) {
    }
    EXPECT_EQ(weak.level, weak.GetMaxLevel());
    EXPECT_EQ(BuyReroll(weak, 0), Purchase::Done);
    EXPECT_EQ(BuyReroll(weak, 1), Purchase::NotPossible);

    EquipData::SetLocked(strong, true);
    const Rewards paid = SalvageItems({weak, strong});
    EXPECT_FALSE(paid.empty());
    EndAndStart();
    const auto& left = Registry<EquipItem>::get_Records();
    ASSERT_EQ(left.Count(), 1);
    EXPECT_TRUE(left.begin()->second->equipped);
    EXPECT_EQ(left.begin()->second->affixes.size(), 3);
}

TEST_F(WealthTest, GearOutlivesATableThatForgetsIt) {
    EquipItem& lantern = Gain(EquipType::Attack, 5);
    EquipData::Equip(lantern, true);
    EquipData::Equip(Gain(EquipType::Health, 5), true);
    const int coat = EquipData::GetWorn(EquipSlot::Coat)->id;

    Service<Assets>().Add("tables/equipment.json", fmt::format(R"({{"{}": {{}}}})", lantern.data->id));
    Service<Assets>().Add("tables/affixes.json", fmt::format(R"({{"{}": {{}}}})", lantern.affixes[1].rowId));
    Service<EquipData>().SetUp();
    EXPECT_EQ(EquipData::GetWorn(EquipSlot::Coat), nullptr);
    EXPECT_EQ(lantern.affixes.size(), 1);
    EquipData::SetLocked(lantern, true);  // saves it as it is
    EquipData::Unequip(lantern);

    EndAndStart();
    EXPECT_EQ(EquipData::GetWorn(EquipSlot::Coat)->id, coat);
    EXPECT_EQ(EquipData::ListItems({.slot = EquipSlot::Lantern})[0]->affixes.size(), 3);
}

TEST_F(WealthTest, ThreeMergeIntoOneThatTakesTheirPlace) {
    GiveMuch();
    EquipData::Items three = {Gain(EquipType::Health, 3), Gain(EquipType::Health, 3), Gain(EquipType::Health, 3)};
    EquipItem& other = Gain(EquipType::Attack, 3);
    while (three[2]->level < 5) BuyLevel(*three[2]);
    EquipData::Equip(*three[1], true);
    EXPECT_TRUE(MergeSets({{three[0], three[1], other}, {three[0], three[0], three[1]}}).made.empty());
    const std::int64_t coins = GameDataManager::GetCoins();
    const auto sets = EquipData::GetMergeGroups();
    ASSERT_EQ(sets.size(), 1);
    EXPECT_EQ(sets[0][0], three[1]);  // the worn one lives on
    const Merged merged = MergeSets({three, three});
    ASSERT_EQ(merged.made.size(), 1);
    EXPECT_EQ(merged.made[0]->data->quality, 4);
    EXPECT_EQ(EquipData::GetWorn(EquipSlot::Coat), merged.made[0].Get());
    EXPECT_EQ(GameDataManager::GetCoins(), coins + static_cast<int>(EquipData::GetCumulativeCost(5).coins * 0.8));
    EXPECT_EQ(Registry<EquipItem>::get_Records().Count(), 2);
}

TEST_F(WealthTest, ListsShowWornPiecesFirst) {
    EquipItem& coat = Gain(EquipType::Health, 1);
    EquipItem& plain = Gain(EquipType::Attack, 1);
    EquipItem& fine = Gain(EquipType::Attack, 4);
    EquipItem& high = Gain(EquipType::Attack, 1, 40);
    EquipData::Equip(coat, true);
    EXPECT_EQ(EquipData::ListItems({}), (EquipData::Items{coat, high, fine, plain}));
    EXPECT_EQ(EquipData::ListItems({.slot = EquipSlot::Lantern}), (EquipData::Items{fine, plain, high}));
    EXPECT_EQ(EquipData::ListMergeItems({.quality = 1}), (EquipData::Items{coat, plain}));
    EquipData::SetLocked(plain, true);
    EXPECT_EQ(EquipData::ListItems({.quality = 1, .excludeLocked = true}).size(), 2);
}

TEST_F(WealthTest, StarsTakeEqualPieces) {
    GiveMuch();
    EquipItem& item = Gain(EquipType::Attack, 5);
    EquipItem& equal = Gain(EquipType::Attack, 5);
    EquipItem& otherTier = Gain(EquipType::Attack, 5, 10);
    BuyLevel(equal);
    EquipData::Equip(equal, true);
    EXPECT_EQ(BuyStar(item, {otherTier}).answer, Purchase::NotPossible);
    EXPECT_EQ(BuyStar(item, {item}).answer, Purchase::NotPossible);
    const StarBought bought = BuyStar(item, {equal});
    EXPECT_EQ(bought.answer, Purchase::Done);
    EXPECT_FALSE(bought.refunds.empty());
    EXPECT_EQ(item.GetMaxLevel(), 40);
    EXPECT_EQ(EquipData::GetWorn(EquipSlot::Lantern), &item);  // in place of the other one
}

// Whatever does not fit stays, and so does all gear when there is no room for what it gives.
TEST_F(WealthTest, NoPieceGoesForNothing) {
    const auto three = [&](int thirdTier) {
        return EquipData::Items{Gain(EquipType::Health, 3), Gain(EquipType::Health, 3),
                                Gain(EquipType::Health, 3, thirdTier)};
    };
    const EquipData::Items better = three(10), locked = three(0);
    EquipData::SetLocked(*locked[1], true);
    EXPECT_TRUE(MergeSets({better, locked}).made.empty());
    GameDataManager::AddCoins(GameDataManager::mostMoney, false);
    EXPECT_TRUE(SalvageItems(better).empty());
    EXPECT_EQ(Registry<EquipItem>::get_Records().Count(), 6);
}

TEST_F(WealthTest, ChestsKeepTheirPromises) {
    const auto quality = [](const RewardEntry& each) { return DataTable<EquipRow>::Get(each.id)->quality; };
    const int promised[] = {0, 1, 2, 4};
    for (int chest = 1; chest <= 3; ++chest) {
        const Rewards drawn = EquipData::OpenChest(chest, true);
        ASSERT_EQ(drawn.size(), 1);
        EXPECT_EQ(quality(drawn[0]), promised[chest]);
    }
    for (const int best : {5, 4}) {
        const Rewards ten = EquipData::OpenChest(4, false);
        ASSERT_EQ(ten.size(), 10);
        EXPECT_GE(std::ranges::count_if(ten, [&](const RewardEntry& each) { return quality(each) >= best; }), 1);
    }
    EXPECT_EQ(GrantRewards({{{}, RewardKind::Chest, 2, 3}}).size(), 3);
    EXPECT_EQ(DayCounterKeys::GetToday(Counter::BoxesKind1), 3);
    const Rewards materials = EquipData::ExpandReward({{}, RewardKind::Item, ItemIds::AnyMaterial, 7});
    int sum = 0;
    for (const RewardEntry& each : materials) sum += each.count;
    EXPECT_EQ(sum, 7);
    for (const RewardEntry& each : EquipData::ExpandReward({{}, RewardKind::Privilege, 334, 3}))
        EXPECT_EQ(each.id / 10, 13);
}

TEST_F(WealthTest, RewardsReachThePlayer) {
    const int energy = GameDataManager::GetEnergy().get_Value();
    const Rewards given = GrantRewards({
        {{}, RewardKind::Equipment, 111, 3},
        {{}, RewardKind::Item, ItemIds::Ticket, 2},
        {{}, RewardKind::Item, ItemIds::Energy, 5},
        {{}, RewardKind::Coins, 0, 70},
        {{}, RewardKind::Gems, 0, 7},
        {{}, RewardKind::Special, 1003, 1},
        {{}, RewardKind::Privilege, 113, 1},
        {{}, RewardKind::Item, 99, 100},
        {{}, RewardKind::Privilege, 116, 1},
        {{}, RewardKind::Privilege, 235, 1},
    });
    ASSERT_EQ(given.size(), 11);  // nobody has item 99
    for (const RewardEntry& each : {given[0], given[1], given[2], given[10]}) {
        EXPECT_EQ(each.kind, RewardKind::Equipment);
        EXPECT_EQ(each.piece->data->id, each.id);
    }
    EXPECT_NE(given[0].piece, given[1].piece);
    EXPECT_EQ(given[10].piece->data->quality, 5);
    const RewardEntry ofTier13 = {{}, RewardKind::EquipmentCode, 1234, 1};
    EXPECT_EQ(GrantRewards({ofTier13}).at(0).piece->data->id, 434) << "the highest there is";
    EXPECT_EQ(GameDataManager::GetItemCount(ItemIds::Ticket), 2);
    EXPECT_EQ(GameDataManager::GetEnergy().get_Value(), energy + 5);
    EXPECT_EQ(GameDataManager::GetCoins(), 70);
    EXPECT_EQ(GameDataManager::GetGems(), 7);
    EXPECT_TRUE(GameDataManager::HasClaimedInGroup(3));
    EXPECT_TRUE(GameDataManager::HasIdInList(4));
    for (int i = 0; i < 2; ++i) EXPECT_EQ(DayCounterKeys::GetTotal(Counter::AdsWatched), 100);  // once, for no ads
    world.Restart();                                                                            // in the same frame
    EXPECT_EQ(Registry<EquipItem>::get_Records().Count(), 5);
}

TEST_F(WealthTest, ProductsAreGivenForTheirPrice) {
    const Product dice = {{{}, RewardKind::Gems, 0, 30}, {RewardEntry::Of(ItemIds::Die, 4)}};
    EXPECT_FALSE(BuyProduct(dice));
    GameDataManager::AddGems(50, false);
    EXPECT_EQ(BuyProduct(dice)->size(), 1);
    EXPECT_FALSE(BuyProduct(dice));
    EXPECT_EQ(GameDataManager::GetGems(), 20);
    GameRoot::get_Instance().debugMode = true;
    EXPECT_TRUE(BuyProduct(dice));
    EXPECT_EQ(GameDataManager::GetGems(), 20);
    EXPECT_EQ(GameDataManager::GetItemCount(8), 8);
}

TEST_F(WealthTest, DamagedAmountsBarNobodysWay) {
    EquipItem& lantern = Gain(EquipType::Attack, 1);
    OrderedMap<int, int> items;
    items[8] = -3;
    SaveStore::Save("items", items);
    SaveStore::Save("coins", std::int64_t{-500});
    SaveStore::Save("equip_worn", std::vector{lantern.id, lantern.id, 0, 0, 0, 0});
    SaveStore::Delete("HeroRecord_2");
    const int value = lantern.value;
    EndAndStart();
    EXPECT_TRUE(GameDataManager::AddCoins(5, false));
    EXPECT_EQ(GameDataManager::GetCoins(), 5);
    EXPECT_TRUE(GameDataManager::AddItem(8, 1, false));
    EXPECT_EQ(GameDataManager::GetItemCount(8), 1);
    EXPECT_EQ(EquipData::GetMainTotals()[EquipType::Attack].value, value);
    EXPECT_EQ(GameDataManager::GetUnlockedRecordIds(), std::vector{2});
}

static int ClaimTasks() {
    int claims = 0;
    for (const auto& [id, state] : OrderedMap(Tasks::GetDailyTasks())) claims += !Tasks::ClaimDaily(id).empty();
    for (int chest = 1; chest <= 4; ++chest) claims += !Tasks::ClaimChest(chest).empty();
    return claims;
}

// A week of play, in which the game ends after another step each day. What came in minus what went out is what is there.
TEST_F(WealthTest, AWeekAddsUp) {
    const std::function<void()> steps[] = {
        [&] {
            GameDataManager::AddCoins(9000, false), GameDataManager::AddGems(100, false),
                GameDataManager::AddExperience(500);
        },
        [&] {
            for (int chest = 1; chest <= 4; ++chest) {
                GameDataManager::AddGems(-DataTable<ChestRow>::Get(chest)->prices[0],
                                         false);  // the dearest is too dear
                GrantRewards(EquipData::OpenChest(chest, false));
            }
            GameDataManager::AddItem(2, 50, false), GameDataManager::AddItem(8, 3, false);
        },
        [&] { EquipData::EquipBest(); },
        [&] { EXPECT_EQ(BuyLevel(*EquipData::GetWorn(EquipSlot::Lantern)), Purchase::Done); },
        [&] {
            EquipItem& best = Gain(EquipType::Attack, 5);
            EXPECT_EQ(BuyStar(best, {Gain(EquipType::Attack, 5)}).answer, Purchase::Done);
            EXPECT_EQ(BuyReroll(best, 2), Purchase::Done);
        },
        [&] { MergeSets(EquipData::GetMergeGroups()), SalvageItems(EquipData::ListItems({.quality = 1})); },
        [&] {
            for (int counter = 0; counter < static_cast<int>(Counter::GemsSpent); ++counter)
                DayCounterKeys::Add(static_cast<Counter>(counter), 300);
            EXPECT_TRUE(Tasks::HasClaimable());
            EXPECT_GE(ClaimTasks(), 4);
            for (const AchievementRow* row : Tasks::GetAchievements()) Tasks::ClaimAchievement(row->id);
        },
    };
    EXPECT_FALSE(Tasks::HasClaimable());
    for (std::size_t day = 0; day < std::size(steps); ++day) {
        EXPECT_EQ(Tasks::GetDailyTasks().Count(), 5);
        for (const auto& [id, state] : Tasks::GetDailyTasks()) EXPECT_FALSE(state.claimed) << "of yesterday";
        for (std::size_t step = 0; step < std::size(steps); ++step) {
            steps[step]();
            if (step == day) EndAndStart();
        }
        EXPECT_EQ(ClaimTasks(), 0);
        EXPECT_EQ(GameDataManager::GetCoins(),
                  DayCounterKeys::GetTotal(Counter::CoinsEarned) - DayCounterKeys::GetTotal(Counter::CoinsSpent));
        EXPECT_EQ(GameDataManager::GetGems(),
                  DayCounterKeys::GetTotal(Counter::GemsEarned) - DayCounterKeys::GetTotal(Counter::GemsSpent));
        SkipTime(86400);
    }
}
