/*
 * Tests how a source plays, loops, fades and stops, and what remains after the audio device is
 * lost. The parameterized cases run once with a Sound service and once without, so their timing
 * must not depend on a device. For the loss, an alcGetIntegerv defined here hides the library's
 * and reports a disconnect on demand, after which the test counts the OpenAL sources still
 * playing.
 */
#include "engine/sound/sound.h"
#include "engine/base/clock.h"
#include "tests/test_world.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>

#include <cstdlib>
#include <filesystem>

namespace {
// Its device throws away what it plays.
struct LoudWorld : TestWorld {
    explicit LoudWorld(bool hasDevice = true) {
        setenv("ALSOFT_DRIVERS", "null", 1);
        if (hasDevice) game->services.Add<Sound>(false);
    }
};

// With and without a device a source does the same.
class SoundTest : public testing::TestWithParam<bool> {
protected:
    // The body runs before the members are destroyed, so the world is still there while OpenAL is
    // asked for errors.
    ~SoundTest() override { EXPECT_TRUE(!GetParam() || alGetError() == AL_NO_ERROR); }

    LoudWorld world{GetParam()};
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
    // Stops 0.06 s before the end; the next 0.1 s then reaches 0.04 s past it.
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

// Everybody who asks OpenAL comes by here: has the sound server ended?
static bool isDeviceLost = false;
extern "C" void alcGetIntegerv(ALCdevice* device, ALCenum what, ALCsizei size, ALCint* values) {
    // RTLD_NEXT finds the definition that this one hides; a plain call by name would come back
    // here for ever.
    static const auto ask = reinterpret_cast<decltype(&alcGetIntegerv)>(dlsym(RTLD_NEXT, "alcGetIntegerv"));
    // The exchange clears the flag, so one loss is told once and later questions reach the library
    // again.
    if (what == ALC_CONNECTED && std::exchange(isDeviceLost, false)) *values = ALC_FALSE;
    else ask(device, what, size, values);
}

TEST(Sound, ComesBackWithItsDevice) {
    LoudWorld world;
    AudioSource& source = world.Add<AudioSource>();
    source.loop = true;
    source.FadeTo("music/home", 0.1f);
    source.PlayOneShot("click");
    const auto soundsLeft = [] {
        int count = 0;
        for (unsigned id = 1; id < 10; ++id) {
            ALint state = 0;
            // Asking for the state of an unknown id would raise an OpenAL error and fail the last
            // check; such ids keep state 0 and are not counted.
            if (alIsSource(id)) alGetSourcei(id, AL_SOURCE_STATE, &state);
            count += state == AL_PLAYING;
        }
        return count;
    };
    world.Run(0.1s);
    EXPECT_EQ(soundsLeft(), 2);
    isDeviceLost = true;
    world.Run(3s);
    // Cleared only by a question about ALC_CONNECTED, so the engine did look.
    EXPECT_FALSE(isDeviceLost);
    EXPECT_EQ(soundsLeft(), 1);  // the music
    EXPECT_EQ(alGetError(), AL_NO_ERROR);
}

TEST(Sounds, AreWhole) {
    TestWorld world;
    for (const auto& file : std::filesystem::directory_iterator("assets/sounds"))
        EXPECT_GT(Sound::Length(file.path().stem()), 0) << file;
}
