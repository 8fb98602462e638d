#include "game/level/run_record.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/prices.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/abilities/sliding_choice_panel.h"
#include "game/ui/popups/run/revive_panel.h"
#include "tests/game/win_room.h"
#include "tests/test_world.h"

namespace {
class RunRecordTest : public testing::Test {
protected:
    void Begin() { Service<Scene>().Load("scenes/run.json"), world.Run(0.1s); }
    void Restart() { world.Restart(), Begin(); }
    static LevelController& Level() { return LevelController::get_Instance(); }

    TestWorld world;
};
}

TEST_F(RunRecordTest, ARunGoesOnAfterARestart) {
    Begin();
    Level().runValue = -20;
    Level().offers = {101, 105};
    ItemEffects::get_Instance().ownedIds = {7};
    ItemEffects::get_Instance().counts[7] = {.count = 1, .floatAmount = 0.5f};
    PlayerSkillSet::get_Instance().skills[103] = 2;
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().gemsGained = 3;
    Hero().itemPickups = {4, 4};
    Hero().equipmentPickups = {{.type = 3, .quality = 2, .level = 10}};
    Hero().experience.runLevel = 5;
    Hero().experience.runCoins = 70;
    Hero().SetHp(33);
    world.Run(0.02s);
    const int room = Level().roomId;

    Restart();
    EXPECT_EQ(Level().roomId, room);
    EXPECT_EQ(EntityList::get_Instance().Find(), 0);  // it is cleared already
    EXPECT_EQ(Level().runValue, -20);
    EXPECT_EQ(Level().offers, (std::vector{101, 105}));
    EXPECT_EQ(ItemEffects::get_Instance().counts[7].floatAmount, 0.5f);
    EXPECT_TRUE(PlayerSkillSet::HasPositive(103));
    EXPECT_EQ(GameRoot::get_Instance().revivesLeft, 0);
    EXPECT_EQ(Hero().gemsGained, 3);
    EXPECT_EQ(Hero().itemPickups, (std::vector{4, 4}));
    EXPECT_EQ(Hero().equipmentPickups.at(0).level, 10);
    EXPECT_EQ(Hero().experience.runLevel, 5);
    EXPECT_EQ(Hero().experience.runCoins, 70);
    EXPECT_EQ(Hero().hp, 33);
}

TEST_F(RunRecordTest, WhatIsPaidForWaitsForItsFirstRoom) {
    GameRoot::get_Instance().mode = GameMode::Hard;
    GameRoot::get_Instance().SwitchStage(2);
    world.Run(0.3s);
    world.Restart();  // behind the loading panel
    GameRoot::get_Instance().AskToResume();
    world.Click(*PanelManager::Top<MessagePopup>()->okButton);
    world.Run(1s);
    EXPECT_EQ(Level().mode, GameMode::Hard);
    EXPECT_EQ(Level().chapterId, 2);
    EXPECT_EQ(Level().level, 0);
    EXPECT_EQ(Hero().hp, Hero().maxHp);
}

TEST_F(RunRecordTest, ANewRunHasNothingOfTheLast) {
    Begin();
    const int health = Hero().maxHp;
    Level().runValue = 50;
    Level().visitedRooms = {1, 2};
    ItemEffects::get_Instance().counts[7].count = 1;
    ItemEffects::get_Instance().maxHpFlat = 100;
    PlayerSkillSet::get_Instance().skills[103] = 2;
    Hero().RefreshHp();
    EXPECT_GT(Hero().maxHp, health);
    GameProgress::NewGame();
    Begin();
    EXPECT_EQ(Hero().maxHp, health);
    EXPECT_EQ(Hero().hp, health);
    EXPECT_FALSE(ItemEffects::HasItem(7));
    EXPECT_FALSE(PlayerSkillSet::Has(103));
}

// Whom the player has selected plays; but a run that goes on has its own hero.
TEST_F(RunRecordTest, TheSelectedHeroPlays) {
    for (int hero = 1; hero <= heroCount; ++hero) {
        GameDataManager::get_Instance().selection = hero;
        GameProgress::NewGame();
        Begin();
        EXPECT_EQ(Hero().heroKind, hero);
        GameDataManager::get_Instance().selection = 1 + hero % heroCount;
        Restart();
        EXPECT_EQ(Hero().heroKind, hero);
    }
}

TEST_F(RunRecordTest, ChoicesThatARestartInterruptsComeBack) {
    GameDataManager::get_Instance().selection = HeroId::Stargazer;
    GameDataManager::SetFlag(Opened::StartAbility);
    Begin();
    for (int start = 0; start < 2; ++start, Restart()) {
        world.Run(1s);
        ASSERT_TRUE(PanelManager::Top<SlidingChoicePanel>()) << start << ": his sign comes before any ability";
    }
    Hero().experience.pickedLevel = 1;
    world.Run(1s);
    PanelManager::Top<SlidingChoicePanel>()->OnChoose(0, 0);
    PlayerSkillSet::Add(Skills::earlyStars);  // with it, others would be offered
    Level().skillChoices = 2;
    world.Run(0.02s);
    Restart();
    world.Run(1s);
    EXPECT_TRUE(PanelManager::Top<SkillChoicePanel>());
    BasePanel::CloseTop();
    EXPECT_FALSE(PanelManager::Top());  // he has his element
}

TEST_F(RunRecordTest, AFightThatWasNotWonBeginsAgain) {
    Begin();
    Level().NextRoom();
    ASSERT_GT(EntityList::get_Instance().Find(), 0);
    Level().equipDropCount = 2;  // lies on the floor
    Level().SpawnDrops(Hero().gameObject, {.kind = DropKind::Die});
    Hero().experience.killCount = 9;
    Hero().SetHp(15);
    world.Run(0.1s);
    const int level = Level().level, room = Level().roomId;
    Restart();
    EXPECT_EQ(Level().level, level - 1);
    EXPECT_EQ(Level().forcedNextRoom, room);  // it is drawn once
    EXPECT_EQ(EntityList::get_Instance().Find(), 0);
    EXPECT_EQ(Level().equipDropCount, 0);
    EXPECT_EQ(Hero().experience.kind6Drops, 0);
    EXPECT_EQ(Hero().experience.killCount, 0);
    EXPECT_EQ(Hero().hp, 15);
}

TEST_F(RunRecordTest, WhoHasFallenMayGetUpOnceAlsoAfterARestart) {
    Begin();
    GameDataManager::get_Instance().startsByHero.Value()[2] = 6;
    GameDataManager::get_Instance().startsByHero.Save();
    GameDataManager::AddGems(30, false);
    Level().NextRoom();
    const auto fall = [this] {
        Hero().Die();
        world.Run(3s);
    };
    fall();
    for (const bool hasVideo : {true, false}) {
        ASSERT_TRUE(PanelManager::Top<RevivePanel>());
        Hero().experience.reviveVideo = hasVideo ? HeroGains::VideoOffer::Yes : HeroGains::VideoOffer::No;
        world.Run(0.02s);
        world.Restart();
        Service<Scene>().Load("scenes/home.json");
        world.Run(6s);
        ASSERT_TRUE(PanelManager::Top<RevivePanel>());
        EXPECT_EQ(PanelManager::Top<RevivePanel>()->hasVideo, hasVideo) << "it is drawn once";
    }
    PanelManager::Top<RevivePanel>()->OnReviveClicked();
    EXPECT_FALSE(Hero().dead);
    EXPECT_EQ(Hero().hp, Hero().maxHp);
    Hero().Die();
    world.Run(0.02s);
    world.Restart();
    EXPECT_FALSE(GameProgress::GetFlag());
}

TEST_F(RunRecordTest, ARestartMakesNoRevivalCheaper) {
    Begin();
    Level().mode = GameMode::Endless;
    Level().SetLevelAndRoll(50);
    Level().NextRoom();
    Hero().Die();
    world.Run(3s);
    ASSERT_TRUE(PanelManager::Top<RevivePanel>());
    const int price = PanelManager::Top<RevivePanel>()->price.count;
    EXPECT_EQ(price, GetPrice(Prices::endlessRevival, 50));
    EXPECT_GT(price, GetPrice(Prices::endlessRevival, 49));
    Restart();
    world.Run(6s);
    ASSERT_TRUE(PanelManager::Top<RevivePanel>());
    EXPECT_EQ(PanelManager::Top<RevivePanel>()->price.count, price);
}

TEST_F(RunRecordTest, ARestartSpendsNothingOfATimedSkill) {
    constexpr int timed = 2001;
    Begin();
    Level().mode = GameMode::Endless;
    PlayerSkillSet::Add(timed);
    Level().NextRoom();
    world.Run(0.02s);
    const int roomsLeft = PlayerSkillSet::get_Instance().skills[timed];
    EXPECT_EQ(roomsLeft, DataTable<SkillRow>::Need(timed).duration - 1);
    Restart();
    Level().NextRoom();
    EXPECT_EQ(PlayerSkillSet::get_Instance().skills[timed], roomsLeft);
}

// What lies about when the last monster falls is the hero's already.
TEST_F(RunRecordTest, NothingThatWaitsInARoomIsLost) {
    Begin();
    Level().NextRoom();
    Level().waiting = {};
    Hero().SetHp(100);
    Level().SpawnDrops(Hero().gameObject, {.kind = DropKind::Item, .count = 2});
    Level().SpawnDrops(Hero().gameObject, {.kind = DropKind::Equipment});
    Level().SpawnDrops(Hero().gameObject, {.kind = DropKind::Health, .value = 40});
    WinRoom();
    Level().SpawnRoomReward(RoomReward::Stranger);
    const int coins = Hero().experience.runCoins;
    EXPECT_GT(coins, 0);
    world.Run(0.02s);

    Restart();
    EXPECT_EQ(Level().level, 1);
    EXPECT_EQ(Hero().experience.runCoins, coins);
    EXPECT_EQ(Hero().itemPickups.size(), 2u);
    EXPECT_EQ(Hero().equipmentPickups.size(), 1u);
    EXPECT_GE(Hero().hp, 140);
    EXPECT_EQ(Level().waiting, std::vector{RoomReward::Stranger});
    EXPECT_EQ(Level().blockers.size(), 1u);
}
