#pragma once

// What conditions can ask for, by these names. Some want an argument: CountToday[BoxesOpened], Resource[energy]. The
// developers' window shows all of them with their present values. Servers know the numbers, so those stay.
enum class ConditionBuiltin {
    PlayerId = 0,   // of the account, if there is one
    LocalPlayerId,  // of this installation
    Program,
    SettingsName,  // how servers know the game
    Identifier,
    LoggedIn,
    ReviewAsked,
    ReviewRequested,  // same as ReviewAsked
    PlayMinutes = 8,
    Sessions,
    PlayMinutesPerDay = 12,   // all days since the first one count
    PlayMinutesPerPlayedDay,  // only days with a session count
    FirstMarkPlayedDays,      // days with a session, until a day was first marked
    FirstMarkDays,            // all days, until a day was first marked
    VideosToday,
    Videos,
    CountToday = 20,  // of a Counter
    CountDays,        // on how many days something happened
    Resource,         // -1: there is none
    IsNew,            // a row of tables/notices.json
    Online,
    TimeIsTrusted,
    Weekday,    // Sunday is 0
    Now,        // 2027-01-31T18:00 or 2027-01-31, where the player is
    NowUtc,     // 2027-01-31T17:00 or 2027-01-31, in UTC
    TimeOfDay,  // 18:00, where the player is
    FirstLaunch,
    FirstLaunchUtc,
    Version,  // 1.2.3, always with three parts
    FirstVersion,
    DataVersion,  // of tables and texts: 1 for all of 1.x
    FirstDataVersion,
    DaysAway,  // before the player came back
    PlayedDays,
    DaysSinceFirst,  // the first one is 1
    DaysSinceMark,
    SettingsVersion,
    Channel,  // from where the game came
    PlayMinutesPerSession,
    TotalPlayMinutes,
    PlaySecondsToday,
    Tier,  // how much somebody plays: see PlayerTier
    VideoTier,
    PlayTimeTier,
    Country,   // DE
    Language,  // of the system: English, ChineseSimplified
    IsDesktop,
    IsPhone,
    DeviceName,
    DeviceModel,
    System,
    MemoryMegabytes,
    ProcessorMegahertz,
    SystemVersion,
    DeviceNumber,
};

// How much somebody plays: by his videos or, where that says more, by his time.
enum class PlayerTier {
    New,
    Faithful,  // for many days, but little
    AnyVideo = 10,
    SomeVideos,
    ManyVideos,
    MostVideos,
    HalfHour = 20,
    TwoHours,
    TenHours,
    FiftyHours
};
