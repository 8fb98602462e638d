#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/motion/tweens.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/monster_steps.h"
#include "game/combat/monsters/mover.h"
#include "game/core/geometry.h"
#include "game/run/board_builder.h"

#include <glm/geometric.hpp>

void MoveToRandomPoint(Monster& monster) { monster.mover->MoveTo(monster.PickMovePoint()); }

void MoveTowardHero(Monster& monster, float chance) {
    if (!Service<Random>().Chance(chance)) return MoveToRandomPoint(monster);
    if (!monster.GetHero()) return;
    const auto cell = BoardBuilder::get_Instance().CellAt(monster.GetHero()->transform.Position());
    if (cell) monster.mover->MoveTo(BoardBuilder::CellToWorld(*cell));
}

// A monster that attacks by clips does so as soon as the hero is near; timelines have their own time.
void StartChase(Monster& monster) {
    monster.tweens["action"] = EachStep(monster, forEver, [&monster] {
        if (!monster.HasLivingTarget()) return;
        const Vec3 hero = monster.GetHero()->transform.Position();
        const bool isNear = glm::distance(hero, monster.transform.Position()) < monster.attackRange.current;
        if (!monster.usesTimelines && isNear && GameTime() - monster.lastActionTime > monster.actionInterval)
            monster.aiState->EnterState(MonsterState::Attacking);
        else monster.mover->Follow(hero);
    });
}

void SetForwardSpeed(Monster& monster, float speed) { monster.forwardSpeed = speed; }

void TweenForwardSpeed(Monster& monster, float speed, float seconds) {
    Tweens::Start(monster.gameObject).Append(ValueTo(Ref(monster), &Monster::forwardSpeed, speed).In(seconds));
}

void MoveForward(Monster& monster, float seconds) {
    EachStep(monster, seconds, [&monster] { Drive(monster, monster.forwardSpeed); });
}

void Rise(Monster& monster, float speed, float seconds) {
    EachStep(monster, seconds, [&monster, speed] { Push(monster, {0, speed, 0}); });
}

void Turn(Monster& monster, float degrees, float seconds) {
    const auto turn = [&monster](float angle) {
        monster.transform.SetRotation(monster.transform.Rotation() * FromEuler({0, angle, 0}));
    };
    if (seconds <= 0) return turn(degrees);
    EachStep(monster, seconds, [=] { turn(degrees / seconds * DeltaTime()); });
}

void Rotate(Monster& monster, float degrees, float seconds) { Turn(monster, degrees, seconds); }

void TrackHero(Monster& monster, float seconds) {
    EachStep(monster, seconds, [&monster] { monster.FaceHero(); });
}

void SnapToGround(Monster& monster) { monster.transform.SetPosition(GameUtil::WithY(monster.transform.Position(), 0)); }

void LevelPitch(Monster& monster) {
    monster.transform.SetRotation(GameUtil::LookRotation(GameUtil::Forward(monster.transform)));
}
