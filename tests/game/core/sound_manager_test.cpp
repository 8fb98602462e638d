/*
 * Drives SoundManager through its static calls and looks at the AudioSource components below the
 * world's root. A fixed set of sources is shared: a sound may be refused, may take a free source
 * or may push out a less important sound. Loops keep their source until they are stopped, and a
 * change of scene silences everything. The volumes outlast a restart.
 */
#include "game/core/sound_manager.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "game/core/names.h"
#include "game/services/ads/remote_config.h"
#include "tests/test_world.h"

#include <algorithm>

TEST(SoundManager, KeepsACrowdQuiet) {
    TestWorld world;
    // The short wait comes before each sound, because the same name again at the same moment is
    // refused.
    const auto play = [&](const std::string& name) {
        world.Run(0.06s);
        return SoundManager::PlaySound(name);
    };
    EXPECT_TRUE(play("explosion"));
    EXPECT_FALSE(SoundManager::PlaySound("explosion")) << "two at once are only louder";
    // With the first one these make four explosions, as many as may sound together.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(play("explosion"));
    EXPECT_FALSE(play("explosion"));
    // Four explosions, this loop and the five loops below fill the ten sources.
    const Ref<AudioSource> loop = SoundManager::PlayLoop("charge");
    for (int i = 0; i < 5; ++i) EXPECT_TRUE(SoundManager::PlayLoop("explosion"));  // loops are not counted
    EXPECT_FALSE(SoundManager::PlaySound("swing"));                                // all ten are busy
    SoundManager::PlayOneShot("swing");
    world.Sounds();

    // The reference names the source and not the sound, so the next sound to take the free source
    // compares equal to it.
    loop->Stop();
    EXPECT_EQ(SoundManager::PlaySound("swing"), loop);
    SoundManager::StopAll();
    EXPECT_FALSE(loop->IsPlaying());
}

TEST(SoundManager, WhatMattersGoesFirst) {
    TestWorld world;
    // The loop, the puddle and the eight below make ten. Then wall_hit finds no room, while swing
    // may push out the puddle.
    const Ref<AudioSource> steps = SoundManager::PlayLoop("steps"), trifle = SoundManager::PlaySound("puddle");
    for (const char* each : {"ride", "swipe", "quake", "bump", "call", "jump", "thump", "whirl"})
        EXPECT_TRUE(SoundManager::PlaySound(each));
    EXPECT_FALSE(SoundManager::PlaySound("wall_hit"));
    EXPECT_EQ(SoundManager::PlaySound("swing"), trifle);
    // Vital sounds take the sources of ordinary ones, but the loop must survive them.
    for (int i = 0; i < 8; ++i) EXPECT_TRUE(SoundManager::PlaySound(Sounds::vital[i]));
    EXPECT_FALSE(SoundManager::PlaySound("coin"));
    EXPECT_EQ(steps->clip, "steps") << "whoever began it ends it";
    // A name in these lists without a clip to play would show up here as a length of 0.
    for (const char* each : Sounds::vital) EXPECT_GT(Sound::Length(each), 0);
    for (const char* each : Sounds::trifles) EXPECT_GT(Sound::Length(each), 0);
}

TEST(SoundManager, KnocksAreNeverQuiteAlikeAndTunesStayInTune) {
    TestWorld world;
    // If all sounds drew their pitch from one short cycle, a certain number of others in between
    // would bring each shot back to the same pitch. Hence several distances, each with five shots
    // that must all differ.
    for (const int between : {0, 1, 2, 4}) {  // other sounds: a shot, a hit ...
        std::set<float> pitches;
        for (int i = 0; i < 5; ++i) {
            pitches.insert(SoundManager::PlaySound("shoot")->pitch);
            for (int other = 0; other < between; ++other) SoundManager::PlaySound(Sounds::trifles[other]);
            world.Run(0.5s);
        }
        EXPECT_EQ(pitches.size(), 5) << between;
    }
    EXPECT_EQ(SoundManager::PlaySound("level_up")->pitch, 1);
    EXPECT_EQ(SoundManager::PlayLoop("steps")->pitch, 1);
}

// Counts over the whole tree, so music and one-shots are included.
static int CountPlaying(TestWorld& world) {
    const auto sources = world.Root().GetAllInChildren<AudioSource>();
    return static_cast<int>(std::ranges::count_if(sources, [](const auto& each) { return each->IsPlaying(); }));
}

TEST(SoundManager, ANewSceneBeginsInSilence) {
    TestWorld world;
    SoundManager::PlayLoopFor("steps", 1);
    world.Run(0.9s);
    EXPECT_EQ(CountPlaying(world), 1);
    world.Run(0.2s);
    EXPECT_EQ(CountPlaying(world), 0);

    SoundManager::SetMusicClip("music/home");
    SoundManager::PlayOneShotWithPitch("victory", 0.5f);
    SoundManager::PlayLoopFor("steps", 1);
    EXPECT_EQ(CountPlaying(world), 3);
    Service<Scene>().Load("scenes/stage.json");
    world.Run(0.02s);
    EXPECT_EQ(CountPlaying(world), 0);
    // The steps were to end after 1 s, and the new loop may have got their source. Running for 1.5
    // s passes that moment, when a leftover timer would stop the wrong sound.
    const Ref<AudioSource> next = SoundManager::PlayLoop("charge");
    world.Run(1.5s);
    EXPECT_TRUE(next->IsPlaying()) << "the end of the steps is none of its business";
}

TEST(SoundManager, RemembersItsVolumes) {
    TestWorld world;
    // Lists the volumes in tree order: first the source of the music, then the eleven for sounds.
    const auto volumes = [&] {
        std::string text;
        for (const auto& each : world.Root().GetAllInChildren<AudioSource>()) text += fmt::format("{} ", each->volume);
        return text;
    };
    EXPECT_EQ(volumes(), "0.56 1 1 1 1 1 1 1 1 1 1 1 ");
    // The trigger silences the music but leaves the sounds as they are, and the old volume has to
    // return by itself.
    RemoteConfig::ShowTrigger("wheel", "", {});
    EXPECT_EQ(volumes(), "0 1 1 1 1 1 1 1 1 1 1 1 ") << "a video has sounds of its own";
    world.Run(1s);
    EXPECT_EQ(volumes(), "0.56 1 1 1 1 1 1 1 1 1 1 1 ");
    SoundManager::SetMusicVolume(0.25f);
    SoundManager::SetSoundVolume(0.5f);
    world.Restart();
    EXPECT_EQ(volumes(), "0.25 0.5 0.5 0.5 0.5 0.5 0.5 0.5 0.5 0.5 0.5 0.5 ");
}
