#include "game/combat/shots/bullet_carrier.h"
#include "engine/base/clock.h"
#include "game/core/geometry.h"
#include "game/core/object_pool.h"

#include <glm/gtc/constants.hpp>

BulletCarrier& BulletCarrier::Of(ProjectileBase& bullet) {
    const Ref<BulletCarrier> known = bullet.gameObject.Get<BulletCarrier>();
    return known ? *known : bullet.gameObject.Add<BulletCarrier>();
}

std::vector<Ref<BulletCarrier>> BulletCarrier::FanByAngles(const std::vector<float>& angles) {
    std::vector<Ref<BulletCarrier>> copies;
    for (const float angle : angles) {
        const auto copy = Fire(gameObject.name, {.place = transform.Position(),
                                                 .rotation = transform.Rotation() * FromEuler({0, angle, 0}),
                                                 .damage = bullet->damage,
                                                 .speed = bullet->speed});
        if (copy) copies.push_back(Of(*copy));
    }
    return copies;
}

std::vector<Ref<BulletCarrier>> BulletCarrier::FanByCount(int count, float from, float to) {
    std::vector<float> angles;
    for (int i = 0; i < count; ++i) angles.push_back((to - from) / count * i);
    return FanByAngles(angles);
}

void BulletCarrier::Freeze(int ms) {
    const float before = std::exchange(bullet->speedFactor, 0.0f);
    if (ms > 0) Schedule(ms, [this, before] { bullet->speedFactor = before; });
}

void BulletCarrier::Weave(int periodMs, bool invert, float amplitude) {
    const float turns = 1000 / static_cast<float>(periodMs);  // in a second
    wave = {periodMs, glm::two_pi<float>() * turns, invert ? -amplitude : amplitude};
}

void BulletCarrier::Orbit(Vec3 middle, float degreesPerSecond) {
    onStep.Add([this, middle, degreesPerSecond] {
        const Quat turn = FromEuler({0, degreesPerSecond * DeltaTime(), 0});
        transform.SetPosition(middle + turn * (transform.Position() - middle));
        transform.SetRotation(turn * transform.Rotation());
    });
}

void BulletCarrier::RecycleIfActive() {
    if (gameObject.IsActive()) ObjectPool::Recycle(gameObject);
}

void BulletCarrier::FixedUpdate() {
    if (wave.left > 0) {
        const float before = std::sin(wave.angle);
        wave.angle += wave.speed * static_cast<float>(std::min(wave.left, stepMs)) / 1000;  // a whole turn in the end
        wave.left -= stepMs;
        const float way = wave.amplitude * (std::sin(wave.angle) - before);
        transform.SetPosition(transform.Position() + GameUtil::Right(transform) * way);
    }
    FixedStepScheduler::FixedUpdate();
}

void BulletCarrier::OnDisable() {
    Clear();
    wave = {};
}
