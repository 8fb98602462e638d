#include "game/progress/heroes/hero_records.h"
#include "engine/base/type.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/abilities.h"
#include "game/progress/names.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/analytics.h"

#include <algorithm>

using Heroes = TableRegistry<HeroRecord>;

bool HeroRow::ParseField(const FieldDescriptor& field) {
    for (const auto& [name, least] : {std::pair("hp", 1.0f), {"attack", 1.0f}, {"moveSpeed", 2.0f}})
        if (field.name == name && !(field.value.As<float>() >= least))
            ThrowBadData(fmt::format("a hero needs at least {}", least));
    return false;
}

void Read(const Value& from, LevelReward& to, const Place&) {
    const Value::List pair = ReadList(from, false);
    if (pair.empty()) to = {};
    else if (pair.size() == 2) to = {pair[0].As<RecordRewardKind>(), pair[1].As<int>()};
    else ThrowBadData("expected what the level gives, and how much");
}

static void SetState(auto& record, int state) {
    if (std::exchange(record.state, state) != state) record.Save();
}

bool GameDataManager::UnlockRecord(int hero) {
    HeroRecord* record = Heroes::Get(hero);
    if (!record || record->state != HeroRecord::Locked) return false;
    SetState(*record, HeroRecord::New);
    DayCounterKeys::Add(Counter::HeroesWon);
    if (hero == HeroId::Smith) CloudSaveManager::CompleteAchievement(Awards::thirdHero);
    EventBus::Send(Events::heroUnlocked, hero);
    CountNewRecords(false);
    return true;
}

int GameDataManager::MarkRecordSeen(int hero) {
    HeroRecord* record = Heroes::Get(hero);
    if (record && record->state == HeroRecord::New) SetState(*record, HeroRecord::Seen);
    return CountNewRecords(false);
}

static std::vector<int> HeroesWhere(auto fits) {
    std::vector<int> ids;
    for (const auto& [key, record] : Heroes::get_Records())
        if (fits(record->state)) ids.push_back(record->data->id);
    return ids;
}

int GameDataManager::CountNewRecords(bool silent) {
    const auto count = static_cast<int>(HeroesWhere([](int state) { return state == HeroRecord::New; }).size());
    if (!silent) EventBus::Send(Events::newHeroCount, count);
    return count;
}

std::vector<int> GameDataManager::GetUnlockedRecordIds() {
    return HeroesWhere([](int state) { return state != HeroRecord::Locked; });
}

std::vector<int> GameDataManager::GetLockedRecordIds() {
    return HeroesWhere([](int state) { return state == HeroRecord::Locked; });
}

bool GameDataManager::HasIdInList(int hero) {
    const HeroRecord* record = Heroes::Get(hero);
    return record && record->state != HeroRecord::Locked;
}

int GameDataManager::GetRecordPrice(int hero) {
    const HeroRow* row = DataTable<HeroRow>::Get(hero);
    return row && row->price.size() > 1 ? row->price[1] : 0;
}

bool GameDataManager::BuyRecord(int hero) {
    const int price = GetRecordPrice(hero);
    if (price <= 0 || HasIdInList(hero) || !AddGems(-price, false)) return false;
    UnlockRecord(hero);
    MarkRecordSeen(hero);
    return true;
}

void GameDataManager::SelectItem(int hero) {
    GameDataManager& player = get_Instance();
    if (HasIdInList(player.selection)) player.previousSelection = static_cast<int>(player.selection);
    player.selection = hero;
    EventBus::Send(Events::selectionChanged);
}

void GameDataManager::EnsureSelection() {
    const GameDataManager& player = get_Instance();
    if (HasIdInList(player.selection)) return;
    SelectItem(HasIdInList(player.previousSelection) ? player.previousSelection : GetUnlockedRecordIds().at(0));
}

// Raises a level as often as the amount allows, and calls back for each one. At the highest the rest is lost.
static void Grow(auto& state, int amount, int highest, auto needed, auto levelUp) {
    while (amount > 0 && state.level < highest) {
        const int missing = needed(state.level) - state.experience;
        if (amount < missing) {
            state.experience += amount;
            return;
        }
        amount -= missing;
        ++state.level;
        state.experience = 0;
        levelUp();
    }
}

static int PlayerExperience(int level) { return DataTable<PlayerLevelRow>::Get(level)->playerExperience; }
static int HeroExperience(int level) { return DataTable<PlayerLevelRow>::Get(level)->heroExperience; }

int GameDataManager::GetExperienceNeeded() { return PlayerExperience(GetPlayerLevel()); }
int GameDataManager::GetIdExperienceNeeded(int hero) {
    return HeroExperience(get_Instance().idLevels.Value()[hero].level);
}

void GameDataManager::AddExperience(int amount) {
    auto& playerLevel = get_Instance().playerLevel;
    PlayerLevelState& state = playerLevel.Value();
    Grow(state, amount, maxPlayerLevel, PlayerExperience, [&] {
        EventBus::Send(Events::playerLevelUp, state.level);
        Analytics::LogEvent("player_level", state.level, CountStarts());
        if (state.level == 16) Analytics::LogProgressEvent("player_level_16");
        UpdateSegment();
    });
    playerLevel.Save();
    EventBus::Send(Events::playerExperience);
}

void GameDataManager::AddIdExperience(int hero, int amount) {
    auto& idLevels = get_Instance().idLevels;
    IdLevelState& state = idLevels.Value()[hero];
    Grow(state, amount, maxIdLevel, HeroExperience, [&] {
        DayCounterKeys::Add(Counter::HeroLevelUps);
        EventBus::Send(Events::heroExperienceLevelUp, GetPlayerLevel());
        Analytics::LogEvent("hero_level", hero, GetPlayerLevel(), CountStarts());
    });
    idLevels.Save();
}

void GameDataManager::UpdateSegment() {
    GameDataManager& player = get_Instance();
    auto& segment = player.segment;
    const bool returned = Analytics::GetSessionCount() > 1;  // this start counts, too
    const int level = GetPlayerLevel(), saved = Analytics::GetSavedCount();
    if (Analytics::GetPlayMinutes() >= 10) segment = Segment::Regular;
    else if (returned) segment = Segment::Returned;
    else segment = level >= (saved >= 5 ? 6 : 3) ? Segment::Quick : Segment::New;
}

void GameDataManager::UnlockLevelRewards() {
    for (const auto& [key, record] : TableRegistry<LevelRewardRecord>::get_Records())
        if (record->state == LevelRewardRecord::Unreached && record->data->id <= GetPlayerLevel())
            SetState(*record, LevelRewardRecord::Reached);
}

std::vector<LevelRewardRecord*> GameDataManager::GetLevelRewardRecords() {
    std::vector<LevelRewardRecord*> rewards;
    for (const auto& [key, record] : TableRegistry<LevelRewardRecord>::get_Records())
        if (record->data->id > 1 && record->data->reward.kind != RecordRewardKind::None)
            rewards.push_back(record.get());
    return rewards;
}

int GameDataManager::CountPendingLevelRewards() {
    const auto rewards = GetLevelRewardRecords();
    return static_cast<int>(std::ranges::count(rewards, LevelRewardRecord::Reached, &LevelRewardRecord::state));
}

LevelRewardRecord* GameDataManager::FindPendingLevelReward() {
    const auto rewards = GetLevelRewardRecords();
    const auto found = std::ranges::find(rewards, LevelRewardRecord::Reached, &LevelRewardRecord::state);
    return found == rewards.end() ? nullptr : *found;
}

// What no level opens is open from the start. Levels never fall, so whatever is open stays open.
void GameDataManager::RefreshUnlocks() {
    GameDataManager& player = get_Instance();
    std::map<int, bool> isReached;  // for those that a level opens
    for (const auto& [level, row] : DataTable<PlayerLevelRow>::get_Rows()) {
        if (row.reward.kind == RecordRewardKind::Ability) isReached[row.reward.value] = level <= GetPlayerLevel();
        for (const int id : row.heroUnlocks)
            if (const AbilityRow* ability = DataTable<AbilityRow>::Get(id))
                isReached[id] = level <= player.idLevels.Value()[ability->kind].level;
    }
    for (const auto& [key, record] : TableRegistry<AbilityRecord>::get_Records()) {
        const auto level = isReached.find(record->data->id);
        if (level == isReached.end()) record->unlocked = record->seen = true;
        else if (level->second && !std::exchange(record->unlocked, true)) record->Save();
    }
}

void GameDataManager::UnlockItem(int ability) {
    AbilityRecord* record = TableRegistry<AbilityRecord>::Get(ability);
    if (!record) return;
    record->unlocked = record->seen = true;
    record->Save();
}

bool GameDataManager::HasUnseenUnlock(int hero) {
    return std::ranges::any_of(TableRegistry<AbilityRecord>::get_Records(), [hero](const auto& each) {
        const AbilityRecord& record = *each.second;
        return record.unlocked && !record.seen && (hero == 0 || record.data->kind == hero);
    });
}

std::vector<int> GameDataManager::GetIdUnlocksBetween(int hero, int fromLevel, int toLevel) {
    std::vector<int> ids;
    for (int level = fromLevel + 1; level <= toLevel; ++level)
        for (const int id : DataTable<PlayerLevelRow>::Get(level)->heroUnlocks)
            if (const AbilityRow* row = DataTable<AbilityRow>::Get(id); row && row->kind == hero) ids.push_back(id);
    return ids;
}

void GameDataManager::ClaimKind(int special) {
    constexpr int first = 1001;
    if (special >= first && special < first + heroCount)
        DayCounterKeys::Add(static_cast<Counter>(static_cast<int>(Counter::Special1001) + special - first));
    auto& claimedIds = get_Instance().claimedIds;
    std::vector<int>& claimed = claimedIds.Value();
    if (std::ranges::find(claimed, special) != claimed.end()) return;
    claimed.push_back(special);
    claimedIds.Save();
    EventBus::Send(Events::specialGained, special);
}

bool GameDataManager::HasClaimedInGroup(int hero) {
    return std::ranges::any_of(get_Instance().claimedIds.Value(), [&](int id) {
        const SpecialRewardRow* row = DataTable<SpecialRewardRow>::Get(id);
        return row && row->group == hero;
    });
}

bool GameDataManager::CanAdvanceChapter() {
    const UpgradeTrack& track = get_Instance().chapterData.Value();
    const UpgradeStepRow* next = track.GetNext();
    return next && track.count < GetPlayerLevel() && GetCoins() >= next->price;
}

const UpgradeStepRow* GameDataManager::AdvanceChapter() {
    if (!CanAdvanceChapter()) return nullptr;
    auto& chapterData = get_Instance().chapterData;
    UpgradeTrack& track = chapterData.Value();
    const UpgradeStepRow* step = track.GetNext();
    AddCoins(-step->price, false);
    DayCounterKeys::Add(Counter::ChapterAdvances);
    ++track.count;
    chapterData.Save();
    track.Build();
    Analytics::LogSceneEvent("upgrade");
    Analytics::LogEvent("upgrade_step", track.count);
    return step;
}
