#include "game/data/tables/localization.h"
#include "engine/base/assets.h"
#include "tests/test_world.h"

TEST(Localization, FallsBackToEnglishTextByText) {
    TestWorld world;
    Service<Assets>().Add("texts/common.json", R"({
        "moss": {"English": "Moss", "ChineseSimplified|zh": "苔藓", "German": ""},
        "toy": {"English": "Toy", "ChineseSimplified|zh": "TODO", "German": 7}
    })");
    const auto texts = [] { return Localization::Get("moss") + ' ' + Localization::Get("toy"); };
    Service<Localization>().SetUp("French");
    EXPECT_EQ(Localization::get_Language() + ": " + texts(), "French: Moss Toy");
    EXPECT_EQ(Localization::ShownLanguage(), "English");
    Service<Localization>().SetUp("ChineseTraditional");
    EXPECT_EQ(texts(), "苔藓 Toy");
    Localization::SetLanguage("German");
    EXPECT_EQ(texts(), "Moss 7");
    Localization::SetLanguage("zh");  // a code, no language
    EXPECT_EQ(Localization::get_Language() + ": " + texts(), "English: Moss Toy");
    EXPECT_EQ(Localization::Get("stone") + Localization::Get(""), "");
}
