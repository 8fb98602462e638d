#include "game/progress/game_data_manager.h"
#include "engine/system/application.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/heroes/abilities.h"
#include "game/progress/names.h"
#include "game/services/analytics.h"
#include "game/ui/names.h"
#include "game/ui/panel_manager.h"

#include <algorithm>

// Money, items, and how far the runs went. Heroes and levels stand in hero_records.cpp.

void GameDataManager::SetUp() {
    DataTable<PlayerLevelRow>::Load("player_levels");
    DataTable<HeroRow>::Load("heroes");
    DataTable<AbilityRow>::Load("abilities");
    DataTable<SpecialRewardRow>::Load("special_rewards");
    DataTable<ItemRow>::Load("items");
    DataTable<UpgradeStepRow>::Load("upgrade_steps");
    DataTable<HeroUpgradeRow>::Load("hero_upgrades");
    TableRegistry<HeroRecord>::LoadAll();
    TableRegistry<LevelRewardRecord>::LoadAll();
    TableRegistry<AbilityRecord>::LoadAll();

    SavedValue<bool> firstRunDone("first_run_done");
    firstSession = !firstRunDone || (Service<Application>().settings.goesOn && Analytics::GetSessionCount() == 1);
    if (firstSession) firstRunDone = true;
    if (GetUnlockedRecordIds().empty()) {
        constexpr int firstHero = HeroId::Lamplighter;
        UnlockRecord(firstHero);
        MarkRecordSeen(firstHero);
        selection = firstHero;
        previousSelection = firstHero;
    }
    MendDamage();
    chapterData.Value().Build();
    UnlockLevelRewards();
    RefreshUnlocks();
    EventBus::Listen(this, Events::playerLevelUp, [] { UnlockLevelRewards(), RefreshUnlocks(); });
    EventBus::Listen(this, Events::heroExperienceLevelUp, [] { RefreshUnlocks(); });
}

// What a damaged save says must neither leave the tables nor bar the player's way: the nearest valid amount counts.
void GameDataManager::MendDamage() {
    const auto limit = [](auto& amount, auto least, auto most) {
        amount = std::clamp<std::remove_reference_t<decltype(amount)>>(amount, least, most);
    };
    limit(coins.Value(), 0, mostMoney);
    limit(gems.Value(), 0, mostMoney);
    for (auto& [id, count] : items.Value()) limit(count, 0, mostItems);
    limit(playerLevel.Value().level, 1, maxPlayerLevel);
    limit(playerLevel.Value().experience, 0, GetExperienceNeeded());
    limit(chapterData.Value().count, 0, maxPlayerLevel);
    for (auto* hero : {&selection, &previousSelection}) limit(hero->Value(), 1, heroCount);
    for (int hero = 1; hero <= heroCount; ++hero) {
        IdLevelState& state = idLevels.Value()[hero];
        limit(state.level, 1, maxIdLevel);
        limit(state.experience, 0, GetIdExperienceNeeded(hero));
        state.shownLevel = state.level;
        bestValues.Value()[hero];
    }
    heroTrackPoints.SetDefault(bestValues);  // older saves know no seasons
    for (auto* rooms : {&bestValues, &heroTrackPoints})
        for (auto& [hero, room] : rooms->Value()) limit(room, 0, farthestRoom);
}

namespace {
struct Money {
    Counter earned, spent;
    const char *sound, *changed;
    int flyKind;
};
}

static bool Change(SavedValue<std::int64_t>& balance, std::int64_t amount, bool showEffect, const Money& money) {
    if (amount < -balance || amount > GameDataManager::mostMoney - balance) return false;
    if (amount > 0 && showEffect) {
        SoundManager::PlaySound(money.sound);
        EventBus::Send(Events::flyReward, money.flyKind, 10);
    }
    DayCounterKeys::Add(amount > 0 ? money.earned : money.spent, std::abs(amount));
    balance = balance + amount;
    EventBus::Send(money.changed, balance.Value());
    return true;
}

bool GameDataManager::AddCoins(std::int64_t amount, bool showEffect) {
    return Change(get_Instance().coins, amount, showEffect,
                  {Counter::CoinsEarned, Counter::CoinsSpent, Sounds::coin, Events::coinsChanged, ItemIds::Coins});
}

bool GameDataManager::AddGems(std::int64_t amount, bool showEffect) {
    const bool done =
        Change(get_Instance().gems, amount, showEffect,
               {Counter::GemsEarned, Counter::GemsSpent, Sounds::gem, Events::gemsChanged, ItemIds::Gems});
    if (!done && amount < 0) PanelManager::Refuse(Localization::Get(Texts::notEnoughGems));
    return done;
}

int GameDataManager::GetItemCount(int id) { return Shortcuts::GetOrDefault(get_Instance().items.Value(), id); }

std::vector<int> GameDataManager::GetOwnedItems() {
    std::vector<int> ids;
    for (const auto& [id, count] : get_Instance().items.Value())
        if (count > 0) ids.push_back(id);
    return ids;
}

bool GameDataManager::AddItem(int id, int count, bool showEffect) {
    const std::int64_t sum = std::int64_t{GetItemCount(id)} + count;
    if (sum < 0 || sum > mostItems) {
        Log(fmt::format("item {}: {} cannot change by {}", id, GetItemCount(id), count));
        return false;
    }
    auto& items = get_Instance().items;
    items.Value()[id] = static_cast<int>(sum);
    items.Save();
    if (id == ItemIds::Ticket) EventBus::Send(Events::ticketsChanged, GetCoins());
    if (std::ranges::count(ItemIds::materials, id)) EventBus::Send(Events::materialsChanged);
    if (showEffect) EventBus::Send(Events::flyReward, id, count);
    EventBus::Send(Events::itemsChanged);
    return true;
}

RewardInfo GameDataManager::GetRewardInfo(int id) {
    const ItemRow* row = DataTable<ItemRow>::Get(id);
    const ItemRow& look = row ? *row : ItemRow();
    return {Localization::Get(fmt::format("item_{}", id)), Localization::Get(fmt::format("item_text_{}", id)),
            look.icon, look.picture, look.color};
}

RegenResource& GameDataManager::GetEnergy() {
    const int most = ActivityCalendar::HasDays() ? ActivityCalendar::GetCard().energy : 20;
    return RegenResourceRegistry::GetOrCreate(
        {.id = "energy", .max = most, .intervalSeconds = 12 * 60, .requiresTrustedClock = true});
}

void GameDataManager::AddRegenResource(int amount, bool showEffect) {
    GetEnergy().Add(amount, true);
    if (showEffect) EventBus::Send(Events::flyReward, ItemIds::Energy, amount);
}

bool GameDataManager::RecordLevelProgress(int chapter, int room, GameMode mode) {
    if (mode == GameMode::Endless) return true;  // endless play has bestValues
    auto& best = ConfigTableLoader::GetBestProgress(mode);
    const auto known = std::pair(best.Value().level, best.Value().stage);
    if (std::pair(chapter, room) <= known) return false;
    best = BestProgressRecord{chapter, room};
    if (room >= ConfigTableLoader::GetStageCount(chapter)) {
        ConfigTableLoader::CompleteLevel(chapter, mode);
        if (mode == GameMode::Adventure) DayCounterKeys::Add(Counter::ChaptersWon);
    }
    ConfigTableLoader::RefreshMilestones(mode);
    return true;
}

static bool Raise(SavedDictionary<int, int>& rooms, int hero, int room) {
    int& best = rooms.Value()[hero];
    room = std::min(room, GameDataManager::farthestRoom);
    if (best >= room) return false;
    best = room;
    rooms.Save();
    return true;
}

bool GameDataManager::RaiseRecord(int hero, int room) {
    Raise(get_Instance().heroTrackPoints, hero, room);
    return RaiseBest(hero, room);
}

bool GameDataManager::RaiseBest(int hero, int room) {
    get_Instance().heroTrackPoints.Save();  // while none are saved, each start takes them from the best rooms
    return Raise(get_Instance().bestValues, hero, room);
}

std::pair<int, int> GameDataManager::GetBestKind() {
    std::pair best{0, 0};
    for (const auto& [hero, room] : get_Instance().bestValues.Value())
        if (best.first == 0 || room > best.second) best = {hero, room};
    return best;
}

int GameDataManager::LevelCoinReward(int chapter, int room, GameMode mode) {
    if (get_Instance().levelRewardsOff) return 0;
    const int full = room <= 30 ? 2 * room + 40 : room + 70;
    if (mode == GameMode::Endless) return std::min(full, 200);
    // Easy chapters pay less: a fifth for each one below the farthest, but never under two fifths.
    const int behind = ConfigTableLoader::GetBestProgress(GameMode::Adventure).Value().level - chapter;
    const float share = behind * -0.2f + 1;
    return static_cast<int>(std::max(share * full, full * 0.4f));
}

void GameDataManager::SetFlag(Opened what) {
    auto& opened = get_Instance().opened;
    opened.Value().insert(what);
    opened.Save();
}

bool GameDataManager::HasFlag(Opened what) { return get_Instance().opened.Value().contains(what); }

int GameDataManager::CountStarts() {
    int starts = 0;
    for (const auto& [hero, count] : get_Instance().startsByHero.Value()) starts += count;
    return starts;
}

int GameDataManager::Count(SavedDictionary<int, int>& counts, int id) {
    const int count = ++counts.Value()[id];
    counts.Save();
    return count;
}
