#include "engine/base/clock.h"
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

    void Start(double after, double wrongBy = 0) {
        world.Run(0.02s);
        date += after;
        Service<Clock>().date = date + wrongBy;
        world.Restart();
        world.Run(0.1s);
    }

    // What he has had today, and what he waits for.
    std::string Look() {
        const RegenResource& energy = GameDataManager::GetEnergy();
        const auto tenMinutes = [](int place) {
            return Gathering::TimeOf(*Gathering::Get(place)).RemainingSeconds() / 600;
        };
        std::string text = fmt::format(
            "gift {}{}, card for {} days{}, {} energy, next in {}, heroes back in {} and {}, endless for {}, {} free "
            "gifts, royal chest in {}, {} killed, known for {} days, tasks",
            GetSignInDay().number, GetSignInDay().isTaken ? " taken" : "", ActivityCalendar::RemainingDays(),
            ActivityCalendar::IsOpen() ? "" : ", taken", energy.get_Value(), energy.RemainingSeconds() / 60,
            tenMinutes(4), tenMinutes(3), GetRunPrice({.mode = GameMode::Endless}).count, CountFreeGifts(),
            GetChestWait(ChestKind::Royal) / 60, DayCounterKeys::GetToday(Counter::MonstersKilled),
            CounterStore::DaysSinceFirst("sign_in"));
        for (const auto& [id, state] : Tasks::GetDailyTasks()) text += fmt::format(" {}", id);
        return text + '\n';
    }

private:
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
        {"since the battery was empty", {-20'000.3}},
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
