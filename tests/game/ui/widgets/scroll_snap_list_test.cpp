/*
 * Moves a row of pages by calls, by fingers and through a field of a screen, and checks where it
 * comes to rest. The place is read from the scroll view as a share of the whole way, while the
 * listener collects each page number that the list tells. Both are needed, since a new page is
 * told before the glide to it ends.
 */
#include "game/ui/widgets/scroll_snap_list.h"
#include "game/ui/shows.h"
#include "tests/test_world.h"

namespace {
class Book : public Screen {
public:
    int page = 2;
};

class ScrollSnapListTest : public testing::Test {
protected:
    ScrollSnapListTest() {
        // This frame runs before anyone listens, so what the list does while it sets itself up is
        // not in heard.
        world.Run(0.02s);
        list.onIndexChanged.Add({}, [this](int page) { heard += std::to_string(page) + ' '; });
    }
    // With five pages there are four steps between them, so page 1 lies at 0.25 and page 4 at 1.
    float Place() const { return list.gameObject.Get<ScrollView>()->NormalizedPosition().x; }
    std::string Heard() { return std::exchange(heard, ""); }

    TestWorld world;
    GameObject& canvas = world.SpawnJson(R"({ "Canvas": {}, "children": {
        "Pages": { "from": "prefabs/ui/pages.json", "ScrollSnapList": { "pageCount": 5 } } } })");
    ScrollSnapList& list = *canvas.GetInChildren<ScrollSnapList>();
    std::string heard;
};
}

TEST_F(ScrollSnapListTest, JumpsAndGlidesToPages) {
    list.JumpTo(1);
    EXPECT_EQ(Place(), 0.25f);
    list.SnapTo(4);
    EXPECT_EQ(Heard(), "1 4 ");  // told at once, though it has yet to get there
    EXPECT_EQ(Place(), 0.25f);   // though it has yet to get there
    world.Run(1s);
    EXPECT_EQ(Place(), 1);
    // Pages that don't exist neither move the list nor tell anything.
    for (const int nowhere : {-1, 5}) list.SnapTo(nowhere), list.JumpTo(nowhere);
    list.SnapToCurrent();
    world.Run(1s);
    EXPECT_EQ(Place(), 1);
    EXPECT_EQ(Heard(), "");
}

// Pages are 540 wide.
TEST_F(ScrollSnapListTest, ComesToRestOnTheNearestPage) {
    // Each case starts on the page where the one before it ended. Running a second before the
    // release takes the speed out of the drag, so distance alone decides: from page 0, 170 is less
    // than a third of 540 and 200 is more. From page 1 the same 200 is less than half and turns
    // nothing.
    const struct {
        const char* script;
        int page;
    } cases[] = {
        {"press 600 640; drag 430 640 0.5; run 1; release; run 1", 0},
        {"press 600 640; drag 400 640 0.5; run 1; release; run 1", 1},  // the first one turns after a third of the way
        {"press 600 640; drag 400 640 0.5; run 1; release; run 1", 1},
        {"press 600 640; drag 450 640 0.06; release; run 1", 2},  // thrown
        {"press 200 640; drag 300 640 0.5; release; tap 300 640; run 1", 2},
    };
    for (const auto& each : cases) {
        world.Play(each.script);
        EXPECT_EQ(list.get_CurrentIndex(), each.page) << each.script;
        EXPECT_NEAR(Place(), each.page / 4.0f, 0.001f) << each.script;
    }
    EXPECT_EQ(Heard(), "1 2 ");
}

TEST_F(ScrollSnapListTest, SpreadsNarrowPagesEvenly) {
    list.itemWidth = 200;
    list.Setup(4);  // 800 wide, in a window of 540
    list.JumpTo(1);
    // The view can move by 800 - 540 = 260, and three equal steps share that; a step of the full
    // 200 would give 0.77 here.
    EXPECT_NEAR(Place(), 1 / 3.0f, 0.001f);
    // A single page leaves no step to divide by, and the current index 1 no longer exists.
    list.Setup(1);
    EXPECT_EQ(Place(), 0);
    EXPECT_EQ(list.get_CurrentIndex(), 0);
}

TEST_F(ScrollSnapListTest, SharesItsPageWithTabs) {
    static const bool known = [] {
        Types types;
        types.Add<Book>().Fields<&Book::page>();
        return true;
    }();
    ASSERT_TRUE(known);
    GameObject& object = world.SpawnJson(R"({ "Canvas": {} })");
    Book& book = object.Add<Book>();
    GameObject& made = world.SpawnJson(R"({ "from": "prefabs/ui/pages.json", "ScrollSnapList": { "page": "page" },
        "children": { "Items/A": { "Image": {} }, "Items/B": { "Image": {} }, "Items/C": { "Image": {} } } })");
    made.SetParent(object, false);
    const ScrollSnapList& pages = *made.Get<ScrollSnapList>();
    world.Run(0.02s);
    EXPECT_EQ(pages.get_CurrentIndex(), 2);  // one for each child
    EXPECT_EQ(made.Get<ScrollView>()->NormalizedPosition().x, 1);
    // The field works both ways: writing it glides the list to the middle of three pages, and the
    // drag below writes it back.
    book.page = 1;
    world.Run(1s);
    EXPECT_EQ(made.Get<ScrollView>()->NormalizedPosition().x, 0.5f);
    world.Play("press 300 640; drag 640 640 0.3; release; run 0.02");
    EXPECT_EQ(book.page, 0);
}
