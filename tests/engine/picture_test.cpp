/*
 * Checks how pictures are made, kept and drawn, from recipes and the cache on disk through the
 * album to the finished frame. Many tests compare bytes: Stage::Picture draws everything, DrawNews
 * only what has changed, and both must give the same frame. Tests that need odd assets put their
 * own services in front, which read from the temporary folder. Those about a full album or sheet
 * first use up its room and then check that nothing on the screen is wrong.
 */
#include "engine/picture/picture.h"
#include "engine/base/assets.h"
#include "engine/base/random.h"
#include "engine/base/utf8.h"
#include "engine/picture/album.h"
#include "engine/picture/board_pictures.h"
#include "engine/picture/drawing.h"
#include "engine/picture/flat_picture.h"
#include "engine/picture/gpu.h"
#include "engine/picture/outline.h"
#include "engine/picture/picture_cache.h"
#include "engine/picture/pictures.h"
#include "engine/picture/recipe.h"
#include "engine/picture/room.h"
#include "engine/system/files.h"
#include "game/ui/base_panel.h"
#include "tests/test_world.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

namespace fs = std::filesystem;

namespace {
// Pictures that are kept between two starts go to a folder of the test.
class PictureTest : public testing::Test {
protected:
    // Whatever is kept on disk now lands in lumbrook/pictures below the test's folder; figures
    // holds recipes that a test writes itself.
    PictureTest() {
        fs::create_directory(folder / "figures");
        setenv("XDG_CACHE_HOME", folder.c_str(), 1);
    }
    ~PictureTest() override { unsetenv("XDG_CACHE_HOME"); }

    const TemporaryFolder home;
    // Made from home, so it has to be declared after it.
    const fs::path folder = home.path;
};
}

TEST_F(PictureTest, AssetsAreWhole) {
    const TestWorld world;  // fails on every complaint
    const Workshop::Recipes recipes;
    // Calls check with the path of each file below its kind and without extension:
    // assets/figures/bush.txt becomes bush.
    const auto forEach = [](const char* kind, const auto& check) {
        const fs::path top = fs::path("assets") / kind;
        for (const fs::path& file : fs::recursive_directory_iterator(top))
            if (fs::is_regular_file(file)) check(fs::relative(file, top).replace_extension().string());
    };
    forEach("figures", [&](const std::string& name) {
        EXPECT_LT(recipes.Build(name, "").mesh.vertices.size(), 20000u) << name << " takes long to photograph";
    });
    forEach("pictures", [](const std::string& name) { Workshop::DrawFlat(name); });
    forEach("rooms", [&](const std::string& name) {
        Workshop::RoomTheme theme;
        Service<Assets>().LoadInto(theme, "rooms/" + name + ".json");
        for (const std::string& paint : {theme.frame, theme.wall, theme.otherWall}) recipes.FindPaint(paint);
        recipes.Build(theme.gate, "");
        EXPECT_FALSE(theme.spare.empty()) << name << " stands on a bare table";
        // Recipes know neither the folder in front of the figure's name nor what else SplitFigure
        // finds in it, so both come off before building.
        for (const auto& each : theme.spare)
            recipes.Build(Workshop::SplitFigure(each.figure.substr(Workshop::figureFolder.size())).recipe, "");
        if (!theme.print.empty()) Workshop::DrawFlat(theme.print);
    });
}

TEST_F(PictureTest, RecipesTellWhatIsWrongAndShowTheRest) {
    TestWorld world;
    // These services take over the assets, so that recipes are read from the test's folder. Only
    // the paints are copied from the real ones, for the good line needs berry.
    Services other;
    other.Add<Assets>(folder, AllTypes());
    fs::create_directories(folder / "look");
    fs::copy("assets/look/paints.json", folder / "look" / "paints.json");
    const std::pair<const char*, const char*> cases[] = {
        {"ball blue", "there is no paint blue"},           {"cube berry", "there is no shape cube"},
        {"ball berry at 0,x,0", "expected a number"},      {"ball berry size", "there is nothing after size"},
        {"ball berry wide 3", "there is no setting wide"}, {"turn berry : .3,0", "a profile needs two points"},
    };
    const Workshop::Recipes recipes;
    for (const auto& [line, complaint] : cases) {
        // The temporary stream closes at the end of this statement, before Build reads the file.
        // The bad first line costs a complaint with its number, and the second still gives a ball.
        std::ofstream(folder / "figures" / "odd.txt") << line << "\nball berry\n";
        EXPECT_GT(recipes.Build("odd", "").mesh.vertices.size(), 100u);
        EXPECT_EQ(world.Log(), std::string("figures/odd.txt:1: ") + complaint + '\n');
    }
    std::ofstream(folder / "figures" / "odd.txt") << "like odd";
    EXPECT_GT(recipes.Build("odd", "").mesh.vertices.size(), 100u);  // a pawn stands in
    EXPECT_EQ(world.Log(), "figure: figures/odd.txt: is like itself\n");
}

TEST_F(PictureTest, CacheTrustsNoDamagedFile) {
    const TestWorld world;
    Workshop::PictureCache cache;
    EXPECT_FALSE(cache.Load("owl.3-aa"));
    const std::string content(5000, 'x');
    cache.Save("owl.3-aa", content);
    EXPECT_EQ(cache.Load("owl.3-aa"), content);

    const fs::path file = folder / "lumbrook" / "pictures" / "owl.3-aa";
    std::ifstream reader(file, std::ios::binary);
    const std::string whole(std::istreambuf_iterator<char>(reader), {});
    // Changes one byte at a time in an otherwise whole file, near its beginning and at its very
    // end. Load has to notice each of them and return nothing.
    for (const std::size_t damaged : {0u, 3u, 4u, 10u, static_cast<unsigned>(whole.size() - 1)}) {
        std::string bytes = whole;
        bytes[damaged] = static_cast<char>(bytes[damaged] ^ 0x55);
        std::ofstream(file, std::ios::binary) << bytes;
        EXPECT_FALSE(cache.Load("owl.3-aa")) << "byte " << damaged;
    }
    std::ofstream(file, std::ios::binary) << whole.substr(0, whole.size() / 2);
    EXPECT_FALSE(cache.Load("owl.3-aa"));

    // Only the ending after the dash differs, so the new file replaces the older one.
    cache.Save("owl.3-bb", content);  // the recipe has changed
    EXPECT_FALSE(fs::exists(file));
}

TEST_F(PictureTest, NobodyVanishesWhenTheAlbumIsFull) {
    Stage stage({.picture = {1, 1}});
    stage.Root();
    Workshop::Album album(256);  // has room for some ten photographs
    const char* const all[] = {"bomb", "coin", "heart"};
    // Each frame asks for three figures in another heading, so the album soon has to drop some.
    // What the current frame asks for must be found all the same.
    for (int frame = 0; frame < 16; ++frame) {
        album.BeginFrame(3);
        for (const char* each : all)
            EXPECT_TRUE(album.FindFigure(each, "", frame % Workshop::headings)) << each << " in frame " << frame;
    }
}

// What takes the place of another picture in the album and on the screen in the same frame.
TEST_F(PictureTest, AnotherPictureIsSeenWhenTheAlbumBeginsAnew) {
    Stage stage({.picture = {72, 128}});
    Assets& assets = Service<Assets>();
    for (const auto& [name, color] : {std::pair("red", "FF0000"), {"blue", "0000FF"}})
        assets.Add(fmt::format("pictures/{}.json", name),
                   fmt::format(R"({{ "shapes": [{{ "kind": "Box", "color": "{}" }}] }})", color));
    Workshop::Album& album = Service<Drawing>().album;
    album.Grow();
    assets.Add("image.json", R"({ "Canvas": {}, "children": { "Picture": { "Image": { "sprite": "red" } } } })");
    Spawn("image.json");
    stage.Picture();
    // False once the album has no room for another large picture; the loop below fills it that
    // way.
    const auto addLarge = [&](int number) {
        const std::string name = fmt::format("large{}", number);
        assets.Add("pictures/" + name + ".json", R"({ "pixels": 512 })");
        return album.Find(name) != nullptr;
    };
    int number = 0;
    while (addLarge(number)) ++number;
    // Blue finds no room, so the album begins anew and blue may get the very place that red had.
    // Drawing the news mustn't take that for an unchanged picture; the full picture drawn
    // afterwards shows what is right.
    stage.Root().GetInChildren<Image>()->sprite = "blue";
    Service<Drawing>().DrawNews();
    const Pixels news = Service<Drawing>().frame.Read();
    EXPECT_EQ(news.bytes, stage.Picture().bytes);
}

// More than fit on it, a hundred in a frame. The first ones lose their places to later ones.
TEST_F(PictureTest, LettersStayRightWhenTheirSheetIsFull) {
    Stage stage({.picture = {72, 128}});
    Service<Assets>().Add("letters.json", R"({ "Canvas": {}, "children": {
        "Seen": { "Text": { "text": "Lumbrook" } },
        "Outside": { "position": [5000, 0, 0], "Text": {} } } })");
    // Far off the canvas: its letters use up the sheet, while the picture has to stay as it was.
    Text& outside = *Spawn("letters.json").Find("Outside")->Get<Text>();
    const Pixels before = stage.Picture();
    // 20 frames of 100 new letters each; the counter moves on in the inner loop.
    for (std::uint32_t letter = 0x4E00; letter < 0x4E00 + 2000;) {
        outside.text.clear();
        for (int i = 0; i < 100; ++i) AppendUnit(outside.text, letter++);
        EXPECT_EQ(stage.Picture().bytes, before.bytes);
    }
}

TEST_F(PictureTest, ANewFigureAppearsWithoutStoppingTheFrame) {
    Stage stage({.picture = {1, 1}});
    stage.Root();
    Workshop::Album album(256);
    const auto isSeen = [&] {
        album.BeginFrame(0);  // another thread prepares its photograph
        return album.FindFigure("bomb", "", 0) != nullptr;
    };
    // Up to 10000 tries, 1 ms apart. Until the photograph is ready FindFigure returns null, and
    // the frame goes on without it.
    for (int frame = 0; frame < 10000 && !isSeen(); ++frame) std::this_thread::sleep_for(1ms);
    EXPECT_TRUE(isSeen());
}

TEST_F(PictureTest, ABoardLiesOnTheCanvasWithoutItsTable) {
    Stage stage({.asset = "scenes/stage.json", .picture = {72, 128}});
    const Pixels before = stage.Picture();
    const auto show = [&] {
        Service<Assets>().Add("skills.json", R"({ "Image": { "sprite": "boards/skills" } })");
        stage.Play("spawn skills.json");
        return stage.Picture();
    };
    const Pixels after = show();
    const auto changes = [&](int x, int y) {
        const auto at = (y * 72 + x) * 4;
        return !std::equal(after.bytes.begin() + at, after.bytes.begin() + at + 4, before.bytes.begin() + at);
    };
    EXPECT_TRUE(changes(36, 40));
    EXPECT_FALSE(changes(36, 110) || changes(0, 40)) << "there is only the table";
    stage.Restart();
    EXPECT_EQ(show().bytes, after.bytes) << "as the cache has it";
}

TEST_F(PictureTest, ABoardIsTakenAnewOnlyWhenItLooksDifferent) {
    const Stage stage({.picture = {1, 1}});
    Services other;
    other.Add<Assets>(folder, AllTypes());
    // What the small board below is made of, and a rock that isn't on it.
    for (const char* each : {"look/paints.json", "rooms/meadow.json", "pictures/prints/leaves.json", "figures/bush.txt",
                             "figures/rock.txt"}) {
        fs::create_directories((folder / each).parent_path());
        fs::copy(fs::path("assets") / each, folder / each);
    }
    fs::create_directories(folder / "prefabs" / "boards");
    std::ofstream(folder / "prefabs" / "boards" / "small.json") << R"({ "children": {
        "Camera": { "Camera": { "size": 10 } }, "Board": { "Room": { "cells": ["."], "hasGate": false } },
        "Bush": { "Figure": { "recipe": "bush" } } } })";
    // Makes new BoardPictures each time, so that nothing is remembered but the files. The answer
    // is the name of the kept file, which changes with the look of the board. This counts on the
    // older board_small file being gone once a new one is saved.
    const auto take = [&] {
        Workshop::BoardPictures boards;
        boards.BeginFrame(1, true);
        boards.Find("boards/small");
        for (const fs::path& file : fs::directory_iterator(folder / "lumbrook" / "pictures"))
            if (file.filename().string().starts_with("board_small")) return file.filename().string();
        return std::string();
    };
    const std::string first = take();
    EXPECT_NE(first, "");
    std::ofstream(folder / "figures" / "rock.txt", std::ios::app) << "\nball berry\n";
    EXPECT_EQ(take(), first) << "there is no rock on it";
    std::ofstream(folder / "figures" / "bush.txt", std::ios::app) << "\nball berry\n";
    EXPECT_NE(take(), first);
}

TEST(DistanceField, TellsHowFarTheOutlineIs) {
    constexpr int finer = 3, width = 40;
    constexpr float radius = 10;  // of a disc, in pixels of the field
    std::vector<std::uint8_t> coverage;
    // Positive inside, 0 on the outline, negative outside. It is the same on both grids: on the
    // fine one, 120 across, a pixel counts as 40 / 120 of a field's pixel.
    const auto distance = [](int i, int across) {  // into the disc, in the same
        return radius - glm::distance(glm::vec2(i % across, i / across) + 0.5f, glm::vec2(across) / 2.0f) * width /
                            float(across);
    };
    // The share of each fine pixel that the disc covers: half on the outline, all or nothing from
    // half a fine pixel away.
    for (int i = 0; i < width * width * finer * finer; ++i)
        coverage.push_back(std::clamp(distance(i, width * finer) * finer + 0.5f, 0.0f, 1.0f) * 255);
    const DistanceField field = MakeDistanceField(coverage, glm::ivec2(width * finer), finer);
    ASSERT_EQ(field.size, glm::ivec2(width));
    for (int i = 0; i < width * width; ++i) {
        // A byte holds the distance in steps of 9 / 127 pixels around 128, so 255 is 9 pixels
        // inside and 1 is 9 outside. What is farther away is cut off.
        const float expected = std::clamp(distance(i, width), -9.0f, 9.0f);
        EXPECT_NEAR((field.distances[i] - 128) * 9.0f / 127, expected, 0.15f) << i % width << ' ' << i / width;
    }
}

TEST(Camera, FindsTheGroundBelowAPointOfTheScreen) {
    TestWorld world;
    const Camera& camera = world.Add<Camera>();
    camera.transform.localPosition = {1, 10, 5};
    EXPECT_LT(glm::distance(camera.ToScreen({1, 10, 5}), Camera::canvasSize / 2.0f), 0.01f);
    // These all have height 0, as ToGround can only give back places on the ground.
    for (const Vec3 place : {Vec3(0, 0, 0), Vec3(-7, 0, 20), Vec3(4, 0, -3)})
        EXPECT_LT(glm::distance(camera.ToGround(camera.ToScreen(place)), place), 0.001f);
    EXPECT_GT(camera.ToScreen({0, 1, 0}).y, camera.ToScreen({0, 0, 0}).y);
}

TEST(Particles, FlyAndFadeWithoutTouchingTheGamesChance) {
    TestWorld world;
    // A copy from before any spark flies. If the particles drew from the game's own generator, the
    // two would give different numbers at the end.
    Random untouched = Service<Random>();
    GameObject& sparks = world.SpawnJson(R"({
        "Particles": { "burst": 5, "rate": 50, "duration": 0.2, "lifetime": 0.5, "speed": 2, "gravity": 9 }
    })");
    const Ref<Particles> particles = sparks.Get<Particles>();
    // 5 at once and 50 a second make 5 + 5 after 0.1 s and 5 + 10 once the 0.2 s are over. Each
    // lives 0.5 s, so the last is gone by 0.7 s, before the check at 0.82 s.
    world.Run(0.1s);
    EXPECT_NEAR(static_cast<double>(particles->Flying().size()), 10, 1);
    world.Run(0.12s);
    EXPECT_EQ(particles->Flying().size(), 15u);
    world.Run(0.6s);
    EXPECT_FALSE(particles->IsPlaying());
    EXPECT_EQ(Service<Random>().Range(0, 1000000), untouched.Range(0, 1000000));
}

TEST(Trail, FollowsAndForgets) {
    TestWorld world;
    Trail& trail = world.Add<Trail>();
    for (int i = 0; i < 10; ++i) {
        trail.transform.localPosition.x += 0.2f;
        world.Run(0.02s);
    }
    EXPECT_EQ(trail.Points().size(), 10u);
    // It no longer moves, so no points are added and the old ones run out of time.
    world.Run(0.25s);
    EXPECT_LT(trail.Points().size(), 5u);
}

TEST_F(PictureTest, ShowsFiguresWhereTheyStand) {
    Stage stage({.picture = {180, 320}});
    GameObject& root = stage.Root();
    root.AddChild("Camera").Add<Camera>().size = 5;
    Figure& figure = root.AddChild("Toadstool").Add<Figure>();
    figure.recipe = "toadstool";
    const auto redAt = [&](glm::ivec2 at) {  // how much more red than green
        const Pixels pixels = stage.Picture();
        const std::uint8_t* pixel = &pixels.bytes[static_cast<std::size_t>(at.y * pixels.size.x + at.x) * 4];
        return pixel[0] - pixel[1];
    };
    const glm::ivec2 hat(90, 125);
    EXPECT_GT(redAt(hat), 100);
    figure.flash = 1;  // white
    EXPECT_LT(redAt(hat), 10);
    figure.flash = 0;
    // Two units are 64 pixels here: the 320 pixels of height show 10 units, twice the camera's
    // size, which makes 32 pixels a unit.
    figure.transform.localPosition.x = 2;
    EXPECT_LT(redAt(hat), 60);
    EXPECT_GT(redAt(hat + glm::ivec2(64, 0)), 100);
    EXPECT_EQ(stage.Log(), "");
    // An unknown recipe leaves a complaint, and still something to see in its place.
    figure.recipe = "nobody";
    EXPECT_NE(redAt(hat + glm::ivec2(64, 0)), redAt(hat));
    EXPECT_EQ(stage.Log(), "figure: there is no figures/nobody.txt\n");
}

TEST_F(PictureTest, OnlyWhatHasChangedIsDrawnAnew) {
    Stage stage({.asset = "prefabs/units/hero.json", .picture = {181, 322}});
    stage.Play("panel Waiting; run 1");  // something turns in its middle
    stage.Picture();
    const Drawing& drawing = Service<Drawing>();
    const auto drawNews = [&] {
        stage.Run(0.02s);
        Service<Drawing>().DrawNews();
        return drawing.frame.Read();
    };
    // Green marks what hasn't been drawn over: the corner has to keep it, the middle has to lose
    // it.
    drawing.frame.Clear({0, 1, 0, 1});
    const Pixels part = drawNews();
    const auto greenAt = [&](int x, int y) {
        return part.bytes[static_cast<std::size_t>(y * part.size.x + x) * 4 + 1];
    };
    EXPECT_EQ(greenAt(2, 2), 255);
    EXPECT_LT(greenAt(90, 161), 255);

    // Draws everything once, so that no green is left to spoil the comparison.
    stage.Picture();
    // The news are drawn over the frame before, the picture from nothing. Both must agree to the
    // byte, also when a panel closes or SetFineWorld changes how things are drawn.
    for (int frame = 0; frame < 12; ++frame) {
        if (frame == 4) BasePanel::CloseTop();  // and he breathes again
        if (frame == 8) SetFineWorld(false);
        const Pixels news = drawNews();
        EXPECT_EQ(news.bytes, stage.Picture().bytes) << "in frame " << frame;
    }
}

// Its shadow lies on the photograph of the room.
TEST_F(PictureTest, WhatNeverMovesMayStillBreak) {
    Stage stage({.asset = "scenes/stage.json", .picture = {181, 322}});
    const Pixels before = stage.Picture();
    GameObject& pine = stage.Root().AddChild("Pine");
    Figure& figure = pine.Add<Figure>();
    figure.recipe = "pine";
    const Pixels moving = stage.Picture();
    EXPECT_NE(moving.bytes, before.bytes);
    // From here on the pine is part of the room's photograph, which mustn't make a visible
    // difference.
    figure.still = true;
    EXPECT_EQ(stage.Picture().bytes, moving.bytes);
    // The run lets Destroy take effect. The news must then bring back the bare room, without the
    // shadow that was in the photograph.
    pine.Destroy();
    stage.Run(0.02s);
    Service<Drawing>().DrawNews();
    EXPECT_EQ(Service<Drawing>().frame.Read().bytes, before.bytes);
}
