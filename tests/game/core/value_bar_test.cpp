/*
 * Checks a ValueBar taken from the object pool: its fill and trail, segments, shield, mark and the
 * texts that pop up over it. Every test starts with a monster bar at 100 of 100. SetValue,
 * AddExtra and ShowPopupText change the bar at once, while the trail, the mark and the popups move
 * on as the world runs. The popups are pooled objects of their own, for which the bar keeps a list
 * and a set of free places.
 */
#include "game/core/value_bar.h"
#include "engine/ui/ui.h"
#include "game/core/effects/popup_text.h"
#include "game/core/names.h"
#include "game/core/object_pool.h"
#include "tests/test_world.h"

using Kind = HitDisplay::Kind;
using Style = HitDisplay::Style;

namespace {
class ValueBarTest : public testing::Test {
protected:
    // The bar is filled here so that no test depends on the values in the prefab.
    ValueBar& Make(const char* name) {
        ValueBar& made = *ObjectPool::Spawn(name)->Get<ValueBar>();
        made.SetValue(100, 0, 100);
        return made;
    }
    void Show(HitDisplay display, int number = 7) { bar.ShowPopupText(display, number); }

    // Members are built in the order they are declared, and Make spawns into the world, so the
    // world has to stand before the bar.
    TestWorld world{"scenes/room.json"};
    ValueBar& bar = Make("monster bar");
};
}

TEST_F(ValueBarTest, TrailsWhatIsLost) {
    const auto shown = [&] {
        return fmt::format("{:.2f} {:.2f}", bar.valueFill->fillAmount, bar.trailFill->fillAmount);
    };
    // The value drops at once and the trail follows: 0.4 s later it is down from 1.00 to 0.60, and
    // it stops where it meets the value.
    bar.SetValue(40, 0, 100);
    EXPECT_EQ(shown(), "0.40 1.00");
    world.Run(0.4s);
    EXPECT_EQ(shown(), "0.40 0.60");
    world.Run(0.3s);
    EXPECT_EQ(shown(), "0.40 0.40");
    bar.SetValue(80, 0, 100);  // what is won comes at once
    EXPECT_EQ(shown(), "0.80 0.80");
    // A value beyond the maximum is cut to it.
    bar.SetValue(130, 0, 100);
    EXPECT_EQ(bar.value, 100);
}

TEST_F(ValueBarTest, EmptiesOneSegmentAfterTheOther) {
    // Each segment holds 100 of the 300, and the fill is that of the segment in use: 250 leaves
    // the third half full. At exactly 200 the second shows as full, not the third as empty.
    bar.segments = 3;
    bar.valueText = bar.gameObject.AddChild("Value").Add<Text>();
    const struct {
        int value;
        float fill;
        // In the format {0} is the value, {1} the maximum and {2} the percentage, rounded down:
        // 200 of 300 gives 66.
        const char *format, *text;
    } cases[] = {
        {300, 1, "{0}", "300"}, {250, 0.5f, "{0}/{1}", "250/300"}, {200, 1, "{2} %", "66 %"}, {0, 0, "{2} %", "0 %"}};
    for (const auto& each : cases) {
        bar.valueFormat = each.format;
        bar.SetValue(each.value, 0, 300);
        EXPECT_FLOAT_EQ(bar.valueFill->fillAmount, each.fill) << each.value;
        EXPECT_EQ(bar.valueText->text, each.text);
    }
}

TEST_F(ValueBarTest, ShowsAShieldUpToAFullBarAgain) {
    int ended = 0;
    bar.onExtraGone = [&] { ++ended; };
    const struct {
        int add, extra, peak;
        const char* look;  // fills of the shield and of what exceeds the bar
        // The cases add up, on a bar at 80 of 100. A shield of 10 reaches 0.90; with 60 the sum is
        // 140, so the bar is full and 0.40 lies beyond it. The shield stops at 120, where the sum
        // is two full bars. Taking 31 from the last 30 ends at 0 and not below, and calls
        // onExtraGone once, while the peak stays at 120.
        int ended;
    } cases[] = {
        {10, 10, 10, "0.90 -", 0},      {50, 60, 60, "1.00 0.40", 0}, {900, 120, 120, "1.00 1.00", 0},
        {-90, 30, 120, "1.00 0.10", 0}, {-31, 0, 120, "- -", 1},
    };
    bar.SetValue(80, 0, 100);
    // A hidden fill counts as "-", which tells it from one that is shown but empty.
    const auto look = [](const Ref<Image>& fill) {
        return fill->IsActive() ? fmt::format("{:.2f}", fill->fillAmount) : "-";
    };
    for (const auto& each : cases) {
        bar.AddExtra(each.add);
        EXPECT_EQ(bar.extra, each.extra) << each.add;
        EXPECT_EQ(bar.peakExtra, each.peak) << each.add;
        EXPECT_EQ(look(bar.extraFill) + ' ' + look(bar.overflowFill), each.look) << each.add;
        EXPECT_EQ(ended, each.ended) << each.add;
    }
}

TEST_F(ValueBarTest, HidesFullBarsOfMonsters) {
    // The same full value leaves the track of the hero bar visible, so the hiding belongs to the
    // monster bar.
    const ValueBar& heroes = Make("hero bar");
    EXPECT_TRUE(heroes.track->IsActive());
    EXPECT_FALSE(bar.track->IsActive());
    // A shield makes even a full bar worth showing, and it hides again when the shield is gone.
    bar.AddExtra(5);
    EXPECT_TRUE(bar.track->IsActive());
    bar.AddExtra(-5);
    EXPECT_FALSE(bar.track->IsActive());
    bar.SetValue(99, 0, 100);
    EXPECT_TRUE(bar.track->IsActive());
    // The value is still 99, so this shows that the root switch outweighs the rule for damaged
    // bars.
    bar.SetRootActive(false);
    EXPECT_FALSE(bar.track->IsActive());
}

TEST_F(ValueBarTest, BouncesItsMark) {
    bar.ShowMark(true);
    // Showing it again must not disturb the mark, which still starts at 150.
    bar.ShowMark(true);
    EXPECT_EQ(bar.mark->transform.localPosition.y, 150);
    float lowest = 150, highest = 0;
    // The fall from 150 is left out, or it would count as the highest point. The second that
    // follows is sampled frame by frame and covers the bouncing between 30 and 45.
    world.Run(0.12s);
    for (int i = 0; i < 50; ++i) {
        world.Run(0.02s);
        lowest = std::min(lowest, bar.mark->transform.localPosition.y);
        highest = std::max(highest, bar.mark->transform.localPosition.y);
    }
    EXPECT_NEAR(lowest, 30, 1);
    EXPECT_NEAR(highest, 45, 1);
    bar.ShowMark(false);
    EXPECT_FALSE(bar.mark->IsActive());
}

TEST_F(ValueBarTest, WritesEachKindInItsColor) {
    const Color deepRed{187, 38, 25};
    // A hit of 0 shows nothing, but a dodge with 0 shows its word. Lethal and Execute put a word
    // in place of the number. A critical burn keeps the colour of burning and still gets the
    // badge.
    const struct {
        HitDisplay display;
        int number;
        const char* text;  // none: nothing is shown
        Color color;
    } cases[] = {
        {{Kind::Hit}, 24, "24", {255, 255, 255}},
        {{Kind::Hit}, 0, nullptr, {}},
        {{Kind::Hit, Style::Critical}, 57, "57", deepRed},
        {{Kind::Hit, Style::Lethal}, 57, "Knockout!", deepRed},
        {{Kind::Hit, Style::Execute}, 57, "Finished!", deepRed},
        {{Kind::Dodged}, 0, "Dodged", {255, 235, 4}},
        {{Kind::Blocked}, 0, "Blocked", {0, 255, 0}},
        {{Kind::Healed, Style::Heal}, 12, "+12", {0, 255, 0}},
        {{Kind::Burn, Style::Critical}, 9, "9", {255, 150, 50}},
        {{Kind::Marked}, 30, "30", {238, 255, 93}},
    };
    for (const auto& each : cases) {
        Show(each.display, each.number);
        ASSERT_EQ(bar.popups.size(), each.text ? 1 : 0);
        if (!each.text) continue;
        const PopupText& popup = *bar.popups[0];
        EXPECT_EQ(popup.label->text, each.text);
        EXPECT_EQ(popup.label->color, each.color) << each.text;
        EXPECT_EQ(popup.badge->IsActive(), each.display.style == Style::Critical) << each.text;
        // By now the text has run out and left the list, so the next case finds room for exactly
        // one. The reference stays usable because a popup goes back to the pool instead of being
        // destroyed.
        world.Run(1.2s);
        EXPECT_FALSE(popup.IsActive()) << each.text;
    }
}

TEST_F(ValueBarTest, ALastingNumberShrinksThenFades) {
    Show({Kind::Hit, Style::Lasting}, 5);
    const PopupText& popup = *bar.popups[0];
    const struct {
        // These times add up to 0.25, 0.5 and 1.25 s. The scale falls evenly from 1 to 0.57 in the
        // first half second, which makes 0.785 the middle, and only later does the alpha drop.
        std::chrono::duration<double> after;
        float scale, alpha;
    } cases[] = {{0.25s, 0.785f, 1}, {0.25s, 0.57f, 1}, {0.75s, 0.57f, 0.5f}};
    for (const auto& each : cases) {
        world.Run(each.after);
        EXPECT_NEAR(popup.content->transform.localScale.x, each.scale, 0.02f);
        EXPECT_NEAR(popup.content->alpha, each.alpha, 0.03f);
    }
    world.Run(0.8s);
    EXPECT_FALSE(popup.IsActive());
}

TEST_F(ValueBarTest, GivesSixTextsRoom) {
    constexpr int first = 2001;  // with critical hits of four digits
    for (int i = 0; i < 6; ++i) Show({Kind::Hit, Style::Critical}, first + i);
    const auto places = [&] {
        std::vector<Vec3> found;
        for (const auto& each : bar.popups) found.push_back(each->content->transform.localPosition);
        return found;
    };
    // Taken before any frame runs, so these are the places where the texts begin.
    const std::vector<Vec3> six = places();
    for (std::size_t i = 0; i < six.size(); ++i)
        for (std::size_t j = 0; j < i; ++j) {
            const Vec3 apart = glm::abs(six[i] - six[j]);
            EXPECT_TRUE(apart.x > 70 || apart.y > 35) << "they cover each other: " << i << ' ' << j;
        }
    EXPECT_TRUE(bar.popupSlots.empty());

    // With no free place left, the text numbered 2001 has to go: 2002 becomes the front of the
    // list, and the new one at its end stands where 2001 began.
    Show({}, 7);  // takes the place of the oldest
    EXPECT_EQ(bar.popups.size(), 6);
    EXPECT_EQ(bar.popups.front()->number, first + 1);
    EXPECT_EQ(places().back(), six.front());
    // Each text that ends gives its place back, so six are free again.
    world.Run(1s);
    EXPECT_EQ(bar.popupSlots.size(), 6);
}

TEST_F(ValueBarTest, TextsFollowAndOutliveTheirBar) {
    Show({});
    const PopupText& popup = *bar.popups[0];
    bar.transform.SetPosition({3, 0, 0});
    world.Run(0.02s);
    EXPECT_EQ(popup.transform.Position(), Vec3(3, 0, 0));
    // From here on the reference to the bar is dead. The popup has to finish without it and return
    // to the pool, where the next spawn finds the very same object.
    bar.gameObject.DestroyNow();
    world.Run(0.2s);
    EXPECT_TRUE(popup.IsActive());
    world.Run(1s);
    EXPECT_EQ(ObjectPool::Spawn(Prefabs::popupText).Get(), &popup.gameObject);
}
