#include "game/progress/run_start.h"
#include "game/data/player/counter_store.h"
#include "game/data/player/game_progress.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_guests.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/item_ids.h"
#include "game/progress/prices.h"
#include "game/progress/reward_grant.h"
#include "game/progress/tasks.h"
#include "game/run/game_root.h"
#include "game/services/analytics.h"

static constexpr auto endlessForGems = "endless_for_gems";             // runs of today
static constexpr auto endlessIntroductions = "endless_introductions";  // begun today
static constexpr auto firstRunBegun = "first_run_begun";
static constexpr auto runPrice = "endless_run_price";  // Rewards: paid for the present run, of any mode

bool CanPlay(GameMode mode, int chapter) {
    if (mode == GameMode::Endless) return HeroTrackManager::IsUnlocked();
    const LevelRecord* record = ConfigTableLoader::GetLevel(chapter, mode);
    return record && (record->IsOpen() || record->state == LevelRecord::Completed) &&
           ConfigTableLoader::IsModeOpen(mode) && ConfigTableLoader::IsOpenInMode(chapter, mode);
}

bool CanFreeReplay(GameMode mode, int chapter) {
    return ConfigTableLoader::IsCompleted(opensReplays, GameMode::Adventure) &&
           ConfigTableLoader::IsCompleted(chapter, mode);
}

RunPrice GetRunPrice(const RunChoice& choice) {
    if (choice.isReplay && CanFreeReplay(choice.mode, choice.chapter)) return {};
    if (choice.mode != GameMode::Endless)
        return {ItemIds::Energy, GetPrice(choice.mode == GameMode::Adventure ? Prices::run : Prices::hardRun)};
    if (DayCounterKeys::GetToday(Counter::LevelStartsMode1) == 0) return {};
    if (GameDataManager::GetItemCount(ItemIds::Ticket) > 0) return {ItemIds::Ticket, 1};
    return {ItemIds::Gems, GetPrice(Prices::endlessRun, CounterStore::Get(endlessForGems))};
}

static bool Pay(const RunPrice& price) {
    if (price.count == 0) return true;
    if (price.item == ItemIds::Energy) return GameDataManager::GetEnergy().TrySpend(price.count);
    if (price.item == ItemIds::Ticket) return GameDataManager::ConsumeItem(price.item, price.count);
    if (GameDataManager::GetGems() < price.count || !GameDataManager::AddGems(-price.count, false)) return false;
    CounterStore::Add(endlessForGems, 1);
    return true;
}

RunAnswer BuyRun(const RunChoice& choice) {
    if (!CanPlay(choice.mode, choice.chapter)) return RunAnswer::Locked;
    const RunPrice price = GetRunPrice(choice);
    const bool isDailyGift = choice.mode == GameMode::Endless && price.count == 0;
    if (isDailyGift && !TrustedClock::IsSynced()) return RunAnswer::NoTime;
    if (!Pay(price)) return RunAnswer::TooDear;
    NoteRun(choice);
    const bool mayComeBack = isDailyGift || price.count > 0;
    SaveStore::Save(runPrice, mayComeBack ? Rewards{RewardEntry::Of(price.item, price.count)} : Rewards());
    return RunAnswer::Started;
}

// As if it had never been started, as far as the player would lose by that.
static void ForgetStart(int hero) {
    auto& starts = GameDataManager::get_Instance().startsByHero;
    --starts.Value()[hero];
    starts.Save();
}

static void CountForToday(int hero, GameMode mode, int runs = 1) {
    // A free replay is none of the day's runs, though tasks count what he does there.
    if (GameDataManager::get_Instance().levelRewardsOff) return;
    const auto count = [runs](Counter counter) {  // what was counted yesterday stays
        if (runs > 0 || DayCounterKeys::GetToday(counter) > 0) DayCounterKeys::Add(counter, runs);
    };
    count(Counter(static_cast<int>(Counter::LevelStartsMode0) + static_cast<int>(mode)));
    if (mode == GameMode::Endless) count(Counter(static_cast<int>(Counter::Mode1StartsHero1) + hero - 1));
}

// He has neither spent nor earned them.
static void ForgetGems(int count) {
    if (CounterStore::Get(endlessForGems) > 0) CounterStore::Add(endlessForGems, -1);
    for (const Counter each : {Counter::GemsSpent, Counter::GemsEarned})
        DayCounterKeys::Add(each, -std::min(count, DayCounterKeys::GetToday(each)));
}

void ForgetPrice() { SaveStore::Delete(runPrice); }

Rewards ReturnPrice(int hero, std::optional<GameMode> unseen) {
    const bool hasOnlyTaught = TableRegistry<HeroRecord>::Get(hero)->IsTaughtFirst();
    if (unseen) ForgetStart(hero);
    if ((hasOnlyTaught || unseen) && !GameDataManager::HasIdInList(hero)) HeroGuests::Invite(hero);
    const auto paid = SaveStore::Load<Rewards>(runPrice);
    ForgetPrice();
    if (paid.empty()) return {};
    // An endless run begins behind the introduction: until then it costs nothing, and isn't counted.
    const bool isStillToCome = hasOnlyTaught && paid[0].id != ItemIds::Energy;
    if (!isStillToCome && !unseen) return {};
    if (!isStillToCome) CountForToday(hero, *unseen, -1);
    if (paid[0].count == 0) return {};  // the day's free one
    const Rewards back = GrantRewards(paid, unseen.has_value());
    if (paid[0].kind == RewardKind::Gems) ForgetGems(paid[0].count);
    return back;
}

void CountStart(int hero, GameMode mode) {
    GameDataManager::Count(GameDataManager::get_Instance().startsByHero, hero);
    if (GameDataManager::CountStarts() >= 3) GameDataManager::SetFlag(Opened::Stranger);
    const bool isTaughtFirst = mode == GameMode::Endless && TableRegistry<HeroRecord>::Get(hero)->IsTaughtFirst();
    if (isTaughtFirst) CounterStore::Add(endlessIntroductions, 1);
    else CountForToday(hero, mode);
}

void CountAfterIntroduction(int hero) {
    if (CounterStore::Get(endlessIntroductions) > 0) CountForToday(hero, GameMode::Endless);
}

bool HasEverPlayed() { return GameDataManager::CountStarts() > 0 || SaveStore::Load<bool>(firstRunBegun); }

void StartFirstLevel() {
    SaveStore::Save(firstRunBegun, true);
    constexpr int chapter = 1;
    NoteRun({.chapter = chapter});
    GameRoot::get_Instance().SwitchStage(chapter);
}

void NoteRun(const RunChoice& choice) {
    GameProgress::NewGame();  // or the scene would go on with an older run
    Tasks::GetDailyTasks();   // drawn by now, so that what he does here counts
    GameDataManager& player = GameDataManager::get_Instance();
    player.levelRewardsOff = choice.isReplay && CanFreeReplay(choice.mode, choice.chapter);
    CountStart(player.selection, choice.mode);
    player.savedIntA = choice.chapter;
    GameRoot::get_Instance().mode = choice.mode;
    Analytics::LogSceneEvent("run");
    Analytics::LogEvent("run_starts", static_cast<int>(choice.mode), choice.chapter, player.selection.Value(),
                        GameDataManager::CountStarts());
}
