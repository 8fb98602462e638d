#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "game/combat/shots/explosive.h"
#include "game/core/effects/pooled_effect_group.h"
#include "tests/game/combat/arena.h"

#include <set>

namespace {
// What a monster drops, with the time when it appeared.
class Bombardment {
public:
    Bombardment(Arena& world, Monster& monster, const std::string& call, float seconds) : world(world) {
        Do(monster, call);
        Watch(seconds);
    }

    void Watch(float seconds) {
        for (const double end = GameTime() + seconds - 0.001; GameTime() < end;) {
            world.Run(0.02s);
            for (const auto& each : PooledEffectGroup::get_Instance().effectHolder->Children())
                if (const auto bomb = each->Get<Explosive>(); bomb && each->IsActive() && bomb->spawnTime > last)
                    bombs.push_back({bomb->spawnTime - start, bomb->transform.Position(), bomb->flag});
            last = GameTime();
        }
    }

    struct Bomb {
        double time;
        Vec3 place;
        bool isHeard;
    };
    std::vector<Bomb> bombs;

private:
    Arena& world;
    double start = GameTime(), last = GameTime();
};
}

static Monster& PutIdle(Arena& world) {
    Monster& monster = world.Put(4, {0, 0, 16});
    monster.aiState->SetEnabled(false);
    world.Run(0.7s);
    return monster;
}

TEST(Bombing, HitsAsManyCellsAsItSays) {
    const struct {
        const char* call;
        float seconds;
        std::size_t count;
        int heard;
        float last;  // seconds after the call
    } cases[] = {
        {"BombCells(6_1_cannonball)", 0.1f, 6, 2, 0},
        {"BombCells(7_0_cannonball)", 0.1f, 8, 2, 0},  // in equal shares for all but the nearest band
        {"BombCells(999_0_cannonball)", 0.1f, 17 * 11 - 1, 4 * 11, 0},
        {"BombLines(3_0_cannonball)", 4, 3 * 17, 17, 3.4f},
        {"BombLines(3_1_cannonball)", 4, 3 * 17, 17, 3.4f},
        {"BombLines(99_1_cannonball)", 4, 11 * 17, 17, 3.4f},
        {"BombRows(1_2)", 0.1f, 22, 22, 0},
        {"BombRows(2_1)", 3, 11, 11, 2.2f},
        {"BombRows(1_99)", 0.1f, 11 * 17, 11 * 17, 0},
        {"BombRings(2)", 6, 54, 54, 5.2f},
        {"BombTrails(cannonball_0.1_10)", 8, 35, 35, 7},  // to the end of the board
    };
    for (const auto& each : cases) {
        Arena world;
        const Bombardment all(world, PutIdle(world), each.call, each.seconds);
        ASSERT_EQ(all.bombs.size(), each.count) << each.call;
        EXPECT_EQ(std::ranges::count(all.bombs, true, &Bombardment::Bomb::isHeard), each.heard) << each.call;
        EXPECT_NEAR(all.bombs.back().time, each.last, 0.05) << each.call;
    }
}

TEST(Bombing, ChoosesFreeCellsAndThoseOfTheHero) {
    const struct {
        const char* call;
        std::set<int> columns;
    } cases[] = {
        {"BombCells(999_1_cannonball)", {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10}},
        {"BombLines(3_0_cannonball)", {8, 9, 10}},
        {"BombLines(3_1_cannonball)", {5, 9, 10}},  // his, in the middle
        {"BombLines(1_1_cannonball)", {5}},
        {"BombTrails(cannonball_0.1_10)", {5}},
    };
    for (const auto& each : cases) {
        Arena world;
        const Bombardment all(world, PutIdle(world), each.call, 8);
        std::set<int> columns;
        std::set<std::pair<int, int>> cells;
        for (const auto& bomb : all.bombs) {
            const Cell cell = BoardBuilder::WorldToCell(bomb.place);
            columns.insert(cell.column);
            cells.insert({cell.row, cell.column});
        }
        EXPECT_EQ(columns, each.columns) << each.call;
        EXPECT_EQ(cells.contains({8, 5}), each.columns.contains(5)) << each.call;
        if (std::string_view(each.call).starts_with("BombTrails")) continue;
        EXPECT_EQ(cells.size(), all.bombs.size()) << "twice at one place: " << each.call;
    }
}

TEST(Bombing, ManyTogetherLeaveAWayOut) {
    Arena world;
    Monster& other = PutIdle(world);
    std::set<int> rows;
    const auto fall = [&](Monster& monster) {
        for (const auto& bomb : Bombardment(world, monster, "BombRows(2_6)", 0.3f).bombs)
            rows.insert(BoardBuilder::WorldToCell(bomb.place).row);
    };
    for (int i = 0; i < 4; ++i) fall(PutIdle(world));
    EXPECT_EQ(rows.size(), 6u);
    world.Run(4s);
    for (int i = 0; i < 8 && rows.size() == 6; ++i) fall(other);
    EXPECT_GT(rows.size(), 6u) << "later it takes others";
}

TEST(Bombing, TrailsGoOnWithoutTheirMonster) {
    for (const char* call : {"BombLines(1_1_cannonball)", "BombTrails(cannonball_0.1_10)"}) {
        Arena world;
        world.room.kind = RoomKind::Fight;
        world.Put(4, {8, 0, 16}).aiState->SetEnabled(false);  // so the room is not won yet
        Monster& monster = PutIdle(world);
        monster.SetHp(monster.maxHp / 2);
        Bombardment all(world, monster, call, 2.5f);  // all eight trails are on their way
        const std::size_t before = all.bombs.size();
        monster.TakeHit({.amount = 100000});
        all.Watch(1);
        EXPECT_EQ(all.bombs.size() > before, std::string_view(call).starts_with("BombTrails")) << call;
        for (const auto& each : std::vector(EntityList::get_Instance().units)) each->TakeHit({.amount = 100000});
        world.Run(0.1s);
        EXPECT_EQ(world.Root().GetAllInChildren<Explosive>(false).size(), 0u) << "nothing falls when the room is won";
    }
}

TEST(Bombing, ATrailHasAWayEvenFromTheHero) {
    Arena world;
    Monster& monster = PutIdle(world);
    monster.transform.SetPosition(world.hero.transform.Position());
    const Bombardment all(world, monster, "BombTrails(cannonball_0.1_10)", 8);
    EXPECT_GT(all.bombs.size(), 10u);
    EXPECT_LT(all.bombs.size(), 30u);
}

TEST(Bombing, ExplosivesStrikeAfterTheirDelay) {
    const struct {
        const char* prefab;
        double from, to;  // seconds until the hero is hurt; 0: never
    } cases[] = {{"cannonball", 1.5, 1.6}, {"ring bomb", 1.5 + 0.5, 1.5 + 1}, {"dud", 0, 0}};
    for (const auto& each : cases) {
        Arena world;
        Monster& monster = PutIdle(world);
        Service<Assets>().Add("prefabs/shots/falling_stone.json", R"({
            "Explosive": { "mode": "Comet", "comet": { "angle": 90, "cometObj": "hot comet" } } })");
        if (each.to == 0)
            Service<Assets>().Add("prefabs/shots/explosive.json", R"({ "Explosive": { "mode": "Nothing" } })");
        const auto bomb =
            Explosive::Drop(each.to == 0 ? "cannonball" : each.prefab, monster.CreateDamage(), world.middle);
        double hurt = 0;
        for (const double start = GameTime(); GameTime() < start + 3;) {
            world.Run(0.02s);
            if (hurt == 0 && world.hero.hp < 400) hurt = GameTime() - start;
        }
        EXPECT_GE(hurt, each.from) << each.prefab;
        EXPECT_LE(hurt, each.to) << each.prefab;
        EXPECT_FALSE(bomb->gameObject.IsActive()) << each.prefab;
    }
}
