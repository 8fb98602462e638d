/*
 * Fixes the number by which each panel is opened. The entries are grouped by folder and not by
 * value, so the numbers jump within a group, and each is written out. An entry without one would
 * take the value before it plus one: after Waiting it would be 24, which is already Shop. The
 * compiler accepts such doubles in silence, so a new panel needs a number that is free in all
 * groups; up to 69, only 63 is.
 */
#pragma once

// Every panel that opens by its id, by its folder in game/ui/popups. tables/panels.json has the prefabs.
enum class PanelId : int {
    // game/ui
    Logged = 1,
    Message = 2,
    Plain = 5,
    Waiting = 23,
    Loading = 26,
    OptIn = 59,
    UpdatePrompt = 61,
    // rewards
    ItemTip = 13,
    RewardReveal = 30,
    Gift = 37,
    RewardList = 42,
    // run
    Pause = 4,
    Revive = 6,
    ChestEvent = 7,
    Wheel = 8,
    RoomChoice = 9,
    DropChoice = 10,
    HealthAltar = 11,
    SkillOffer = 12,
    SkillCard = 14,
    LevelJump = 33,
    RoomReward = 39,
    RunResult = 44,
    LevelWheel = 53,
    // abilities
    SkillChoice = 3,
    SkillGained = 22,
    RunAbilities = 38,
    FirstElement = 40,
    RewardDouble = 41,
    // heroes
    FirstHero = 15,
    HeroTracks = 34,
    HeroLevelUp = 36,
    HeroStats = 57,
    // gear
    GearDetail = 29,
    ItemDetail = 43,
    StarUp = 47,
    TierUp = 65,
    // gifts
    Milestones = 18,
    LevelReward = 21,
    FirstWeek = 31,
    SignIn = 32,
    LevelRoad = 35,
    FreeGifts = 45,
    Meeples = 58,
    Tasks = 66,
    // gather
    Gatherers = 54,
    SlotAssign = 55,
    // shop
    Agreement = 17,
    Refill = 19,
    Shop = 24,
    Exchange = 25,
    StargazerOffer = 48,
    LamplighterOffer = 49,
    ProductOffer = 50,
    MonthCard = 56,
    JesterOffer = 60,
    Resources = 64,
    // home
    StartStage = 16,
    SmithJoins = 51,
    SquireJoins = 52,
    Notices = 62,
    // settings
    Language = 20,
    // account
    Rating = 27,
    AccountSync = 28,
    CloudUpload = 46,
    // services
    Scores = 67,
    Share = 68,
    Awards = 69
};
