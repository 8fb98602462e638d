#include "bench/good_chooser.h"
#include "engine/base/clock.h"
#include "game/level/run_end.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/gathering.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/gifts.h"
#include "game/progress/heroes/hero_joins.h"
#include "game/progress/heroes/hero_numbers.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/item_ids.h"
#include "game/progress/one_time_gifts.h"
#include "game/progress/run_start.h"
#include "game/progress/shop/gem_exchange.h"
#include "game/progress/shop/shop_chests.h"
#include "game/progress/shop/shop_products.h"
#include "game/progress/tasks.h"
#include "game/run/game_root.h"
#include "game/services/ads/remote_config.h"

#include <fmt/core.h>

#include <cstdio>
#include <set>

// A player's life with today's tables: whole runs, some each day, and between them he claims, buys, merges and raises what
// a sensible person would. Prints what he has after each day, and at last how many tries each chapter took until it was
// won, so the lives with two tables can be laid side by side.
//     life              30 days with five runs each, some minutes
//     life 7 2 3        a week with two runs a day, and other luck
//     life 7 5 1 4      with the fourth hero
//     life 7 5 1 2 0    without any video

using namespace std::chrono_literals;

static int hero = HeroId::Lamplighter;  // whom he plays
static bool watchesVideos = true;

namespace {
struct Money {
    std::int64_t coins = DayCounterKeys::GetTotal(Counter::CoinsEarned);
    std::int64_t gems = DayCounterKeys::GetTotal(Counter::GemsEarned);
};

struct Tries {
    int count = 0;
    int wonOn = 0;       // day; 0: not yet
    int inVain = 0;      // since he last won anything
    double seconds = 0;  // in all of them
};

class Life {
public:
    Life(std::uint64_t seed, int runsPerDay);
    void LiveThroughDay();
    void TellDay() const;
    void TellTries() const;
    void TellIncome() const;

private:
    RunChoice ChooseRun(int run) const;
    double Dread(const RunChoice& choice) const;
    void PlayRun(const RunChoice& choice);
    void Pass(double seconds);
    void Earn(const char* way, const auto& work);
    void SpendGems() const;

    Stage stage;
    const int runsPerDay;
    int day = 0;
    double secondsPlayed = 0;
    std::map<std::pair<GameMode, int>, Tries> tries;     // by chapter
    std::map<std::string, std::map<int, Money>> income;  // by its way and the week
};
}

Life::Life(std::uint64_t seed, int runsPerDay) : stage({.seed = seed}), runsPerDay(runsPerDay) {
    stage.Root();
    if (watchesVideos) RemoteConfig::SetAdsRemoved(false);  // it gives him as much
    GameDataManager::UnlockRecord(hero);
    GameDataManager::SelectItem(hero);
    BeginChestTimers();
}

void Life::Pass(double seconds) {
    Service<Clock>().sinceBoot += seconds, Service<Clock>().date += seconds;
    stage.Run(60ms);
}

// Playing.

// Strong monsters deter him, and so does a chapter that he has lost again and again. A harder mode begins where the fourth
// chapter of the one before stands.
double Life::Dread(const RunChoice& choice) const {
    const auto harder = std::ranges::find(chapterModes, choice.mode) - std::begin(chapterModes);
    const auto known = tries.find({choice.mode, choice.chapter});
    return static_cast<double>(choice.chapter + 3 * harder) *
           (1 + 0.1 * (known == tries.end() ? 0 : known->second.inVain));
}

// The easiest chapter that he hasn't won; every other day begins with endless play.
RunChoice Life::ChooseRun(int run) const {
    if (run == 0 && day % 2 == 0 && HeroTrackManager::IsUnlocked()) return {GameMode::Endless};
    RunChoice best{GameMode::Heroic, ConfigTableLoader::GetCurrentLevel(GameMode::Heroic)};
    for (const GameMode mode : chapterModes) {
        const RunChoice next{mode, ConfigTableLoader::GetCurrentLevel(mode)};
        if (!CanPlay(mode, next.chapter) || ConfigTableLoader::IsCompleted(next.chapter, mode)) continue;
        if (!CanPlay(best.mode, best.chapter) || Dread(next) < Dread(best)) best = next;
    }
    return best;
}

void Life::PlayRun(const RunChoice& choice) {
    const RefillRow& forVideo = DataTable<RefillRow>::Need(2);
    while (BuyRun(choice) != RunAnswer::Started)
        if (!watchesVideos || !RefillEnergy(forVideo)) return;
    const RunResult& result = OnDemand<RunEnd>().last = RunResult();
    GameRoot::get_Instance().SwitchStage(choice.chapter);
    GoodChooser player(stage);
    constexpr double longest = 3600;
    double seconds = 0;
    for (; result.heroKind == 0 && seconds < longest; seconds += 0.1) player.Play(0.1s);
    if (result.heroKind == 0) RunEnd::FinishRun(false);
    secondsPlayed += seconds;

    Tries& these = tries[{choice.mode, choice.chapter}];
    if (these.wonOn == 0) ++these.count, these.seconds += seconds;
    ++these.inVain;
    if (!result.isWon) return;
    if (these.wonOn == 0) these.wonOn = day;
    for (auto& [chapter, each] : tries) each.inVain = 0;
}

// At home.

static void TakeGifts() {
    if (HeroJoins::HasNews()) HeroJoins::Answer(HeroJoins::GetNext());
    if (const auto gift = OneTimeGifts::Find(); gift != OneTimeGifts::None) Service<OneTimeGifts>().Take(gift);
    ClaimDay();
    ActivityCalendar::ClaimGift();
    for (const auto& [id, gift] : DataTable<FreeGiftRow>::get_Rows()) ClaimFreeGift(id);
    if (!watchesVideos) return;
    for (const ChestKind kind : {ChestKind::Oak, ChestKind::Plum, ChestKind::Royal}) GrantFreeOpen(kind);
}

static void TakeTasks() {
    for (const auto& [id, state] : OrderedMap(Tasks::GetDailyTasks())) Tasks::ClaimDaily(id);
    for (int chest = 1; chest <= 4; ++chest) Tasks::ClaimChest(chest);
}

static void TakeAchievements() {
    for (const AchievementRow* each : Tasks::GetAchievements()) Tasks::ClaimAchievement(each->id);
}

static void TakeLevels() {
    while (const LevelRewardRecord* level = GameDataManager::FindPendingLevelReward()) ClaimLevel(level->data->id);
}

static void TakeMilestones() {
    for (const GameMode mode : chapterModes)
        for (const MilestoneRow* each : ConfigTableLoader::GetReachedMilestones(mode)) ClaimMilestone(each->id, mode);
    while (const auto finish = ConfigTableLoader::FindPendingEntry()) ClaimFinish(*finish);
}

static void TakeTracks() {
    HeroTrackManager::ClaimDailyGems();
    for (const auto& [tier, row] : DataTable<TierRow>::get_Rows()) HeroTrackManager::ClaimTier(hero, tier);
}

// The best places first.
static void SendGatherers() {
    const int places = ConfigTableLoader::CountOpenLevels();
    for (int place = 1; place <= places; ++place) Gathering::Unpack(place);
    for (int place = places; place >= 1; --place)
        for (const int each : GameDataManager::GetUnlockedRecordIds())
            if (Gathering::Send(place, each)) break;
}

static bool IsForHim(const ProductRow& product) {
    return std::ranges::none_of(product.contents, [](const RewardEntry& each) {
        const auto* special = each.kind == RewardKind::Special ? DataTable<SpecialRewardRow>::Get(each.id) : nullptr;
        return special && special->group > 0 && special->group != hero;
    });
}

static void RaiseRoyalGear() {
    for (const Ref<EquipItem>& each : EquipData::ListItems({.quality = bestQuality}))
        while (BuyTier(*each) == Purchase::Done) {
        }
}

// False: he saves for the next tier of the best royal piece that he has there.
static bool HasRaised(EquipSlot slot) {
    const EquipData::Items royal = EquipData::ListItems({.slot = slot, .quality = bestQuality});
    if (royal.empty()) return true;
    const auto best = std::ranges::max_element(
        royal, {}, [](const Ref<EquipItem>& each) { return std::pair(each->data->tierLevel, each->level); });
    while (BuyTier(**best) == Purchase::Done) {
    }
    return !EquipData::GetNextTier(*(*best)->data);
}

// After the lantern comes what the shop has once; then other royal gear, which he raises to the last tier, to wear it or to
// make a star of it.
void Life::SpendGems() const {
    constexpr int gemPack = 401, manyCoins = 25000;  // more than his gear can take
    while (GameDataManager::GetCoins() > manyCoins && BuyShopProduct(gemPack)) {
    }
    if (!HasRaised(EquipSlot::Lantern)) return;
    for (const auto& [product, row] : DataTable<ProductRow>::get_Rows())
        if (IsOffered(product) && !IsSoldOut(product) && row.gems == 0 && row.nextPrice == 0 && IsForHim(row))
            BuyShopProduct(product);
    do RaiseRoyalGear();
    while (day > 1 && OpenChest(ChestKind::Royal));
}

// What it adds once it has grown as far as it can.
static int BestValue(EquipItem& piece) {
    const int level = piece.level;
    piece.SetLevel(piece.GetMaxLevel());
    const int best = piece.value;
    piece.SetLevel(level);
    return best;
}

// Royal pieces stay, since gems raise them. What else he took off gives back its levels. Of the others, those go that no
// merge makes good enough.
static bool IsSpare(const EquipItem& piece) {
    const EquipRow &row = *piece.data, &worn = *EquipData::GetWorn(row.slot)->data;
    if (piece.equipped || row.quality == bestQuality || &row == &worn) return false;
    return piece.level > 1 || row.tierLevel < worn.tierLevel - 10 ||
           (row.tierLevel < worn.tierLevel && row.quality < worn.quality - 1);
}

static void SortGear() {
    MergeSets(EquipData::GetMergeGroups());
    for (const Ref<EquipItem>& each : EquipData::ListItems({})) {
        EquipItem* worn = EquipData::GetWorn(each->data->slot);
        if (!worn || BestValue(*each) > 1.05 * BestValue(*worn)) EquipData::Equip(*each, false);
    }
    EquipData::Items spare = EquipData::ListItems({});
    std::erase_if(spare, [](const Ref<EquipItem>& each) { return !IsSpare(*each); });
    SalvageItems(spare);
}

static std::vector<EquipItem*> WornGear() {
    std::vector<EquipItem*> worn;
    for (int slot = 1; slot <= slotCount; ++slot)
        if (EquipItem* piece = EquipData::GetWorn(static_cast<EquipSlot>(slot))) worn.push_back(piece);
    return worn;
}

// Stars make a tier dearer, so they wait for the last one. False: he lacks the coins, and the piece can't grow without it.
static bool AddStar(EquipItem& piece) {
    if (!CanAddStar(piece) || EquipData::GetNextTier(*piece.data)) return true;
    EquipData::Items equal = EquipData::ListItems({.slot = piece.data->slot, .excludeLocked = true});
    std::erase_if(equal, [&](const Ref<EquipItem>& each) { return each->data != piece.data || each == &piece; });
    equal.resize(EquipData::GetStarRow(piece.stars)->pieceCount);
    return BuyStar(piece, equal).answer != Purchase::NoCoins || piece.level < piece.GetMaxLevel();
}

// Affixes that help in every fight stay; the others are rolled again while that is cheap.
static void RerollAffixes(EquipItem& piece) {
    using enum AffixStat;
    static const std::set<AffixStat> good = {AttackShare, AttackSpeed, CritChance,      CritDamage, BossDamage,
                                             HealthShare, KillHeal,    DamageReduction, Dodge};
    constexpr int mostDice = 15;
    for (std::size_t i = 0; i < piece.affixes.size(); ++i)
        while (!good.contains(piece.affixes[i].Row().stat) && piece.GetRerollPrice() <= mostDice &&
               BuyReroll(piece, i) == Purchase::Done) {
        }
}

// Whoever lags behind grows first, but lantern and coat are to be half as much ahead.
static bool RaiseNext(std::vector<EquipItem*>& worn) {
    std::ranges::stable_sort(worn, {}, [](const EquipItem* each) {
        const EquipSlot slot = each->data->slot;
        return each->level * (slot == EquipSlot::Lantern || slot == EquipSlot::Coat ? 2 : 3);
    });
    return std::ranges::any_of(worn, [](EquipItem* each) { return BuyLevel(*each) == Purchase::Done; });
}

// Upgrades for all heroes, stars, and then levels, evenly.
static void RaiseWhatHeHas() {
    while (GameDataManager::AdvanceChapter()) {
    }
    while (HeroUpgradeStore::Train(hero)) {
    }
    std::vector<EquipItem*> worn = WornGear();
    bool savesForStar = false;
    for (EquipItem* each : worn) {
        savesForStar |= !AddStar(*each);
        if (each->data->quality >= 3) RerollAffixes(*each);
    }
    while (!savesForStar && RaiseNext(worn)) {
    }
}

void Life::Earn(const char* way, const auto& work) {
    const Money before;
    work();
    const Money after;
    Money& sum = income[way].try_emplace((day - 1) / 7 + 1, Money{0, 0}).first->second;
    sum.coins += after.coins - before.coins, sum.gems += after.gems - before.gems;
}

void Life::LiveThroughDay() {
    constexpr double awake = 16 * 3600, asleep = 8 * 3600;  // seconds
    ++day;
    for (int run = 0; run < runsPerDay; ++run) {
        Earn("runs", [&] { PlayRun(ChooseRun(run)); });
        Earn("gifts", TakeGifts);
        Earn("tasks", TakeTasks);
        Earn("achievements", TakeAchievements);
        Earn("levels", TakeLevels);
        Earn("milestones", TakeMilestones);
        Earn("endless tracks", TakeTracks);
        Earn("gatherers", SendGatherers);
        Earn("shop", [&] { SpendGems(); });
        Earn("old gear", SortGear);
        RaiseWhatHeHas();
        Pass(awake / runsPerDay);
    }
    Pass(asleep);
}

// Telling.

void Life::TellDay() const {
    if (day == 1)
        fmt::print(
            "               chapters won in          coins         gems\n"
            "day level attack health  three modes minutes  earned    left earned   left  gear: {}\n",
            "tier/quality/level/stars");
    const HeroNumbers numbers = HeroNumbers::Of(hero);
    fmt::print("{:3} {:5} {:6} {:6} ", day, GameDataManager::GetPlayerLevel(), numbers.attack, numbers.health);
    for (const GameMode mode : chapterModes)
        fmt::print("{:4}", std::ranges::count_if(tries, [&](const auto& each) {
                       return each.first.first == mode && each.second.wonOn > 0;
                   }));
    fmt::print("{:8.0f} {:7} {:7} {:6} {:6} ", secondsPlayed / 60, DayCounterKeys::GetTotal(Counter::CoinsEarned),
               GameDataManager::GetCoins(), DayCounterKeys::GetTotal(Counter::GemsEarned), GameDataManager::GetGems());
    for (const EquipItem* each : WornGear())
        fmt::print(" {}/{}/{}/{}", each->data->tierLevel / 10 + 1, each->data->quality, each->level, each->stars);
    fmt::print("\n");
    std::fflush(stdout);
}

void Life::TellTries() const {
    for (const auto& [chapter, each] : tries) {
        const auto& [mode, number] = chapter;
        if (mode == GameMode::Endless)
            fmt::print("endless play: {} runs, {:.0f} minutes each\n", each.count, each.seconds / 60 / each.count);
        else
            fmt::print("{} {}: {} tries, {}\n", MemberName(mode), number, each.count,
                       each.wonOn > 0 ? fmt::format("won on day {}", each.wonOn) : "not won");
    }
}

void Life::TellIncome() const {
    fmt::print("coins and gems a day, by week\n");
    for (const auto& [way, weeks] : income) {
        fmt::print("{:<15}", way);
        for (const auto& [week, sum] : weeks) {
            const int days = std::min(day - 7 * (week - 1), 7);
            fmt::print("{:8} {:4}", sum.coins / days, sum.gems / days);
        }
        fmt::print("\n");
    }
}

int main(int count, char** words) {
    const auto number = [&](int word, int usual) { return count > word ? std::stoi(words[word]) : usual; };
    hero = number(4, hero), watchesVideos = number(5, 1) > 0;
    Life life(number(3, 1), number(2, 5));
    for (int day = number(1, 30); day > 0; --day) {
        life.LiveThroughDay();
        life.TellDay();
    }
    life.TellTries();
    life.TellIncome();
}
