#include "engine/picture/room.h"
#include "engine/base/assets.h"
#include "engine/motion/animator.h"
#include "engine/physics/navigation.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/shots/projectile_base.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/entity_list.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/object_pool.h"
#include "game/level/drop_pickup.h"
#include "game/level/names.h"
#include "game/progress/heroes/abilities.h"
#include "game/run/board_builder.h"
#include "game/run/ground_probe.h"
#include "game/run/level_controller.h"
#include "tests/game/win_room.h"
#include "tests/test_world.h"

#include <filesystem>
#include <set>
#include <sstream>

namespace {
// The first fight of a run.
class RoomTest : public testing::Test {
protected:
    RoomTest() { world.Run(0.1s); }

    TestWorld world{"scenes/run.json"};
    LevelController& level = LevelController::get_Instance();
    BoardBuilder& board = (world.Run(0.02s), level.NextRoom(), BoardBuilder::get_Instance());
};
}

TEST_F(RoomTest, ItsMapDecidesWhereOneCanWalk) {
    ASSERT_EQ(board.rows, 17);
    for (int row = 0; row < board.rows; ++row)
        for (int column = 0; column < BoardBuilder::columns; ++column) {
            const char sign = board.map[board.rows - 1 - row][column];
            const bool isFree = std::string(".=123456789").find(sign) != std::string::npos;
            const Vec3 place = BoardBuilder::CellToWorld({row, column});
            EXPECT_EQ(BoardBuilder::IsBlockedAt({row, column}), !isFree) << row << ' ' << column;
            EXPECT_EQ(Service<NavBoard>().IsFree(place), isFree) << row << ' ' << column;
        }
    EXPECT_EQ(BoardBuilder::CellToWorld({16, 10}), Vec3(10, 0, 37.44f));
}

TEST_F(RoomTest, ItsThemeDecidesWhatStandsThereAndWhatIsInTheAir) {
    GameObject& ember = world.SpawnJson(R"({ "from": "prefabs/rooms/stockyard.json", "Room": { "theme": "ember" } })");
    ember.Get<BoardBuilder>()->Setup(*level.currentRoom, false);
    std::set<std::string> figures;
    for (const auto& each : ember.GetAllInChildren<Figure>()) figures.insert(each->recipe);
    EXPECT_TRUE(figures.contains("column") && !figures.contains("pine"));  // on the meadow it is the other way
    EXPECT_TRUE(ember.Find("sparks"));
}

TEST_F(RoomTest, WallsKeepTheHeroInUntilItIsCleared) {
    const auto run = [&](Vec3 velocity) {
        Hero().transform.SetPosition({0, 0, 36});
        for (int i = 0; i < 50; ++i) {
            Hero().rigidbody->velocity = velocity;
            world.Run(0.02s);
        }
        return Hero().transform.Position();
    };
    EXPECT_LT(run({0, 0, 10}).z, 38);
    EXPECT_LT(run({0, 0, 50}).z, 39) << "a blow may throw him at the gate";
    EXPECT_LT(run({20, 0, 0}).x, 11);
    EXPECT_EQ(level.level, 1);
    Hero().experience.levelCap = 0;  // nothing to choose in between
    level.SpawnDrops(Hero().gameObject, {.count = 3});
    WinRoom();
    world.Run(1.5s);
    EXPECT_EQ(board.gameObject.Get<Room>()->gateOpen, 1);
    run({0, 0, 10});
    world.Run(0.2s);
    EXPECT_EQ(level.level, 2);
}

TEST_F(RoomTest, TheGateLeadsToAnotherRoom) {
    const RoomConfig* first = level.currentRoom;
    board.OpenExit();
    Hero().transform.SetPosition({0, 0, 41});
    world.Run(1.5s);
    EXPECT_EQ(level.level, 2);
    EXPECT_NE(level.currentRoom, first);
    EXPECT_LT(Hero().transform.Position().z, 5);
    EXPECT_GT(EntityList::get_Instance().Find(), 0);
}

// One after the other, so that they do not act in step.
TEST_F(RoomTest, MonstersAppearOnceTheRoomIsSeen) {
    const auto& monsters = EntityList::get_Instance().units;
    std::vector<int> counts{0};
    for (int i = 0; i < 60; ++i) {
        const int count = std::ranges::count_if(monsters, [](const auto& each) { return each->gameObject.IsActive(); });
        if (count != counts.back()) counts.push_back(count);
        world.Run(0.02s);
    }
    EXPECT_EQ(counts, (std::vector{0, 1, 2, 3}));
}

TEST_F(RoomTest, WhateverHurtsTheHeroEndsWithTheLastMonster) {
    const Ref<Unit> monster = EntityList::get_Instance().units[0];
    const auto puddle = ObjectPool::Spawn("fire puddle", PooledEffectGroup::get_Instance().effectHolder);
    puddle->Get<DamageZone>()->SetDamageInfo({.amount = 5, .source = monster});
    const auto shot = Fire("seed", {.place = {0, 1, 30}, .damage = {.amount = 5, .source = monster}});
    Hero().ApplyStatusHits({StatusId::Burn, StatusId::Poison});
    world.Run(0.1s);
    WinRoom();
    EXPECT_TRUE(Hero().statuses.empty());
    EXPECT_FALSE(puddle->IsActive() || shot->gameObject.IsActive());
    EXPECT_EQ(Hero().TakeHit({.amount = 5}), 0) << "the gate may lead over needles";
}

TEST_F(RoomTest, TheLastMonstersLootFliesToTheHero) {
    level.SpawnDrops(*EntityList::get_Instance().units[0]->gameObject.Parent(), {.count = 2});
    world.Run(2s);
    EXPECT_EQ(level.roomDrops.size(), 2u);  // they wait for the others
    level.SpawnDrops(Hero().gameObject, {.kind = DropKind::Health, .value = 5});
    WinRoom();
    world.Run(3s);
    EXPECT_EQ(level.roomDrops.size(), 0u);
    EXPECT_FALSE(world.Root().GetInChildren<DropPickup>()->gameObject.IsActive());
}

TEST_F(RoomTest, WhoLeavesAtOnceTakesTheLootAlong) {
    Hero().transform.SetPosition({0, 0, 36});
    level.SpawnDrops(Hero().gameObject, {.kind = DropKind::Item, .count = 3});
    WinRoom();
    while (board.gameObject.Get<Room>()->gateOpen == 0) world.Run(0.02s);
    Hero().transform.SetPosition({0, 0, 41});
    world.Run(1.5s);
    EXPECT_EQ(level.level, 2);
    EXPECT_EQ(Hero().itemPickups.size(), 3u);
}

TEST(Rooms, AllHavePointsForTheirMonsters) {
    TestWorld world;
    std::set<std::string> used;
    std::set<int> idle;  // chapters whose only traps are pits
    for (const auto& [id, chapter] : DataTable<LevelRow>::get_Rows()) idle.insert(id);
    for (const auto& [id, room] : DataTable<RoomConfig>::get_Rows()) {
        const GameObject& object = world.Spawn(fmt::format("prefabs/rooms/{}.json", room.map));
        const BoardBuilder& board = *object.Get<BoardBuilder>();
        for (const std::string& line : board.map)
            if (line.find_first_of("NWLT") != std::string::npos) idle.erase(room.chapter);
        if (room.bossGroups.empty()) continue;  // nobody waits there
        const std::string& points = board.layouts.at(room.layout - 1);
        EXPECT_EQ(points.size(), room.bossGroups.at(room.layout - 1).size()) << id;
        for (const int monster : room.bossGroups[room.layout - 1])
            EXPECT_TRUE(monster == 0 || DataTable<MonsterRow>::Get(monster)) << id << ": " << monster;
        used.insert(room.map);
    }
    EXPECT_GE(used.size(), 24u);
    const auto& softTraps = DataTable<AbilityRow>::Need(Abilities::softTraps).idleChapters;
    EXPECT_EQ(std::set(softTraps.begin(), softTraps.end()), idle) << "it is offered where it helps";
    for (const auto& [map, things] : LevelController::get_Instance().levelData)
        EXPECT_TRUE(std::filesystem::exists(fmt::format("assets/prefabs/rooms/{}.json", map))) << map;
}

// The way that walkers find: from where the hero starts to the gate, and to everybody who waits for him.
TEST(Rooms, AllCanBeWalked) {
    const auto getsTo = [](Vec3 place, Vec3 goal) {
        for (int corners = 0; corners < 50 && place != goal; ++corners) {
            place = Service<NavBoard>().NextCorner(place, goal, 1);
            if (!Service<NavBoard>().IsFree(place)) return false;
        }
        return place == goal;
    };
    RoomConfig cleared;
    cleared.kind = RoomKind::Start;
    for (const auto& file : std::filesystem::directory_iterator("assets/prefabs/rooms")) {
        TestWorld world("scenes/room.json");
        const auto board = world.Spawn("prefabs/rooms/" + file.path().filename().string()).Get<BoardBuilder>();
        if (!board || board->map.empty()) continue;  // what rooms are made of
        board->Setup(cleared, true);
        const Vec3 start = BoardBuilder::CellToWorld({1, BoardBuilder::columns / 2});
        EXPECT_TRUE(getsTo(start, board->RowPosition(1))) << file << ": the gate";
        for (const auto& points : board->spawnPointSets)
            for (const Vec3 point : points) EXPECT_TRUE(getsTo(start, point)) << file << ": " << point.x;
    }
}

TEST_F(RoomTest, BossesShowThemselvesBeforeTheyFight) {
    RoomConfig room;
    room.kind = RoomKind::Boss;
    room.bossGroups = {{101}};
    level.currentRoom = &room;
    level.SpawnRoomMonsters();
    const auto monsters = EntityList::get_Instance().units;
    auto& boss = static_cast<Monster&>(**std::ranges::find_if(monsters, &Unit::IsBoss, &Ref<Unit>::operator*));
    world.Run(0.5s);
    world.Sounds();
    EXPECT_FALSE(Scene::Find("Boss")->IsActive()) << "he is in the air";
    world.Run(0.5s);
    EXPECT_NE(world.Sounds().find("boss_warning"), std::string::npos);
    EXPECT_TRUE(Scene::Find("Boss")->IsActive());
    world.Run(0.9s);
    EXPECT_EQ(boss.animator->State(), "arrive");
    world.Run(0.2s);
    EXPECT_NE(boss.aiState->state, MonsterState::Idle);
    world.Sounds();
    boss.Die();
    world.Run(0.7s);
    EXPECT_EQ(world.Sounds().find("boss_warning"), std::string::npos) << "the floor shakes again, but he is gone";
    for (const auto& each : EntityList::get_Instance().units) each->gameObject.Destroy();
    world.Run(0.1s);
    EntityList::get_Instance().Find();
    EXPECT_FALSE(Scene::Find("Boss")->IsActive());
}

TEST_F(RoomTest, MusicFollowsItsThemeAndBossesHaveTheirOwn) {
    const auto music = [&] {  // that has begun since the last call
        std::string pieces;
        std::istringstream sounds(world.Sounds());
        for (std::string sound; sounds >> sound;)
            if (sound.starts_with("music/")) pieces += sound + ' ';
        return pieces;
    };
    const auto enter = [&](const char* room) {
        Service<Assets>().Add("tables/rooms.json", room);
        DataTable<RoomConfig>::Load("rooms");
        level.NextRoom();
        return music();
    };
    EXPECT_EQ(music(), "music/meadow ");
    EXPECT_EQ(enter(R"({ "1": { "kind": 0 } })"), "");  // it goes on from room to room
    EXPECT_EQ(enter(R"({ "1": { "kind": 3, "bossGroups": [[101]] } })"), "music/boss ");
    EXPECT_EQ(enter(R"({ "1": { "kind": 0 } })"), "music/meadow ");
}

// Shots, effects and numbers come and go by the hundred; after the first minute they are used again.
TEST_F(RoomTest, ALongFightNeedsNothingNew) {
    const auto fight = [&](int seconds) {
        const int before = world.Root().AddChild("probe").id;
        for (int i = 0; i < seconds; ++i) {
            Hero().SetHp(Hero().maxHp);
            for (const auto& each : EntityList::get_Instance().units) each->SetHp(each->maxHp = 100000);
            world.Run(1s);
        }
        return world.Root().AddChild("probe").id - before - 1;
    };
    EXPECT_GT(fight(60), 0);
    EXPECT_LT(fight(60), 10);  // a crowd larger than ever before may need one shot more
}
