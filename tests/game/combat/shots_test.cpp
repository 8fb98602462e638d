#include "game/combat/hero/hero_shot.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/shots/bullet_carrier.h"
#include "game/combat/shots/lobbed_bomb.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "tests/game/combat/hero_world.h"

#include <glm/geometric.hpp>

namespace {
// Shots on an empty floor, with a hero at z = 20.
class ShotsTest : public testing::Test {
protected:
    ShotsTest() { world.Run(0.1s); }

    ProjectileBase& FireOrb(Vec3 place) {
        return *Fire("orb", {.place = place, .damage = {.amount = 10}, .speed = 10});
    }
    void AddWall(Vec3 place) {
        GameObject& wall = world.SpawnJson(R"({ "BoxCollider": { "size": [20, 10, 1] } })");
        wall.transform.SetPosition(place);
    }
    int CountFlying() {
        int count = 0;
        for (const auto& each : PooledEffectGroup::get_Instance().effectHolder->Children())
            count += each->IsActive() && each->Get<ProjectileBase>();
        return count;
    }

    TestWorld world{"scenes/room.json"};
    PlayerController& hero = world.The<PlayerController>();
};
}

TEST_F(ShotsTest, FlyStraightAndHurtTheHeroOnce) {
    const int before = hero.hp;
    ProjectileBase& shot = FireOrb({0, 1, 10});
    world.Run(0.5s);
    EXPECT_NEAR(shot.transform.Position().z, 15, 0.3f);
    world.Run(0.5s);
    EXPECT_FALSE(shot.gameObject.IsActive());
    EXPECT_EQ(hero.hp, before - 10);
    EXPECT_EQ(&FireOrb({0, 1, 0}), &shot);
}

TEST_F(ShotsTest, FlyAheadWhateverHoldsThem) {
    Transform& holder = PooledEffectGroup::get_Instance().effectHolder->transform;
    holder.localRotation = FromEuler({0, 90, 0});
    holder.localPosition = {3, 0, 1};
    const ProjectileBase& shot = FireOrb({5, 1, 0});
    world.Run(0.5s);
    EXPECT_LT(glm::distance(shot.transform.Position(), Vec3(5, 1, 5)), 0.3f);
}

TEST_F(ShotsTest, HaltAndFanOutOnTheirWay) {
    ProjectileBase& shot = FireOrb({5, 1, 0});
    shot.speedFactor = 0.5f;
    BulletCarrier& carrier = BulletCarrier::Of(shot);
    carrier.Freeze(500);
    world.Run(0.5s);
    EXPECT_EQ(shot.transform.Position(), Vec3(5, 1, 0));
    const auto copies = carrier.FanByCount(4, 0, 360);
    world.Run(0.4s);
    EXPECT_NEAR(shot.transform.Position().z, 2, 0.2f) << "as fast as before";
    const Vec3 places[] = {{5, 1, 4}, {9, 1, 0}, {5, 1, -4}, {1, 1, 0}};
    for (int i = 0; i < 4; ++i) EXPECT_LT(glm::distance(copies.at(i)->transform.Position(), places[i]), 0.3f) << i;
}

TEST_F(ShotsTest, WeaveAboutTheirLine) {
    ProjectileBase& shot = FireOrb({5, 1, 0});
    shot.speed = 1;
    BulletCarrier& carrier = BulletCarrier::Of(shot);
    carrier.Repeat(0, 500, [&] { carrier.Weave(500, false, 2); });
    world.Run(0.14s);
    EXPECT_NEAR(shot.transform.Position().x, 7, 0.1f);
    world.Run(4.88s);
    EXPECT_NEAR(shot.transform.Position().x, 5, 0.1f) << "after ten times";
}

TEST_F(ShotsTest, BounceSplitAndComeBack) {
    AddWall({0, 0, 5});
    const struct {
        const char* rule;
        std::function<void(ProjectileBase&)> change;
        float after;  // seconds
        int flying;
        float z = 0;  // of the first one, if it still flies
    } cases[] = {
        {"a wall ends it", [](auto&) {}, 0.8f, 0},
        {"unless it may bounce", [](auto& it) { it.maxBounces = 1; }, 0.8f, 1, 0.7f},
        {"its time is over", [](auto& it) { it.lifetime = 0.2f; }, 0.3f, 0},
        {"it halts",
         [](auto& it) {
             it.returnFlight = {true, 0.2f, 9};
         },
         0.8f, 1, 2.2f},
        {"it becomes four", [](auto& it) { it.split = {.enabled = true, .count = 4, .delay = 0.1f}; }, 0.2f, 4},
        {"and these sixteen",
         [](auto& it) { it.split = {.enabled = true, .count = 4, .generations = 2, .delay = 0.1f}; }, 0.35f, 16},
    };
    for (const auto& each : cases) {
        ProjectileBase& shot = FireOrb({0, 1, 0});
        EXPECT_FALSE(shot.split.enabled || shot.returnFlight.enabled) << "left over before: " << each.rule;
        each.change(shot);
        world.Run(std::chrono::duration<double>(each.after));
        EXPECT_EQ(CountFlying(), each.flying) << each.rule;
        if (each.z != 0) {
            EXPECT_NEAR(shot.transform.Position().z, each.z, 0.5f) << each.rule;
        }
        PooledEffectGroup::get_Instance().ClearLevelObjects();
    }
}

TEST_F(ShotsTest, BombsComeDownAtTheirTarget) {
    const auto shot = Fire("bomb", {.speed = 8, .target = Vec3(8, 0, 0)});
    auto& bomb = dynamic_cast<LobbedBomb&>(*shot);
    bomb.explodes = false;
    world.Run(0.5s);
    EXPECT_NEAR(bomb.transform.Position().y, 6, 0.1f);
    world.Run(0.5s);
    EXPECT_LT(glm::distance(bomb.transform.Position(), bomb.targetPoint), 0.5f);

    const auto steep = Fire("bomb", {.target = Vec3(1, 0, 0)});
    dynamic_cast<LobbedBomb&>(*steep).explodes = false;
    do world.Run(0.02s);
    while (steep->transform.Position().y > 0);
    EXPECT_NEAR(steep->transform.Position().x, 1, 0.2f);
}

// The damage of 100 that each of three monsters takes, as abilities have it.
TEST(HeroShots, PierceOrJump) {
    const struct {
        const char* rule;
        float penetration;
        int jumps;
        Vec3 places[3];  // seen from the hero
        int taken[3];
    } cases[] = {
        {"the first ends it", 0, 0, {{0, 0, 4}, {0, 0, 8}, {0, 0, 12}}, {100, 0, 0}},
        {"it goes through all", 0.8f, 0, {{0, 0, 4}, {0, 0, 8}, {0, 0, 12}}, {100, 80, 64}},
        {"to the nearest, twice", 0, 2, {{0, 0, 4}, {6, 0, 4}, {9, 0, 4}}, {100, 40, 16}},
        {"not that far", 0, 2, {{0, 0, 4}, {0, 0, 15}, {0, 0, 16}}, {100, 0, 0}},
    };
    for (const auto& each : cases) {
        HeroWorld world;
        ItemEffects::get_Instance().projectileBonusB = each.jumps;
        world.hero.gameObject.Get<HeroDriver>()->Hold(HeroDriver::Holder::Exit);
        std::vector<Ref<Monster>> monsters;
        for (const Vec3 place : each.places) monsters.push_back(world.AddMonster(place));
        world.Run(1s);  // fresh ones cannot be hurt
        const auto shot = Fire("spark", {.place = world.hero.transform.Position() + Vec3(0, 1, 1),
                                         .damage = {.amount = 100, .source = world.hero}});
        shot->penetration = each.penetration;
        world.Run(1s);
        for (int i = 0; i < 3; ++i) EXPECT_EQ(1000 - monsters[i]->hp, each.taken[i]) << each.rule << ": " << i;
        EXPECT_EQ(shot->gameObject.IsActive(), each.penetration > 0) << each.rule;
    }
}

TEST(HeroShots, SparksAndStarsSoundDifferentWhenTheyHit) {
    for (const auto& [kind, sound] : {std::pair(HeroId::Lamplighter, " hit "), {HeroId::Stargazer, " hit_magic "}}) {
        HeroWorld world(kind);
        world.hero.driver->SetEnabled(false);
        world.AddMonster({0, 0, 4});
        world.Run(1s);
        world.Sounds();
        const Vec3 place = world.hero.transform.Position() + Vec3(0, 1, 1);
        Fire("spark", {.place = place, .damage = {.amount = 1, .source = world.hero}});
        world.Run(0.5s);
        EXPECT_NE((" " + world.Sounds()).find(sound), std::string::npos) << kind;
    }
}

// What two monsters in a row lose of 100, and how far the first is thrown.
TEST(HeroShots, SomeGoThroughAll) {
    const struct {
        const char* prefab;
        int taken[2];
        float thrown;
    } cases[] = {{"special spark", {150, 225}, 7}, {"follow-up", {100, 100}, 0}};
    for (const auto& each : cases) {
        HeroWorld world;
        world.hero.driver->SetEnabled(false);
        const Monster &first = world.AddMonster({0, 0, 3}), &second = world.AddMonster({1, 0, 12});
        world.Run(0.2s);
        const Vec3 place = first.transform.Position();
        const auto shot = Fire(each.prefab, {.place = world.hero.transform.Position() + Vec3(0, 1, 1),
                                             .damage = {.amount = 100, .source = world.hero}});
        GameObject& hedge = world.SpawnJson(R"({ "layer": 12, "BoxCollider": { "size": [20, 10, 1] } })");
        hedge.transform.SetPosition(place + Vec3(0, 0, 14));
        world.Run(0.9s);
        EXPECT_EQ(1000 - first.hp, each.taken[0]) << each.prefab;
        EXPECT_EQ(1000 - second.hp, each.taken[1]) << each.prefab;
        EXPECT_NEAR(glm::distance(first.transform.Position(), place), each.thrown, 0.3f) << each.prefab;
        EXPECT_EQ(shot->gameObject.IsActive(), each.thrown == 0) << "a hedge ends " << each.prefab;
    }
}

TEST(HeroShots, BombsFlyOverHedgesAndSomePull) {
    HeroWorld world(HeroId::Smith);
    PlayerController& hero = world.hero;
    hero.bulletPrefab = "hero bomb";
    hero.driver->SetEnabled(false);
    world.SpawnJson(R"({ "layer": 12, "BoxCollider": { "size": [20, 10, 1] } })").transform.SetPosition({0, 0, 24});
    Monster& target = world.AddMonster({0, 0, 9});
    const Monster& other = world.AddMonster({5, 0, 9});
    world.Run(0.2s);
    hero.currentTarget = target;
    hero.shooting.Shoot();
    world.Run(1s);
    EXPECT_LT(target.hp, 1000);
    EXPECT_EQ(other.hp, 1000);
    ItemEffects::get_Instance().shotVariants = {{{.kind = EffectKind::Pull, .value = 20, .duration = 0.8f}, 1}};
    hero.shooting.Shoot();
    world.Run(1.5s);
    EXPECT_LT(other.hp, 1000);
    EXPECT_LT(glm::distance(other.transform.Position(), target.transform.Position()), 2.5f);
}

// What no hero has yet; the designers' room shows it.
TEST(HeroShots, SomeAreOdd) {
    HeroWorld world;
    world.hero.driver->SetEnabled(false);
    Monster& near = world.AddMonster({0, 0, 4});
    Monster& far = world.AddMonster({0, 0, 8});
    world.SpawnJson(R"({ "BoxCollider": { "size": [20, 10, 1] } })")
        .transform.SetPosition(world.hero.transform.Position() + Vec3(0, 0, 12));
    world.Run(1s);  // fresh monsters cannot be hurt
    const auto fire = [&](const char* name) {
        near.SetHp(1000), far.SetHp(1000);
        return Fire(name, {.place = world.hero.transform.Position() + Vec3(0, 1, 1),
                           .damage = {.amount = 100, .source = world.hero},
                           .speed = 20});
    };
    const auto ball = fire("rubber ball");
    world.Run(0.8s);
    EXPECT_EQ(near.hp, 1000 - world.hero.attack.current * 8 / 100);
    EXPECT_LT(glm::dot(GameUtil::Forward(ball->transform), Vec3(0, 0, 1)), 0) << "on its way back";
    EXPECT_TRUE(ball->IsActive());

    const auto dart = fire("poison dart");
    world.Run(0.5s);
    EXPECT_NEAR(far.hp, 900, 10) << "the poison is at work";
    EXPECT_TRUE(far.HasStatus(EffectKind::Poison));
    EXPECT_TRUE(dart->IsActive());
    world.Run(0.2s);
    EXPECT_FALSE(dart->IsActive()) << "the wall ends it";
}

TEST(HeroShots, BombsLeaveTheElementsThatTheSmithOwns) {
    const std::pair<int, EffectKind> cases[] = {{3003, EffectKind::Poison}, {3005, EffectKind::Frost}};
    for (const auto& [ability, status] : cases) {
        HeroWorld world(HeroId::Smith);
        world.hero.driver->SetEnabled(false);
        Monster& monster = world.AddMonster({0, 0, 9});
        world.Run(0.2s);
        ItemEffects::Apply(ability);
        world.hero.currentTarget = monster;
        world.hero.shooting.Shoot();
        world.Run(0.9s);
        EXPECT_TRUE(monster.HasStatus(status)) << ability;
    }
}

TEST(HeroShots, FlyPastTheDead) {
    HeroWorld world;
    world.hero.gameObject.Get<HeroDriver>()->Hold(HeroDriver::Holder::Exit);
    const Ref<Monster> first = world.AddMonster({0, 0, 4}), second = world.AddMonster({0, 0, 8});
    world.Run(1s);
    first->Die();
    Fire("spark",
         {.place = world.hero.transform.Position() + Vec3(0, 1, 1), .damage = {.amount = 100, .source = world.hero}});
    world.Run(0.6s);
    EXPECT_EQ(second->hp, 900);
}
