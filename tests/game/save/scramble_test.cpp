#include "game/save/scramble.h"

#include <gtest/gtest.h>

TEST(Scramble, CanBeUndone) {
    for (const char c : {'a', 'Z', '~', '!', ' ', '\n', '\xe4'})
        for (std::size_t position = 0; position < 60; ++position) {
            const char there = ScrambleTextChar(c, position);
            EXPECT_EQ(DecodeDownloaded(there, position), c);
            EXPECT_TRUE(c >= '!' || there == c);
        }
    const std::string key = "Key_09-z. ~";
    EXPECT_EQ(FileNameForKey(key).substr(9), " ~");
    EXPECT_EQ(KeyForFileName(FileNameForKey(key)), key);
    EXPECT_EQ(KeyForArchivedName(ArchivedNameForKey(key)), key);
}
