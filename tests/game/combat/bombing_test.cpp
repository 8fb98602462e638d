#include "engine/base/clock.h"
#include "engine/picture/picture.h"
#include "game/combat/shots/explosive.h"
#include "game/combat/units/names.h"
#include "game/combat/units/skill_timeline.h"
#include "game/core/effects/pooled_effect_group.h"
#include "tests/game/combat/arena.h"

#include <glm/geometric.hpp>

namespace {
// What a monster drops, with the time when it appeared.
class Bombardment {
public:
    Bombardment(Arena& world, Monster& monster, const std::string& call, float seconds) : world(world) {
        SkillInfo(monster.type, call).Invoke(monster);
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
    int CountAt(Cell cell) const {
        return std::ranges::count_if(bombs,
                                     [&](const Bomb& each) { return BoardBuilder::WorldToCell(each.place) == cell; });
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

TEST(Bombing, HitsAsManyCellsAsItSays) {
    const struct {
        const char* call;
        float seconds;
        std::size_t count;
        float last;  // seconds after the call
    } cases[] = {
        {"BombCells(6_1_cannonball)", 0.1f, 6, 0},
        {"BombCells(7_0_cannonball)", 0.1f, 8, 0},  // in equal shares for all but the nearest band
        {"BombCells(999_0_cannonball)", 0.1f, 17 * 11 - 1, 0},
        {"BombLines(3_0_cannonball)", 4, 3 * 17, 3.4f},
        {"BombLines(3_1_cannonball)", 4, 3 * 17, 3.4f},
        {"BombLines(99_1_cannonball)", 4, 11 * 17, 3.4f},
        {"BombRows(1_2)", 0.1f, 22, 0},
        {"BombRows(2_1)", 3, 11, 2.2f},
        {"BombRows(1_99)", 0.1f, 11 * 17, 0},
        {"BombRings(2)", 6, 54, 5.2f},
        {"BombTrails(cannonball_0.1_10)", 8, 35, 7},  // to the end of the board
    };
    for (const auto& each : cases) {
        Arena world;
        Monster& monster = world.Put(4, {0, 0, 16});
        monster.aiState->SetEnabled(false);
        world.Run(0.1s);
        const Bombardment all(world, monster, each.call, each.seconds);
        ASSERT_EQ(all.bombs.size(), each.count) << each.call;
        EXPECT_NEAR(all.bombs.back().time, each.last, 0.05) << each.call;
    }
}
