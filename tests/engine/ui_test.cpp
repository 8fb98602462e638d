#include "engine/base/assets.h"
#include "engine/base/utf8.h"
#include "engine/picture/glyphs.h"
#include "engine/system/input.h"
#include "engine/ui/controls.h"
#include "tests/test_world.h"

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

namespace {
class UiTest : public testing::Test {
protected:
    // What stands on a canvas of 720 x 1280.
    GameObject& Show(const std::string& children) {
        GameObject& canvas = world.SpawnJson(R"({ "Canvas": {}, "children": )" + children + "}");
        world.Run(0.02s);
        return canvas;
    }
    RectTransform& RectOf(GameObject& canvas, const char* path) { return *canvas.Find(path)->Get<RectTransform>(); }

    TestWorld world;
};
}

TEST_F(UiTest, RectanglesFollowTheirAnchors) {
    GameObject& canvas = Show(R"({
        "Card": { "position": [0, 100, 0], "RectTransform": { "sizeDelta": [200, 100] }, "children": {
            "Corner": { "position": [-10, -20, 0],
                        "RectTransform": { "anchorMin": [1, 1], "anchorMax": [1, 1], "sizeDelta": [10, 10] } },
            "Filling": { "Image": {} } } } })");
    RectTransform& card = RectOf(canvas, "Card");
    RectTransform& corner = RectOf(canvas, "Card/Corner");
    EXPECT_EQ(corner.transform.localPosition, Vec3(90, 30, 0));
    EXPECT_EQ(corner.OnCanvas().min, Vec2(360 + 90 - 5, 640 + 100 + 30 - 5));
    card.SetSize({300, 200});
    EXPECT_EQ(corner.AnchoredPosition(), Vec2(-10, -20));
    EXPECT_EQ(corner.transform.localPosition, Vec3(140, 80, 0));
    EXPECT_EQ(RectOf(canvas, "Card/Filling").Size(), Vec2(300, 200));

    corner.transform.localPosition = {0, 0, 0};  // as a tween does
    EXPECT_EQ(corner.AnchoredPosition(), Vec2(-150, -100));
    corner.gameObject.SetParent(canvas);
    EXPECT_EQ(corner.OnCanvas().min, Vec2(360 - 5, 640 + 100 - 5));

    canvas.Get<RectTransform>()->pivot = {0, 0};  // the world's origin at the lower left
    EXPECT_EQ(card.OnCanvas().min, Vec2(360 - 150, 640 + 100 - 100));
    EXPECT_EQ(card.transform.Position(), Vec3(360, 740, 0));
    EXPECT_TRUE(card.Contains({360, 740}));
}

TEST_F(UiTest, TextsBreakShrinkAndKnowTheirLetters) {
    Text& text =
        *Show(R"({ "Text": { "Text": {}, "RectTransform": { "sizeDelta": [200, 60] } } })").GetInChildren<Text>();
    const struct {
        const char* text;
        int lines;
        std::size_t letters;
    } cases[] = {
        {"", 0, 0},
        {"Play", 1, 4},
        {"Play\nnow", 2, 8},
        {"one two three four five six", 2, 27},
        {"Donaudampfschifffahrtsgesellschaft", 3, 34},
        {"木制英雄在绿色棋盘上走来走去", 2, 14},
        {"<color=#DB4540>red</color> <size=30><b>big</b></size>", 1, 7},
        {"1 < 2 <oops>", 1, 12},
        {"<color=#nothing>x", 2, 17},
    };
    for (const auto& each : cases) {
        text.text = each.text;
        const auto letters = text.Characters();
        EXPECT_EQ(letters.size(), each.letters) << each.text;
        EXPECT_EQ(letters.empty() ? 0 : letters.back().line + 1, each.lines) << each.text;
        for (const auto& letter : letters) EXPECT_TRUE(letter.min.x > -101 && letter.max.x < 110) << each.text;
    }
    text.text = "Mossy Crossing at night";
    text.wraps = false;
    EXPECT_GT(text.PreferredSize().x, 200);
    text.smallestSize = 10;
    EXPECT_LE(text.Characters().back().max.x, 100);
    text.smallestSize = 20;  // too large for one line
    EXPECT_EQ(text.Characters().back().line, 1);
    text.align = Text::Align::Right;
    EXPECT_NEAR(text.Characters().back().max.x, 100, 0.01f);
}

TEST_F(UiTest, LinesEndWhereTheyReadWell) {
    Text& text =
        *Show(R"({ "Text": { "Text": {}, "RectTransform": { "sizeDelta": [255, 90] } } })").GetInChildren<Text>();
    const struct {
        const char* text;
        Text::Align align;
        std::vector<int> letters;  // of each line
    } cases[] = {
        {"怪物碰到你就弹到远处去", Text::Align::Left, {8, 3}},  // never one alone, nor within a word
        {"怪物碰到你就弹到远处去。", Text::Align::Left, {8, 4}},
        {"一二三四五六七，九十甲乙丙", Text::Align::Left, {8, 5}},  // rather after a mark
        {"一二三四，六七八九十甲乙丙丁", Text::Align::Left, {5, 9}},
        {"一二三四五六七八九十甲乙", Text::Align::Center, {6, 6}},
        {"一二三四五，七八九十甲乙丙", Text::Align::Center, {6, 7}},
        {"the lamp is lit and all is well", Text::Align::Center, {16, 15}},
    };
    for (const auto& each : cases) {
        text.text = each.text;
        text.align = each.align;
        std::vector<int> letters;
        for (const auto& letter : text.Characters()) letters.resize(letter.line + 1), ++letters.back();
        EXPECT_EQ(letters, each.letters) << each.text;
    }
}

TEST_F(UiTest, ATextNeedsAsMuchRoomAsItHasToSayNow) {
    Text& text = *Show(R"({ "Text": { "Text": { "text": "Mossy" } } })").GetInChildren<Text>();
    const std::function<void()> changes[] = {[&] { text.text = "Mossy Crossing at night"; }, [&] { text.size = 40; },
                                             [&] { text.spacing = 2; },
                                             [&] {
                                                 text.gameObject.Get<RectTransform>()->SetSize({150, 50});
                                             },
                                             [&] { text.wraps = false; }};
    for (const auto& change : changes) {
        const Vec2 before = text.PreferredSize();
        change();
        EXPECT_NE(text.PreferredSize(), before) << &change - changes;
    }
}

TEST_F(UiTest, SpacedLettersStayWhereTheyAreAligned) {
    Text& text = *Show(R"({ "Text": { "Text": { "text": "abc" } } })").GetInChildren<Text>();
    const struct {
        Text::Align align;
        std::vector<float> moved;
    } cases[] = {{Text::Align::Left, {0, 2, 4}}, {Text::Align::Center, {-2, 0, 2}}, {Text::Align::Right, {-4, -2, 0}}};
    for (const auto& [align, moved] : cases) {
        text.align = align;
        text.spacing = 0;
        const auto before = text.Characters();
        text.spacing = 2;
        const auto after = text.Characters();
        for (std::size_t i = 0; i < 3; ++i) EXPECT_NEAR(after[i].min.x - before[i].min.x, moved[i], 0.001f);
    }
}

TEST_F(UiTest, TheOldToggleEndsBeforeTheNewOneStarts) {
    GameObject& canvas = Show(R"({ "Tabs": { "ToggleGroup": {}, "children": {
        "One": { "Toggle": { "group": "..", "on": true, "mark": "Mark" }, "children": { "Mark": {} } },
        "Two": { "Toggle": { "group": ".." } } } } })");
    Toggle& one = *canvas.Find("Tabs/One")->Get<Toggle>();
    Toggle& two = *canvas.Find("Tabs/Two")->Get<Toggle>();
    std::string heard;
    one.onChange.Add({}, [&](bool on) { heard += on ? "one " : "-one "; });
    two.onChange.Add({}, [&](bool on) { heard += on ? "two " : "-two "; });
    two.onClick.Add({}, [&] { heard += "click "; });
    Button& second = *two.gameObject.Get<Button>();
    world.Click(second);
    EXPECT_FALSE(one.mark->IsActive());
    world.Click(second);  // stays: one of them must be on
    one.Set(true, true);
    EXPECT_EQ(heard, "-one two click click ");
    EXPECT_TRUE(one.on && !two.on && one.mark->IsActive());
}

TEST_F(UiTest, LayoutsPlaceTheirChildren) {
    const struct {
        const char* layout;
        std::vector<Vec2> places;
        Vec2 size;
    } cases[] = {
        {R"("kind": "Horizontal", "spacing": [10, 0])", {{-80, 0}, {-30, 0}, {20, 0}}, {200, 100}},
        {R"("kind": "Horizontal", "centered": true)", {{-40, 0}, {0, 0}, {40, 0}}, {200, 100}},
        {R"("kind": "Vertical", "padding": 5, "fitsContent": true)", {{0, 40}, {0, 0}, {0, -40}}, {200, 130}},
        {R"("kind": "Grid", "cell": [90, 50], "spacing": [10, 10])", {{-55, 25}, {45, 25}, {-55, -35}}, {200, 100}},
    };
    for (const auto& each : cases) {
        GameObject& canvas = Show(R"({ "List": { "RectTransform": { "sizeDelta": [200, 100] }, "Layout": {)" +
                                  std::string(each.layout) + R"(}, "children": {
            "A": { "RectTransform": { "sizeDelta": [40, 40] } }, "B": { "RectTransform": { "sizeDelta": [40, 40] } },
            "Hidden": { "active": false, "Image": {} }, "C": { "RectTransform": { "sizeDelta": [40, 40] } } } } })");
        std::vector<Vec2> places;
        for (const char* child : {"List/A", "List/B", "List/C"})
            places.push_back(canvas.Find(child)->transform.localPosition);
        EXPECT_EQ(places, each.places) << each.layout;
        EXPECT_EQ(RectOf(canvas, "List").Size(), each.size) << each.layout;

        canvas.Find("List/A")->transform.localPosition.x = 7;  // a tween may move it while nothing changes
        world.Run(0.02s);
        EXPECT_EQ(canvas.Find("List/A")->transform.localPosition.x, 7);
        canvas.Find("List/Hidden")->SetActive(true);
        world.Run(0.02s);
        EXPECT_NE(canvas.Find("List/A")->transform.localPosition.x, 7);
    }
}

TEST_F(UiTest, WhoTakesAPlaceInALayoutStandsThere) {
    GameObject& canvas = Show(R"({ "List": { "RectTransform": { "sizeDelta": [200, 100] },
        "Layout": { "kind": "Horizontal" }, "children": {
            "Before": { "RectTransform": { "sizeDelta": [40, 40] } },
            "After": { "active": false, "RectTransform": { "sizeDelta": [40, 40] } } } } })");
    canvas.Find("List/Before")->SetActive(false);
    canvas.Find("List/After")->SetActive(true);
    world.Run(0.02s);
    EXPECT_EQ(canvas.Find("List/After")->transform.localPosition.x, -80);
}

TEST_F(UiTest, OnlyTheTopmostGraphicIsTouched) {
    GameObject& canvas = Show(R"({
        "Button": { "Image": {}, "Button": {}, "RectTransform": { "sizeDelta": [200, 100] } },
        "Cover": { "Image": {}, "RectTransform": { "sizeDelta": [50, 50] } } })");
    int clicks = 0;
    canvas.GetInChildren<Button>()->onClick.Add({}, [&] { ++clicks; });
    const auto tap = [&](const char* place) {
        const int before = clicks;
        world.Play(std::string("tap ") + place);
        return clicks - before;
    };
    EXPECT_EQ(tap("360 640"), 0);
    EXPECT_EQ(tap("300 640"), 1);
    EXPECT_EQ(Pointer::Selected(), canvas.Find("Button"));
    EXPECT_EQ(tap("300 700"), 0);
    canvas.Find("Cover")->Get<Image>()->blocksTouches = false;
    EXPECT_EQ(tap("360 640"), 1);
    world.Play("press 300 640; drag 300 900 0.1; release");
    world.Play("press 265 640; drag 335 640 0.1; release");  // whoever steers there
    EXPECT_EQ(clicks, 2);
    int refusals = 0;
    Service<Pointer>().onRefused.Add({}, [&] { ++refusals; });
    canvas.GetInChildren<Button>()->interactable = canvas.GetInChildren<Button>()->changesLook = false;
    EXPECT_EQ(tap("300 640"), 0);
    EXPECT_EQ(refusals, 1);
    canvas.GetInChildren<Button>()->interactable = true;
    canvas.Add<CanvasGroup>().interactable = false;
    EXPECT_EQ(tap("300 640"), 0);
    EXPECT_EQ(refusals, 1);
}

TEST_F(UiTest, AButtonNeedsNoRectangleOfItsOwn) {
    GameObject& canvas = Show(R"({ "Card": { "Image": {}, "RectTransform": { "sizeDelta": [200, 100] }, "children": {
        "Button": { "Button": {}, "children": { "Icon": { "Image": {} } } } } } })");
    int clicks = 0;
    canvas.GetInChildren<Button>()->onClick.Add({}, [&] { ++clicks; });
    world.Play("press 360 640; drag 370 640 0.1; release");
    EXPECT_EQ(clicks, 1);
    world.Play("press 360 640; drag 360 900 0.1; release");
    EXPECT_EQ(clicks, 1);
}

TEST_F(UiTest, AScrollViewFollowsTheFingerAndComesToRest) {
    GameObject& canvas = Show(R"({ "View": { "from": "prefabs/ui/scroll_view.json", "children": {
        "Items/Button": { "from": "prefabs/ui/button.json", "RectTransform": { "sizeDelta": [540, 400] } },
        "Items/Other": { "from": "prefabs/ui/button.json", "RectTransform": { "sizeDelta": [540, 400] } } } } })");
    ScrollView& view = *canvas.GetInChildren<ScrollView>();
    int clicks = 0;
    canvas.GetInChildren<Button>()->onClick.Add({}, [&] { ++clicks; });
    EXPECT_EQ(view.NormalizedPosition(), Vec2(0, 1));
    world.Play("tap 360 700");
    EXPECT_EQ(clicks, 1);
    world.Play("press 360 700; drag 360 800 0.2; run 0.5; release");
    EXPECT_EQ(clicks, 1);  // it was for the view
    EXPECT_NEAR(view.NormalizedPosition().y, 1 - 100 / 332.0f, 0.05f);
    world.Play("press 360 500; drag 360 1100 0.1; release; run 3");
    EXPECT_EQ(view.NormalizedPosition().y, 0);  // thrown beyond its end, and back
    Service<Input>().position = {360, 640};
    for (const auto& [notches, place] : {std::pair(1, 120 / 332.0f), {9, 1.0f}, {-1, 1 - 120 / 332.0f}}) {
        Service<Input>().wheel.y = static_cast<float>(notches);
        world.Run(1s);
        EXPECT_NEAR(view.NormalizedPosition().y, place, 0.01f);
    }
}

TEST_F(UiTest, AScrollViewPassesOnWhatItCannotUse) {
    GameObject& canvas = Show(R"({ "Pages": { "from": "prefabs/ui/scroll_view.json",
        "ScrollView": { "horizontal": true, "vertical": false, "snap": 540 }, "children": {
            "Items": { "RectTransform": { "anchorMax": [0, 1], "pivot": [0, 1], "sizeDelta": [1080, 480] },
                       "Layout": { "enabled": false } },
            "Items/List": { "from": "prefabs/ui/scroll_view.json", "children": {
                "Items/Tall": { "from": "prefabs/ui/card.json", "RectTransform": { "sizeDelta": [540, 900] } } } } } } })");
    const ScrollView& pages = *canvas.Find("Pages")->Get<ScrollView>();
    const ScrollView& list = *canvas.Find("Pages/Items/List")->Get<ScrollView>();
    world.Play("press 360 600; drag 360 700 0.1; release; run 1");
    EXPECT_EQ(pages.NormalizedPosition().x, 0);
    EXPECT_LT(list.NormalizedPosition().y, 0.8f);
    world.Play("press 500 600; drag 160 600 0.3; release; run 1");
    EXPECT_NEAR(pages.NormalizedPosition().x, 1, 0.001f);  // on the second page
}

// On pages that turn sideways.
TEST_F(UiTest, AButtonHearsShakyFingersAndQuickOnes) {
    GameObject& canvas = Show(R"({ "Pages": { "from": "prefabs/ui/scroll_view.json",
        "ScrollView": { "horizontal": true, "vertical": false }, "children": {
            "Items/Button": { "from": "prefabs/ui/button.json", "RectTransform": { "sizeDelta": [540, 400] } } } } })");
    int clicks = 0;
    canvas.GetInChildren<Button>()->onClick.Add({}, [&] { ++clicks; });
    const auto slip = [&](const char* to) {
        const int before = clicks;
        world.Play(fmt::format("press 360 640; drag {} 0.1; release; run 1", to));
        return clicks - before;
    };
    EXPECT_EQ(slip("360 690"), 1);
    EXPECT_EQ(slip("375 640"), 1);
    EXPECT_EQ(slip("400 640"), 0);
    EXPECT_EQ(slip("360 665 0.04; drag 400 665"), 0) << "it has moved the page, though it began upwards";
    clicks = 0;
    world.Play("press 93 640; run 0.1; drag 93 645 0.02; release; run 1");
    EXPECT_EQ(clicks, 1) << "it has shrunk below a finger at its rim";
    clicks = 0;
    world.Play("press 360 860; drag 360 900 0.1; release; run 1");
    EXPECT_EQ(clicks, 0) << "it has left the button";
    const Vec2 button{360, 640}, beside{360, 100};
    for (const Vec2 place : {button, beside}) {  // the mouse has moved on within a long frame
        clicks = 0;
        for (const bool down : {true, false}) Service<Input>().Touch(place, down);
        Service<Input>().Touch(place == button ? beside : button, false);
        world.Run(1s);
        EXPECT_EQ(clicks, place == button);
    }
    clicks = 0;
    for (const bool isQuick : {false, true}) {  // a flick, of which long frames hear little
        Service<Input>().Touch(button, true);
        if (!isQuick) world.Run(0.02s);
        Service<Input>().Touch({160, 640}, true);
        Service<Input>().Touch({160, 640}, false);
        world.Run(1s);
    }
    Service<Input>().Touch(button, true);
    world.Run(0.1s);
    Service<Input>().LetGo();  // as when the window loses the focus
    world.Run(0.1s);
    EXPECT_EQ(clicks, 0);
}

TEST_F(UiTest, NoButtonStaysPressedAfterALongFrame) {
    GameObject& canvas = Show(R"({ "One": { "from": "prefabs/ui/button.json", "position": [0, 200, 0] },
                                   "Other": { "from": "prefabs/ui/button.json" } })");
    const Vec2 one{360, 840}, other{360, 640};
    Service<Input>().Touch(one, true);
    world.Run(0.1s);
    ASSERT_TRUE(canvas.Find("One")->Get<Button>()->IsPressed());
    Service<Input>().Touch(one, false);
    for (const bool down : {true, false}) Service<Input>().Touch(other, down);
    world.Run(0.1s);
    EXPECT_FALSE(canvas.Find("One")->Get<Button>()->IsPressed());
}

TEST_F(UiTest, SlidersFollowValuesAndFingers) {
    GameObject& canvas = Show(R"({ "Volume": { "from": "prefabs/ui/slider.json" } })");
    Slider& slider = *canvas.GetInChildren<Slider>();
    slider.max = 10;
    slider.value = 5;
    world.Run(0.02s);
    EXPECT_EQ(slider.fill->fillAmount, 0.5f);
    float heard = 0;
    slider.onChange.Add({}, [&](float value) { heard = value; });
    world.Play("press 360 640; drag 435 640 0.1; release");
    EXPECT_NEAR(heard, 7.5f, 0.01f);
}

// Icons and shapes that assets name, but nobody can draw, would only show when a player gets there.
TEST_F(UiTest, EveryIconCanBeDrawn) {
    // A condition may follow, or a fact names it. tables/tokens.json has only the names.
    const std::regex icon(R"re("icons/([^" {]+)|"icon": "([a-z][^"/]*)")re");
    std::set<std::string> names;
    for (const std::filesystem::path& file : std::filesystem::recursive_directory_iterator("assets")) {
        if (std::filesystem::is_directory(file)) continue;
        std::ifstream stream(file);
        const std::string text(std::istreambuf_iterator<char>(stream), {});
        for (std::sregex_iterator each(text.begin(), text.end(), icon), end; each != end; ++each)
            names.insert((*each)[(*each)[1].matched ? 1 : 2]);
    }
    if (!std::filesystem::exists("node_modules")) GTEST_SKIP() << "the icons are not installed";
    for (const std::string& name : names) Service<Glyphs>().DrawIcon(name);
    EXPECT_GT(names.size(), 10u);
}

// The log tells which letter has no font.
TEST_F(UiTest, EveryLetterOfOurTextsCanBeDrawn) {
    for (const std::filesystem::path& file : std::filesystem::directory_iterator("assets/texts")) {
        if (file.extension() != ".json") continue;
        OrderedMap<std::string, OrderedMap<std::string, std::string>> texts;  // by key and language
        Service<Assets>().LoadInto(texts, "texts/" + file.filename().string());
        for (const auto& [key, row] : texts)
            for (const auto& [language, text] : row)
                for (std::size_t at = 0; at < text.size();) Service<Glyphs>().Find(NextLetter(text, at));
    }
}
