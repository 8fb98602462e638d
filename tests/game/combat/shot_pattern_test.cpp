#include "game/combat/monsters/shot_pattern.h"
#include "game/combat/monsters/monster_state_timer.h"
#include "game/combat/units/skill_timeline.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/object_pool.h"
#include "tests/game/combat/arena.h"

#include <glm/geometric.hpp>

namespace {
// A cactus that does only what it is told. It looks at the hero, who stands far ahead.
class Range : public Arena {
public:
    Range() {
        hero.transform.SetPosition({0, 0, 36});
        monster.gameObject.Get<MonsterStateTimer>()->SetEnabled(false);
        monster.transform.localRotation = {1, 0, 0, 0};
        monster.firePoint->transform.localPosition = {0, 1, 0};
        monster.bulletSpeed = 10;
    }

    void Do(const char* action) {
        Root();
        SkillInfo(TypeOf<Monster>(), action).Invoke(monster);
    }
    static std::vector<Ref<ProjectileBase>> Shots() {
        return PooledEffectGroup::get_Instance().effectHolder->GetAllInChildren<ProjectileBase>(false);
    }
    Vec2 PlaceOf(const ProjectileBase& shot) {  // seen from the monster
        const Vec3 place = shot.transform.Position() - monster.transform.Position();
        return {place.x, place.z};
    }

    Monster& monster = Put(4, {0, 0, -9});
};
}

TEST(ShotPatternTest, EveryShotKeepsToItsWay) {
    struct Moment {
        float time;  // seconds
        std::size_t count;
        Vec2 place;  // of the first one
    };
    const struct {
        const char* action;
        std::vector<Moment> moments;
    } cases[] = {
        {"BurstAndReturn(8)", {{0.5f, 8, {0, 5}}, {0.9f, 8, {0, 5}}, {1.3f, 8, {0, 2}}, {1.6f, 0, {}}}},
        {"BurstAndAim(4)", {{0.9f, 4, {0, 5}}, {1.2f, 4, {0, 7}}}},
        {"TrailEmitter()", {{0.2f, 1, {0, 2}}, {0.7f, 5, {0, 7}}, {1.5f, 9, {0, 15}}}},
        {"OrbitTurret()", {{0.5f, 1, {0, 2.5f}}, {1.25f, 7, {2.5f, 0}}, {5, 0, {}}}},
        {"OrbitRing(5)", {{1, 5, {0, 1}}, {1.75f, 5, {1, 0}}, {3.25f, 5, {-1, 0}}}},
        {"WeavingShot(0)", {{0.25f, 1, {2, 1.25f}}, {0.5f, 1, {0, 2.5f}}, {1.75f, 1, {-2, 8.75f}}}},
        {"WeavingShot(1)", {{0.25f, 1, {-2, 1.25f}}, {1, 1, {0, 5}}}},
        {"RingWave(12_100_2_500_0_0)",
         {{0.95f, 10, {0, 2}}, {1.4f, 12, {0, 2}}, {1.9f, 12, {0, 5}}, {2.4f, 12, {0, 4}}}},
        {"RingWave(4_0_6_500_1_90)", {{0.4f, 4, {6, 0}}, {0.9f, 4, {2, 0}}, {1.4f, 4, {5, 0}}}},
        {"RingWave(2_0_3_9000_0_0_100_300_x)", {{0.2f, 2, {0, 4}}, {0.5f, 4, {-2, -5}}, {3, 4, {-10, -5}}, {6, 0, {}}}},
    };
    for (const auto& each : cases) {
        Range world;
        world.Do(each.action);
        float time = 0;
        for (const Moment& moment : each.moments) {
            world.Run(std::chrono::duration<double>(moment.time - std::exchange(time, moment.time)));
            const auto shots = world.Shots();
            ASSERT_EQ(shots.size(), moment.count) << each.action << " after " << time;
            if (shots.empty()) continue;
            const Vec2 place = world.PlaceOf(*shots[0]);
            EXPECT_LT(glm::distance(place, moment.place), 0.45f)
                << each.action << " after " << time << ": " << place.x << ' ' << place.y;
        }
    }
}

TEST(ShotPatternTest, FormationsFlyAsOne) {
    const struct {
        const char* run;
        Vec2 way;
        float turned;  // degrees
    } cases[] = {
        {"Run(10_0_0_2000_0)", {0, 10}, 0},
        {"Run(0_0_10_2000_0)", {0, 5}, 0},
        {"Run(10_0_0_2000_180)", {0, 10}, 180},
    };
    for (const auto& each : cases) {
        Range world;
        world.Do("GridVolley(wedge_1_0)");
        world.Run(1s);
        const auto shots = world.Shots();
        ASSERT_EQ(shots.size(), 9u);
        const Vec3 middle = ShotPattern::Of(world.monster).formations.at(0).middle;
        std::vector<Vec3> places;
        for (const auto& shot : shots) places.push_back(shot->transform.Position() - middle);
        world.Do(each.run);
        world.Run(1s);
        for (std::size_t i = 0; i < shots.size(); ++i) {
            const Vec3 expected = middle + Vec3(each.way.x, 0, each.way.y) + FromEuler({0, each.turned, 0}) * places[i];
            EXPECT_LT(glm::distance(shots[i]->transform.Position(), expected), 0.3f) << each.run << ": " << i;
        }
        world.Run(1.1s);
        EXPECT_TRUE(world.Shots().empty());
    }
}

TEST(ShotPatternTest, WhatHasNotFlownEndsWithTheMonster) {
    Range world;
    world.Put(4, {0, 0, -14}).gameObject.Get<MonsterStateTimer>()->SetEnabled(false);  // the fight goes on
    world.Do("GridVolley(die_3)");
    world.Do("RingWave(8_500_4_500_0_0)");
    world.Run(1.2s);
    const std::size_t ring = 3, all = world.Shots().size();
    EXPECT_GE(all, ring + 3);  // each die shows one at least
    EXPECT_LE(all, ring + 18);
    world.monster.Die();
    EXPECT_EQ(world.Shots().size(), ring);
    world.Run(1s);
    EXPECT_EQ(world.Shots().size(), ring);
}

TEST(ShotPatternTest, WhoLeavesAFormationIsFree) {
    Range world;
    world.Do("GridVolley(wedge_1_0)");
    world.Run(1s);
    const auto shot = world.Shots().at(0);
    ObjectPool::Recycle(shot->gameObject);
    world.Do("FanShot(0)");
    EXPECT_TRUE(shot->IsActive()) << "it flies again";
    world.Do("Run(0_0_0_100_0)");
    world.Run(0.5s);
    EXPECT_EQ(world.Shots(), std::vector{shot});
}
