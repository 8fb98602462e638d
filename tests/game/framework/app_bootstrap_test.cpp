#include "game/framework/app_bootstrap.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "engine/system/input.h"
#include "game/save/saved_value.h"
#include "tests/test_world.h"

TEST(AppBootstrap, NumbersVersions) {
    const std::pair<const char*, int> cases[] = {{"1.2.3", 123}, {"1.10.25", 110}, {"0.0.7", 7}, {"beta", 0}};
    for (const auto& [version, number] : cases) EXPECT_EQ(AppBootstrap::ParseVersionNumber(version), number);
    EXPECT_THROW(AppBootstrap::ParseVersionNumber("12345678901"), std::exception);
}

TEST(AppBootstrap, NoticesThatANewerVersionRanHere) {
    TestWorld world;  // of version 1.0.0
    SavedValue<std::string> latest{"app_version"};
    const std::pair<const char*, bool> cases[] = {{"", true}, {"0.9.15", true}, {"1.0", true}, {"1.0.1", false}};
    for (const auto& [version, isFine] : cases) {
        latest = version;
        EXPECT_EQ(AppBootstrap::CheckVersionCode(), isFine) << version;
        latest.Load(true);
        EXPECT_EQ(latest.Value(), isFine ? "1.0.0" : version);
    }
}

TEST(AppBootstrap, SavesWhenPausedAndAtTheEnd) {
    const std::pair<const char*, void (*)()> cases[] = {
        {"paused", [] { Service<Application>().onPause.Send(true); }},
        {"ended", [] { Service<Application>().onQuit.Send(); }},
    };
    for (const auto& [rule, happen] : cases) {
        TestWorld world;
        SaveStore::Save("a", 1);  // its key is only in memory, since no frame has ended
        happen();
        world.Restart();
        EXPECT_EQ(SaveStore::Load<int>("a"), 1) << rule;
    }
}

TEST(AppBootstrap, EscapeThreeTimesSwitchesTheDebugLog) {
    TestWorld world;
    world.Run(6s);
    const auto press = [&](std::chrono::duration<double> pause) {
        Service<Input>().Key("Escape", true);
        world.Run(0.02s);
        Service<Input>().Key("Escape", false);
        world.Run(pause);
        return debugLog;
    };
    EXPECT_FALSE(press(1s));  // too slow
    EXPECT_FALSE(press(0.1s));
    EXPECT_FALSE(press(0.1s));
    EXPECT_TRUE(press(0.1s));
    debugLog = false;
}

TEST(AppBootstrap, ChoosesSettingsByVersion) {
    TestWorld world;  // of version 1.0.0
    const std::pair<const char*, const char*> cases[] = {
        {"plain;1.0.0:a", "plain;1.0.0:a"},
        {"byVersion;0.9:a;1.0.0:b;default:c", "b"},
        {"byVersion;0.9:a;default:c", "c"},
        {"byVersion;0.9:a;1.0.0:b:x", "byVersion;0.9:a;1.0.0:b:x"},
    };
    for (const auto& [text, chosen] : cases) EXPECT_EQ(AppBootstrap::SelectVersionText(text), chosen);
}

TEST(AppBootstrap, SignsWithMd5) {
    EXPECT_EQ(AppBootstrap::Md5Hex(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(AppBootstrap::Md5Hex("abc", true), "900150983CD24FB0D6963F7D28E17F72");
}

TEST(AppBootstrap, CopiesFolders) {
    TestWorld world;
    const std::string from = Application::PersistentPath() + "/from", to = Application::PersistentPath() + "/to";
    EXPECT_TRUE(AppBootstrap::CopyDirectory(from, to, true));
    EXPECT_FALSE(ReadFile(to));
    WriteFile(from + "/a", "new");
    WriteFile(from + "/deep/b", "new");
    WriteFile(to + "/a", "old");

    std::vector<std::string> copied;
    EXPECT_TRUE(AppBootstrap::CopyDirectory(from, to, false, &copied));
    EXPECT_EQ(copied, std::vector{from + "/deep/b"});
    EXPECT_EQ(ReadFile(to + "/a"), "old");
    EXPECT_TRUE(AppBootstrap::CopyDirectory(from, to, true));
    EXPECT_EQ(*ReadFile(to + "/a") + *ReadFile(to + "/deep/b"), "newnew");

    WriteFile(from + "/c/d", "");
    WriteFile(to + "/c", "a file where a folder should be");
    EXPECT_FALSE(AppBootstrap::CopyDirectory(from, to, true));
    EXPECT_NE(world.Log(), "");
}
