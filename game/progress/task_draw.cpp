#include "game/data/player/counter_store.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/gifts.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/item_ids.h"
#include "game/progress/run_start.h"
#include "game/progress/tasks.h"
#include "game/services/ads/remote_config.h"

#include <algorithm>

// The tasks of a day: drawn by weight among those that the player can do, and each asks for something else.

static bool HasNewChapter(GameMode mode) {
    return std::ranges::any_of(DataTable<LevelRow>::get_Rows(), [&](const auto& each) {
        return ConfigTableLoader::GetLevel(each.first, mode)->state == LevelRecord::Unlocked &&
               CanPlay(mode, each.first);
    });
}

static int CountSlots() {
    return static_cast<int>(std::ranges::count_if(TableRegistry<TimedSlotRecord>::get_Records(), [](const auto& each) {
        return each.second->state != TimedSlotRecord::Locked;
    }));
}

static bool AnyPiece(auto fits) {
    return std::ranges::any_of(EquipData::ListItems({}), [&](const Ref<EquipItem>& each) { return fits(*each); });
}

static bool AnyHero(auto fits) { return std::ranges::any_of(GameDataManager::GetUnlockedRecordIds(), fits); }

static bool CanRaiseTierToday() {
    const TierEvent event = GetTierEvent();
    const bool lasts = event.secondsLeft == 0 || event.secondsLeft > CounterStore::SecondsUntilNextDay();
    return event.isOn && lasts && !EquipData::ListMergeItems({.quality = bestQuality}).empty();
}

static bool IsDailyTaskEligible(const DailyTaskRow& task) {
    using enum Counter;
    const bool playsEndless = HeroTrackManager::IsUnlocked();
    switch (task.counter) {
        case LevelStartsMode1: return playsEndless;
        case LevelStartsMode2: return ConfigTableLoader::IsModeOpen(GameMode::Hard);
        case LevelStartsMode3: return ConfigTableLoader::IsModeOpen(GameMode::Heroic);
        case Mode1StartsHero1: return playsEndless && GameDataManager::HasIdInList(HeroId::Squire);
        case Mode1StartsHero2: return playsEndless && GameDataManager::HasIdInList(HeroId::Lamplighter);
        case Mode1StartsHero3: return playsEndless && GameDataManager::HasIdInList(HeroId::Smith);
        case Mode1StartsHero4: return playsEndless && GameDataManager::HasIdInList(HeroId::Stargazer);
        case Mode1StartsHero5: return playsEndless && GameDataManager::HasIdInList(HeroId::Jester);
        case LevelEntriesMarked: return std::ranges::any_of(chapterModes, HasNewChapter);
        case BossRoomsCleared: return DayCounterKeys::GetTotal(BossRoomsCleared) > 0;  // he gets that far
        case SlotsSent:
        case ChestsOpened: return CountSlots() >= task.target;
        case CoinUpgrades: return AnyPiece([](const EquipItem& each) { return each.level < each.GetMaxLevel(); });
        case ItemUpgrades:
            return GameDataManager::GetItemCount(ItemIds::Die) > 0 &&
                   AnyPiece([](const EquipItem& each) { return !each.affixes.empty(); });
        case GemDraws: return CanRaiseTierToday();
        case Merges: return EquipData::HasMergeableSet();
        case ChapterAdvances: return GameDataManager::CanAdvanceChapter();
        case HeroUpgrades: return AnyHero(HeroUpgradeStore::CanTrain);
        case HeroLevelUps:
            return AnyHero([](int hero) { return GameDataManager::get_Instance().idLevels.Value()[hero].level < 5; });
        case GemsSpent: return GameDataManager::GetGems() >= task.target;
        case FreeRewardClaims:
        case FreeRewardGrants: return CountFreeGifts() >= task.target;
        case AdsWatched: return RemoteConfig::AreVideosOn() && !RemoteConfig::get_AdsRemoved();
        default: return true;
    }
}

// What the player does for it: a gift that is taken is received, too.
static Counter DeedOf(const DailyTaskRow& task) {
    return task.counter == Counter::FreeRewardGrants ? Counter::FreeRewardClaims : task.counter;
}

void Tasks::BuildDailyTasks(Daily& tasks) {
    struct Lot : WeightedEntry {
        const DailyTaskRow* row;
    };
    std::vector<Lot> lots;
    for (const auto& [id, row] : DataTable<DailyTaskRow>::get_Rows())
        if (IsDailyTaskEligible(row))
            lots.push_back({{tasks.Value().Find(id) ? 1 : row.weight}, &row});  // rather something new
    tasks.Value().Clear();
    while (tasks.Value().Count() < perDay) {
        const auto drawn = RandomUtil::TakeWeightedChoice(lots);
        if (!drawn) break;  // fewer than five fit today
        const DailyTaskRow& task = *drawn->row;
        tasks.Value()[task.id] = {.baseline = DayCounterKeys::GetToday(task.counter)};
        std::erase_if(lots, [&](const Lot& each) { return DeedOf(*each.row) == DeedOf(task); });
    }
    tasks.Save();
}
