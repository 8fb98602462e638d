#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "engine/picture/recipe.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/shots/explosive.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/names.h"
#include "game/core/effects/pooled_effect_group.h"
#include "tests/game/combat/arena.h"

#include <glm/geometric.hpp>

static MonsterRow Row(int weight, int code, std::vector<int> timelines = {}) {
    MonsterRow row = DataTable<MonsterRow>::Need(4);
    row.skillWeights = {0, weight};
    row.skillCodes = {9, code};
    row.cooldowns = {0, 2};
    row.timelineIds = std::move(timelines);
    row.rangeTimelines = {};
    row.attackFactors = {1, 1};
    return row;
}

TEST(MonsterTest, ReadsTheStepsOfItsSkillFromTheDigits) {
    Arena world;
    Monster& monster = world.Put(4, {0, 0, 8});
    world.Run(0.1s);
    const MonsterRow clips = Row(1, 312);
    monster.row = &clips;
    monster.lastUseTimes = {0, -2};
    monster.usesTimelines = false;
    EXPECT_EQ(monster.ChooseSkill(), 3);
    EXPECT_EQ(monster.skill.combo, (std::vector{1, 2}));

    monster.skill = {};
    const MonsterRow timelines = Row(1, 312, {40, 41, 42});
    monster.row = &timelines;
    monster.usesTimelines = true;
    EXPECT_EQ(monster.ChooseSkill(), 42);
    EXPECT_EQ(monster.skill.combo, (std::vector{40, 41}));

    monster.lastUseTimes[1] = GameTime() - 1;  // used a moment ago
    EXPECT_EQ(monster.ChooseSkill(), -1);
}

TEST(MonsterTest, ChoosesSkillsThatReachTheHero) {
    Arena world;
    Monster& toadstool = world.Put(1, {0, 0, 6.9f});  // its jump reaches 7 units
    world.Run(0.1s);
    EXPECT_EQ(toadstool.ChooseSkill(), 11);
    toadstool.transform.SetPosition(world.middle + Vec3(0, 0, 7.1f));
    EXPECT_EQ(toadstool.ChooseSkill(), -1);
}

TEST(MonsterTest, TheJokersLastCardComesBack) {
    Arena world;
    Monster& joker = world.Put(32, {0, 0, 8});
    const auto card = Fire("boomerang", {.place = world.middle + Vec3(4, 1, 0), .damage = {.source = joker}});
    world.Run(0.9s);
    EXPECT_GT(glm::distance(card->transform.Position(), joker.transform.Position()), 8);
    for (int i = 0; i < 100 && card->IsActive(); ++i) world.Run(0.02s);
    EXPECT_LT(glm::distance(card->transform.Position(), joker.firePoint->transform.Position()), 1.2f);
}

TEST(MonsterTest, WhoHasDugInIsNotPulledIntoAWall) {
    Arena world;
    Monster& mole = world.Put(20, {9, 0, 0});
    world.Run(0.2s);
    mole.ApplyEffect({.kind = EffectKind::Pull, .value = 30, .duration = 0.5f, .point = world.middle + Vec3(17, 0, 0)});
    mole.hitCollider->SetEnabled(false);
    world.Run(0.5s);
    EXPECT_LT(mole.transform.Position().x, 11);
}

static bool HasStruck(Arena& world) {
    const GameObject& things = *PooledEffectGroup::get_Instance().effectHolder;
    return world.hero.hp < world.hero.maxHp || !world.Shots().empty() || things.GetInChildren<Explosive>() ||
           things.GetInChildren<DamageZone>();
}

// Whatever the tables, prefabs, clips and timelines name must be there, and everybody must do something.
TEST(MonsterTest, EveryKindFights) {
    Arena list;
    for (const auto& [id, row] : DataTable<MonsterRow>::get_Rows()) {
        if (id > 1000) break;  // the same ones, only stronger
        Arena world;
        const Ref<Monster> monster = world.Put(row.id, {1, 0, 5});
        const std::string kind = monster->gameObject.GetInChildren<Figure>()->recipe;
        world.hero.maxHp = 100000;
        world.hero.SetHp(100000);
        for (int i = 0; i < 100 && !HasStruck(world); ++i) world.Run(0.1s);
        const bool onlyTouches = kind == "drummer" || kind == "mouse";  // whoever is in its way
        EXPECT_TRUE(HasStruck(world) || onlyTouches) << kind << ' ' << row.id << " does nothing";
        world.Run(3s);
        if (monster && monster->row->rank != Rank::Boss) monster->TakeHit({.amount = 1000000});
        world.Run(2s);
        EXPECT_EQ(world.Log(), "") << kind << ' ' << row.id;
        list.Root();
    }
}

TEST(MonsterTest, BodiesAreAsWideAsTheirPaintedBases) {
    Arena world;
    const auto check = [recipes = Workshop::Recipes()](const Unit& unit) {
        const std::string& recipe = unit.gameObject.GetInChildren<Figure>()->recipe;
        const Workshop::Model model = recipes.Build(recipe, "");
        float radius = 0;
        for (std::size_t i = 0; i < model.baseVertices; ++i)
            radius = std::max(radius, std::hypot(model.mesh.vertices[i].position.x, model.mesh.vertices[i].position.z));
        EXPECT_NEAR(unit.gameObject.Get<CapsuleCollider>()->radius, radius, 0.02f) << recipe;
    };
    check(world.hero);
    for (const auto& [id, row] : DataTable<MonsterRow>::get_Rows())
        if (row.size == 1 && id < 1000) check(world.Put(row.id, {0, 0, 8}));
}

TEST(MonsterTest, EveryKindComesInSeventeenStepsOfStrength) {
    Arena world;
    for (const auto& [id, first] : DataTable<MonsterRow>::get_Rows())
        for (int step = 1; step < 17 && id < 1000; ++step) {
            const MonsterRow &row = DataTable<MonsterRow>::Need(1000 * step + id),
                             &weaker = DataTable<MonsterRow>::Need(row.id - 1000);
            EXPECT_TRUE(row.hp > weaker.hp && row.attack > weaker.attack) << row.id;
            EXPECT_EQ(row.groupId, first.groupId) << row.id;
            EXPECT_TRUE(row.deathSpawn.empty() || row.deathSpawn[1] / 1000 == step) << row.id << " calls others";
        }
}

TEST(MonsterTest, HitsCountByClassAndRank) {
    const struct {
        const char* rule;
        std::function<void(Monster&)> before;
        DamageInfo hit;
        int hp;  // of 1000
    } cases[] = {
        {"a plain hit", [](Monster&) {}, {.amount = 100}, 900},
        {"more for walkers", [](Monster&) {}, {.amount = 100, .bonusVsKind1 = 7, .bonusVsKind2 = 50}, 893},
        {"a lethal one", [](Monster&) {}, {.amount = 1, .lethal = true}, 0},
        {"which no boss heeds",
         [](Monster& it) { it.row = DataTable<MonsterRow>::Get(101); },
         {.amount = 1, .lethal = true},
         999},
        {"another life", [](Monster& it) { it.extraLives = 1; }, {.amount = 5000}, 200},
    };
    for (const auto& each : cases) {
        Arena world;
        Monster& monster = world.Put(4, {0, 0, 8});
        monster.maxHp = 1000;
        monster.SetHp(1000);
        EXPECT_EQ(monster.TakeHit({.amount = 100}), 0) << "it is not there yet";
        world.Run(0.2s);
        each.before(monster);
        monster.TakeHit(each.hit);
        EXPECT_EQ(monster.hp, each.hp) << each.rule;
    }
}

TEST(MonsterTest, ControlInterruptsItsSkill) {
    Arena world;
    Monster& cactus = world.Put(4, {0, 0, 16});
    world.Run(1s);  // it has begun to aim
    EXPECT_EQ(cactus.aiState->state, MonsterState::Attacking);
    cactus.ApplyEffect({.kind = EffectKind::Stun, .duration = 1});
    EXPECT_EQ(cactus.animator->State(), "stunned");
    world.Run(0.9s);
    EXPECT_TRUE(world.Shots().empty());
    EXPECT_EQ(cactus.aiState->state, MonsterState::Idle);
    world.Run(1.5s);
    EXPECT_EQ(world.Shots().size(), 3u);  // it begins anew

    Monster& boss = world.Put(101, {5, 0, 8});
    world.Run(0.2s);
    boss.ApplyEffect({.kind = EffectKind::Stun, .duration = 1});
    EXPECT_FALSE(boss.HasStatus(EffectKind::Stun));
}

// In the chapters everybody has more time to see it coming, and a squire has to get away from nearer.
TEST(MonsterTest, AClipStrikesWhenTheRowSays) {
    const struct {
        GameMode mode;
        int hero;
        double seconds;
    } cases[] = {{GameMode::Endless, HeroId::Lamplighter, 0.8},
                 {GameMode::Adventure, HeroId::Lamplighter, 1.1},
                 {GameMode::Adventure, HeroId::Squire, 1.25}};
    for (const auto& each : cases) {
        Arena world;
        LevelController::get_Instance().mode = each.mode;
        world.hero.heroKind = each.hero;
        const Monster& snapper = world.Put(19, {0, 0, 12});
        while (!snapper.skill.attacking) world.Run(0.02s);
        const double start = GameTime();
        while (snapper.lastShotTime == 0) world.Run(0.02s);
        EXPECT_NEAR(GameTime() - start, each.seconds, 0.05);
    }
}

// Or it would still stand there for seconds when the hero is back.
TEST(MonsterTest, EndsItsTurnWhenItHasNobodyToAttack) {
    Arena world;
    Monster& monster = world.Put(10, {0, 0, 10});
    world.Run(2s);
    const auto stays = [&] {
        monster.lastUseTimes.assign(monster.lastUseTimes.size(), -100);  // long ago
        monster.aiState->EnterState(MonsterState::Attacking);
        world.Run(0.1s);
        return monster.aiState->state == MonsterState::Attacking;
    };
    EXPECT_TRUE(stays());
    world.hero.dead = true;
    EXPECT_FALSE(stays());
}

TEST(MonsterTest, FrostSlowsAllItDoes) {
    Arena world;
    Monster& cactus = world.Put(4, {0, 0, 16});
    Monster& boss = world.Put(101, {5, 0, 16});
    for (Monster* each : {&cactus, &boss}) each->AddStatus({.kind = EffectKind::Frost, .duration = 9});
    world.Run(0.1s);
    EXPECT_EQ(cactus.moveSpeedFactor, 0.5f);
    EXPECT_EQ(cactus.animator->speed, 0.5f);
    EXPECT_EQ(boss.moveSpeedFactor, 0.8f);
    EXPECT_EQ(boss.animator->speed, 0.8f);

    Monster& other = world.Put(4, {-5, 0, 16});
    for (const bool slowed : {true, false}) {
        Do(other, slowed ? "SetSlowed(true)" : "SetSlowed(false)");
        world.Run(5s);
        EXPECT_EQ(other.moveSpeedFactor, slowed ? 0.5f : 1);
    }
}

TEST(MonsterTest, TheDebugLogTellsWhatHitsIt) {
    Arena world;
    Monster& cactus = world.Put(4, {0, 0, 16});
    world.Run(0.2s);
    GameRoot::get_Instance().damageLog = true;
    cactus.TakeHit({.amount = 5, .source = world.hero});
    cactus.TakeHit({.amount = 7, .statusId = StatusId::Burn});
    debugLog = true;
    testing::internal::CaptureStderr();
    world.Run(2.1s);
    debugLog = false;
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find(": 1. 5 by Hero None 2. 7 by nobody Burn"), std::string::npos) << log;
}

TEST(MonsterTest, BarsTellElitesApart) {
    Arena world;
    EXPECT_FALSE(world.Put(1, {0, 0, 16}).hpBar->icon->gameObject.IsActive());
    Monster& elite = world.Put(201, {5, 0, 16});
    elite.SetHp(1);  // full ones have no bar
    EXPECT_TRUE(elite.hpBar->icon->gameObject.IsActive());
}

// A ride that takes longer than the time to attack goes on to its end, and a clip within it may strike.
TEST(MonsterTest, TimelinesRideAndStrikeToTheirEnd) {
    Arena world;
    Monster& rook = world.Put(4, {0, 0, 8});
    world.Run(1s);
    MonsterRow row = Row(1, 1, {1});
    row.cooldowns = {99, 99};
    rook.row = &row;
    rook.usesTimelines = true;
    rook.attackEvents.resize(1);
    int strikes = 0;
    rook.attackEvents[0].Add({}, [&] { ++strikes; });
    rook.lastUseTimes = {GameTime(), GameTime()};
    rook.aiState->durations = {1, 1, 0.2f};
    rook.aiState->EnterState(MonsterState::Attacking);
    rook.schedule.Clear();  // none is ready
    rook.skill.current = rook.skill.slot = 1;
    const double began = GameTime();
    GameObject& wall = world.SpawnJson(R"({ "BoxCollider": { "size": [20, 10, 1] } })");
    wall.transform.SetPosition(rook.transform.Position() + Vec3(0, 0, -10));
    Do(rook, "DashReflect(10_0_1)");
    rook.OnAttackEvent(0);
    EXPECT_EQ(strikes, 1);
    world.Run(0.5s);
    EXPECT_TRUE(rook.skill.isDashing);
    world.Run(1s);
    EXPECT_FALSE(rook.skill.isDashing || rook.skill.noRecoil);
    EXPECT_GT(rook.lastUseTimes[1], began) << "the skill has ended";
}

TEST(MonsterTest, ABossHasAllHisLivesOnTheBar) {
    Arena world;
    Monster& boss = world.Put(101, {0, 0, 8});
    boss.extraLives = 1;
    world.Run(0.2s);
    const EntityList& monsters = EntityList::get_Instance();
    const int life = boss.HealthOfALife();
    EXPECT_GT(life, 0);
    EXPECT_EQ(monsters.BossHealth(true), boss.maxHp + life);
    boss.TakeHit({.amount = boss.hp});
    EXPECT_EQ(monsters.BossHealth(false), life);
}

TEST(MonsterTest, ActionsMoveItAsTheirTextSays) {
    const struct {
        const char* call;
        float seconds;
        Vec3 way;  // it looks towards the viewer
        float yaw = 180;
    } cases[] = {
        {"Rotate(90_0.5)", 0.5f, {0, 0, 0}, 270},
        {"Turn(-90,0)", 0, {0, 0, 0}, 90},
        {"MoveForward(1)", 1, {0, 0, -4}},
        {"DashAtHero(0.5)", 0.25f, {0, 0, -4}},
        {"Rise(2,1)", 1, {0, 2, 0}},
        {"Leap(0.5_2)", 0.55f, {0, 0, -6.6f}},
        {"DelayedWarp(0)", 0.1f, {0, 0, 0}},
    };
    for (const auto& each : cases) {
        Arena world;
        Monster& monster = world.Put(4, {0, 0, 8});
        const Vec3 place = monster.transform.Position();
        world.Run(0.1s);
        monster.forwardSpeed = 4;
        Do(monster, each.call);
        world.Run(std::chrono::duration<double>(each.seconds));
        if (std::string_view(each.call).starts_with("DelayedWarp")) {
            EXPECT_GT(glm::distance(monster.transform.Position(), place), 1);
            continue;
        }
        EXPECT_LT(glm::distance(monster.transform.Position(), place + each.way), 0.5f) << each.call;
        const Vec3 ahead = monster.transform.Rotation() * Vec3(0, 0, 1);
        EXPECT_NEAR(glm::dot(ahead, FromEuler({0, each.yaw, 0}) * Vec3(0, 0, 1)), 1, 0.01f) << each.call;
    }
}

TEST(MonsterTest, FiresInPatterns) {
    const struct {
        const char* call;
        float seconds;
        std::vector<int> angles;  // from where it looks, sorted
    } cases[] = {
        {"FanShot(-20_0_20)", 0, {-20, 0, 20}},
        {"FireVolleyCode(020001)", 0, {-60, -30, 30, 60}},
        {"FireVolleyCode()", 0, {0}},
        {"FireVolleyCode(1000110)", 0, {-180, 0}},
        {"FireVolleyCode(101012)", 0.4f, {-180, -180, -90, -90, 0, 0, 90, 90}},
        {"BurstShot(3_0.1_30_10)", 0.4f, {0, 10, 20}},
        {"ShootAtHero(2)", 0, {0, 0}},
        {"ShootRingPattern(2)", 0, {-180, 0}},
        {"ShootRingPattern(8)", 0, {-180, -135, -90, -45, 0, 45, 90, 135}},
    };
    for (const auto& each : cases) {
        Arena world;
        Monster& monster = world.Put(4, {0, 0, 16});
        world.Run(0.1s);
        Do(monster, each.call);
        world.Run(std::chrono::duration<double>(each.seconds));
        std::vector<int> angles;
        for (const ProjectileBase* shot : world.Shots()) {
            const Vec3 way = shot->transform.Rotation() * Vec3(0, 0, -1);
            const int angle = static_cast<int>(std::lround(glm::degrees(std::atan2(way.x, way.z))));
            angles.push_back(angle == 180 ? -180 : angle);
        }
        std::sort(angles.begin(), angles.end());
        EXPECT_EQ(angles, each.angles) << each.call;
    }
}

TEST(MonsterTest, ScatteredShotsSendOthersSideways) {
    Arena world;
    Monster& monster = world.Put(4, {0, 0, 14});
    world.Run(0.1s);
    Do(monster, "ScatterSpawn(2_0)");
    EXPECT_EQ(world.Shots().size(), 2u);
    world.Run(0.24s);
    EXPECT_EQ(world.Shots().size(), 4u);
    world.Run(0.08s);
    EXPECT_EQ(world.Shots().size(), 6u);
}

TEST(MonsterTest, SummonedOnesComeAfterAWarning) {
    Arena world;
    Monster& queen = world.Put(104, {0, 0, 8});
    world.Run(0.2s);
    Do(queen, "SummonFromRow()");
    ASSERT_EQ(EntityList::get_Instance().Find(), 3);
    auto& frog = static_cast<Monster&>(*EntityList::get_Instance().units.back());
    EXPECT_FALSE(EntityList::get_Instance().units[1]->gameObject.IsActive());
    queen.row = DataTable<MonsterRow>::Get(4);
    queen.TakeHit({.amount = 1000000});  // whoever called them is gone
    world.Run(0.6s);
    EXPECT_TRUE(frog.gameObject.IsActive());
}

TEST(MonsterTest, StrengthFollowsModeAndModifiers) {
    Arena world;
    LevelController& level = LevelController::get_Instance();
    const Monster& usual = world.Put(4, {0, 0, 8});
    EXPECT_EQ(usual.maxHp, usual.row->hp);
    level.mode = GameMode::Endless;
    level.level = 1;
    const LevelStats scale = LevelStats::Get(1);
    const Monster& endless = world.Put(4, {0, 0, 8});
    EXPECT_EQ(endless.maxHp, static_cast<int>(endless.row->hpPerLevel * scale.health));
    EXPECT_EQ(endless.attack.current, static_cast<int>(endless.row->attackPerLevel * scale.attack));
}

TEST(MonsterTest, WhoeverBouncesOffTouchesTheHeroLessOften) {
    const auto touches = [](int kind, bool pushes) {
        Arena world;
        world.hero.canAttack = false;
        world.hero.maxHp = world.hero.hp = 1'000'000;
        if (pushes) ++ItemEffects::get_Instance().counts[Abilities::pushingArmour].count;
        world.Put(kind, {0, 0, 6});
        int count = 0;
        world.hero.onHurt.Add(world.hero, [&] { ++count; });
        world.Run(60s);
        return count;
    };
    for (const int kind : {1, 6, 8, 21}) EXPECT_LT(touches(kind, true), 0.8f * touches(kind, false)) << kind;
    EXPECT_LT(touches(11, true), touches(11, false)) << "a quick flyer comes soon";
}

TEST(MonsterTest, WarnsOfAChargeUpToWhatStopsIt) {
    const struct {
        const char* rule;
        int monster, layer;
        bool isShort;
    } cases[] = {
        {"a free way", 5, Layers::drop, false},
        {"a beetle and a hedge", 5, Layers::obstacle, true},
        {"a beetle and water", 5, Layers::water, true},
        {"a boss breaks through", 101, Layers::obstacle, false},
    };
    for (const auto& each : cases) {
        Arena world;
        Monster& monster = world.Put(each.monster, {0, 0, 14});
        monster.aiState->SetEnabled(false);
        GameObject& thing = world.SpawnJson(R"({ "BoxCollider": { "size": [4, 4, 1] } })");
        thing.layer = each.layer;
        thing.transform.SetPosition(world.middle + Vec3(0, 0, 8));
        GameObject& lane = *monster.gameObject.FindBelow("Lane");
        lane.SetActive(true);
        world.Run(0.1s);
        const auto& pieces = lane.Children();
        EXPECT_TRUE(pieces.front()->IsActive()) << each.rule;
        EXPECT_EQ(!pieces.back()->IsActive(), each.isShort) << each.rule;
    }
}
