/*
 * Sends agents over a board of free and blocked cells and checks where they are after a given
 * time. Walker makes an agent that reaches full speed at once, so places follow from 5 units a
 * second. Cells may be blocked or freed while agents are on their way, and they have to heed it.
 */
#include "engine/physics/navigation.h"
#include "tests/test_world.h"

#include <glm/geometric.hpp>

namespace {
// A board of 11 columns and 20 rows; the middle of its first cell is at (-5, 0, 0).
class NavigationTest : public testing::Test {
protected:
    NavigationTest() { board.Lay({.origin = {-5, 0, 0}, .columns = 11, .rows = 20}); }

    NavAgent& Walker(Vec3 place, Vec3 destination) {
        NavAgent& agent = world.Add<NavAgent>();
        agent.speed = 5;
        agent.acceleration = 10000;
        agent.transform.localPosition = place;
        agent.SetDestination(destination);
        return agent;
    }
    bool IsOnBoard(const NavAgent& agent) const { return board.IsFree(agent.transform.localPosition); }
    static bool IsAt(const NavAgent& agent, Vec3 place) {
        return glm::distance(agent.transform.localPosition, place) < 0.1f;
    }

    TestWorld world;
    // Declared after world, since it refers to the board among the services.
    NavBoard& board = Service<NavBoard>();
};
}

TEST_F(NavigationTest, WalksRoundObstaclesAndThroughFreedCells) {
    // Leaves the last column as the only gap in this row.
    for (int column = 0; column < 10; ++column) board.Block(column, 5);
    const Vec3 start{-5, 0, 0}, goal{-5, 0, 11};
    NavAgent& agent = Walker(start, goal);
    float farthest = -5;
    for (int step = 0; step < 300 && !IsAt(agent, goal); ++step) {
        world.Run(0.02s);
        ASSERT_TRUE(IsOnBoard(agent)) << "after step " << step;
        farthest = std::max(farthest, agent.transform.localPosition.x);
    }
    EXPECT_TRUE(IsAt(agent, goal));
    EXPECT_GT(farthest, 4);  // through the gap at the right

    agent.Warp(start);
    agent.SetDestination(goal);
    // By now it is heading for the gap. That way leads from x = -5 past 4 and back, over 18 units
    // or 3.6 s, so arriving within 3.5 s in all takes the freed cell.
    world.Run(0.5s);
    board.Block(0, 5, false);
    world.Run(3s);
    EXPECT_TRUE(IsAt(agent, goal));
}

TEST_F(NavigationTest, ObeysItsOrders) {
    NavAgent& agent = Walker({0, 0, 0}, {0, 0, 10});
    world.Run(1s);
    EXPECT_NEAR(agent.transform.localPosition.z, 5, 0.1f);
    agent.isStopped = true;
    world.Run(1s);
    EXPECT_NEAR(agent.transform.localPosition.z, 5, 0.1f);
    agent.isStopped = false;
    agent.stoppingDistance = 2;
    // The goal is at 10 and it stops 2 short of it, at 8.
    world.Run(2s);
    EXPECT_NEAR(agent.transform.localPosition.z, 8, 0.1f);
    agent.SetDestination({5, 0, 8});
    world.Run(0.5s);  // turns 60 of the 90 degrees
    // The x part of the forward vector is the sine of the turn, and sin 60 = sqrt(0.75).
    EXPECT_NEAR((agent.transform.localRotation * Vec3(0, 0, 1)).x, std::sqrt(0.75f), 0.03f);

    agent.Warp({50, 0, 0});
    EXPECT_FALSE(IsOnBoard(agent));
    agent.SetDestination({0, 0, 0});
    // 50 units at 5 a second take 10 s.
    world.Run(15s);
    EXPECT_TRUE(IsOnBoard(agent));
}

TEST_F(NavigationTest, GetsAsNearAsItCan) {
    // The eight cells round column 5, row 10, which itself stays free.
    for (const auto& [column, row] : {std::pair(4, 9), {5, 9}, {6, 9}, {4, 10}, {6, 10}, {4, 11}, {5, 11}, {6, 11}})
        board.Block(column, row);
    const NavAgent& agent = Walker({0, 0, 0}, {0, 0, 11.7f});  // walled in on all sides
    world.Run(5s);
    EXPECT_TRUE(IsOnBoard(agent));
    EXPECT_LT(glm::distance(agent.transform.localPosition, Vec3(0, 0, 11.7f)), 2);
}

TEST_F(NavigationTest, AgentsDoNotStandOnEachOther) {
    std::vector<NavAgent*> crowd;
    for (int i = 0; i < 24; ++i) crowd.push_back(&Walker({i % 8 - 4, 0, i / 8}, {0, 0, 15}));
    const NavAgent& standing = Walker({0, 0, 8}, {0, 0, 8});
    world.Run(8s);
    EXPECT_TRUE(IsAt(standing, {0, 0, 8}));
    // Only one can stand on the goal itself, so the others count as arrived within 5 units.
    for (const NavAgent* one : crowd) {
        EXPECT_LT(glm::distance(one->transform.localPosition, Vec3(0, 0, 15)), 5);
        for (const NavAgent* other : crowd) {
            const float distance = glm::distance(one->transform.localPosition, other->transform.localPosition);
            EXPECT_TRUE(one == other || distance > 0.7f) << distance;
        }
    }
}
