#include "engine/sound/sound.h"
#include "engine/base/clock.h"
#include "tests/test_world.h"

#include <AL/al.h>

#include <cstdlib>
#include <filesystem>

namespace {
// With and without a device a source does the same. The one here throws away what it plays.
class SoundTest : public testing::TestWithParam<bool> {
protected:
    SoundTest() {
        setenv("ALSOFT_DRIVERS", "null", 1);
        if (GetParam()) device.Add<Sound>(false);
    }
    ~SoundTest() override { EXPECT_TRUE(!GetParam() || alGetError() == AL_NO_ERROR); }

    TestWorld world;
    Services device;
    AudioSource& source = world.Add<AudioSource>();
};
}

INSTANTIATE_TEST_SUITE_P(Device, SoundTest, testing::Bool());

TEST_P(SoundTest, LastsAsLongAsItsClip) {
    const std::chrono::duration<double> length(Sound::Length("coin"));
    EXPECT_GT(length, 0.2s);
    source.clip = "coin";
    source.Play();
    Service<Clock>().isPaused = true;  // sounds go on while the game is paused
    world.Run(length - 0.06s);
    EXPECT_TRUE(source.IsPlaying());
    world.Run(0.1s);
    EXPECT_FALSE(source.IsPlaying());

    source.loop = true;
    source.Play();
    source.PlayOneShot("click");
    world.Run(2 * length);
    EXPECT_TRUE(source.IsPlaying());
    source.SetEnabled(false);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_P(SoundTest, FadesFromOneClipToTheNext) {
    source.loop = true;
    source.FadeTo("music/home", 1);  // too long to be kept in memory
    world.Run(Sound::Length("music/home") * 1s);
    source.FadeTo("", 1);
    world.Run(0.9s);
    EXPECT_TRUE(source.IsPlaying());
    world.Run(0.2s);
    EXPECT_FALSE(source.IsPlaying());

    source.FadeTo("coin", 1);
    world.Run(2s);
    EXPECT_TRUE(source.IsPlaying());
    source.Stop();
}

TEST_P(SoundTest, MissesAClipOnce) {
    source.Play();  // none is no mistake
    for (int i = 0; i < 2; ++i) source.PlayOneShot("silence");
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_TRUE(world.Log().starts_with("assets/sounds/silence.ogg: "));
    source.PlayOneShot("silence");
}

TEST(Sounds, AreWhole) {
    TestWorld world;
    for (const auto& file : std::filesystem::directory_iterator("assets/sounds"))
        EXPECT_GT(Sound::Length(file.path().stem()), 0) << file;
}
