#include "game/progress/gifts.h"
#include "game/progress/settings_record.h"
#include "game/save/save_store.h"
#include "tests/test_world.h"

static std::string WordsIn(TestWorld& world) {
    std::string all;
    for (const auto& each : world.Root().GetAllInChildren<Text>(true))
        all += each->gameObject.Describe() + each->text + '\n';
    return all;
}

TEST(Languages, ANewOneShowsAtOnceEverywhere) {
    TestWorld world("scenes/home.json");
    SaveStore::Save("first_run_begun", true);  // so that home stays as it is
    ClaimDay();
    world.Run(1s);
    SettingsRecord::Set({.language = "ChineseSimplified"});
    world.Run(0.1s);
    const std::string switched = WordsIn(world);
    world.Restart();
    world.Run(1.1s);
    EXPECT_EQ(switched, WordsIn(world));
}
