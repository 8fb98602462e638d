#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/picture/picture.h"
#include "tests/game/combat/arena.h"

#include <glm/geometric.hpp>

namespace {
class MonsterActionsTest : public testing::Test {
protected:
    Monster& Put(Vec3 fromHero, int id = 4) {  // a cactus: it stays where it is, and is not strong
        Monster& monster = world.Put(id, fromHero);
        world.Run(0.6s);  // until it begins by itself
        monster.aiState->durations = {99, 99, 99};
        monster.aiState->EnterState(MonsterState::Attacking);
        monster.schedule.Clear();  // it does only what the test says
        monster.animator->Play("idle");
        monster.animator->SetFloat("attackSpeed", 1);
        return monster;
    }
    float Distance(const Component& one, const Component& other) {
        return glm::distance(one.transform.Position(), other.transform.Position());
    }
    int Shots() { return static_cast<int>(world.Shots().size()); }

    Arena world;
    PlayerController& hero = world.hero;
};
}

TEST_F(MonsterActionsTest, AChargeRunsTheHeroDownAndThrowsHimOff) {
    for (const bool hurts : {false, true}) {
        hero.transform.SetPosition(world.middle);
        hero.SetHp(400);
        Monster& monster = Put({0, 0, 9});
        Do(monster, hurts ? "Charge(0.5_2.5_14_true)" : "Charge(0.5_2.5_14_false)");
        world.Run(0.3s);
        EXPECT_EQ(monster.animator->State(), "charge");
        EXPECT_NEAR(Distance(monster, hero), 9 - 0.3f * 14, 0.5f);
        world.Run(0.15s);
        EXPECT_EQ(hero.hp < 400, hurts);
        monster.transform.SetPosition(world.middle + Vec3(9, 0, 12));
        world.Run(0.3s);
        EXPECT_EQ(glm::distance(hero.transform.Position(), world.middle) > 5, hurts);
        EXPECT_NE(monster.aiState->state, MonsterState::Attacking) << "its turn is over";
        EXPECT_NE(monster.animator->State(), "charge");
        monster.TakeHit({.amount = 100000});
    }
}

TEST_F(MonsterActionsTest, AStrafeGoesToOneSideAndLooksAtTheHero) {
    Monster& monster = Put({0, 0, 12});
    Do(monster, "Strafe(1_4)");
    world.Run(1s);
    EXPECT_NEAR(std::abs(monster.transform.Position().x), 4, 0.5f);
    const Vec3 way = hero.transform.Position() - monster.transform.Position();
    EXPECT_GT(glm::dot(glm::normalize(way), monster.transform.Rotation() * Vec3(0, 0, 1)), 0.99f);
}

TEST_F(MonsterActionsTest, AShovePushesWhoeverIsNear) {
    Monster& monster = Put({0, 0, 4});
    const float before = Distance(monster, hero);
    Do(monster, "Shove(3)");
    world.Run(0.3s);
    EXPECT_EQ(Distance(monster, hero), before);
    Do(monster, "Shove(6)");
    Do(monster, "Shove(6)");  // in place of the first one
    world.Run(0.3s);
    EXPECT_NEAR(Distance(monster, hero), before + 3, 0.5f);
}

TEST_F(MonsterActionsTest, AimsBeforeItCalls) {
    const struct {
        const char* call;
        std::size_t lines;
        float gone, shot;  // seconds
    } cases[] = {
        {"AimAndCast(1.2_FanShot_0)", 1, 0.9f, 1.2f},
        {"AimAndCast(1.2+0.3+windup_FanShot_[0~10]_0.2+0.3+0.6)", 1, 0.6f, 1.4f},
        {"AimAndCast(0.5_FanShot_0__4097_10_-10_20_-20_30)", 6, 0.2f, 0.5f},
    };
    Monster& monster = Put({0, 0, 12});
    const auto hasShot = [&](double since) { return monster.lastShotTime > since; };
    const auto lines = [&] {
        std::size_t count = 0;
        for (const auto& each : monster.aimLines) count += each->gameObject.IsActive();
        return count;
    };
    for (const auto& each : cases) {
        const double start = GameTime();
        Do(monster, each.call);
        hero.transform.SetPosition(world.middle + Vec3(3, 0, 0));
        world.Run(std::chrono::duration<double>(each.gone - 0.1f));
        EXPECT_EQ(lines(), each.lines) << each.call;
        const std::vector<Vec3>& first = monster.aimLines[0]->points;
        const Vec3 toHero = glm::normalize(hero.transform.Position() - monster.transform.Position());
        EXPECT_GT(glm::dot(glm::normalize(first[1] - first[0]), toHero), 0.999f) << "it follows him";
        world.Run(0.15s);
        EXPECT_EQ(lines(), 0u) << each.call;
        world.Run(std::chrono::duration<double>(each.shot - each.gone - 0.1f));
        EXPECT_FALSE(hasShot(start)) << each.call;
        world.Run(0.1s);
        EXPECT_TRUE(hasShot(start)) << each.call;
    }
    const double start = GameTime();
    Do(monster, "AimAndCast(0.5_FanShot_0)");
    world.Run(0.1s);
    monster.ApplyEffect({.kind = EffectKind::Stun, .duration = 1});
    EXPECT_EQ(lines(), 0u);
    world.Run(0.8s);
    EXPECT_FALSE(hasShot(start));
}

TEST_F(MonsterActionsTest, RepeatsAnActionWhileItAttacks) {
    const struct {
        const char* call;
        int shots;  // after 0.25, 0.45 and 0.65 s
        int later, last;
        bool ends;
    } cases[] = {
        {"RepeatAction(0.2_3_FanShot_0_true)", 2, 3, 3, false},
        {"RepeatAction(0.2_3_FanShot_0+10_false_true)", 2, 4, 6, true},
    };
    for (const auto& each : cases) {
        Monster& monster = Put({0, 0, 16});
        monster.transform.SetRotation({1, 0, 0, 0});
        const int before = Shots();
        Do(monster, each.call);
        for (const int count : {each.shots, each.later, each.last}) {
            world.Run(count == each.shots ? 0.25s : 0.2s);
            EXPECT_EQ(Shots() - before, count) << each.call;
        }
        EXPECT_EQ(monster.aiState->state != MonsterState::Attacking, each.ends) << each.call;
        monster.TakeHit({.amount = 100000});
    }
    Monster& monster = Put({0, 0, 16});
    Do(monster, "RepeatAction(0.2_3_FanShot_0_true_true)");
    const double last = monster.lastShotTime;
    Do(monster, "SetAiState(Idle)");
    world.Run(0.6s);
    EXPECT_EQ(monster.lastShotTime, last);
}

TEST_F(MonsterActionsTest, ChangesAsItWeakens) {
    Monster& monster = *world
                            .SpawnJson(R"({ "from": "prefabs/monsters/1.json", "Monster": {
                                "hpTriggers": [{ "hpFraction": 0.5, "cooldown": 10, "onTrigger": "QueueEvent 42" }],
                                "enrage": { "hpStep": 0.25, "speedStep": 0.5 } } })")
                            .Get<Monster>();
    monster.InitFromRow(DataTable<MonsterRow>::Need(1));
    monster.aiState->durations = {99, 99, 99};
    monster.maxHp = 1000;
    world.Run(0.6s);
    monster.aiState->EnterState(MonsterState::Idle);
    const struct {
        int hp;
        float seconds, speed;
        std::size_t queued;
    } cases[] = {{990, 0, 3.2f, 0}, {500, 0, 4.2f, 1}, {400, 5, 4.2f, 1}, {240, 5.1f, 4.7f, 2}};
    for (const auto& each : cases) {
        world.Run(std::chrono::duration<double>(each.seconds));
        monster.SetHp(each.hp + 1);
        monster.TakeHit({.amount = 1});
        Do(monster, "ApplyEnrage()");
        EXPECT_FLOAT_EQ(monster.moveSpeed, each.speed) << each.hp;
        EXPECT_EQ(monster.pendingEvents.size(), each.queued) << each.hp;
    }

    MonsterRow row = *monster.row;
    row.aiParameters[0] = 3;
    monster.row = &row;
    monster.SetHp(500);
    Do(monster, "ScaleStateTimesByHealth(0.2_0.8)");
    EXPECT_FLOAT_EQ(monster.aiState->durations[0], 1.5f);
    EXPECT_FLOAT_EQ(monster.aiState->durations[1], 1.5f);
    monster.SetHp(900);
    Do(monster, "ScaleStateTimesByHealth(0.2_0.8)");
    EXPECT_FLOAT_EQ(monster.aiState->durations[0], 1.5f);
}

// With timelines a new one comes next, but never cuts off the one that runs.
TEST_F(MonsterActionsTest, AQueuedSkillComesNextAndOnce) {
    Monster& monster = Put({0, 0, 5});
    Do(monster, "QueueEvent(42)");
    EXPECT_EQ(monster.ChooseSkill(), 42);
    monster.lastUseTimes = {99, 99};
    EXPECT_EQ(monster.ChooseSkill(), -1);
    monster.usesTimelines = false;
    monster.skill = {};
    monster.pendingEvents = {0, 2};
    EXPECT_EQ(monster.ChooseSkill(), 1);
    monster.attackEvents.resize(3);
    monster.OnAttackEvent(2);
    EXPECT_EQ(monster.pendingEvents, (std::vector{0, 2}));
    monster.OnAttackEvent(0);
    EXPECT_EQ(monster.pendingEvents, (std::vector{2}));
    Do(monster, "ClearEvents()");
    EXPECT_TRUE(monster.pendingEvents.empty());
}

TEST_F(MonsterActionsTest, CallsItsKin) {
    Monster& queen = Put({0, 0, 8}, 104);
    MonsterRow row = *queen.row;
    row.rank = Rank::Common;
    row.summonTiers = {0, 2};
    queen.row = &row;
    queen.maxHp = 500;
    Do(queen, "SummonKin(0_0.3)");
    EXPECT_EQ(EntityList::get_Instance().Find(), 1) << "nobody has a tier";
    for (const auto& [id, tier] : {std::pair{3, 0}, {5, 2}, {8, 3}})
        const_cast<MonsterRow&>(DataTable<MonsterRow>::Need(id)).summonTiers = {tier, 0};
    Do(queen, "SummonKin(0_0.3)");
    ASSERT_EQ(EntityList::get_Instance().Find(), 2);
    auto& beetle = static_cast<Monster&>(*EntityList::get_Instance().units.front());
    EXPECT_EQ(beetle.row->id, 5);
    EXPECT_EQ(beetle.hp, 150);
    EXPECT_FALSE(beetle.gameObject.IsActive());
    Do(queen, "DestroySelf()");  // whoever called it is gone
    world.Run(0.6s);
    EXPECT_TRUE(beetle.gameObject.IsActive());
}

TEST_F(MonsterActionsTest, GuardsAllOthers) {
    Monster& drummer = Put({0, 0, 8});
    Monster &one = Put({4, 0, 8}), &other = Put({-4, 0, 8});
    Do(drummer, "BuffOthers()");
    const auto kind = one.HasStatus(EffectKind::Reflect) ? EffectKind::Reflect : EffectKind::Invulnerable;
    EXPECT_TRUE(one.HasStatus(kind) && other.HasStatus(kind));
    EXPECT_TRUE(drummer.statuses.empty());
    world.Run(2.1s);
    EXPECT_FALSE(one.HasStatus(kind));
}

TEST_F(MonsterActionsTest, AHiddenOneIsThereAgainWhenItsSkillIsBrokenOff) {
    Monster& monster = Put({0, 0, 8});
    for (const bool stunned : {false, true}) {
        Do(monster, "HideAll()");
        EXPECT_TRUE(EntityList::get_Instance().Seen().empty());
        EXPECT_FALSE(monster.body->IsActive());
        if (stunned) monster.ApplyEffect({.kind = EffectKind::Stun, .duration = 1});
        else Do(monster, "Show()");
        EXPECT_EQ(EntityList::get_Instance().Seen().size(), 1u);
        EXPECT_TRUE(monster.body->IsActive());
    }
    Do(monster, "HideAll()");
    monster.TakeHit({.amount = 100000});
    EXPECT_TRUE(monster.dead);
    world.Run(2s);
    EXPECT_EQ(EntityList::get_Instance().Find(), 0);
}

TEST_F(MonsterActionsTest, ItsShotsAreAsItSetsThem) {
    Monster& monster = Put({0, 0, 12});
    for (const char* call : {"SetBulletSpeed(7)", "SetBounceCount(3)", "SetShotLifetime(2)", "SetShotHoming()",
                             "SetShotFinishOnExpire(true)", "SetShotFinishB(blast)", "SetHitStatus(Burn_2)"})
        Do(monster, call);
    Do(monster, "FireFromMuzzle(orb,false,1,0,90)");
    const auto shot = world.Root().GetInChildren<ProjectileBase>();
    EXPECT_EQ(shot->speed, 7);
    EXPECT_EQ(shot->maxBounces, 3);
    EXPECT_EQ(shot->lifetime, 2);
    EXPECT_TRUE(shot->homing.enabled && shot->endOnExpire);
    EXPECT_EQ(shot->damage.effect.kind, EffectKind::Burn);
    EXPECT_FLOAT_EQ(shot->damage.effect.value, 0.06f);
    monster.EndAction();
    EXPECT_FALSE(monster.shot.homing.enabled);
    EXPECT_EQ(monster.CreateDamage().effect.kind, EffectKind::None);

    Do(monster, "Turn(90,0)");  // the hero is on its left, and it shoots as far to its right
    Do(monster, "FireAtHeroAngle(orb)");
    float farthest = 0;
    for (const auto& each : world.Root().GetAllInChildren<ProjectileBase>())
        farthest = std::max(farthest, (each->transform.Rotation() * Vec3(0, 0, 1)).z);
    EXPECT_NEAR(farthest, 1, 0.001f);

    monster.transform.SetRotation({1, 0, 0, 0});
    world.Run(3s);
    const int before = Shots();
    Do(monster, "FireTimedVolley(orb,false,3,0,0,1.2,20)");
    for (const int count : {0, 1, 2, 3}) {
        world.Run(count == 0 ? 0.35s : 0.4s);
        EXPECT_EQ(Shots(), before + count);
    }
}

// Whatever it is at when something happens to it, afterwards it is itself again, and goes on.
TEST_F(MonsterActionsTest, EveryInterruptionEndsWell) {
    const char* calls[] = {"Charge(2_2.5_6_true)",
                           "Strafe(2_4)",
                           "AimAndCast(1+0.2_FanShot_0)",
                           "AimAndCast(1+0.2+windup_FanShot_0)",
                           "RepeatAction(0.2_8_FanShot_0_true_true)",
                           "HideAll()",
                           "SetDashState(true)",
                           "PlayStateThen(windup_1_strike)"};
    const std::pair<const char*, std::function<void(Monster&)>> interruptions[] = {
        {"stun", [](Monster& it) { it.ApplyEffect({.kind = EffectKind::Stun, .duration = 0.5f}); }},
        {"pin", [](Monster& it) { it.ApplyEffect({.kind = EffectKind::Pin, .duration = 0.5f}); }},
        {"confusion", [](Monster& it) { it.ApplyEffect({.kind = EffectKind::Confuse, .duration = 0.5f}); }},
        {"death", [](Monster& it) { it.TakeHit({.amount = 100000}); }},
    };
    for (const char* call : calls)
        for (const auto& [name, interrupt] : interruptions) {
            Monster& monster = Put({3, 0, 9});
            Do(monster, call);
            world.Run(0.3s);
            const Ref<GameObject> aura = monster.dashAura;
            interrupt(monster);
            const std::string context = std::string(call) + " and " + name;
            EXPECT_TRUE(monster.isShown && monster.body->IsActive()) << context;
            EXPECT_FALSE(aura && aura->IsActive()) << context;
            EXPECT_EQ(monster.animator->GetFloat("attackSpeed", 1), 1) << context;
            EXPECT_FALSE(monster.animator->GetBool("charging")) << context;
            for (const auto& each : monster.aimLines) EXPECT_FALSE(each->gameObject.IsActive()) << context;
            if (!monster.dead) {
                monster.aiState->durations = {0.1f, 0.1f, 5};
                world.Run(3s);
                EXPECT_GT(std::ranges::max(monster.lastUseTimes), 0) << context << ": it does nothing any more";
                monster.TakeHit({.amount = 100000});
            }
            world.Run(1.5s);
            EXPECT_EQ(world.Root().GetAllInChildren<Monster>().size(), 0u) << context;
            hero.SetHp(400);
            hero.transform.SetPosition(world.middle);
        }
}

// He may fall in the middle of anything, and get up again.
TEST_F(MonsterActionsTest, GoesOnWhenTheHeroIsBack) {
    for (const char* call : {"Charge(1_2.5_6_true)", "Strafe(1_4)", "AimAndCast(1_FanShot_0)", "Shove(20)",
                             "RepeatAction(0.2_6_FireAtHeroAngle_orb_true_true)", "SetShotHoming()"}) {
        Monster& monster = Put({3, 0, 9});
        Do(monster, call);
        world.Run(0.3s);
        hero.dead = true;
        world.Run(1.5s);
        hero.dead = false;
        monster.aiState->durations = {0.1f, 0.1f, 5};
        monster.aiState->EnterState(MonsterState::Idle);
        world.Run(3s);
        EXPECT_GT(std::ranges::max(monster.lastUseTimes), 0) << call;
        monster.TakeHit({.amount = 100000});
        hero.SetHp(400);
        hero.transform.SetPosition(world.middle);
    }
}

// Nothing of it may look for what is gone.
TEST_F(MonsterActionsTest, TheRunMayEndInTheMiddleOfAll) {
    std::vector<std::pair<Monster*, const char*>> all;
    for (const char* call : {"Charge(2_2.5_6_true)", "Strafe(2_4)", "AimAndCast(1+0.2+windup_FanShot_0)", "Shove(20)",
                             "RepeatAction(0.2_8_FanShot_0_true_true)", "PlayStateThen(windup_1_strike)",
                             "SetDashState(true)", "SummonFromRow()"})
        all.emplace_back(&Put({2.0f * all.size() - 7, 0, 9}, all.size() < 7 ? 4 : 104), call);
    for (const auto& [monster, call] : all) Do(*monster, call);
    world.Run(0.2s);
    Service<Scene>().Load("scenes/stage.json");
    world.Run(3s);
    EXPECT_EQ(world.Log(), "");
}

// As far as ever, but in more time.
TEST_F(MonsterActionsTest, FrostSlowsARideBeforeAndAfterItBegins) {
    for (const bool isFrozenFirst : {true, false}) {
        Monster& monster = Put({0, 0, 16});
        const float start = monster.transform.Position().z;
        if (isFrozenFirst) monster.AddStatus({.kind = EffectKind::Frost, .duration = 9});
        world.Run(0.1s);
        Do(monster, "SetForwardSpeed(6)");
        Do(monster, "MoveForward(1)");
        if (!isFrozenFirst) monster.AddStatus({.kind = EffectKind::Frost, .duration = 9});
        world.Run(1s);
        EXPECT_NEAR(start - monster.transform.Position().z, 3, 0.2f) << isFrozenFirst;
        world.Run(1.5s);
        EXPECT_NEAR(start - monster.transform.Position().z, 6, 0.2f) << isFrozenFirst;
        monster.TakeHit({.amount = 100000});
    }
}
