#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_state_timer.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/combat/units/skill_timeline.h"
#include "game/run/board_builder.h"
#include "game/run/ground_probe.h"
#include "tests/test_world.h"

#include <fmt/format.h>

namespace {
// Two pits lie side by side in rows 3 and 4, columns 2 and 3. A monster stands behind them, and does nothing.
class Edge : public TestWorld {
public:
    Edge(int kind, int heroRow, int monsterRow, const char* map = "pits_in_the_ice")
        : TestWorld("scenes/designer.json") {
        Play(fmt::format(R"(set TryOut {{ "TryOut": {{ "map": "{}" }} }}; hero {}; run 0.6)", map, kind));
        Monster& monster = dynamic_cast<Monster&>(*EntityList::get_Instance().units.at(0));
        monster.gameObject.Get<MonsterStateTimer>()->SetEnabled(false);
        monster.transform.SetPosition(BoardBuilder::CellToWorld({monsterRow, 2}));
        monster.maxHp = monster.hp = 1'000'000;
        hero.transform.SetPosition(BoardBuilder::CellToWorld({heroRow, 2}));
    }
    void Own(int ability) { Root(), ItemEffects::Apply(ability); }
    float Row() const { return hero.transform.Position().z / BoardBuilder::cellDepth; }

    PlayerController& hero = The<PlayerController>();
};
}

TEST(HeroFooting, OnlyThePlayerTakesAHeroIntoAPit) {
    const auto step = [](Edge& edge) { edge.Play("press 360 300; drag 360 400; run 0.1; release"); };
    const auto beThrown = [](Edge& edge) {
        edge.Root();
        const Vec3 point = BoardBuilder::CellToWorld({7, 2});
        edge.hero.ApplyEffect({.kind = EffectKind::Pull, .value = 40, .duration = 0.5f, .point = point});
    };
    const auto beCrowded = [](Edge& edge) {  // by somebody who follows him, and never gives way
        Unit& monster = *EntityList::get_Instance().units.at(0);
        monster.attack.current = 0;
        for (int step = 0; step < 150; ++step) {
            monster.transform.SetPosition(edge.hero.transform.Position() + Vec3(0, 0, -1));
            edge.Run(0.02s);
        }
    };
    const struct {
        const char* name;
        int hero, ability, heroRow, monsterRow;
        void (*act)(Edge&);
        float least, most;  // the row where he ends
    } cases[] = {
        {"dashes", HeroId::Jester, 0, 1, 8, step, 1.6f, 2.6f},
        {"dashes and walks on water", HeroId::Jester, Abilities::overWater, 1, 8, step, 5, 8},
        {"steps back", HeroId::Stargazer, Abilities::closeTarget, 5, 7, [](Edge&) {}, 4.5f, 4.9f},
        {"is thrown", HeroId::Lamplighter, 0, 1, 8, beThrown, 1.6f, 2.6f},
        {"is crowded", HeroId::Squire, 0, 1, 8, beCrowded, 1.6f, 2.6f},
    };
    for (const auto& each : cases) {
        Edge edge(each.hero, each.heroRow, each.monsterRow);
        if (each.ability) edge.Own(each.ability);
        each.act(edge);
        edge.Run(3s);
        EXPECT_GT(edge.hero.HealthShare(), 0.75f) << each.name << ": a fall costs more than the monster's touch";
        EXPECT_GT(edge.Row(), each.least) << each.name;
        EXPECT_LT(edge.Row(), each.most) << each.name;
    }
}

// Needles come out of the floor beside it, where he holds his ground.
TEST(HeroFooting, NoStepBackLeadsThroughTheWall) {
    Edge edge(HeroId::Stargazer, 1, 8, "needle_gate");
    edge.Own(Abilities::closeTarget);
    const Vec3 atTheWall = BoardBuilder::CellToWorld({5, 10}) + Vec3(0.2f, 0, 0.3f);
    edge.hero.transform.SetPosition(atTheWall);
    EntityList::get_Instance().units.at(0)->transform.SetPosition(atTheWall - Vec3(5, 0, 0));
    edge.Run(6s);
    EXPECT_LT(edge.hero.transform.Position().x, 11);
}

// The pond at the right side is two cells wide there.
TEST(HeroFooting, WhoeverLeapsAtAHeroOnWaterLandsBesideIt) {
    Edge edge(HeroId::Lamplighter, 1, 8);
    edge.Own(Abilities::overWater);
    edge.hero.transform.SetPosition(BoardBuilder::CellToWorld({8, 10}));
    Unit& monster = *EntityList::get_Instance().units.at(0);
    const Vec3 start = monster.transform.Position();
    SkillInfo(monster.type, "Leap(0.5_2)").Invoke(monster);
    edge.Run(0.6s);
    EXPECT_GT(monster.transform.Position().x, start.x + 5);
    EXPECT_EQ(GroundProbe::GroundKind(monster.transform.Position()), Ground::Free);
}

TEST(HeroFooting, AHeroLandsWhereAllOfHimFindsRoom) {
    Edge edge(HeroId::Squire, 1, 8);
    edge.Root();
    const auto canStand = [](float row, float column) {
        return HeroFooting::CanStandAt({BoardBuilder::cellSize * (column - 5), 0, BoardBuilder::cellDepth * row});
    };
    EXPECT_FALSE(canStand(4, 2)) << "a pit";
    EXPECT_FALSE(canStand(4, 3.55f)) << "its edge";
    EXPECT_TRUE(canStand(4, 4)) << "beside it";
    EXPECT_FALSE(canStand(8, 9)) << "water";
    EXPECT_FALSE(canStand(-1, 2)) << "off the board";
    edge.Own(Abilities::overWater);
    EXPECT_TRUE(canStand(4, 2));
    EXPECT_TRUE(canStand(8, 9));
}
