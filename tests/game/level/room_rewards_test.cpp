#include "engine/base/assets.h"
#include "engine/picture/picture.h"
#include "engine/picture/room.h"
#include "game/combat/hero/ability_offers.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/level/level_drop_table.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"
#include "tests/game/win_room.h"
#include "tests/test_world.h"

namespace {
class RoomRewardsTest : public testing::Test {
protected:
    RoomRewardsTest() { world.Run(0.02s); }

    // Who comes when the hero has cleared this room with this share of his health.
    std::vector<RoomReward> Clear(int room, float health) {
        level.level = room - 1;
        level.NextRoom();
        Hero().hp = static_cast<int>(health * static_cast<float>(Hero().maxHp));
        Hero().stats.levelUpHeal = 0;
        WinRoom();
        return level.waiting;
    }
    TestWorld world{"scenes/run.json"};
    LevelController& level = LevelController::get_Instance();
};
using enum RoomReward;
using Guests = std::vector<RoomReward>;
}

TEST_F(RoomRewardsTest, WhoComesDependsOnTheRoomAndOnTheHero) {
    EXPECT_EQ(Clear(12, 0.2f), Guests{});  // a teapot is for those who know the game
    GameDataManager::get_Instance().startsByHero.Value()[2] = 4;
    GameDataManager::get_Instance().startsByHero.Save();
    EXPECT_EQ(Clear(10, 0.85f), Guests{Stranger});
    EXPECT_EQ(Clear(14, 0.2f), Guests{});  // too near to the stranger of room 15
    EXPECT_EQ(Clear(12, 0.2f), Guests{Teapot});
    EXPECT_EQ(Clear(13, 0.2f), Guests{});  // once in a run
    EXPECT_EQ(Clear(50, 0.85f), Guests{TreasureChest});

    ConfigTableLoader::GetBestProgress(GameMode::Adventure) = BestProgressRecord{1, 50};
    bool broughtCharms = false;
    for (int i = 0; i < 10 && !broughtCharms; ++i) broughtCharms = Clear(20, 0.5f) == Guests{Charms};
    EXPECT_TRUE(broughtCharms);
    for (int i = 0; i < 10; ++i) EXPECT_NE(Clear(20, 0.5f), Guests{Charms});
}

TEST_F(RoomRewardsTest, ARoomPaysOnce) {
    Clear(1, 1);
    const int coins = Hero().experience.runCoins;
    const float experience = Hero().experience.totalExp;
    EXPECT_GT(coins, 0);
    EXPECT_EQ(experience, 60);
    level.SpawnDrops(Hero().gameObject, {.count = 5, .waitForMagnet = false});  // a chest is opened
    level.OnRoomCleared();
    EXPECT_EQ(Hero().experience.runCoins, coins);
    EXPECT_EQ(Hero().experience.totalExp, experience);
    Clear(10, 1);
    EXPECT_EQ(Hero().experience.totalExp, 3 * experience);  // a boss counts twice
    const int before = Hero().experience.runCoins;
    Hero().stats.coinFactor = 10;
    Clear(1, 1);
    EXPECT_GE(Hero().experience.runCoins - before, 10 * 35);
}

TEST_F(RoomRewardsTest, ATouchIsEnoughAndTheOthersLeave) {
    level.level = 14;
    level.NextRoom();
    EXPECT_EQ(level.waiting, (Guests{Stranger, Charms}));
    world.Run(1s);
    level.eventId = 4;  // a side door
    Hero().transform.SetPosition(level.blockers.at(0)->transform.Position());
    world.Run(0.1s);
    EXPECT_EQ(level.met, Stranger);
    EXPECT_EQ(level.waiting, Guests{});

    // Until its panel closes, it also survives a restart.
    world.Restart();
    Service<Scene>().Load("scenes/run.json");
    world.Run(0.1s);
    LevelController& again = LevelController::get_Instance();
    EXPECT_EQ(again.level, 15);
    EXPECT_EQ(again.eventId, 4);
    EXPECT_TRUE(Service<Clock>().isPaused);
    world.Click(*Scene::Find("Accept")->Get<Button>());
    EXPECT_EQ(again.met, None);
    EXPECT_EQ(DataTable<RoomConfig>::Need(again.forcedNextRoom).kind, RoomKind::Reward);
    again.NextRoom();
    EXPECT_EQ(again.currentRoom->kind, RoomKind::Reward);
    WinRoom();
    EXPECT_TRUE(PlayerSkillSet::Has(103));  // the first one keeps survival
}

TEST_F(RoomRewardsTest, TheLastChestOpensAndWithItTheGate) {
    Clear(50, 1);
    Hero().experience.levelUpPending = false;  // no choice comes first
    const Ref<GameObject> chest = level.blockers.at(0);
    const auto room = BoardBuilder::get_Instance().gameObject.Get<Room>();
    world.Run(3s);
    EXPECT_EQ(room->gateOpen, 0);
    Hero().transform.SetPosition(chest->transform.Position());
    world.Run(0.5s);
    world.Click(*Scene::Find("Take")->Get<Button>());
    world.Run(1s);
    EXPECT_EQ(room->gateOpen, 1);
    EXPECT_EQ(chest->GetInChildren<Figure>()->pose, "open");
    EXPECT_EQ(level.met, None);  // though he still stands there
}

TEST_F(RoomRewardsTest, NobodyGetsThePactThatHurtsUnseen) {
    const auto pactsOf = [](int event) {
        return DataTable<RoomEntryRow>::Need(event).DrawSkills(2, SkillRow::Pact, 100);
    };
    constexpr int cards = 5, pact = 7;
    for (const int event : {cards, pact}) {
        EXPECT_FALSE(pactsOf(event).empty());
        EXPECT_EQ(std::ranges::count(pactsOf(event), Skills::painfulPower), 0);
    }
}

TEST_F(RoomRewardsTest, NothingIsPaidForInVain) {
    Service<Assets>().Add("tables/room_events.json", R"({
        "2": { "event": "HealthTrade", "abilities": "1|1;1|101;1|507;1|502;1|503;1|5021;1|5022;1|2",
               "skills": "1|105;1|101" } })");
    DataTable<RoomEntryRow>::Load("room_events");
    for (const int id : {502, 503, 5021, 5022}) GameDataManager::UnlockItem(id);
    const RoomEntryRow& row = DataTable<RoomEntryRow>::Need(2);
    Hero().SetHp(Hero().maxHp - 1);
    for (int i = 0; i < 20; ++i) {
        const std::vector<int> goods = row.DrawAbilities(HeroId::Jester, 9);
        const auto has = [&](int id) { return std::ranges::count(goods, id) > 0; };
        EXPECT_EQ(goods.size(), 4u);
        EXPECT_NE(has(5021), has(5022)) << "one excludes the other";
        EXPECT_FALSE(has(1) || has(101) || has(Abilities::healing)) << "they bring less health than they cost";
    }
    EXPECT_EQ(row.DrawAbilities(HeroId::Jester, 9, {Skills::encore}).size(), 2u) << "that skill brings two of them";
    EXPECT_EQ(row.DrawSkills(HeroId::Jester, SkillRow::Boon, 9), std::vector{101});
    Hero().SetHp(10);
    EXPECT_EQ(row.DrawAbilities(HeroId::Jester, 9).size(), 5u) << "a meal helps";
}

// An altar takes 72 of 360. A merchant takes 54, and 50 more beside something else.
TEST_F(RoomRewardsTest, WhoeverPaysWithHealthGetsMoreOfIt) {
    Hero().stats.maxHpBase = 360;
    const struct {
        const char* adds;
        int number;
        float share;
        bool isLoss;
    } cases[] = {{"maxHpFlat", 60, 0, true},     {"maxHpFlat", 100, 0, true},     {"maxHpFlat", 110, 0, false},
                 {"maxHpFactor", 0, 0.2f, true}, {"maxHpFactor", 0, 0.3f, false}, {"attackFlat", 8, 0, false}};
    for (const auto& each : cases) {
        AbilityRow card;
        card.adds = each.adds, card.intValue = each.number, card.value = each.share, card.hpFactor = 0.15f;
        EXPECT_EQ(IsSoldAtALoss(card), each.isLoss) << each.adds << ' ' << each.number + each.share;
    }
    const auto& roast = DataTable<SkillRow>::Need(117);
    EXPECT_TRUE(IsSoldAtALoss(roast));
    Hero().stats.maxHpBase = 500;
    EXPECT_FALSE(IsSoldAtALoss(roast));
}

// Their rows don't tell what they add, so whoever makes a new one for health names it in IsSoldAtALoss.
TEST_F(RoomRewardsTest, NoSkillCostsMoreHealthThanItBrings) {
    Hero().stats.maxHpBase = 360;
    for (const auto& [id, row] : DataTable<SkillRow>::get_Rows()) {
        if (row.kind != SkillRow::Boon) continue;
        const int before = Hero().stats.FullHealth();
        PlayerSkillSet::Add(id);
        ItemEffects::Rebuild();
        const int gain = Hero().stats.FullHealth() - before;
        const bool isLoss = gain > 0 && (gain <= 72 || gain < 360 * row.hpFactor + 50);
        EXPECT_EQ(IsSoldAtALoss(row), isLoss) << "skill " << id << " adds " << gain;
        PlayerSkillSet::Remove(id);
        ItemEffects::Rebuild();
    }
}

TEST_F(RoomRewardsTest, EventsDrawWhatIsLeft) {
    Service<Assets>().Add("tables/room_events.json", R"({
        "1": { "abilities": "1|2;1|3", "skills": "1|101;1|104", "tieredItems": "1|5",
               "dropKinds": [{ "kind": 1, "count": 3 }, { "kind": "Skill" }, { "kind": "Equipment" }] } })");
    DataTable<RoomEntryRow>::Load("room_events");
    const RoomEntryRow& row = DataTable<RoomEntryRow>::Need(1);
    std::vector<int> abilities = row.DrawAbilities(2, 3);
    EXPECT_EQ(abilities.back(), 1);  // fills the gap
    std::ranges::sort(abilities);
    EXPECT_EQ(abilities, (std::vector{1, 2, 3}));
    EXPECT_EQ(row.DrawSkills(2, 0, 5).size(), 2u);
    PlayerSkillSet::get_Instance().skills[101] = PlayerSkillSet::get_Instance().skills[104] = 1;
    EXPECT_EQ(row.DrawSkills(2, 0, 1).size(), 0u);
    for (const auto& [playerLevel, id] : {std::pair{25, 205}, {9, 5}}) {
        GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = playerLevel};
        EXPECT_EQ(row.DrawTieredItems(1), std::vector{id});
    }
    level.eventId = 1;
    const auto drops = LevelDropTable::BuildLevelDrops();
    ASSERT_EQ(drops.size(), 2u);
    EXPECT_EQ(drops[0].count, 3);
    EXPECT_EQ(drops[1].id, 5);
}
