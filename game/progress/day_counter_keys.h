#pragma once

#include <cstdint>

// What the player does and we count: today, and of all time. Tasks and achievements measure themselves by it, and
// their tables use these names, as do the saves; so a counter may be added, but not renamed.
enum class Counter {
    // Runs started.
    LevelStartsMode0,
    LevelStartsMode1,
    LevelStartsMode2,
    LevelStartsMode3,
    Mode1StartsHero1,
    Mode1StartsHero2,
    Mode1StartsHero3,
    Mode1StartsHero4,
    Mode1StartsHero5,
    // Fights.
    LevelsCleared,
    MonstersKilled,
    BossRoomsCleared,
    PaidRevives,
    // Rewards.
    SlotsSent,
    ChestsOpened,
    AdsWatched,
    BoxesKind1,
    BoxesKind2,
    BoxesOpened,
    FreeRewardClaims,
    FreeRewardGrants,
    Special1001,
    Special1002,
    Special1003,
    Special1004,
    Special1005,
    // Gear.
    GearGained,
    CoinUpgrades,
    ItemUpgrades,
    GemDraws,
    Merges,
    Salvages,
    StarUps,
    Rerolls,
    // Growth.
    ChapterAdvances,
    HeroUpgrades,
    HeroLevelUps,
    // Money.
    GemsSpent,
    GemsEarned,
    CoinsSpent,
    CoinsEarned,
    // Tasks done.
    ActivityPoints,
    TaskRerolls,
};

class DayCounterKeys {
public:
    static int Add(Counter counter, std::int64_t n = 1);  // returns the total
    static int GetToday(Counter counter);
    static int GetTotal(Counter counter);
};
