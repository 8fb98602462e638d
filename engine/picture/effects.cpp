#include "engine/base/clock.h"
#include "engine/picture/picture.h"

#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

void Trail::LateUpdate() {
    const Vec3 here = transform.Position();
    if (points.empty() || glm::distance(points.back().position, here) >= minDistance)
        points.push_back({here, GameTime()});
    std::erase_if(points, [&](const Point& each) { return each.time + seconds < GameTime(); });
}

void Read(const Value& from, Particles::Range& to, const Place& at) {
    if (from.Get<Value::List>()) {
        std::vector<float> ends;
        Read(from, ends, at);
        if (ends.size() != 2) ThrowBadData("expected a number or [least, most]");
        to = {ends[0], ends[1]};
    } else {
        Read(from, to.from, at);
        to.to = to.from;
    }
}

void Particles::OnEnable() {
    if (playOnEnable) Play();
}

void Particles::OnDisable() {
    Stop();
    flying.clear();
}

void Particles::Play() {
    seed = seed * 31 + static_cast<std::uint32_t>(gameObject.id);
    startTime = GameTime() + Draw(delay);
    emitted = 0;
    emitting = true;
}

void Particles::LateUpdate() {
    const float seconds = DeltaTime();
    std::erase_if(flying, [](const Particle& each) { return each.birth + each.lifetime <= GameTime(); });
    for (Particle& each : flying) {
        each.velocity.y -= gravity * seconds;
        each.position += each.velocity * seconds;
        each.turn += each.spin * seconds;
    }
    const double since = GameTime() - startTime;
    if (!emitting || since < 0) return;
    const int due = burst + static_cast<int>(rate * std::min(since, double{duration}));
    for (; emitted < due; ++emitted) Emit();
    if (since < duration) return;
    emitting = loop;
    startTime += duration;
    emitted = 0;
}

float Particles::Draw(Range range) {
    seed = seed * 747796405u + 2891336453u;
    const std::uint32_t mixed = ((seed >> ((seed >> 28) + 4)) ^ seed) * 277803737u;
    return range.from + (range.to - range.from) * static_cast<float>(mixed >> 8) / 0xffffff;
}

void Particles::Emit() {
    // Any direction within the cone is as likely as any other.
    const float along = Draw({std::cos(glm::radians(cone / 2)), 1}), across = std::sqrt(1 - along * along);
    const float around = Draw({0, glm::two_pi<float>()});
    const Vec3 way = transform.Rotation() * Vec3(across * std::cos(around), across * std::sin(around), along);
    const float angle = Draw({0, glm::two_pi<float>()}), distance = radius * std::sqrt(Draw({0, 1}));
    const Vec3 place = transform.Position() + Vec3(std::cos(angle), 0, std::sin(angle)) * distance;
    flying.push_back({place, way * Draw(speed), GameTime(), Draw(lifetime), Draw(size), Draw(turn), Draw(spin)});
}
