#include "engine/base/clock.h"
#include "engine/system/application.h"
#include "game/data/player/counter_store.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gathering.h"
#include "game/progress/gifts.h"
#include "game/progress/run_start.h"
#include "game/progress/shop/shop_chests.h"
#include "game/progress/shop/timed_offer.h"
#include "game/progress/tasks.h"
#include "tests/test_world.h"

namespace {
constexpr double hour = 3600, day = 24 * hour;

// Somebody for whom everything has begun that lasts.
class Player {
public:
    Player() {
        for (int chapter = 1; chapter <= 4; ++chapter)
            GameDataManager::RecordLevelProgress(chapter, 50, GameMode::Adventure);
        GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = 5};
        GameDataManager::UnlockRecord(HeroId::Squire);
        GameDataManager::AddGems(10'000, false);
        Start(2 * day);
        ActivityCalendar::Buy();
        ClaimDay();
        BeginChestTimers();
        Start(day);
        ClaimDay();
        ClaimFreeGift(100);
        GrantFreeOpen(ChestKind::Royal);
        GameDataManager::GetEnergy().TrySpend(GameDataManager::GetEnergy().get_Value());
        Gathering::Send(4, HeroId::Lamplighter);
        BuyRun({.mode = GameMode::Endless});
        DayCounterKeys::Add(Counter::MonstersKilled, 7);
        Look();
    }

    void Start(double after, double wrongBy = 0, bool wasMachineOff = false) {
        world.Run(0.02s);
        Pass(after, wrongBy);
        if (wasMachineOff) Service<Clock>().sinceBoot = 0;
        world.Restart();
        world.Run(0.1s);
    }
    void ComeBack(double after, double wrongBy = 0) {  // to the game that is still open
        Pass(after, wrongBy);
        Service<Application>().onPause.Send(false);
        world.Run(0.1s);
    }

    // An hour of play at a machine that has this date when it is switched on. Returns the energy that he could spend.
    int PlayAnHour(double after, double dateAtStart) {
        int energy = 0;
        Start(after, dateAtStart - date - after, true);
        for (int minute = 0; minute < 60; ++minute) {
            const double wrongBy = Service<Clock>().date - date;
            ComeBack(60, wrongBy);
            energy += SpendAll();
        }
        return energy;
    }
    static int SpendAll() {
        const int has = GameDataManager::GetEnergy().get_Value();
        return GameDataManager::GetEnergy().TrySpend(has) ? has : 0;
    }
    double Date() const { return date; }

    // What he has had today, and what he waits for.
    std::string Look() {
        const RegenResource& energy = GameDataManager::GetEnergy();
        const auto minutes = [](int place) {
            return Rounded(Gathering::TimeOf(*Gathering::Get(place)).RemainingSeconds());
        };
        std::string text = fmt::format(
            "gift {}{}, card for {} days{}, {} energy, next in {}, heroes back in {} and {}, endless for {}, {} free "
            "gifts, royal chest in {}, {} killed, known for {} days, tasks",
            GetSignInDay().number, GetSignInDay().isTaken ? " taken" : "", ActivityCalendar::RemainingDays(),
            ActivityCalendar::IsOpen() ? "" : ", taken", energy.get_Value(), Rounded(energy.RemainingSeconds()),
            minutes(4), minutes(3), GetRunPrice({.mode = GameMode::Endless}).count, CountFreeGifts(),
            Rounded(GetChestWait(ChestKind::Royal)), DayCounterKeys::GetToday(Counter::MonstersKilled),
            CounterStore::DaysSinceFirst("sign_in"));
        for (const auto& [id, state] : Tasks::GetDailyTasks()) text += fmt::format(" {}", id);
        return text + '\n';
    }

private:
    static int Rounded(int seconds) { return (seconds + 30) / 60; }
    void Pass(double seconds, double wrongBy) {
        Service<Clock>().sinceBoot += seconds;
        Service<Clock>().date = (date += seconds) + wrongBy;
    }

    TestWorld world;
    double date = Clock().date;
};
}

// Once the date is right again, all is as if it had never been wrong.
TEST(WrongDates, CostNobodyADayAndGiveNobodyOne) {
    const struct {
        const char* rule;
        std::vector<double> wrongBy;  // days, at one start after the other
    } cases[] = {
        {"a year ahead", {365}},
        {"two days behind", {-2}},
        {"since the battery was empty", {-20'000.01}},
        {"a year ahead for some days, then behind", {365, 365, -365}},
    };
    const auto play = [](const std::vector<double>& wrongBy, bool doesThings) {
        Player player;
        for (const double each : wrongBy) {
            player.Start(wrongBy.size() > 1 ? day : hour, each * day);
            player.Look();
            TimedOffer::Current();
        }
        if (doesThings) {
            ActivityCalendar::Buy();
            ActivityCalendar::ClaimGift();
            Gathering::Send(3, HeroId::Squire);
            DayCounterKeys::Add(Counter::MonstersKilled, 5);
        }
        std::string seen;
        for (const double after : {60.0, hour, day, 20 * day}) player.Start(after), seen += player.Look();
        EXPECT_TRUE(TimedOffer::Current());  // an offer may begin again, but doesn't wait for its date
        return seen;
    };
    for (const auto& each : cases)
        for (const bool doesThings : {false, true})
            EXPECT_EQ(play(each.wrongBy, doesThings), play(std::vector<double>(each.wrongBy.size()), doesThings))
                << each.rule;
}

// A card has two days left, a hero is nearly back, and then the date is put right.
TEST(WrongDates, EndNothingLaterThatBeganMeanwhile) {
    using Return = void (*)(Player&);
    const auto play = [](double wrongBy, Return comeBack) {
        Player player;
        player.Start(day, wrongBy);
        ActivityCalendar::Buy();
        player.ComeBack(28 * day, wrongBy);
        Gathering::Send(3, HeroId::Squire);
        GrantFreeOpen(ChestKind::Royal);
        GameDataManager::GetEnergy().TrySpend(15);
        player.ComeBack(1.5 * hour, wrongBy);
        comeBack(player);
        return player.Look();
    };
    const std::pair<const char*, Return> cases[] = {
        {"while he plays", [](Player& player) { player.ComeBack(5); }},
        {"while the machine sleeps", [](Player& player) { player.ComeBack(hour); }},
        {"between two games", [](Player& player) { player.Start(hour); }},
        {"while the machine is off", [](Player& player) { player.Start(5, 0, true); }},
    };
    for (const auto& [when, comeBack] : cases) {
        const std::string right = play(0, comeBack);
        for (const double wrongBy : {-40.0, -40.3, 365.0})
            EXPECT_EQ(play(wrongBy * day, comeBack), right) << wrongBy << ", put right " << when;
    }
}

TEST(WrongDates, HaveAGiftForEachDayOnWhichHePlays) {
    constexpr double away = 1000;
    const std::vector<double> cases[] = {
        {365, 0, 0},        {365, 365, 365, 0, 0}, {365, away, away, 0, 0}, {3, 0, 0, 0, 0, 0}, {3, away, 0, 0, 0},
        {3, 3, 0, 0, 0, 0}, {-40, 0, 0},           {-40, -40, away, 0, 0},
    };
    for (const auto& days : cases) {
        Player player;
        std::string gifts, expected;
        double passed = 0;
        for (const double wrongBy : days) {
            passed += day;
            if (wrongBy == away) continue;
            player.Start(std::exchange(passed, 0), wrongBy * day);
            gifts += ClaimDay().empty() ? '-' : '+';
            expected += '+';
        }
        EXPECT_EQ(gifts, expected) << testing::PrintToString(days);
    }
}

TEST(WrongDates, LeaveANewPlayerHisCard) {
    TestWorld world;
    Service<Clock>().date = 1000;  // the machine's battery is empty
    world.Restart();
    world.Run(0.1s);
    GameDataManager::AddGems(10'000, false);
    ActivityCalendar::Buy();
    Service<Clock>().date = Clock().date + 400 * day;
    Service<Application>().onPause.Send(false);
    world.Run(0.1s);
    EXPECT_EQ(ActivityCalendar::RemainingDays(), 30);
}

TEST(WrongDates, BringNothingToWhoMovesThemBackAndForth) {
    for (const double wrongBy : {20 * hour, -20 * hour, -8 * hour, -1.01 * day, -2.1 * day, -2.5 * day, -2.9 * day}) {
        Player player;
        int energy = 0, gifts = 0;
        for (int change = 0; change < 20; ++change) {
            player.ComeBack(60, change % 2 == 0 ? wrongBy : 0);
            energy += Player::SpendAll();
            gifts += !ClaimDay().empty();
        }
        EXPECT_LT(energy, 50) << wrongBy / hour << ": two fillings, where ten would be a way to cheat";
        EXPECT_LE(gifts, 1) << wrongBy / hour << ": at most that of tomorrow";
    }
}

// No battery, no network: each evening begins with the same date. His time is that in which he plays.
TEST(WrongDates, PassWhereEachStartHasTheSame) {
    for (const double ago : {1000 * day, 40 * day, 0.0}) {
        Player player;
        const double dateAtStart = player.Date() - ago;
        player.PlayAnHour(day, dateAtStart);
        for (int evening = 0; evening < 30; ++evening)
            EXPECT_NEAR(player.PlayAnHour(day, dateAtStart + evening % 3), 5, 1) << ago / day << " " << evening;
        player.Start(day);
        EXPECT_GE(Player::SpendAll(), 20) << "the date is right again";
    }
}

// A machine whose clock is in local time: he plays before the network puts it right.
TEST(WrongDates, SayHowLongSomethingTakes) {
    Player player;
    player.Start(day, 8 * hour);
    Player::SpendAll();
    Gathering::Send(3, HeroId::Squire);
    const int wait = Gathering::TimeOf(*Gathering::Get(3)).RemainingSeconds();
    player.ComeBack(30);
    const auto left = [] { return Gathering::TimeOf(*Gathering::Get(3)).RemainingSeconds(); };
    EXPECT_NEAR(left(), wait + 8 * hour, 60);
    player.ComeBack(3 * hour);
    EXPECT_NEAR(left(), wait + 5 * hour, 60);
    EXPECT_TRUE(Gathering::CallBack(3));
    player.ComeBack(1);
    EXPECT_EQ(Gathering::Get(3)->state, TimedSlotRecord::Ready);
}
