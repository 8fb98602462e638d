#include "game/data/tables/countdown.h"
#include "game/data/tables/grid.h"
#include "game/data/tables/json_field.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/data/tables/random_util.h"
#include "game/data/tables/sectioned_text.h"
#include "tests/test_world.h"

TEST(Countdown, ShowsOnlyTheUnitsThatAreAskedFor) {
    const Countdown::Units clock{.hours = true, .minutes = true, .seconds = true};
    const Countdown::Units all{true, true, true, true, true};
    const struct {
        std::int64_t ms;
        Countdown::Units units;
        std::vector<std::string> separators;
        bool pad, skipLeadingZeros;
        const char* text;
    } cases[] = {
        {3'723'004, clock, {}, true, false, "01:02:03"},
        {3'723'004, clock, {}, false, false, "1:2:3"},
        {3'723'004, {.days = true, .hours = true, .minutes = true}, {}, true, true, "01:02"},
        {3'723'004, {false, true, true, true, true}, {"h ", "m ", "s ", "ms"}, true, false, "01h 02m 03s 004ms"},
        {90'000'000, {.hours = true}, {}, true, false, "25"},
        {93'600'000, {.days = true, .hours = true}, {}, true, false, "1:02"},
        {0, all, {}, true, false, "0:00:00:00:000"},
        {0, all, {}, true, true, "000"},
        {183'845'000, {true, true, true, true}, {"d ", "-"}, true, false, "2d 03-04-05"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(Countdown(each.ms, each.units).Format(each.separators, each.pad, each.skipLeadingZeros), each.text);
}

TEST(NumberText, IsWrittenAsItsReadersDo) {
    TestWorld world;
    EXPECT_EQ(TimeText(86400), "24:00:00");
    EXPECT_EQ(TimeText(3 * 86400 - 1), "2d 23h 59m");
    EXPECT_EQ(PercentText(0.5), "50%");
    Localization::SetLanguage("ChineseSimplified");
    EXPECT_EQ(TimeText(3 * 86400 - 1), "2天23小时59分");
    EXPECT_EQ(PercentText(0.5), "50%");
}

TEST(JsonField, ReadsWhatIsMissingAsNothing) {
    const JsonField root = JsonUtil::Parse(R"({"half": 5.5, "text": " 42 ", "big": "1e3", "off": false, "list": [7]})");
    EXPECT_EQ(root.Get("half").ToInt(), 0);
    EXPECT_EQ(root.Get("half").ToFloat(), 5.5f);
    EXPECT_EQ(root.Get("text").ToLong(), 42);
    EXPECT_EQ(root.Get("big").ToDouble(), 1000);
    EXPECT_EQ(root.Get("list").GetAt(0).ToStringValue(), "7");
    EXPECT_FALSE(root.Get("off").ToBool() || root.Get("list").ToBool());
    EXPECT_TRUE(root.Get("list").GetAt(-1).get_IsNull() && root.Get("text").Get("x").Get("y").get_IsNull());
    EXPECT_TRUE(JsonUtil::Parse("{broken").get_IsNull());
    std::string keys;
    root.ForEachMember([&](const std::string& key, const JsonField&) { return keys += key, key != "text"; });
    EXPECT_EQ(keys, "halftext");
}

TEST(SectionedText, KeepsKeysAndValuesAsTheyStand) {
    const JsonField root(SectionedText::Parse("lost=1\neast\r\nurl=a=b\nempty=\nwest\nkey = x\n# east\n\neast\nurl=c"));
    EXPECT_EQ(root.Get("east").Get("url").ToStringValue(), "c");
    EXPECT_TRUE(root.Get("east").Get("empty").get_IsValue());
    EXPECT_EQ(root.Get("west").Get("key ").ToStringValue(), " x");
    EXPECT_TRUE(root.Get("lost").get_IsNull());
}

TEST(RandomUtil, DrawsByWeight) {
    TestWorld world;
    std::vector<WeightedEntry> entries{{0}, {3}, {1}};
    int counts[4] = {};
    for (int i = 0; i < 4000; ++i) ++counts[RandomUtil::WeightedChoice(entries)->weight];
    EXPECT_EQ(counts[0], 0);
    EXPECT_NEAR(counts[3], 3000, 150);
    while (RandomUtil::TakeWeightedChoice(entries)) {
    }
    EXPECT_EQ(entries.size(), 1u);
    EXPECT_EQ(RandomUtil::RandomElement(std::vector<int>{}), 0);
}

TEST(Grid, GrowsRowByRow) {
    Grid<int> grid(2, 3);
    grid.At(1, 2) = 5;
    EXPECT_EQ(grid.get_Rows() * 10 + grid.get_Columns(), 23);
    EXPECT_EQ(grid.At(1, 2), 5);
    EXPECT_THROW(grid.At(2, 0), std::out_of_range);
}
