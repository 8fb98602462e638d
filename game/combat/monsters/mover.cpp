/*
 * Moves monsters in three ways: by a navigation agent, straight towards a place, or by a rigid
 * body that bounces. MoveTo starts a tween that looks at each fixed step whether the place is
 * reached, then calls Stop and Arrive. Follow starts no tween and relies on being called again
 * with the newest place. Each MoveTo kills the tween of the one before, so two of them never steer
 * at once.
 */
#include "game/combat/monsters/mover.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/navigation.h"
#include "engine/physics/physics.h"
#include "game/combat/units/names.h"
#include "game/core/geometry.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

void Mover::SetSpeed(float unitsPerSecond, float degreesPerSecond) {
    speed = unitsPerSecond;
    turnSpeed = degreesPerSecond;
}

// Not by DeltaTime, which frost stretches: it has slowed the mover already.
void Mover::Drive() {
    transform.SetPosition(transform.Position() + GameUtil::Forward(transform) * (speed * Clock::fixedStep));
}

void Mover::Stop() {
    if (moveTween) moveTween->Kill();
}

void Mover::Arrive() {
    if (const auto animator = gameObject.GetInChildren<Animator>()) animator->SetBool(Parameters::moving, false);
}

// Walkers.

void NavAgentMover::Awake() {
    agent = gameObject.Add<NavAgent>();
    // So high that the agent has its full speed almost at once.
    agent->acceleration = 10000;
    if (const auto capsule = gameObject.Get<CapsuleCollider>()) agent->radius = capsule->radius;
}

void NavAgentMover::SetSpeed(float unitsPerSecond, float degreesPerSecond) {
    Mover::SetSpeed(unitsPerSecond, degreesPerSecond);
    agent->speed = speed;
    agent->turnSpeed = turnSpeed;
}

void NavAgentMover::MoveTo(Vec3 place) {
    // The base version, since only the old tween has to go: Follow sets the agent running again in
    // any case.
    Mover::Stop();
    Follow(place);
    moveTween = Tweens::Start(gameObject).FixedStep().Interval(10).OnUpdate([this, place] {
        // One unit more than the agent's own stopping distance, so that it counts as arrived even
        // when it halts a little short.
        if (glm::distance(transform.Position(), place) >= agent->stoppingDistance + 1) return;
        Stop();
        Arrive();
    });
}

void NavAgentMover::Follow(Vec3 place) {
    agent->isStopped = false;
    agent->SetDestination(place);
}

void NavAgentMover::Warp(Vec3 place) { agent->Warp(place); }

void NavAgentMover::Stop() {
    Mover::Stop();
    agent->isStopped = true;
}

// Flyers.

void TargetMover::MoveTo(Vec3 place) {
    Stop();
    const Vec3 way = GameUtil::WithY(place - transform.Position(), 0);
    // Without speed it would never get there, and a zero way has no direction to turn to.
    if (speed <= 0 || way == Vec3(0)) return;
    // Not kept in moveTween: the turn runs beside the flight, and Stop leaves it alone.
    Tweens::Start(gameObject).Append(RotateTo(gameObject, {0, GameUtil::YawTo(Vec3(0), way), 0}).In(0.5f));
    moveTween = Tweens::Start(gameObject).FixedStep().Interval(10).OnUpdate([this, place] {
        const Vec3 left = GameUtil::WithY(place - transform.Position(), 0);
        // Never further than what is left. At speed 5 and a fixed step of 0.02 s it goes 0.1
        // units; with 0.04 left it goes 0.04, the test below finds nothing more to do, and it has
        // arrived.
        const float step = std::min(speed * Clock::fixedStep, glm::length(left));
        transform.SetPosition(transform.Position() + GameUtil::Direction(left) * step);
        if (step < glm::length(left)) return;
        Stop();
        Arrive();
    });
}

void TargetMover::Follow(Vec3 place) {
    const Vec3 way = GameUtil::WithY(place - transform.Position(), 0);
    if (way == Vec3(0)) return;
    // A share of the angle still left, so the turn slows towards its end. With turnSpeed 180 and a
    // fixed step of 0.02 s it is 0.04; beyond 1 it would overshoot.
    const float share = std::min(Clock::fixedStep * turnSpeed / 90, 1.0f);
    transform.SetRotation(glm::slerp(transform.Rotation(), GameUtil::LookRotation(way), share));
    // It still turns, but takes no step into the wall it touches. Away from walls fromWall is
    // zero, so the product is 0 and lets it pass.
    if (glm::dot(way, fromWall) < 0) return;
    const float step = std::min(speed * Clock::fixedStep, glm::length(way));
    transform.SetPosition(transform.Position() + GameUtil::Direction(way) * step);
}

void TargetMover::OnCollisionEnter(const Collision& collision) {
    if (collision.other.gameObject.tag == Tags::wall) fromWall = collision.normal;
}

void TargetMover::OnCollisionExit(const Collision& collision) {
    if (collision.other.gameObject.tag == Tags::wall) fromWall = {0, 0, 0};
}

// Kept from before the contact, as the collision has already changed the body's velocity when
// OnCollisionEnter runs.
void ForwardMover::FixedUpdate() { velocity = gameObject.Get<Rigidbody>()->velocity; }

// Only the direction is mirrored, the speed is set anew: (3, 0, -4) against a normal of (0, 0, 1)
// becomes (3, 0, 4), and leaves as (6, 0, 8).
void ForwardMover::OnCollisionEnter(const Collision& collision) {
    if (collision.other.gameObject.tag == Tags::wall)
        gameObject.Get<Rigidbody>()->velocity =
            GameUtil::Direction(glm::reflect(velocity, collision.normal)) * bounceSpeed;
}
