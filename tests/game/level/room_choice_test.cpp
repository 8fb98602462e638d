#include "engine/base/assets.h"
#include "engine/picture/room.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/units/entity_list.h"
#include "game/level/level_exit_trigger.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/run_abilities_panel.h"
#include "tests/test_world.h"

namespace {
class RoomChoiceTest : public testing::Test {
protected:
    RoomChoiceTest() { world.Run(0.02s); }
    const RoomConfig& Enter(int room) {
        level.level = room - 1;
        level.NextRoom();
        return *level.currentRoom;
    }
    TestWorld world{"scenes/run.json"};
    LevelController& level = LevelController::get_Instance();
};
}

TEST_F(RoomChoiceTest, AChapterHasItsRoomsInOrderAndNoneTwice) {
    std::set<int> rooms, bosses;
    std::string before;
    for (int room = 0; room <= 50; ++room) {
        const RoomConfig& now = Enter(room);
        EXPECT_NE(now.map, std::exchange(before, now.map)) << room;
        const RoomKind due = room == 0        ? RoomKind::Start
                             : room % 10 == 5 ? RoomKind::Special
                             : room % 10 == 0 ? RoomKind::Boss
                                              : RoomKind::Fight;
        EXPECT_EQ(now.kind, due) << room;
        EXPECT_EQ(level.IsLastRoom(), room == 50);
        EXPECT_TRUE(rooms.insert(now.id).second || now.kind != RoomKind::Fight) << room;
        if (now.kind != RoomKind::Boss) continue;
        const auto& boss = dynamic_cast<const Monster&>(*EntityList::get_Instance().units.at(0));
        EXPECT_TRUE(bosses.insert(boss.row->groupId).second) << room;
    }
}

TEST_F(RoomChoiceTest, ARoomThatIsGoneBarsNobodysWay) {
    level.forcedNextRoom = 99999;  // as the run was saved, before an update
    EXPECT_EQ(Enter(12).kind, RoomKind::Fight);
}

TEST_F(RoomChoiceTest, WhoIsNearlyBeatenGetsEasierRoomsInTheFirstChapter) {
    const struct {
        int room;
        float health;
        int tier;
    } cases[] = {{11, 1, 2},     {13, 0.6f, 1}, {18, 0.3f, 1}, {21, 1, 2},
                 {28, 0.31f, 2}, {31, 1, 3},    {41, 1, 3},    {48, 0.3f, 2}};
    for (const auto& each : cases) {
        Hero().SetHp(static_cast<int>(each.health * Hero().maxHp));
        const RoomConfig& room = Enter(each.room);
        EXPECT_EQ(level.difficultyTier, each.tier) << each.room;
        EXPECT_TRUE(room.tier == 0 || room.tier == each.tier) << each.room;
    }
}

TEST_F(RoomChoiceTest, EndlessPlayGoesThroughAllChapters) {
    GameRoot::get_Instance().mode = GameMode::Endless;
    level.StartLevel(3);
    EXPECT_EQ(level.chapterId, 1);
    const struct {
        int room, chapter;
        RoomKind kind;
    } cases[] = {{1, 1, RoomKind::Fight},  {5, 1, RoomKind::Fight}, {20, 1, RoomKind::Boss},
                 {21, 2, RoomKind::Fight}, {50, 2, RoomKind::Boss}, {121, 7, RoomKind::Fight}};
    for (const auto& each : cases) {
        const RoomConfig& room = Enter(each.room);
        EXPECT_EQ(room.kind, each.kind) << each.room;
        EXPECT_TRUE(each.room % 20 != 1 || level.chapterId == each.chapter) << each.room;
    }
    for (int room = 141; room < 400; room += 20) {
        const int before = level.chapterId;
        Enter(room);
        EXPECT_NE(level.chapterId, before) << room;
    }
    world.Run(0.5s);
    EXPECT_TRUE(PanelManager::Top<RunAbilitiesPanel>());  // tells the new house rules
    level.SetLevelAndRoll(41);
    level.NextRoom();
    EXPECT_EQ(level.level, 41);
    EXPECT_EQ(level.chapterId, 3);
    EXPECT_EQ(level.offers.size(), 3u);  // those of room 381
}

TEST_F(RoomChoiceTest, HarderModesBringStrongerMonstersAndHouseRules) {
    for (const auto& [mode, offers, step] : {std::tuple{GameMode::Hard, 1u, 3}, {GameMode::Heroic, 2u, 6}}) {
        GameRoot::get_Instance().mode = mode;
        level.offers.clear(), level.offerLevel = -1, level.level = -1;
        level.StartLevel(1);
        EXPECT_EQ(level.offers.size(), offers);
        Enter(1);
        EXPECT_EQ(dynamic_cast<const Monster&>(*EntityList::get_Instance().units.at(0)).row->id / 1000, step);
    }
}

TEST_F(RoomChoiceTest, AHeroIsLearntWithEasyCompanyInEveryMode) {
    GameRoot::get_Instance().mode = GameMode::Heroic;
    level.isIntroduction = true, level.level = -1;
    level.StartLevel(7);
    EXPECT_TRUE(level.offers.empty());
    while (!level.currentRoom->HasFight()) level.NextRoom();
    EXPECT_LT(dynamic_cast<const Monster&>(*EntityList::get_Instance().units.at(0)).row->id, 1000);
}

TEST_F(RoomChoiceTest, TheChapterHasItsTheme) {
    level.chapterId = 3;
    Enter(1);
    EXPECT_EQ(GameRoot::get_Instance().levelObject->gameObject.Get<Room>()->theme, "marsh");
}

TEST_F(RoomChoiceTest, WhatIsBehindTheGateCanBePhotographedBefore) {
    const auto here = [] { return GameRoot::get_Instance().levelObject->gameObject.Get<Room>(); };
    for (const GameMode mode : {GameMode::Adventure, GameMode::Endless}) {
        GameRoot::get_Instance().mode = mode;
        level.level = -1;
        level.StartLevel(1);
        Enter(mode == GameMode::Endless ? 130 : 1);  // where all chapters have been seen
        for (int room = 0; room < 40; ++room) {
            Hero().SetHp(room % 2 == 0 ? Hero().maxHp : 1);  // changes what is suitable for him
            level.LookAhead();
            const std::optional<RoomLook> next = here()->next;
            level.NextRoom();
            ASSERT_EQ(next, std::optional<RoomLook>(*here())) << room;
        }
    }
}

// A designer's table may lack rooms. Then the best of the others comes.
TEST_F(RoomChoiceTest, OffersWhatThereIs) {
    Service<Assets>().Add("tables/rooms.json", R"({
        "1": { "levelRange": [1, 3], "bossGroups": [[1, 1, 1]] },
        "2": { "levelRange": [2, 3], "tier": 3, "bossGroups": [[1, 1, 1]] } })");
    DataTable<RoomConfig>::Load("rooms");
    EXPECT_EQ(Enter(1).id, 1);
    EXPECT_EQ(Enter(2).id, 1);  // again, since the other one has the wrong tier
    EXPECT_EQ(world.Log(), "");
    EXPECT_EQ(Enter(9).id, 1);
    EXPECT_EQ(world.Log(), "tables/rooms.json has no room 9 for chapter 1 in mode Adventure\n");
}

TEST(LevelStages, GrowByFiveRooms) {
    for (const auto& [room, stage] : {std::pair{0, 1}, {20, 1}, {21, 2}, {45, 2}, {46, 3}})
        EXPECT_EQ(LevelController::StageOfLevel(room), stage) << room;
}

// What a room needed is gone with it, or is used again.
TEST_F(RoomChoiceTest, ALongRunLeavesNothingBehind) {
    const auto count = [&] { return world.Root().GetAllInChildren<Component>().size(); };
    const auto play = [&](int rooms) {
        for (int i = 0; i < rooms; ++i) {
            LevelExitTrigger::LeaveRoom();
            world.Run(1.4s);
        }
        Enter(5);
        return count();
    };
    GameRoot::get_Instance().mode = GameMode::Endless;
    level.StartLevel(1);
    const std::size_t before = play(60);
    EXPECT_LT(play(60), before * 1.3);  // the rooms differ
}
