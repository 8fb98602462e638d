#include "engine/base/assets.h"
#include "engine/picture/picture.h"
#include "game/combat/shots/explosive.h"
#include "game/core/effects/pooled_effect_group.h"
#include "tests/game/combat/arena.h"

#include <glm/geometric.hpp>

static Monster& PutIdle(Arena& world, Vec3 fromHero, int id = 4) {
    Monster& monster = world.Put(id, fromHero);
    monster.aiState->SetEnabled(false);
    world.Run(0.7s);
    world.hero.SetHp(400);
    return monster;
}

TEST(Burning, RaysReachAsFarAsTheySay) {
    const struct {
        const char* call;
        Vec3 place;  // of the monster, seen from the hero; it looks at him
        float turn;  // away from him
        bool hits;
    } cases[] = {
        {"RayFan(30_6)", {0, 0, 5}, 0, true},
        {"RayFan(30_6)", {0, 0, 5}, 30, true},
        {"RayFan(30_6)", {0, 0, 5}, 45, false},
        {"RayFan(30_6)", {0, 0, 8}, 0, false},
        {"RayFan(0_6)", {0, 0, 5}, 0, true},  // straight ahead
        {"RayFanFrom(10, 3, 4, 0)", {0, 0, 6}, 0, true},
        {"RayFanFrom(10, 3, 0, 4)", {0, 0, 6}, 0, false},
    };
    for (const auto& each : cases) {
        Arena world;
        Monster& monster = PutIdle(world, each.place);
        monster.transform.SetRotation(monster.transform.Rotation() * FromEuler({0, each.turn, 0}));
        Do(monster, each.call);
        EXPECT_EQ(world.hero.hp < 400, each.hits) << each.call << " at " << each.place.z << ", " << each.turn;
    }
}

TEST(Burning, AShockwaveGrowsToTheHero) {
    Arena world;
    Monster& monster = PutIdle(world, {0, 0, 6});
    Do(monster, "Shockwave(shockwave, 1, 2, 4)");
    world.Run(1s);
    EXPECT_EQ(world.hero.hp, 400);
    world.Run(0.3s);
    EXPECT_LT(world.hero.hp, 400);
    world.Run(0.8s);
    EXPECT_FALSE(monster.gameObject.Find("shockwave")->IsActive());
}

static int CountBeams(const Monster& monster) {
    return std::ranges::count_if(monster.beamLines, [](const auto& each) { return each->gameObject.IsActive(); });
}

TEST(Burning, BeamsTurnAndEndAtTheWalls) {
    Arena world;
    Monster& monster = PutIdle(world, {0, 0, 8});
    Do(monster, "SweepLasers(-90_180_2_Hero_2_90)");  // the first from its right to the hero, the second away from him
    world.Run(0.8s);
    ASSERT_EQ(CountBeams(monster), 2);
    EXPECT_EQ(world.hero.hp, 400);
    for (const auto& each : monster.beamLines) {
        const Vec3 end = each->points.back();
        EXPECT_TRUE(std::abs(std::abs(end.x) - 11) < 0.5f || end.z < 0 || end.z > 38) << end.x << ", " << end.z;
    }
    world.Run(0.3s);
    EXPECT_LT(world.hero.hp, 400);
    Do(monster, "SweepLasers(0_90_1_Hero_0.2_0)");  // needs a third, which is there from then on
    world.Run(1s);
    EXPECT_EQ(CountBeams(monster), 0);
    Do(monster, "SweepLasers(0_90_3_Hero_2_0)");
    world.Run(0.1s);
    EXPECT_EQ(monster.beamLines.size(), 3u);
    monster.TakeHit({.amount = 100000});
    EXPECT_EQ(CountBeams(monster), 0);
}

TEST(Burning, ABurningFuseRunsAfterTheHero) {
    Arena world;
    world.room.kind = RoomKind::Fight;
    Monster& match = PutIdle(world, {0, 0, 9}, 1);
    match.extraLives = 1;
    match.skill.current = 251;
    Do(match, "SelfDestruct(2_3_bomb blast)");
    EXPECT_FALSE(match.dead);
    EXPECT_LT(match.skill.current, 0) << "it goes on with something else";
    match.extraLives = 0;
    MonsterRow row = *match.row;
    row.beamFactor = 2;
    match.row = &row;
    Do(match, "SelfDestruct(2_3_bomb blast)");
    EXPECT_TRUE(match.dead);
    EXPECT_TRUE(EntityList::get_Instance().Seen().empty()) << "nobody shoots at it any more";
    const Ref<Monster> body = match;
    world.Run(1.9s);
    const std::string sounds = world.Sounds();
    EXPECT_NE(sounds.find("fuse"), sounds.npos);
    EXPECT_EQ(sounds.find("monster_death"), sounds.npos);
    EXPECT_LT(glm::distance(match.transform.Position(), world.hero.transform.Position()), 4);
    EXPECT_EQ(world.hero.hp, 400);
    world.Run(0.3s);
    EXPECT_EQ(world.hero.hp, 400 - 2 * row.attack);
    EXPECT_FALSE(LevelController::get_Instance().roomFinished) << "no gate opens while it can hurt";
    world.Run(0.5s);
    EXPECT_FALSE(body);
    EXPECT_TRUE(LevelController::get_Instance().roomFinished);
}

// Where the fuse is a clip that does not loop.
TEST(Burning, OthersSwellWhereTheyStand) {
    Arena world;
    Service<Assets>().Add("clips/monster.json", R"({
        "from": "clips/unit.json",
        "fuse": { "length": 0.6 }, "lit": { "length": 1, "layer": 1 }, "burst": { "length": 1, "layer": 1 } })");
    Monster& bomb = PutIdle(world, {0, 0, 2}, 1);
    const Vec3 place = bomb.transform.Position();
    Do(bomb, "SelfDestruct(1_3_bomb blast)");
    world.Run(1.4s);
    EXPECT_EQ(bomb.transform.Position(), place);
    EXPECT_EQ(world.hero.hp, 400);
    world.Run(0.2s);
    EXPECT_LT(world.hero.hp, 400);
}

// Two of each, since they share pool and board.
TEST(Burning, NothingIsLeftOfWhatEndsTooSoon) {
    using Monsters = std::vector<Ref<Monster>>;
    const auto toAll = [](const std::function<void(Monster&)>& act) {
        return [act](const Monsters& all) {
            for (const auto& each : all)
                if (each) act(*each);
        };
    };
    const struct {
        const char* end;
        std::function<void(const Monsters&)> act;
    } cases[] = {
        {"death", toAll([](Monster& it) { it.TakeHit({.amount = 100000}); })},
        {"stun", toAll([](Monster& it) { it.ApplyEffect({.kind = EffectKind::Stun, .duration = 1}); })},
        {"frost", toAll([](Monster& it) { it.ApplyEffect({.kind = EffectKind::Frost, .duration = 1}); })},
        {"the hero's death", [](const Monsters&) { Hero().TakeHit({.amount = 100000}); }},
        {"another room",
         [](const Monsters&) {
             PooledEffectGroup::get_Instance().ClearLevelObjects();
             LevelController::get_Instance().NextRoom();
             for (const auto& stranger : EntityList::get_Instance().units) stranger->gameObject.Destroy();
         }},
    };
    for (const auto& each : cases) {
        Arena world;
        Monsters monsters;
        for (const char* call :
             {"SweepLasers(0_180_2_Hero_2_40)", "Shockwave(shockwave, 1, 2, 4)", "BombLines(2_1_cannonball)",
              "BombTrails(ember_0.2_10)", "SelfDestruct(1_3_bomb blast)"})
            for (int i = 0; i < 2; ++i) {
                monsters.push_back(PutIdle(world, {2.0f * monsters.size() - 9, 0, 9}));
                Do(*monsters.back(), call);
            }
        world.Run(0.5s);
        each.act(monsters);
        world.Run(8s);
        for (const auto& monster : monsters) EXPECT_EQ(monster ? CountBeams(*monster) : 0, 0) << each.end;
        for (const auto& left : PooledEffectGroup::get_Instance().effectHolder->Children())
            EXPECT_TRUE(!left->IsActive() || left->layer == Layers::drop) << left->name << " after " << each.end;
        EXPECT_EQ(world.Log(), "") << each.end;
    }
}
