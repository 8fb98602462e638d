#include "game/framework/app_bootstrap.h"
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
