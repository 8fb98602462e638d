#include "game/ui/shows.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/ui/controls.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/shop/price.h"
#include "tests/test_world.h"

namespace {
enum class Mood { Sleepy, Awake };

struct Toy {
    std::string name;
    int price = 0;
    bool isSold = false;
};
struct Shelf {
    std::string label;
    std::vector<Toy> toys;
};

class ToyShop : public Screen {
public:
    int page = 1;
    float discount = 0.125f;
    int seconds = 312;
    Mood mood = Mood::Sleepy;
    Toy best{"owl", 12480};
    std::vector<Shelf> shelves = {{"top", {{"bat", 5}, {"cat", 1000, true}}}, {"floor", {{"dog", 7}}}};
    std::string sold;
    int searches = 0;
    Price price = Price::Of(ItemIds::Gems, 1900);

    void Awake() override {
        Watch({"toys_changed"}, [this] { ++searches; });
    }
    void Sell(int shelf, int toy) { sold += shelves.at(shelf).toys.at(toy).name + ' '; }
    void Sort(const std::string& order, int shelf) { sold += order + std::to_string(shelf) + ' '; }
};

class ShowsTest : public testing::Test {
protected:
    ShowsTest() {
        static Types types;
        if (types.Find("Toy")) return;
        types.Add<Toy>().Fields<&Toy::name, &Toy::price, &Toy::isSold>();
        types.Add<Shelf>().Fields<&Shelf::label, &Shelf::toys>();
        types.Add<ToyShop>()
            .Fields<&ToyShop::page, &ToyShop::discount, &ToyShop::seconds, &ToyShop::mood, &ToyShop::best>()
            .Fields<&ToyShop::shelves, &ToyShop::price>()
            .Methods<&ToyShop::Sell, &ToyShop::Sort>();
    }
    // What stands in a shop.
    void Furnish(const std::string& children) {
        world.Root();
        Service<Assets>().Add("shop.json", R"({ "children": )" + children + "}");
        ApplyPrefab(shop.gameObject, "shop.json");
        world.Run(0.02s);
    }
    GameObject& Part(const char* path) { return *shop.gameObject.Find(path); }
    std::string TextOf(const char* path) { return Part(path).Get<Text>()->text; }

    TestWorld world;
    ToyShop& shop = world.Add<Canvas>().gameObject.AddChild("shop").Add<ToyShop>();
};
}

TEST_F(ShowsTest, WritesAndFollowsFacts) {
    Furnish(R"({
        "Price": { "Text": {}, "Shows": { "with": ["price"] }, "Row": { "of": "best" } },
        "Time": { "Text": {}, "Shows": { "text": "gather_time", "with": ["seconds as time"] } },
        "Share": { "Text": {}, "Shows": { "with": ["discount as bonus percent"] } },
        "Icon": { "Image": { "sprite": "card" }, "Shows": {
            "picture": "icons/{mood} when page=2", "color": "berry when !page=2" } },
        "Bar": { "Slider": { "max": 10 }, "Shows": { "share": "page/seconds" } },
        "Awake": { "active": false, "Text": {}, "Shows": { "when": "mood=Awake", "text": "item_{page}" } }
    })");
    EXPECT_EQ(TextOf("Price"), "12,480");
    EXPECT_EQ(TextOf("Time"), "Takes 5:12");
    EXPECT_EQ(TextOf("Share"), "+12.5%");
    EXPECT_EQ(Part("Icon").Get<Image>()->sprite, "card");
    EXPECT_EQ(Part("Icon").Get<Image>()->color, Value("berry").As<Color>());
    EXPECT_FALSE(Part("Awake").IsActive());

    shop.page = 2, shop.seconds = 4, shop.mood = Mood::Awake, shop.best.price = -7;
    world.Run(0.02s);
    EXPECT_EQ(TextOf("Price"), "−7");
    EXPECT_EQ(Part("Icon").Get<Image>()->sprite, "icons/Awake");
    EXPECT_EQ(Part("Icon").Get<Image>()->color, Color());
    EXPECT_EQ(Part("Bar").Get<Slider>()->value, 5);
    EXPECT_EQ(TextOf("Awake"), "Lamp oil");
    Localization::SetLanguage("ChineseSimplified");
    world.Run(0.02s);
    EXPECT_EQ(TextOf("Awake"), "灯油");
}

TEST_F(ShowsTest, FillsListsWithinListsWhoseButtonsTellTheirPlaces) {
    Furnish(R"({ "Shelves": { "Rows": { "of": "shelves", "cell": { "children": {
        "Sort": { "Button": { "onClick": ["Sort up"] } },
        "Toys": { "Rows": { "of": "toys", "cell": { "Text": {}, "Button": { "onClick": ["Sell"] },
            "Shows": { "when": "!isSold", "with": ["name"] },
            "children": { "Shelf": { "Text": {}, "Shows": { "text": "", "with": ["label"] } },
                          "Page": { "Text": {}, "Shows": { "with": ["page"] } } } } } }
    } } } } })");
    EXPECT_EQ(TextOf("Shelves/1/Toys/0"), "dog");  // all of it in the first picture
    EXPECT_EQ(TextOf("Shelves/1/Toys/0/Shelf"), "floor");
    EXPECT_EQ(TextOf("Shelves/1/Toys/0/Page"), "1");
    EXPECT_FALSE(Part("Shelves/0/Toys/1").IsActive());

    world.Click(*Part("Shelves/1/Toys/0").Get<Button>());
    world.Click(*Part("Shelves/1/Sort").Get<Button>());
    EXPECT_EQ(shop.sold, "dog up1 ");

    const Ref<GameObject> cell = Part("Shelves/0/Toys/1");
    shop.shelves = {{"only", {}}};
    world.Run(0.02s);
    EXPECT_FALSE(Part("Shelves/1").IsActive());
    EXPECT_FALSE(Part("Shelves/0/Toys/0").IsActive());
    shop.shelves = {{"new", {{"fox", 1}, {"hen", 2}}}};
    world.Run(0.02s);
    EXPECT_EQ(cell, Ref<GameObject>(Part("Shelves/0/Toys/1")));  // used again
    EXPECT_EQ(TextOf("Shelves/0/Toys/1"), "hen");
    EXPECT_EQ(TextOf("Shelves/0/Toys/1/Shelf"), "new");
}

TEST_F(ShowsTest, TabsShowAndChangeAFact) {
    Furnish(R"({
        "One": { "Toggle": {}, "Shows": { "chosen": "page=1" } },
        "Two": { "Toggle": {}, "Shows": { "chosen": "page=2" } },
        "Page": { "Shows": { "when": "page=2" }, "children": { "Label": { "Text": {}, "Shows": { "with": ["page"] } } } },
        "Sold": { "Row": { "of": "best" }, "children": { "Toggle": { "Toggle": {}, "Shows": { "chosen": "!isSold" } } } }
    })");
    const auto click = [&](const char* path) {
        world.Click(*Part(path).Get<Button>());
        world.Run(0.02s);
    };
    const auto isOn = [&](const char* path) { return Part(path).Get<Toggle>()->on; };
    EXPECT_TRUE(isOn("One") && isOn("Sold/Toggle") && !Part("Page").IsActive());
    click("Two");
    EXPECT_EQ(shop.page, 2);
    EXPECT_TRUE(isOn("Two") && !isOn("One"));
    EXPECT_EQ(TextOf("Page/Label"), "2");
    click("Two");  // it stays
    EXPECT_TRUE(isOn("Two"));
    click("Sold/Toggle");
    EXPECT_TRUE(shop.best.isSold && !isOn("Sold/Toggle"));
}

TEST_F(ShowsTest, APriceIsRedWhileThePlayerHasLess) {
    Furnish(R"({ "Buy": { "from": "prefabs/ui/price_button.json" } })");
    const Image& ground = *Part("Buy/Price").Get<Image>();
    const Color red = ground.color;
    EXPECT_EQ(TextOf("Buy/Price/Count"), "1,900");
    EXPECT_EQ(Part("Buy/Price/Icon").Get<Image>()->sprite, "icons/cut-diamond");
    GameDataManager::get_Instance().AddGems(1900, false);
    shop.price = Price::Of(ItemIds::Gems, 1900);
    world.Run(0.02s);
    EXPECT_NE(ground.color, red);
}

TEST_F(ShowsTest, NewCellsPopInOneAfterTheOther) {
    Furnish(R"({ "List": { "Rows": { "of": "shelves", "popIn": 0.5, "cell": {} } } })");
    const auto sizes = [&] {
        std::vector<float> all;
        for (const auto& each : Part("List").Children()) all.push_back(std::round(each->transform.localScale.x));
        return all;
    };
    EXPECT_EQ(sizes(), (std::vector<float>{0, 0}));
    world.Run(0.4s);
    EXPECT_EQ(sizes(), (std::vector<float>{1, 0}));
    world.Run(0.5s);
    shop.shelves.push_back({"new", {}});
    world.Run(0.02s);
    EXPECT_EQ(sizes(), (std::vector<float>{1, 1, 0}));
    shop.shelves.resize(3 + 40);
    world.Run(5s);
    EXPECT_EQ(sizes().at(3 + 10), 1);
    EXPECT_EQ(sizes().back(), 0) << "it is there before those above it";
    world.Run(5.5s);
    EXPECT_EQ(sizes().back(), 1) << "many take no longer than twenty";
}

TEST_F(ShowsTest, MovesWhatWaits) {
    Service<Assets>().Add("clips/test.json", R"({
        "idle": { "length": 1, "loop": true },
        "wobble": { "length": 1, "loop": true, "during": "page", "keys": { "rotation": [[0, [0, 0, 0]], [1, [0, 0, 50]]] } }
    })");
    Service<Clock>().isPaused = true;  // as below every panel
    Furnish(R"({ "Gift": { "Animator": { "clips": "clips/test.json" }, "Shows": {} } })");
    world.Run(0.5s);
    EXPECT_EQ(Part("Gift").Get<Animator>()->State(), "wobble");
    EXPECT_GT(ToEuler(Part("Gift").transform.localRotation).z, 20);
    shop.page = 0;
    world.Run(0.1s);
    EXPECT_EQ(Part("Gift").Get<Animator>()->State(), "idle");
}

TEST_F(ShowsTest, SearchesOnlyWhenSomethingHasChanged) {
    world.Run(0.1s);
    EXPECT_EQ(shop.searches, 1);
    EventBus::Send("toys_changed");
    EventBus::Send("toys_changed");
    world.Run(0.1s);
    EXPECT_EQ(shop.searches, 2);
}

TEST_F(ShowsTest, TellsOnceWhatIsWrong) {
    Furnish(R"({ "Label": { "Text": {}, "Shows": { "with": ["prise"] } }, "List": { "Rows": { "of": "toise" } } })");
    world.Run(0.1s);
    const std::string log = world.Log();
    EXPECT_NE(log.find("shop/Label (Shows): ShowFacts: nobody above knows prise"), log.npos) << log;
    EXPECT_NE(log.find("shop/List (Rows): ShowFacts: nobody above knows toise"), log.npos) << log;
    EXPECT_EQ(std::ranges::count(log, '\n'), 2) << log;
}
