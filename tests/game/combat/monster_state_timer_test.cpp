#include "game/combat/monsters/monster_state_timer.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "game/combat/monsters/mover.h"
#include "game/run/ground_probe.h"
#include "tests/game/combat/arena.h"

using enum MonsterState;

TEST(MonsterStateTimerTest, APassiveOneOnlyTakesNotes) {
    Arena world;
    Monster& monster = world.Put(4, {0, 0, 8});
    auto& timer = monster.gameObject.Add<PassiveStateTimer>();
    timer.EnterState(Attacking, 1);
    world.Run(0.1s);
    EXPECT_EQ(timer.state, Idle);
    EXPECT_EQ(timer.next, Attacking);
}

TEST(MonsterStateTimerTest, KeepsEachStateForItsTime) {
    const struct {
        const char* rule;
        std::array<float, 3> durations;
        float attackAfterMoving, moveAfterIdling;
        MonsterState first;
        std::vector<MonsterState> states;  // now and after each second
    } cases[] = {
        {"in turn", {1, 1, 1}, 1, 1, Idle, {Idle, Moving, Attacking, Idle}},
        {"it may stay at it", {1, 1, 1}, 0, 1, Idle, {Idle, Moving, Moving}},
        {"no time skips a state", {0, 0, 1}, 1, 1, Idle, {Attacking, Attacking}},
        {"no times at all leave it as it is", {0, 0, 0}, 1, 1, Attacking, {Idle, Idle}},
    };
    for (const auto& each : cases) {
        Arena world;
        Monster& monster = world.Put(7, {9, 0, 18});  // whose skill does not reach so far
        world.Run(0.1s);
        MonsterStateTimer& timer = *monster.aiState;
        timer.durations = each.durations;
        timer.attackAfterMoving = each.attackAfterMoving;
        timer.moveAfterIdling = each.moveAfterIdling;
        Tweens::Kill(timer);
        monster.animator = nullptr;  // it cannot attack
        timer.EnterState(Idle, 0.001f);
        timer.EnterState(each.first);
        for (const MonsterState state : each.states) {
            EXPECT_EQ(timer.state, state) << each.rule;
            world.Run(1.01s);
        }
    }
}

TEST(MonsterStateTimerTest, AFlyerDoesNotRestAboveAnObstacle) {
    Arena world;
    Monster& ghost = world.Put(3, {-6, 0, 8});
    world.Run(0.1s);
    const Vec3 start = ghost.transform.Position();
    GameObject& hedge = world.SpawnJson(R"({ "layer": 12, "BoxCollider": { "size": [4, 2, 4] } })");
    hedge.transform.SetPosition(start + Vec3(3, 0, 0));
    Tweens::Kill(*ghost.aiState);
    ghost.eventWeights = {};  // it flies only where the test sends it
    ghost.aiState->EnterState(Moving, 0.8f);
    ghost.mover->MoveTo(start + Vec3(10, 0, 0));
    const auto ground = [&] { return GroundProbe::GroundKind(ghost.transform.Position()); };
    world.Run(0.8s);
    EXPECT_EQ(ground(), Ground::Obstacle);
    world.Run(2.2s);
    EXPECT_EQ(ground(), Ground::Free);
}

TEST(MonsterStateTimerTest, AWayThatItDoesNotHaveCostsOneTurn) {
    Arena world;
    Monster& beetle = world.Put(5, {0, 0, 8});
    world.Run(0.1s);
    beetle.skillEvents.resize(1);
    beetle.eventWeights = {0, 1};
    EXPECT_THROW(beetle.ChooseNextAction(), std::out_of_range);
    EXPECT_LT(beetle.skillEventIndex, 1);  // whatever it touches asks for that one
}
