#include "game/progress/shop/notice_list.h"
#include "game/data/player/counter_store.h"
#include "game/data/program/resource_version.h"
#include "game/framework/event_bus.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/game_data_manager.h"
#include "tests/test_world.h"

namespace {
class NoticeListTest : public testing::Test {
protected:
    NoticeListTest() { Service<TrustedClock>().localUtcOffsetMs = 8 * 3'600'000; }  // where the server is
    static std::string Notice(const std::string& id, const std::string& conditions) {
        std::string quoted;
        for (const char each : conditions) quoted += each == '"' ? "\\\"" : std::string(1, each);
        return fmt::format(R"("{0}": {{ "id": "{0}", "title": "{0}", "endTime": 4102444800, "conditions": "{1}",
                            "entries": {{ "1": {{ "itemId": "102", "count": 5 }} }} }})",
                           id, quoted);
    }
    static void Load(const std::string& notices) {
        NoticeList::Load(JsonUtil::Parse("{" + notices + "}"));
        NoticeList::Evaluate();
    }
    static std::string Active() {
        std::string ids;
        for (const ActivityRecord& each : NoticeList::GetActive()) ids += each.id + ' ';
        return ids;
    }

    static bool Buy(const std::string& id) {
        const auto& active = NoticeList::GetActive();
        const auto notice = std::ranges::find(active, id, &ActivityRecord::id);
        return notice != active.end() && NoticeList::Buy(*notice);
    }

    TestWorld world;
};
}

TEST_F(NoticeListTest, ConditionsTellWhomTheyAreFor) {
    GameDataManager::AddGems(7, false);
    const struct {
        const char* conditions;
        bool isActive;
    } cases[] = {
        {R"()", true},
        {R"({"gemRange": "7"})", true},
        {R"({"gemRange": "8"})", false},
        {R"({"gemRange": "5|9"})", true},
        {R"({"gemRange": "-1|6"})", false},
        {R"({"gemRange": "7|many"})", true},
        {R"({"floatRange": "0.5|2"})", false},
        {R"({"hidden": "1"})", false},
        {R"({"hidden": "no number"})", true},
        {R"({"minVersion": "1000"})", false},
        {R"({"unlockState2": "1", "unlockState4": "0"})", true},
        {R"({"unlockState2": "0"})", false},
        {R"({"listIndex3": "1"})", false},
        {R"({"slotRangesA": "1"})", false},  // he wears nothing
        {R"({"slotRangesB": "-1;-1|3"})", false},
        {R"({"installDaysRange": "1|1", "activeDaysRange": "1", "somethingNew": "5"})", true},
    };
    for (const auto& each : cases) {
        Load(Notice("a", each.conditions));
        EXPECT_EQ(NoticeList::CountActive(), each.isActive) << each.conditions;
    }
    EXPECT_NE(world.Log().find("a: gemRange: expected a number"), std::string::npos);
}

TEST_F(NoticeListTest, WhatIsForPlayersWhoReturnEndsAtTheirMidnight) {
    for (const int hours : {8, 1, 0, -8}) {
        Service<TrustedClock>().localUtcOffsetMs = hours * 3'600'000;
        Load(Notice("today", R"({"dayGapRange": "-1"})"));
        const std::int64_t end = NoticeList::GetActive().at(0).endTime;
        EXPECT_EQ(end, TrustedClock::NowUnixSeconds() + CounterStore::SecondsUntilNextDay()) << hours;
    }
}

TEST_F(NoticeListTest, AMistakeCostsOnlyItsNotice) {
    Load(
        Notice("range", R"({"gemRange": "1|2|3"})") + ',' + Notice("kind", R"({"tag": 5})") + ',' +
        Notice("slots", R"({"slotRangesA": "1;2;3;4;5;6;7"})") + ',' + Notice("json", "{") + ',' +
        Notice("late", R"({"priority": 5})") + ',' + Notice("first", R"({"priority": "1"})") +
        R"(, "empty": { "id": "empty", "title": "empty", "endTime": 4102444800 })" +
        R"(, "wrong": { "id": "wrong", "title": "wrong", "endTime": 4102444800, "entries": { "1": { "itemId": "x" } } })");
    EXPECT_EQ(Active(), "first late ");
    const std::string log = world.Log();
    for (const char* each :
         {"range: ", "kind: ", "slots: ", "json: ", "late: ", "empty: ", "wrong: there is no item x"})
        EXPECT_NE(log.find(each), log.npos) << each;
}

TEST_F(NoticeListTest, OnlyWhatHasNoPriceIsAGift) {
    const struct {
        const char *price, *count;  // as JSON
        bool isActive;
        int paid = 0;
    } cases[] = {
        {R"("")", "5", true},          {"null", "5", true},         {R"("0")", "5", true},
        {R"(" 120")", "5", true, 120}, {"120", "5", true, 120},     {R"("1,200")", "5", false},
        {R"("120 gems")", "5", false}, {R"("-120")", "5", false},   {R"("3000000000")", "5", false},
        {"[120]", "5", false},         {R"("120")", "null", false}, {R"("")", R"("some")", false},
    };
    for (const auto& each : cases) {
        Load(fmt::format(R"("a": {{ "id": "a", "title": "offer", "endTime": 4102444800, "text5": {},
                            "entries": {{ "1": {{ "itemId": "8", "count": {} }} }} }})",
                         each.price, each.count));
        EXPECT_EQ(NoticeList::CountActive(), each.isActive) << each.price << each.count;
        EXPECT_EQ(world.Log().empty(), each.isActive) << each.price << each.count;
        for (const ActivityRecord& notice : NoticeList::GetActive()) EXPECT_EQ(NoticeList::GetPrice(notice), each.paid);
    }
}

TEST_F(NoticeListTest, NobodyIsOfferedWhatHeHas) {
    constexpr auto stargazer = R"("a": { "id": "a", "endTime": 4102444800,
                                   "entries": { "1": { "itemId": "113", "count": 1 } } })";
    Load(stargazer);
    EXPECT_TRUE(NoticeList::CountActive());
    GameDataManager::UnlockRecord(HeroId::Stargazer);
    Load(stargazer);
    EXPECT_FALSE(NoticeList::CountActive());
}

TEST_F(NoticeListTest, ElevenAtMost) {
    int changes = 0;
    NoticeList::AddChangeListener({}, [&] { ++changes; });
    std::string notices = Notice("10", "");
    Load(notices);
    EXPECT_EQ(changes, 1);
    for (int i = 11; i < 22; ++i) notices += ',' + Notice(std::to_string(i), "");
    Load(notices);
    EXPECT_EQ(Active(), "10 11 12 13 14 15 16 17 18 19 20 ");
}

TEST_F(NoticeListTest, AnOfferIsBoughtOnce) {
    NoticeList::Load(ResourceVersion::LoadJsonFromResources("news.json"));
    NoticeList::Evaluate();
    EXPECT_EQ(Active(), "welcome gatherers market ");
    EXPECT_TRUE(Buy("welcome"));
    EXPECT_EQ(GameDataManager::GetCoins(), 300);
    EXPECT_FALSE(Buy("welcome"));
    EXPECT_FALSE(Buy("market"));  // with too few gems it stays
    GameDataManager::AddGems(130, false);
    EXPECT_TRUE(Buy("market"));
    EXPECT_EQ(GameDataManager::GetGems(), 10);
    world.Restart();
    NoticeList::Load(ResourceVersion::LoadJsonFromResources("news.json"));
    NoticeList::Evaluate();
    EXPECT_EQ(Active(), "gatherers ");
}
