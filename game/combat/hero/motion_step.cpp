#include "game/combat/hero/motion_step.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/run/names.h"

void MotionStep::Apply(StatusId status, Unit& from, int amount, Mode newMode) {
    statusId = status;
    owner = from;
    damage = amount;
    mode = newMode;
}

void MotionStep::StartSweep() {
    sweep = Sweep::Out;
    sweepSpeed = (sweepLimit - Distance() + sweepLimit - innerLimit) / sweepDuration;
}

void MotionStep::FixedUpdate() {
    if (!owner || mode != Mode::Slides) return;
    const bool sweeps = sweep != Sweep::None;
    const bool goesOut = sweeps ? sweep == Sweep::Out : Hero().moving != invert;
    const float limit = !goesOut ? innerLimit : sweeps ? sweepLimit : outerLimit;
    const auto hasArrived = [&] { return goesOut ? Distance() >= limit : Distance() <= limit; };
    float& x = transform.localPosition.x;
    const float side = x > 0 ? 1 : x < 0 ? -1 : 0;  // in the middle it has none, and stays
    if (!hasArrived()) x += side * (goesOut ? 1 : -1) * (sweeps ? sweepSpeed * DeltaTime() : speed);
    if (sweeps && hasArrived()) sweep = goesOut ? Sweep::Back : Sweep::None;
}

void MotionStep::OnTriggerEnter(Collider& other) {
    if (!owner || other.gameObject.tag != Tags::monster) return;
    DamageInfo hit = owner->CreateDamage({.amount = damage, .statusId = statusId});
    hit.SetKind(HitKind::Attack);
    hit.ignoreHitCooldown = true;
    Unit& monster = *other.gameObject.Get<Unit>();
    if (mode == Mode::Slides) return monster.TakeStatusHit(hit);
    monster.TakeHit(hit);  // each that flies ahead counts, however soon it follows another
    monster.ApplyStatusHits({statusId});
}
