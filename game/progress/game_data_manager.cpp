#include "game/progress/game_data_manager.h"
#include "game/core/sound_manager.h"
#include "game/data/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/names.h"
#include "game/services/analytics.h"

#include <limits>

// Money, items, and how far the runs went. Heroes and levels stand in hero_records.cpp.

void GameDataManager::SetUp() {
    DataTable<PlayerLevelRow>::Load("player_levels");
    DataTable<HeroRow>::Load("heroes");
    DataTable<UnlockRow>::Load("unlocks");
    DataTable<SpecialRewardRow>::Load("special_rewards");
    DataTable<UpgradeStepRow>::Load("upgrade_steps");
    DataTable<HeroUpgradeRow>::Load("hero_upgrades");
    TableRegistry<HeroRecord>::LoadAll();
    TableRegistry<LevelRewardRecord>::LoadAll();
    TableRegistry<UnlockEntry>::LoadAll();

    SavedValue<bool> firstRunDone("first_run_done");
    firstSession = !firstRunDone;
    if (firstSession) {
        constexpr int firstHero = 2;
        UnlockRecord(firstHero);
        MarkRecordSeen(firstHero);
        selection = firstHero;
        previousSelection = firstHero;
        firstRunDone = true;
    }
    for (int hero = 1; hero <= heroCount; ++hero) {
        IdLevelState& state = idLevels.Value()[hero];
        state.shownLevel = state.level;
        bestValues.Value()[hero];
    }
    chapterData.Value().Build();
    UnlockLevelRewards();
    RefreshUnlocks();
    EventBus::Listen(this, Events::playerLevelUp, [this] { UnlockLevelRewards(), RefreshUnlocks(); });
    EventBus::Listen(this, Events::heroExperienceLevelUp, [this] { RefreshUnlocks(); });
}

bool GameDataManager::AddCoins(std::int64_t amount, bool showEffect) {
    if (coins + amount < 0) return false;
    if (amount > 0 && showEffect) {
        SoundManager::PlaySound(Sounds::coin);
        EventBus::Send(Events::flyReward, FlyKinds::coins, 10);
    }
    DayCounterKeys::Add(amount > 0 ? Counter::CoinsEarned : Counter::CoinsSpent, static_cast<int>(std::abs(amount)));
    coins = coins + amount;
    EventBus::Send(Events::coinsChanged, GetCoins());
    return true;
}

bool GameDataManager::AddGems(std::int64_t amount, bool showEffect) {
    if (gems + amount < 0) {
        EventBus::Send(Events::toast, Localization::Get(Texts::notEnoughGems));
        SoundManager::PlaySound(Sounds::refused);
        return false;
    }
    if (amount > 0 && showEffect) {
        SoundManager::PlaySound(Sounds::gem);
        EventBus::Send(Events::flyReward, FlyKinds::gems, 10);
    }
    DayCounterKeys::Add(amount > 0 ? Counter::GemsEarned : Counter::GemsSpent, static_cast<int>(std::abs(amount)));
    gems = gems + amount;
    EventBus::Send(Events::gemsChanged, GetGems());
    return true;
}

int GameDataManager::GetItemCount(int id) { return Shortcuts::GetOrDefault(items.Value(), id); }

bool GameDataManager::AddItem(int id, int count, bool showEffect) {
    const std::int64_t sum = std::int64_t{GetItemCount(id)} + count;
    if (sum < 0) {
        Log(fmt::format("there are only {} of item {}", GetItemCount(id), id));
        return false;
    }
    items.Value()[id] = static_cast<int>(std::min<std::int64_t>(sum, std::numeric_limits<int>::max()));
    items.Save();
    if (id == 1) EventBus::Send(Events::energyItemChanged, GetCoins());
    else if ((id >= 2 && id <= 5) || id == 9 || id == 10) EventBus::Send(Events::materialsChanged);
    if (showEffect) EventBus::Send(Events::flyReward, id, count);
    EventBus::Send(Events::itemsChanged);
    return true;
}

RewardInfo GameDataManager::GetRewardInfo(int id) {
    const int number = id >= 2 && id <= 6 ? id - 1 : id;  // as icons and texts are numbered
    const std::string name = id == 1 ? "energy" : std::to_string(number);
    return {Localization::Get("item_" + name), Localization::Get("item_text_" + name), "items/" + name};
}

RegenResource& GameDataManager::GetEnergy() {
    return RegenResourceRegistry::GetOrCreate({.id = "energy", .max = 20, .intervalSeconds = 12 * 60});
}

void GameDataManager::AddRegenResource(int amount, bool showEffect) {
    GetEnergy().Add(amount, true);
    if (showEffect) EventBus::Send(Events::flyReward, FlyKinds::energy, amount);
}

bool GameDataManager::RecordLevelProgress(int level, int stage, int mode) {
    if (mode != 0 && mode != 2 && mode != 3) return true;  // endless play has bestValues
    auto& best = ConfigTableLoader::GetBestProgress(mode);
    const auto known = std::pair(best.Value().level, best.Value().stage);
    if (std::pair(level, stage) <= known) return false;
    best = BestProgressRecord{level, stage};
    if (stage >= ConfigTableLoader::GetStageCount(level)) ConfigTableLoader::CompleteLevel(level, mode);
    ConfigTableLoader::RefreshMilestones(mode);
    return true;
}

bool GameDataManager::RaiseRecord(int hero, int value) {
    int& best = bestValues.Value()[hero];
    if (best >= value) return false;
    best = value;
    bestValues.Save();
    return true;
}

std::pair<int, int> GameDataManager::GetBestKind() {
    std::pair<int, int> best{0, -1};
    for (const auto& [hero, value] : bestValues.Value())
        if (value > best.second) best = {hero, value};
    return best.first == 0 ? std::pair(0, 0) : best;
}

int GameDataManager::LevelCoinReward(int stage, int base, int mode) const {
    if (levelRewardsOff) return 0;
    const int full = base <= 30 ? 2 * base + 40 : base + 70;
    if (mode == 1) return std::min(full, 200);
    // Easy chapters pay less: a fifth for each one below the farthest, but never under two fifths.
    const int behind = ConfigTableLoader::GetBestProgress(0).Value().level - stage;
    const float share = behind * -0.2f + 1;
    return static_cast<int>(std::max(share * full, full * 0.4f));
}

void GameDataManager::SetFlag(int tab) {
    openTabs.Value().insert(tab);
    openTabs.Save();
}

int GameDataManager::Count(SavedDictionary<int, int>& counts, int id) {
    const int count = ++counts.Value()[id];
    counts.Save();
    return count;
}
