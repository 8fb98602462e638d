#include "engine/base/clock.h"
#include "game/data/player/counter_store.h"
#include "game/framework/trusted_clock.h"
#include "game/online/switches/condition_evaluator.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "tests/test_world.h"

namespace {
class Conditions : public testing::Test {
protected:
    Conditions() {
        Service<Clock>().date = 1'800'000'000;  // 2027-01-15, a Friday
        world.Restart();
        Service<TrustedClock>().localUtcOffsetMs = 0;
    }
    // "1" holds, "0" doesn't, "?" makes no sense, which is a line in the log, too.
    std::string Try(const std::string& condition) {
        const auto result = ConditionEvaluator::Evaluate(condition);
        EXPECT_EQ(world.Log().empty(), result.has_value()) << condition;
        return !result ? "?" : *result ? "1" : "0";
    }

    TestWorld world;
};
}

TEST_F(Conditions, JoinComparisons) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "1"},
        {" \n ", "1"},
        {"2>1", "1"},
        {"2 >= 3", "0"},
        {"1 < 2 | 2 < 1 & 2 < 1", "1"},  // & binds tighter
        {"(1 < 2 | 2 < 1) && 2 < 1", "0"},
        {"!(1 < 2)", "0"},
        {"!!1 == 1", "0"},  // twice is still once
        {"2 < 1 || !(2 = 1)", "1"},
        {"1 != 2 &", "1"},  // what breaks off doesn't count
        {"PlayMinutes", "0"},
        {"PlayMinutes >", "0"},
        {"1 == 1 & Country === \"D", "1"},
        {"PlayMinutes & 1 == 1", "?"},
        {"1 2", "?"},
        {"1 < 2 2 < 3", "?"},
        {"1 < 2 &| 2 < 3", "?"},
        {"1 <> 2", "?"},  // not in use
        {"1 <=> 2", "?"},
        {"> 2", "?"},
        {"(1 < 2", "?"},
        {"1 < 2)", "?"},
        {"one < 2", "?"},
        {"Nothing[at_all] == 0", "?"},
        {"CountToday[] == 0", "?"},
    };
    for (const auto& [condition, expected] : cases) EXPECT_EQ(Try(condition), expected) << condition;
    const auto inBrackets = [](int depth) { return std::string(depth, '(') + "1==1" + std::string(depth, ')'); };
    EXPECT_EQ(Try(inBrackets(100)), "1");
    EXPECT_EQ(Try(inBrackets(100'000)), "?");
}

TEST_F(Conditions, CompareTexts) {
    const std::pair<const char*, const char*> cases[] = {{"\"a b\" === \"a b\"", "1"},
                                                         {"a === \"\"", "?"},
                                                         {"b =<< a,b,c", "1"},
                                                         {"b =<< ab,c", "0"},
                                                         {"Country === US", "1"},
                                                         {"Country =<< DE,US", "1"},
                                                         {"abc >> b", "1"},
                                                         {"b << abc", "1"},
                                                         {"abc << b", "0"},
                                                         {"\"PlayMinutes\" < 1", "1"}};
    for (const auto& [condition, expected] : cases) EXPECT_EQ(Try(condition), expected) << condition;
}

TEST_F(Conditions, KnowTheGame) {
    DayCounterKeys::Add(Counter::BoxesOpened, 2);
    GameDataManager::GetEnergy();
    const std::pair<const char*, const char*> cases[] = {
        {"PlayMinutes < 30 & CountToday[BoxesOpened] == 2", "1"},
        {"CountToday[Merges] == 0", "1"},
        {"Resource[energy] == 20 & Resource[nothing] == -1", "1"},
        {"Now > 2027-01-01 & Now < 2027-01-16", "1"},
        {"Now > 2027-01-15T07:59 & NowUtc < 2027-01-15T08:01", "1"},
        {"Now > 2027-02-30", "?"},
        {"TimeOfDay > 07:59 & TimeOfDay < 08:01 & TimeOfDay === 08:00", "1"},
        {"Weekday == 5", "1"},
        {"Version == 1.0.0 & Version > 0.9.9 & Version === 1.0.0", "1"},
        {"Sessions > long", "?"},  // it can't convert that
        {"Tier == New & PlayTimeTier < TwoHours", "1"},
        {"Tier == Ancient", "?"},
        {"ReviewAsked == ReviewRequested & IsDesktop == 1 & LoggedIn == 0", "1"},
    };
    for (const auto& [condition, expected] : cases) EXPECT_EQ(Try(condition), expected) << condition;
}

// The test begins at 8:00 in Greenwich.
TEST_F(Conditions, GoByThePlayersOwnTime) {
    const std::pair<double, const char*> cases[] = {
        {8, "TimeOfDay >= 16:00 & TimeOfDay < 16:01 & TimeOfDay === 16:00 & Weekday == 5"},
        {-8, "TimeOfDay < 00:01 & TimeOfDay === 00:00 & Now === 2027-01-15T00:00"},
        {-9, "TimeOfDay >= 18:00 & TimeOfDay === 23:00 & Weekday == 4 & Now < 2027-01-15"},
        {5.5, "TimeOfDay === 13:30 & TimeOfDay > 13:29 & NowUtc < 2027-01-15T08:01 & FirstLaunch < Now"},
    };
    for (const auto& [hours, condition] : cases) {
        Service<TrustedClock>().localUtcOffsetMs = std::llround(hours * 3'600'000);
        EXPECT_EQ(Try(condition), "1") << condition;
    }
}

// Servers and designers rely on the names, so each of them answers.
TEST_F(Conditions, HaveAllFunctions) {
    for (const auto& [name, number] : TypeOf<ConditionBuiltin>().members) {
        const ConditionFunction* function = ConditionEvaluator::FindFunction(std::string(name));
        ASSERT_TRUE(function) << name;
        EXPECT_NO_THROW(function->GetText("energy")) << name;
        EXPECT_TRUE(!function->numberGetter || std::isfinite(function->GetNumber("energy"))) << name;
    }
    EXPECT_EQ(ConditionEvaluator::GetNumber("Nobody"), std::nullopt);
    EXPECT_NE(world.Log(), "");
}
