#include "app/simple_player.h"
#include "bench/chapter.h"
#include "engine/base/clock.h"
#include "game/combat/hero/player_controller.h"
#include "game/level/run_end.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/gifts.h"
#include "game/progress/item_ids.h"
#include "game/progress/shop/shop_chests.h"
#include "game/progress/shop/shop_products.h"
#include "game/progress/tasks.h"

#include <fmt/core.h>

#include <cstdio>

// A month in a player's life: five runs a day with the lamplighter in the newest chapter, and at home he takes what he has
// earned and buys what he can. He has no second life. Prints what he has after each day.
//     month           30 days, some minutes
//     month 7         a week

using namespace std::chrono_literals;

static constexpr int runsPerDay = 5, hero = HeroId::Lamplighter;

static const RunResult& PlayRun(Stage& stage, int chapter) {
    const RunResult& result = OnDemand<RunEnd>().last = RunResult();
    EnterChapter(stage, chapter, hero);
    SimplePlayer player(stage);
    constexpr int longest = 60 * 40 * 10;  // steps of 0.1 s: soon after the end, the player would begin a run himself
    for (int i = 0; i < longest && result.heroKind == 0; ++i) player.Play(0.1s);
    if (result.heroKind == 0) RunEnd::FinishRun(false);
    return result;
}

static void TakeRewards() {
    for (const auto& [id, state] : OrderedMap(Tasks::GetDailyTasks())) Tasks::ClaimDaily(id);
    for (int chest = 1; chest <= 4; ++chest) Tasks::ClaimChest(chest);
    for (const AchievementRow* each : Tasks::GetAchievements()) Tasks::ClaimAchievement(each->id);
    ClaimDay();
    for (const auto& [id, gift] : DataTable<FreeGiftRow>::get_Rows()) ClaimFreeGift(id);
    while (const LevelRewardRecord* level = GameDataManager::FindPendingLevelReward()) ClaimLevel(level->data->id);
    for (const MilestoneRow* each : ConfigTableLoader::GetReachedMilestones(GameMode::Adventure))
        ClaimMilestone(each->id, GameMode::Adventure);
    ActivityCalendar::ClaimGift();
    for (const ChestKind kind : {ChestKind::Oak, ChestKind::Plum, ChestKind::Royal}) GrantFreeOpen(kind);
}

// What the shop has once comes first, then chests.
static void Shop() {
    for (const auto& [product, row] : DataTable<ProductRow>::get_Rows())
        if (IsOffered(product) && !IsSoldOut(product) && row.gems == 0 && row.nextPrice == 0)
            if (BuyShopProduct(product)) fmt::print("  buys product {} for {} gems\n", product, row.price);
    while (GameDataManager::GetGems() >= 1000 && OpenChest(ChestKind::Plum)) {
    }
}

// Of an older tier, or far worse than what he wears: nothing will come of it. All else may merge one day.
static bool IsSpare(const EquipItem& piece) {
    const EquipItem* worn = EquipData::GetWorn(piece.data->slot);
    return worn != &piece &&
           (piece.data->tierLevel < worn->data->tierLevel || piece.data->quality < worn->data->quality - 2);
}

// He wears what is better at the same level, takes apart what is of no use, and raises the rest evenly.
static void Spend() {
    Shop();
    MergeSets(EquipData::GetMergeGroups());
    EquipData::Items spare;
    for (const Ref<EquipItem>& each : EquipData::ListItems({})) {
        const EquipItem* worn = EquipData::GetWorn(each->data->slot);
        if (!worn || each->data->baseValue > worn->data->baseValue) EquipData::Equip(*each, false);
    }
    for (const Ref<EquipItem>& each : EquipData::ListItems({}))
        if (IsSpare(*each)) spare.push_back(each);
    SalvageItems(spare);
    while (GameDataManager::AdvanceChapter()) {
    }
    for (bool hasBought = true; hasBought;) {
        hasBought = false;
        for (int slot = 1; slot <= slotCount; ++slot)
            if (EquipItem* piece = EquipData::GetWorn(static_cast<EquipSlot>(slot)))
                hasBought |= BuyLevel(*piece) == Purchase::Done;
    }
    while (HeroUpgradeStore::Train(hero)) {
    }
}

static void Tell(int day, int chapter, const std::string& rooms) {
    std::string gear;
    for (int slot = 1; slot <= slotCount; ++slot)
        if (const EquipItem* piece = EquipData::GetWorn(static_cast<EquipSlot>(slot)))
            gear += fmt::format(" {}/{}/{}", piece->data->tierLevel / 10 + 1, piece->data->quality, piece->level);
        else gear += " -";
    fmt::print("day {:2}: level {}, chapter {}, rooms{}; attack {}, health {}; gear (tier/quality/level){}; ", day,
               GameDataManager::get_Instance().playerLevel.Value().level, chapter, rooms, Hero().attack.baseValue,
               Hero().stats.maxHpBase, gear);
    int materials = 0;
    for (const int each : ItemIds::materials) materials += GameDataManager::GetItemCount(each);
    fmt::print("{} coins, {} gems of {} and {}; {} materials, {} dice\n", GameDataManager::GetCoins(),
               GameDataManager::GetGems(), DayCounterKeys::GetTotal(Counter::CoinsEarned),
               DayCounterKeys::GetTotal(Counter::GemsEarned), materials, GameDataManager::GetItemCount(ItemIds::Die));
    std::fflush(stdout);
}

int main(int count, char** words) {
    const int days = count > 1 ? std::stoi(words[1]) : 30;
    Stage stage({});
    stage.Root();
    GameDataManager::UnlockRecord(hero);
    int chapter = 1;
    for (int day = 1; day <= days; ++day) {
        std::string rooms;
        for (int run = 0; run < runsPerDay; ++run) {
            const RunResult& result = PlayRun(stage, chapter);
            rooms += fmt::format(" {}{}", result.level, result.isWon ? "!" : "");
            if (result.isWon) chapter = std::min(chapter + 1, ConfigTableLoader::CountOpenLevels());
            TakeRewards();
            Spend();
        }
        Tell(day, chapter, rooms);
        Service<Clock>().sinceBoot += 86400, Service<Clock>().date += 86400;
    }
    fmt::print("{}", stage.Log());
}
