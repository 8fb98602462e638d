#pragma once

// What the player does and we count: today, and of all time. Tasks and achievements measure themselves by it, and
// their tables use these names, as do the saves; so a counter may be added, but not renamed.
enum class Counter {
    // Runs started, by GameMode, and endless ones by hero.
    LevelStartsMode0,
    LevelStartsMode1,
    LevelStartsMode2,
    LevelStartsMode3,
    Mode1StartsHero1,
    Mode1StartsHero2,
    Mode1StartsHero3,
    Mode1StartsHero4,
    Mode1StartsHero5,
    LevelEntriesMarked,  // new chapters that the player has looked at
    // Fights.
    LevelsCleared,  // rooms
    MonstersKilled,
    BossRoomsCleared,
    PaidRevives,
    // Rewards.
    SlotsSent,     // gatherers sent out
    ChestsOpened,  // finds of gatherers unpacked
    AdsWatched,
    BoxesKind1,  // chests of the shop
    BoxesKind2,
    BoxesOpened,       // of all kinds
    FreeRewardClaims,  // free gifts asked for
    FreeRewardGrants,  // free gifts received
    Special1001,       // special skills, by hero
    Special1002,
    Special1003,
    Special1004,
    Special1005,
    // Gear.
    GearGained,
    CoinUpgrades,  // levels bought
    ItemUpgrades,  // affixes rolled again for dice
    GemDraws,      // pieces raised by a tier for gems
    Merges,
    Salvages,
    StarUps,
    Rerolls,
    // Growth.
    ChapterAdvances,  // upgrade steps bought
    HeroUpgrades,     // levels of training
    HeroLevelUps,
    HeroesWon,
    ChaptersWon,  // in Adventure
    // Money.
    GemsSpent,
    GemsEarned,
    CoinsSpent,
    CoinsEarned,
    // Tasks done.
    ActivityPoints,
    TaskRerolls,
};
