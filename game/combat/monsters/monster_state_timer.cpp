#include "game/combat/monsters/monster_state_timer.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/units/names.h"
#include "game/run/board_builder.h"
#include "game/run/ground_probe.h"
#include "game/run/level_controller.h"

using enum MonsterState;

void MonsterStateTimer::Awake() { monster = gameObject.Get<Monster>(); }

// A boss shows himself first, and in the chapters everybody gives the hero a moment to look round.
float MonsterStateTimer::SecondsToBegin() const {
    const Animator& animator = *monster->animator;
    if (animator.State() == States::arrive) return animator.FindClip(States::arrive)->length;
    return LevelController::get_Instance().MonsterMode() == GameMode::Adventure ? 0.5f : 0;
}

void MonsterStateTimer::Start() {
    if (BoardBuilder::get_Instance().monstersStandStill) return;
    endTime = std::numeric_limits<double>::infinity();
    const auto begin = [this] { EnterState(monster->HasLivingTarget() ? Attacking : Moving); };
    const float pause = SecondsToBegin();
    if (pause == 0) return begin();
    EnterState(Idle, 2 * pause);
    Tweens::Start(this).Interval(pause).Callback(begin);
}

void MonsterStateTimer::EnterState(MonsterState newState, float seconds) {
    if (monster->dead || !monster->targetable) return;
    for (std::size_t skipped = 0; skipped < durations.size(); ++skipped) {
        if (seconds == usualTime) seconds = durations[static_cast<int>(newState)];
        if (seconds != 0) {
            state = newState;
            next = DrawNext();
            endTime = GameTime() + seconds;
            return monster->BeginState(state);
        }
        newState = newState == Attacking ? Idle : static_cast<MonsterState>(static_cast<int>(newState) + 1);
        seconds = usualTime;
    }
}

MonsterState MonsterStateTimer::DrawNext() const {
    Random& random = Service<Random>();
    if (state == Moving) return random.Chance(attackAfterMoving) ? Attacking : Moving;
    if (state == Idle) return random.Chance(moveAfterIdling) ? Moving : Idle;
    return Idle;
}

static bool IsAboveObstacle(const Monster& monster) {
    return monster.Class() == MonsterClass::Flyer &&
           GroundProbe::GroundKind(monster.transform.Position()) == Ground::Obstacle;
}

void MonsterStateTimer::Update() {
    if (BoardBuilder::get_Instance().monstersStandStill) return;
    if (endTime > GameTime() || monster->skill.isDashing || monster->tweens["dash"]) return;  // a ride goes to its end
    if (state == Moving && IsAboveObstacle(*monster)) LeaveObstacle();
    else AdvanceState();
}

// Shots end at an obstacle, so no flyer may rest above one.
void MonsterStateTimer::LeaveObstacle() {
    endTime = GameTime() + 1;
    monster->StopActions();
    MoveToRandomPoint(*monster);
}
