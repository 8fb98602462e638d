/*
 * Scrolls and jumps through lists of chapters and compares what a player would see with places
 * worked out by hand. Make puts a list below a screen that owns the chapters; the tests then
 * change that vector directly, and the frame that Seen runs brings the change to the cells. Seen
 * sums up the visible cells as first number, last number and distance from the start of the view.
 */
#include "game/ui/widgets/loop_scroll_list.h"
#include "tests/test_world.h"

namespace {
struct Chapter {
    int number;
    float length = 100;
};

class Chapters : public Screen {
public:
    std::vector<Chapter> chapters;
};

// A list in a view of 600, whose cells show the numbers of chapters.
class LoopScrollListTest : public testing::Test {
protected:
    LoopScrollListTest() {
        // A fixture is built for each test, but a static is set up once, so the types are
        // registered a single time.
        static const bool known = [] {
            Types types;
            types.Add<Chapter>().Fields<&Chapter::number, &Chapter::length>();
            types.Add<Chapters>().Fields<&Chapters::chapters>();
            return true;
        }();
        EXPECT_TRUE(known);
    }
    void Make(int count, const char* view = "{}") {
        GameObject& canvas = world.SpawnJson(R"({ "Canvas": {} })");
        auto& screen = canvas.Add<Chapters>();
        for (int i = 0; i < count; ++i) screen.chapters.push_back({i});
        chapters = &screen.chapters;
        // Doubled braces come out of fmt as single ones; the lone pair takes the settings of the
        // view.
        GameObject& made = world.SpawnJson(fmt::format(R"({{
            "from": "prefabs/ui/long_list.json", "RectTransform": {{ "sizeDelta": [600, 600] }}, "ScrollView": {},
            "LoopScrollList": {{ "of": "chapters", "size": "length", "cell": {{
                "RectTransform": {{}}, "Text": {{}}, "Shows": {{ "with": ["number"] }} }} }} }})",
                                                       view));
        made.SetParent(canvas, false);
        list = made.Get<LoopScrollList>();
        world.Run(0.02s);
    }
    const std::vector<std::unique_ptr<GameObject>>& Cells() const { return list->gameObject.Find("Items")->Children(); }

    // The numbers that a player sees, and how far the first cell is from the start of the view.
    std::string Seen() {
        world.Run(0.02s);
        const auto window = list->gameObject.Get<RectTransform>()->OnCanvas();
        const bool sideways = list->gameObject.Get<ScrollView>()->horizontal;
        std::map<int, float> places;
        for (const auto& each : Cells()) {
            const auto box = each->Get<RectTransform>()->OnCanvas();
            // Canvas coordinates grow upwards, so a vertical list measures from the top edge down,
            // a sideways one from the left edge.
            const float start = sideways ? box.min.x - window.min.x : window.max.y - box.max.y;
            const float end = sideways ? box.max.x - window.min.x : window.max.y - box.min.y;
            // The map sorts by number, so the order in which cells are reused among the children
            // doesn't matter.
            if (each->IsActive() && start < 600 && end > 0) places[std::stoi(each->Get<Text>()->text)] = start;
        }
        if (places.empty()) return "";
        const int first = places.begin()->first, last = places.rbegin()->first;
        // With entry 52 gone, 49 to 56 spans eight numbers but seven cells, which counts as a gap.
        return fmt::format("{}-{}{} at {}", first, last, last - first + 1 == std::ssize(places) ? "" : " with gaps",
                           std::lround(places.begin()->second));
    }
    std::string Scroll(float offset) {
        list->gameObject.Get<ScrollView>()->SetOffset({offset, offset});
        return Seen();
    }

    TestWorld world;
    std::vector<Chapter>* chapters = nullptr;
    Ref<LoopScrollList> list;
};
}

TEST_F(LoopScrollListTest, ShowsAnyLengthWithFewCells) {
    Make(500);
    // Entry i starts at 10 + 102 * i: a margin of 10, cells of 100 and 2 between them. Entry 5
    // starts at 520, entry 6 at 622 and so out of view.
    EXPECT_EQ(Seen(), "0-5 at 10");
    EXPECT_EQ(list->gameObject.Find("Items")->Get<RectTransform>()->Size().y, 500 * 102 - 2 + 20);
    // Entry 9 starts at 928, which is 92 before the offset of 1020.
    EXPECT_EQ(Scroll(1020), "9-15 at -92");
    EXPECT_EQ(Scroll(30000), "294-299 at -2");
    EXPECT_EQ(Cells().size(), 10u);
    chapters->resize(3);
    EXPECT_EQ(Seen(), "0-2 at 10");
    chapters->clear();
    EXPECT_EQ(Seen(), "");
}

TEST_F(LoopScrollListTest, JumpsCountingFromEitherEnd) {
    Make(0);
    // From Down the index counts back from the last entry: 10 of 500 is entry 489, which comes to
    // rest 10 above the lower edge. Four entries are shorter than the view, so the list stays at
    // its start, and index 99 of 20 ends at the last entry.
    const struct {
        std::size_t count;
        int index;
        ScrollDirection from;
        const char* seen;
    } cases[] = {
        {500, 200, ScrollDirection::Up, "199-205 at -92"},  {500, 0, ScrollDirection::Down, "494-499 at -20"},
        {500, 10, ScrollDirection::Down, "484-490 at -20"}, {4, 2, ScrollDirection::Up, "0-3 at 10"},
        {20, 99, ScrollDirection::Up, "14-19 at -20"},
    };
    for (const auto& each : cases) {
        list->JumpTo(each.index, each.from);  // even before there is anything
        chapters->clear();
        for (int i = 0; i < int(each.count); ++i) chapters->push_back({i});
        EXPECT_EQ(Seen(), each.seen) << each.count << ' ' << each.index;
    }
}

TEST_F(LoopScrollListTest, StaysWhereItIsWhenAnEntryGoes) {
    Make(100);
    EXPECT_EQ(Scroll(5100), "49-55 at -92");
    chapters->erase(chapters->begin() + 52);
    EXPECT_EQ(Seen(), "49-56 with gaps at -92");
    Scroll(1e6f);
    // The list stood at its very end, so losing an entry has to pull the offset back to the new
    // end.
    chapters->pop_back();
    EXPECT_EQ(Seen(), "93-98 at -20");
}

TEST_F(LoopScrollListTest, CellsMayHaveAnyLength) {
    Make(0, R"({ "horizontal": true, "vertical": false })");
    for (int i = 0; i < 200; ++i) chapters->push_back({i, i < 20 ? 400.0f : 20.0f});
    EXPECT_EQ(Seen(), "0-1 at 10");
    // Entry 19 starts at 10 + 19 * 402 = 7648, and entry 31 at 8292, just inside the view that
    // ends at 8300.
    EXPECT_EQ(Scroll(7700), "19-31 at -52");
    EXPECT_EQ(Scroll(9000), "63-90 at -4");
    (*chapters)[70].length = 400;  // unfolds
    // Entry 70 now reaches from 150 to 550, which leaves room for three more. Those before it keep
    // their places.
    EXPECT_EQ(Seen(), "63-73 at -4");
}

TEST_F(LoopScrollListTest, ARowMayHaveSeveralCells) {
    Make(0);
    list->columns = 3;
    for (int i = 0; i < 499; ++i) chapters->push_back({i});
    EXPECT_EQ(Seen(), "0-17 at 10");
    EXPECT_EQ(Scroll(1020), "27-47 at -92");
    const auto middle = [&](const char* cell) {
        return list->gameObject.Find("Items")->Find(cell)->Get<RectTransform>()->OnCanvas().Middle();
    };
    EXPECT_EQ(middle("31") - middle("30"), Vec2(102, 0));
    EXPECT_EQ(middle("30") - middle("32"), Vec2(-204, 0));
    EXPECT_EQ(middle("33") - middle("30"), Vec2(0, -102));
    list->JumpTo(0, ScrollDirection::Down);
    // 499 entries make 167 rows, and the last row holds just entry 498.
    EXPECT_EQ(Seen(), "483-498 at -20");
    for (const int count : {6, 4, 5}) {
        chapters->resize(count);
        // Growing from 4 to 5 appends an entry with number 0, so the numbers are written anew.
        for (int i = 0; i < count; ++i) (*chapters)[i] = {i};
        EXPECT_EQ(Seen(), fmt::format("0-{} at 10", count - 1));
    }
}

TEST_F(LoopScrollListTest, GlidesToEitherEnd) {
    Make(500);
    list->ScrollTo(ScrollDirection::Down);
    world.Run(0.1s);
    list->ScrollTo(ScrollDirection::Up);  // too soon
    world.Run(2s);
    EXPECT_EQ(Seen(), "494-499 at -20");
    list->ScrollTo(ScrollDirection::Up);
    world.Run(2s);
    EXPECT_EQ(Seen(), "0-5 at 10");
}
