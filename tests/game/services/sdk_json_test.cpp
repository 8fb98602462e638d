/*
 * Pins down how the reader treats text that is almost JSON: small slips are repaired or become
 * null, while text that breaks off throws. Most cases are read and written again, so the writer is
 * checked along with the reader.
 */
#include "game/services/sdk_json.h"

#include <gtest/gtest.h>

// What is read, and written again.
TEST(SdkJson, TakesWhatIsNotQuiteJson) {
    // A repeated key keeps its first place but takes its last value. 12x and a number too large
    // for the type become 0. Letters beyond ASCII are written as escapes, the mushroom as a pair
    // of them.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"a": 1, "b": 2, "a": 3})", R"({"a":3,"b":2})"},
        {"[1,,2]", "[1,2]"},
        {"[1 2]", "[1,2]"},
        {"[12, 1.5, 2e3, -7, 12x, 99999999999999999999]", "[12,1.5,2000,-7,0,0]"},
        {"  ", "null"},
        {"tru", "null"},
        {"[tru]", "null"},
        {R"({"a": tru})", R"({"a":null})"},
        {R"({"a" 1})", "null"},
        {"null 12", "null"},
        {"true, or not", "true"},
        {R"("\q\/\"\\\t")", R"("/\"\\\t")"},
        {R"("é \u00E9 \ud83c\udf44 🍄")", R"("\u00e9 \u00e9 \ud83c\udf44 \ud83c\udf44")"},
        {R"("no end)", R"("no end")"},
    };
    for (const auto& [text, written] : cases)
        EXPECT_EQ(SdkJson::Serialize(SdkJson::Deserialize(text)), written) << text;
}

TEST(SdkJson, ThrowsWhereTheTextEndsTooEarly) {
    // An empty text throws, although one of blanks alone gives null above.
    for (const std::string& text : {std::string(), std::string("[1"), std::string("{"), std::string(R"("\u12)"),
                                    std::string(R"("\u12xy")"), std::string(1000, '[')})
        EXPECT_ANY_THROW(SdkJson::Deserialize(text)) << text.substr(0, 20);

    std::string wide = "[";  // is not deep
    // A thousand lists side by side, each closed before the next, so the depth never passes two.
    for (int i = 0; i < 1000; ++i) wide += "[x],";
    EXPECT_NO_THROW(SdkJson::Deserialize(wide + "]"));
}
