#include "game/level/trap_hazard.h"
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/level/names.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

#include <cmath>

void TrapHazard::Start() {
    figure = gameObject.GetInChildren<Figure>();
    if (kind != Kind::Static) StartPatrol();
}

static bool IsOver() { return LevelController::get_Instance().roomFinished; }

void TrapHazard::RestAll(const GameObject& board) {
    for (const auto& each : board.GetAllInChildren<Animator>())
        if (each->FindClip(States::rest)) each->Play(States::rest);
}

// Being caught.

static DamageInfo Blow() {
    const LevelController& run = LevelController::get_Instance();
    const float share = run.MonsterMode() == GameMode::Endless ? 0.7f : 1;
    DamageInfo damage{.amount = static_cast<int>(share * static_cast<float>(run.HazardDamage()))};
    if (ItemEffects::HasItem(Abilities::softTraps)) damage.Scale(ItemEffects::ValueOf(Abilities::softTraps));
    if (PlayerSkillSet::Has(Skills::softTraps)) damage.Scale(DataTable<SkillRow>::Need(Skills::softTraps).factor);
    return damage;
}

// All traps of the room leave him the same time to get away: he mostly stands on several needles at once.
void TrapHazard::OnHeroContact(Collider& other) {
    double& lastHit = GameRoot::get_Instance().lastTrapHit;
    if (other.gameObject.tag != Tags::hero || GameTime() - lastHit < hitInterval) return;
    lastHit = GameTime();
    Hero().TakeHit(Blow());
}

// To and fro. A train has two tracks: to the right it runs on the near one.

constexpr float betweenTracks = 1;

static Vec3 Heading(bool toTheRight) { return {0, toTheRight ? 66 : 294, 0}; }  // as the camera sees it

void TrapHazard::StartPatrol() {
    const float x = transform.Position().x;
    if (kind == Kind::Flipping) {
        transform.SetPosition(transform.Position() + Vec3(0, 0, (x < 0 ? -0.5f : 0.5f) * betweenTracks));
        transform.SetRotation(FromEuler(Heading(x < 0)));
    }
    const auto drive = [this](float end) { return MoveXTo(gameObject, end).In(moveDuration).With(Ease::Linear); };
    Tweens::Start(gameObject).FixedStep().Interval(startDelay).Callback([=, this] {
        if (IsOver()) return;
        Tweens::Start(gameObject)
            .FixedStep()
            .Append(drive(-x))
            .Callback([this] { OnPatrolEnd(); })
            .Append(drive(x))
            .Callback([this] { OnPatrolEnd(); })
            .Loops(endless);
    });
}

void TrapHazard::OnPatrolEnd() {
    if (IsOver()) return Tweens::Kill(gameObject);
    if (kind != Kind::Flipping) return;
    constexpr float seconds = 0.4f;
    const bool toTheRight = transform.Position().x < 0;
    const float track = transform.Position().z + (toTheRight ? -betweenTracks : betweenTracks);
    const auto turn = [this](Vec3 heading) { return RotateTo(gameObject, heading).In(seconds / 2).With(Ease::Linear); };
    Tweens::Start(gameObject)
        .FixedStep()
        .Append(turn({0, toTheRight ? 180 : 0, 0}))
        .Append(turn(Heading(toTheRight)))
        .Insert(0, MoveZTo(gameObject, track).In(seconds).With(Ease::InOutSine));
}

// A log is turned by the way that it rolls.
void TrapHazard::Update() {
    if (kind != Kind::Spinning) return;
    constexpr float wayOfOne = 0.34f;  // units, of each picture
    const int count = std::size(Poses::rolling);
    const int step = static_cast<int>(std::floor(transform.Position().x / wayOfOne)) % count;
    figure->pose = Poses::rolling[(step + count) % count];
}
