/*
 * Tests the tweens and the timelines that play them: the values they reach, their order, loops,
 * clocks, callbacks and mistakes. Each case starts timelines on a game object, lets the world run
 * for an exact time and then compares positions, scales or collected words. Callbacks made by Tell
 * append to one string, and Told hands it over and empties it, so each check sees just what was
 * said since the last one.
 */
#include "engine/motion/tweens.h"
#include "engine/base/clock.h"
#include "tests/test_world.h"

namespace {
class TweensTest : public testing::Test {
protected:
    std::string Told() { return std::exchange(told, ""); }
    // The lambda copies the word, because the argument is often a temporary that is gone when the
    // timeline calls.
    Timeline::Call Tell(const std::string& word) {
        return [=, this] { told += word + ' '; };
    }

    TestWorld world;
    GameObject& object = world.Add<CanvasGroup>().gameObject;
    Transform& transform = object.transform;
    std::string told;
};
}

TEST_F(TweensTest, ChangeEverythingThatMoves) {
    GameObject& parent = object.AddChild("Parent");
    // This offset and scale tell local from world space: local x 1 is world x 10 + 2 * 1 = 12.
    parent.transform.localPosition = {10, 0, 0};
    parent.transform.localScale = {2, 1, 1};
    GameObject& it = parent.AddChild("It");
    it.transform.localPosition = {1, 0, 0};
    CanvasGroup& group = it.Add<CanvasGroup>();
    Image& image = it.Add<Image>();
    RectTransform& rect = it.Add<RectTransform>();
    const auto at = [&](int axis) { return [&, axis] { return it.transform.Position()[axis]; }; };
    const auto scale = [&](int axis) { return [&, axis] { return it.transform.localScale[axis]; }; };
    // The angle about y lies between -180 and 180, so a turn from 80 on to 220 reads as -140 at
    // its end and 150 halfway.
    const auto heading = [&] {
        const Vec3 forward = it.transform.Rotation() * Vec3(0, 0, 1);
        return glm::degrees(std::atan2(forward.x, forward.z));
    };
    // The rows build on each other: each starts where the one before ended. All tweens are made
    // before the first runs, so they must read their start value when they begin. MoveXTo begins
    // at 20 and is at 21 halfway; with the 12 from its creation it would be at 17. NAN stands for
    // a halfway value that cannot be foretold.
    const struct {
        const char* name;
        Tween tween;
        std::function<float()> value;
        float half, full;
    } cases[] = {
        {"MoveTo", MoveTo(it, {20, 4, 0}), at(0), 16, 20},
        {"MoveXTo", MoveXTo(it, 22), at(0), 21, 22},
        {"MoveLocalTo", MoveLocalTo(it, {0, 6, 0}), at(0), 16, 10},
        {"MoveLocalYTo", MoveLocalYTo(it, 0), at(1), 3, 0},
        {"ScaleTo", ScaleTo(it, 3), scale(2), 2, 3},
        {"ScaleYTo", ScaleYTo(it, 1), scale(1), 2, 1},
        {"RotateTo", RotateTo(it, {0, 80, 0}), heading, 40, 80},
        {"the short way", RotateTo(it, {0, -140, 0}), heading, 150, -140},
        {"FadeTo of a group", FadeTo(group, 0), [&] { return group.alpha; }, 0.5f, 0},
        {"FadeTo of a graphic", FadeTo(image, 0), [&] { return image.color.alpha / 255.0f; }, 0.5f, 0},
        {"SizeTo", SizeTo(rect, {300, 100}), [&] { return rect.sizeDelta.x; }, 200, 300},
        {"ValueTo", ValueTo(Ref(image), &Image::fillAmount, 0.5f), [&] { return image.fillAmount; }, 0.75f, 0.5f},
        {"PunchScale", PunchScale(it, 0.5f), scale(1), 1, 1},
        {"ShakePosition", ShakePosition(it, {0, 0, 3}), at(2), NAN, 0},
    };
    for (const auto& each : cases) {
        // The table is const, so a copy gets the duration and the ease. With a linear ease, 0.2 s
        // of 0.4 s is half the way.
        Tweens::Start(object).Append(Tween(each.tween).In(0.4f).With(Ease::Linear));
        world.Run(0.2s);
        const float half = each.value();
        if (!std::isnan(each.half)) EXPECT_NEAR(half, each.half, 0.1f) << each.name;
        else EXPECT_GT(std::abs(half), 0.01f) << each.name;
        world.Run(0.2s);
        EXPECT_NEAR(each.value(), each.full, 0.001f) << each.name;
    }
}

TEST_F(TweensTest, ShakesMayMeetOrEndEarlyAndLeaveNothingDisplaced) {
    GameObject& killed = object.AddChild("Killed");
    // Each first shake lasts 0.3 s but a round takes 0.2 s, so shakes overlap, and the second is
    // killed after 0.1 s. Each must take back just its own displacement: restoring a remembered
    // position would bring back that of another.
    for (int i = 0; i < 5; ++i) {
        Tweens::Start(object).Append(ShakePosition(object, Vec3(20)).In(0.3f));
        world.Run(0.1s);
        Tweens::Start(killed).Append(ShakePosition(object, Vec3(20)).In(0.3f));
        world.Run(0.1s);
        Tweens::Kill(killed);
    }
    // The last shake began 0.2 s ago and has 0.1 s left, so the object is still off its place.
    EXPECT_GT(glm::length(transform.localPosition), 0.01f);
    world.Run(0.3s);
    EXPECT_NEAR(glm::length(transform.localPosition), 0, 0.001f);
}

TEST_F(TweensTest, FollowTheirClocks) {
    // Returns a Ref, which turns false once its timeline has ended; alive() relies on that.
    const auto run = [&](Timeline& (Timeline::*clock)()) {
        const Ref<Timeline> timeline = (Tweens::Start(object).Interval(1).*clock)();
        return timeline;
    };
    const Ref<Timeline> scaled = run(&Timeline::Scaled), unscaled = run(&Timeline::Unscaled),
                        fixedStep = run(&Timeline::FixedStep);
    const auto alive = [&] { return std::array{!!scaled, !!unscaled, !!fixedStep}; };
    Service<Clock>().slowMotion = 0.5f;
    world.Run(0.98s);
    EXPECT_EQ(alive(), (std::array{true, true, true}));
    // After 1 s in all, the unscaled timeline is through, while the other two have done 0.5 s at
    // half speed.
    world.Run(0.02s);
    EXPECT_EQ(alive(), (std::array{true, false, true}));
    Service<Clock>().isPaused = true;
    world.Run(3s);
    EXPECT_EQ(alive(), (std::array{true, false, true}));
    // Keeps the 0.5 s already done, so the rest takes another 0.5 s although the game is paused.
    scaled->Unscaled();  // also later
    world.Run(0.5s);
    EXPECT_EQ(alive(), (std::array{false, false, true}));
    Service<Clock>().slowMotion = 1;
    Service<Clock>().isPaused = false;
    // The fixed-step timeline has 0.5 s left, which takes 0.1 s at speed 5. The speed also holds
    // for timelines started afterwards, and DeltaTime() inside their callbacks is scaled with it:
    // 0.1 s of frames add up to 0.5.
    Tweens::SetSpeed(object, 5);
    float seen = 0;
    Tweens::Start(object).Interval(0.5f).OnUpdate([&] { seen += DeltaTime(); });  // a later one
    world.Run(0.1s);
    EXPECT_EQ(alive(), (std::array{false, false, false}));
    EXPECT_NEAR(seen, 0.5f, 0.001f);
}

TEST_F(TweensTest, RunInOrder) {
    // The appended steps fill 0 to 0.2 s, 0.2 to 0.4 s and 0.4 to 0.6 s. Insert counts from the
    // start of the timeline, whereas Join starts together with the step appended before it, at 0.4
    // s.
    Tweens::Start(object)
        .Append(MoveLocalXTo(object, 4))  // at once
        .Append(MoveLocalXTo(object, 5).In(0.2f))
        .Callback(Tell("moved"))
        .Interval(0.2f)
        .Callback(Tell("waited"))
        .Insert(0.1f, {[this](float progress) { told += progress == 1 ? "inserted " : ""; }})
        .Append(ScaleTo(object, 2).In(0.2f))
        .Join(MoveLocalYTo(object, 3).In(0.1f));
    EXPECT_EQ(transform.localPosition.x, 4);
    const std::pair<const char*, Vec3> expected[] = {
        {"inserted ", {4.75f, 0, 1}}, {"moved ", {5, 0, 1}}, {"", {5, 0, 1}},
        {"waited ", {5, 0, 1}},       {"", {5, 3, 1.75f}},
    };
    // The third number is the scale. The default ease slows down towards the end: halfway in time,
    // x has gone three quarters from 4 to 5, to 4.75.
    for (const auto& [words, state] : expected) {
        world.Run(0.1s);
        const Vec3 now(transform.localPosition.x, transform.localPosition.y, transform.localScale.x);
        EXPECT_EQ(Told(), words);
        EXPECT_LT(glm::distance(now, state), 0.01f) << now.x << ' ' << now.y << ' ' << now.z;
    }
}

TEST_F(TweensTest, Repeat) {
    // Loops repeats all that was added before it. There and back takes 0.4 s and the interval 0.1
    // s, so the outer loop makes two rounds of 0.5 s. "there" is told once a round, not again on
    // the way back.
    const Ref<Timeline> timeline = Tweens::Start(object)
                                       .Append(MoveLocalXTo(object, 1).In(0.1f).With(Ease::Linear))
                                       .Append(MoveLocalXTo(object, 3).In(0.1f).With(Ease::Linear))
                                       .Callback(Tell("there"))
                                       .Loops(2, Loop::YoYo)
                                       .Interval(0.1f)
                                       .Loops(2)
                                       .Callback(Tell("done"));
    std::string places;
    for (int i = 0; i < 11; ++i) {
        world.Run(0.1s);
        places += std::to_string(std::lround(transform.localPosition.x)) + ' ';
    }
    EXPECT_EQ(places, "1 3 1 0 0 1 3 1 0 0 0 ");
    EXPECT_EQ(Told(), "there there done ");
    EXPECT_FALSE(timeline);

    Tweens::Start(object).Append(MoveLocalXTo(object, 1).In(0.1f).Loops(endless, Loop::YoYo));
    // 201 passes of 0.1 s: an odd number, so the last one ended at 1. Completing an endless
    // there-and-back puts the object where it began.
    world.Run(20.1s);
    EXPECT_NEAR(transform.localPosition.x, 1, 0.01f);
    Tweens::Complete(object);
    EXPECT_EQ(transform.localPosition.x, 0);

    Tweens::Start(object).Interval(0.1f).Callback(Tell("beat")).Loops(-1);
    world.Run(0.35s);
    EXPECT_EQ(Told(), "beat beat beat ");
}

TEST_F(TweensTest, TellHowTheyEnd) {
    // The last row must stay last, because it destroys the object that all the others use. The row
    // before leaves it inactive, which does not stop its timelines.
    const struct {
        const char* end;
        std::function<void(Timeline& timeline)> act;
        const char* words;
    } cases[] = {
        {"by itself", [&](Timeline&) { world.Run(0.04s); }, "start update called update complete kill "},
        {"completed", [](Timeline& it) { it.Complete(); }, "start called update complete kill "},
        {"killed", [](Timeline& it) { it.Kill(); }, "kill "},
        {"inactive", [&](Timeline&) { object.SetActive(false), world.Run(0.04s); },
         "start update called update complete kill "},
        {"without its target", [&](Timeline&) { object.Destroy(), world.Run(0.02s); }, "start update kill "},
    };
    for (const auto& each : cases) {
        Timeline& timeline = Tweens::Start(object).Interval(0.04f).Callback(Tell("called"));
        // Registered in the reverse of the order expected, so the words show when each call is
        // made, not when it was added.
        timeline.OnKill(Tell("kill")).OnComplete(Tell("complete")).OnUpdate(Tell("update")).OnStart(Tell("start"));
        each.act(timeline);
        EXPECT_EQ(Told(), each.words) << each.end;
    }
}

TEST_F(TweensTest, MayBeEndedFromInsideAnyCallback) {
    using Listen = Timeline& (Timeline::*)(Timeline::Call);
    const std::pair<const char*, std::function<void(GameObject & target)>> acts[] = {
        {"kill", [](GameObject& target) { Tweens::Kill(target); }},
        {"complete", [](GameObject& target) { Tweens::Complete(target); }},
        {"destroy", [](GameObject& target) { target.DestroyNow(); }},
        {"start", [&](GameObject& target) { Tweens::Start(target).Callback(Tell("new")); }},
    };
    for (const Listen listen :
         {&Timeline::Callback, &Timeline::OnStart, &Timeline::OnUpdate, &Timeline::OnComplete, &Timeline::OnKill})
        for (const auto& [name, act] : acts) {
            // A new target for each pair, since one of the acts destroys it.
            GameObject& target = world.Root().AddChild("target");
            int kills = 0;
            Timeline& timeline = Tweens::Start(target).Interval(0.02f);
            (timeline.*listen)([&] { act(target); }).OnKill([&] { ++kills; });
            world.Run(0.1s);
            EXPECT_EQ(kills, 1) << name;
        }
}

TEST_F(TweensTest, SurviveMistakes) {
    const Ref<GameObject> gone = object.AddChild("Gone");
    Tweens::Start(object)
        .Append(MoveTo(gone, {1, 0, 0}).In(0.1f))
        .Join({[](float) { throw std::runtime_error("oh"); }, 0.1f})
        .Callback(Tell("went on"));
    // The timeline belongs to object, so it outlives the target of its first tween and skips that
    // tween.
    gone->DestroyNow();
    world.Run(0.1s);
    EXPECT_EQ(Told(), "went on ");
    // One line for 0.1 s of frames: a tween that has thrown is not called again, yet the timeline
    // still reaches its callback.
    EXPECT_EQ(world.Log(), "object: tween: oh\n");
}
