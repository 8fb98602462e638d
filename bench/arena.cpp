#include "app/stage.h"
#include "bench/milliseconds.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/frame.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "game/framework/per_frame_callbacker.h"

#include <fmt/core.h>
#include <glm/geometric.hpp>

#include <numeric>

// A crowded fight without pictures: walkers follow a circling hero, shots fly through them and bounce off the walls,
// eight walkers look around with fans of rays, while timers and tweens run. Prints what a step of 0.02 s costs.

namespace {
enum Layers { Walls = 12, Walkers = 8, Shots = 10, Heroes = 11 };
constexpr unsigned seen = LayerMask(Walls, Walkers, Heroes);

struct {
    int hits, raysThatHit, bounces, wallTouches, timeouts, tweensDone;
} counts;

class Hero : public Component {
public:
    void FixedUpdate() override {
        angle += 0.3f * DeltaTime();
        transform.localPosition = {std::clamp(23 * std::cos(angle), -11.0f, 11.0f), 1,
                                   std::clamp(23 * std::sin(angle), -20.0f, 20.0f)};
    }

private:
    float angle = 0;
};

class Walker : public Component {
public:
    Ref<Hero> hero;
    int health = 1000000;

    void FixedUpdate() override {
        const Vec3 ahead = glm::normalize(hero->transform.Position() - transform.Position());
        transform.localRotation = glm::angleAxis(std::atan2(ahead.x, ahead.z), Vec3(0, 1, 0));
        transform.SetPosition(transform.Position() + ahead * (2 * DeltaTime()));
    }
    void OnCollisionEnter(const Collision& collision) override {
        counts.wallTouches += collision.other.gameObject.layer == Walls;
    }
};

class Shot : public Component {
public:
    Vec3 velocity{0, 0, 0};

    void FixedUpdate() override { transform.SetPosition(transform.Position() + velocity * DeltaTime()); }
    void OnCollisionEnter(const Collision& collision) override {
        if (collision.other.gameObject.layer == Walkers) {
            --collision.other.gameObject.Get<Walker>()->health;
            ++counts.hits;
        } else if (const float speed = glm::dot(velocity, collision.normal); speed < 0) {
            velocity -= collision.normal * (2 * speed);
            ++counts.bounces;
        }
    }
};

class Lookout : public Component {
public:
    void FixedUpdate() override {
        for (int degree = -135; degree <= 135; ++degree) {
            const Vec3 direction = transform.Rotation() * FromEuler({0, degree, 0}) * Vec3(0, 0, 1);
            counts.raysThatHit += Physics::Raycast(transform.Position(), direction, 6, seen).has_value();
        }
    }
};
}

static GameObject& Put(const char* name, int layer, Vec3 place) {
    GameObject& object = Service<Scene>().root.AddChild(name);
    object.layer = layer;
    object.transform.localPosition = place;
    return object;
}

static Vec3 Anywhere() {
    const float x = Service<Random>().Range(-10.0f, 10.0f);
    return {x, 1, Service<Random>().Range(-19.0f, 19.0f)};
}

static void Build(int walkers, int shots) {
    Physics& physics = Service<Physics>();
    for (const auto& [one, other] : {std::pair(Walkers, Walkers), {Shots, Shots}, {Heroes, Walkers}, {Heroes, Shots}})
        physics.IgnoreLayers(one, other);
    for (const auto& [place, size] : {std::pair(Vec3(-12, 1, 0), Vec3(2, 4, 44)),
                                      {{12, 1, 0}, {2, 4, 44}},
                                      {{0, 1, -21}, {26, 4, 2}},
                                      {{0, 1, 21}, {26, 4, 2}}})
        Put("Wall", Walls, place).Add<BoxCollider>().size = size;
    Hero& hero = Put("Hero", Heroes, {11, 1, 0}).Add<CapsuleCollider>().gameObject.Add<Hero>();
    for (int i = 0; i < walkers; ++i) {
        GameObject& object = Put("Walker", Walkers, Anywhere());
        object.Add<CapsuleCollider>();
        object.Add<Rigidbody>();
        object.Add<Walker>().hero = hero;
        if (i < 8) object.Add<Lookout>();
    }
    for (int i = 0; i < shots; ++i) {
        GameObject& object = Put("Shot", Shots, Anywhere());
        object.Add<SphereCollider>().radius = 0.2f;
        object.Add<Rigidbody>().isKinematic = true;
        object.Add<Shot>().velocity = FromEuler({0, Service<Random>().Range(0.0f, 360.0f), 0}) * Vec3(0, 0, 10);
    }
}

static float SomeTime() { return Service<Random>().Range(0.2f, 2.0f); }

static void StartTimer(Ref<Hero> owner) {
    PerFrameCallbacker::AddTimer(
        owner, [=] { ++counts.timeouts, StartTimer(owner); }, true, SomeTime());
}

static void StartTween(Ref<GameObject> object) {
    Tweens::Start(object).Append(ScaleTo(object, SomeTime()).In(SomeTime())).Callback([=] {
        ++counts.tweensDone;
        StartTween(object);
    });
}

static void Measure(int walkers, int shots) {
    const Stage stage{Stage::Settings{}};
    Build(walkers, shots);
    for (int i = 0; i < 100; ++i) StartTimer(Scene::Find<Hero>());
    for (int i = 0; i < 200; ++i) StartTween(Service<Scene>().root.AddChild("Tweened"));
    for (int i = 0; i < 5; ++i) RunFrame(Clock::fixedStep);

    constexpr int steps = 300;
    counts = {};
    std::vector<double> times;
    for (int i = 0; i < steps; ++i) {
        times.push_back(MillisecondsOf([] { RunFrame(Clock::fixedStep); }, CLOCK_PROCESS_CPUTIME_ID));
    }
    const double mean = std::accumulate(times.begin(), times.end(), 0.0) / steps;
    std::sort(times.begin(), times.end());
    const auto perStep = [](int count) { return double(count) / steps; };
    fmt::print(
        "{:3} walkers, {:4} shots: {:.3f} ms a step, {:.3f} in 99 of 100. In a step: {:.2f} hits, {:.0f} rays that "
        "hit, {:.2f} bounces, {:.2f} wall touches, {:.2f} timeouts, {:.2f} tweens done\n",
        walkers, shots, mean, times[steps * 99 / 100 - 1], perStep(counts.hits), perStep(counts.raysThatHit),
        perStep(counts.bounces), perStep(counts.wallTouches), perStep(counts.timeouts), perStep(counts.tweensDone));
}

int main() {
    Measure(50, 200);
    Measure(200, 1000);
    Measure(400, 4000);
}
