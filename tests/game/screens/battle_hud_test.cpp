#include "game/screens/battle_hud.h"
#include "engine/system/application.h"
#include "engine/ui/controls.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/buff_icon_view.h"
#include "game/ui/popups/rewards/item_tip.h"
#include "game/ui/popups/run/pause_panel.h"
#include "tests/test_world.h"

namespace {
class BattleHudTest : public testing::Test {
protected:
    BattleHudTest() { world.Run(0.1s); }
    std::string Experience() {
        EventBus::Send(Events::heroProgress);
        world.Run(1s);
        return fmt::format("{} {:.2f}", hud.levelText->text, hud.expBar->value);
    }

    TestWorld world{"scenes/room.json"};
    PlayerController& hero = world.The<PlayerController>();
    BattleHud& hud = *world.Spawn("prefabs/ui/battle_hud.json").Get<BattleHud>();
};
}

TEST_F(BattleHudTest, ShowsHowTheHeroIs) {
    hero.SetHp(42);
    LevelController::get_Instance().level = 6;
    world.Run(0.04s);
    EXPECT_EQ(hud.healthText->text, "42");
    EXPECT_EQ(hud.healthBar->max, hero.maxHp);
    EXPECT_EQ(hud.roomText->text, "Room 6");
}

TEST_F(BattleHudTest, CountsCoinsOneByOne) {
    hero.experience.runCoins = 50;
    world.Run(0.4s);
    EXPECT_EQ(hud.coinText->text, "20");
    world.Run(1s);
    EXPECT_EQ(hud.coinText->text, "50");
}

TEST_F(BattleHudTest, ShowsExperienceUpToTheHighestLevel) {
    HeroExperience& experience = hero.experience;
    experience.runLevel = 4, experience.exp = 30, experience.expNeeded = 120;
    EXPECT_EQ(Experience(), "Power 4 0.25");
    experience.runLevel = 11;
    EXPECT_EQ(Experience(), "Full power 0.00");
    LevelController::get_Instance().mode = GameMode::Endless;
    EXPECT_EQ(Experience(), "Power 11 0.25");
    experience.runLevel = 12, experience.exp = 60;
    EventBus::Send(Events::heroProgress);
    world.Run(0.04s);
    EXPECT_GT(hud.expBar->value, 0.25f) << "it fills up first";
    EXPECT_EQ(Experience(), "Power 12 0.50");
}

TEST_F(BattleHudTest, ShowsTheBossInsteadOfExperience) {
    hud.ShowBossBar(500);
    EXPECT_TRUE(hud.bossGroup->IsActive());
    EXPECT_FALSE(hud.expBar->IsActive());
    EXPECT_EQ(hud.bossBar->value, 0);
    world.Run(1s);
    EXPECT_EQ(hud.bossBar->value, 500);
    EXPECT_EQ(hud.bossTrailBar->value, 500);
    EXPECT_EQ(hud.bossGroup->transform.localPosition, hud.expBar->transform.localPosition);
    EventBus::Send(Events::bossHealth);  // there is none left
    EXPECT_FALSE(hud.bossGroup->IsActive());
    EXPECT_TRUE(hud.expBar->IsActive());
}

TEST_F(BattleHudTest, BossesOfHarderModesLookFiercer) {
    std::set<std::string> pictures;
    for (const GameMode mode : chapterModes) {
        LevelController::get_Instance().mode = mode;
        hud.ShowBossBar(500);
        world.Run(0.1s);
        pictures.insert(hud.bossGroup->Find("Skull/Icon")->Get<Image>()->sprite);
    }
    EXPECT_EQ(pictures.size(), 3u);
}

TEST_F(BattleHudTest, EscapePausesAndGoesOn) {
    world.Play("key Escape");
    EXPECT_TRUE(PanelManager::Top<PausePanel>());
    world.Play("key Escape");
    EXPECT_FALSE(PanelManager::Top());
    PanelManager::PushPanel(PanelId::Plain);
    world.Play("key Escape");  // is for nobody else
    EXPECT_TRUE(PanelManager::Top());
    PanelManager::PopPanel();
    LevelController::get_Instance().isLeaving = true;
    world.Play("key Escape");
    EXPECT_FALSE(PanelManager::Top());
}

TEST_F(BattleHudTest, PausesForWhoeverTurnsToAnotherWindow) {
    const auto turnAway = [&] {
        Service<Application>().SetFocused(false);
        Service<Application>().SetFocused(true);  // a minimised game sees both at once
        world.Run(0.04s);
    };
    bool& isLeaving = LevelController::get_Instance().isLeaving = true;
    turnAway();
    EXPECT_FALSE(PanelManager::Top());
    isLeaving = false;
    world.Run(0.04s);
    EXPECT_TRUE(PanelManager::Top<PausePanel>()) << "in the next room";
    turnAway();
    PanelManager::PopPanel();
    world.Run(0.04s);
    EXPECT_FALSE(PanelManager::Top());

    PanelManager::PushPanel(PanelId::Plain);
    Service<Application>().SetFocused(false);
    world.Run(0.04s);
    PanelManager::PopPanel();
    world.Run(0.04s);
    EXPECT_TRUE(PanelManager::Top<PausePanel>()) << "after a panel that closes by itself";
    Service<Application>().SetFocused(true);
    PanelManager::PopPanel();

    hero.Die();
    turnAway();
    world.Play("key Escape");
    EXPECT_FALSE(PanelManager::Top()) << "giving up would cost him what he has found";
}

TEST_F(BattleHudTest, NoticesComeOneAfterTheOther) {
    hud.QueueNotice("First", "");
    hud.QueueNotice("Second", "");
    LevelController::get_Instance().pendingJumpLevel = 25;
    hud.QueueNotice("One of many", "");
    for (const char* title : {"First", "Second"}) {
        world.Run(2s);
        EXPECT_EQ(hud.noticeTitle, title);
        EXPECT_EQ(hud.notice->transform.localPosition.x, 0);
        world.Run(2.12s);
    }
    EXPECT_FALSE(hud.notice->IsActive());
}

TEST_F(BattleHudTest, ShowsWhatIsAtWork) {
    const auto icons = [&] {
        world.Run(0.02s);
        std::set<float> places;
        for (const auto& each : hud.statuses->GetAllInChildren<BuffIconView>(false))
            places.insert(each->transform.localPosition.x);
        EXPECT_FALSE(places.contains(0)) << "it is cut by the window's edge";
        return places.size();
    };
    PlayerSkillSet::Add(103);
    ItemEffects::Apply(501);
    EXPECT_EQ(icons(), 2u);
    PlayerSkillSet::Add(105);  // does its work once and for all
    EXPECT_EQ(icons(), 2u);
    EXPECT_TRUE(hud.notice->IsActive());
    PlayerSkillSet::Consume(103);
    world.Run(0.5s);
    EXPECT_EQ(icons(), 1u);
    LevelController::get_Instance().offers = {101, 116};
    world.Run(0.02s);
    const auto& rules = hud.gameObject.Find("Modifiers")->Children();
    ASSERT_EQ(rules.size(), 2u);
    world.Click(*rules[1]->Get<Button>());
    ASSERT_TRUE(PanelManager::Top<ItemTip>()) << "each tells again what it does";
    EXPECT_EQ(PanelManager::Top<ItemTip>()->cell.about, ModifierCell(116).about);
}

TEST_F(BattleHudTest, IsDarkOnABrightFloor) {
    const auto& ground = hud.gameObject.Find("Health")->Get<Image>()->sprite;
    EXPECT_EQ(ground, "chip");
    GameRoot::get_Instance().levelObject =
        world.SpawnJson(R"({ "from": "prefabs/rooms/stockyard.json", "Room": { "theme": "playroom" } })")
            .Get<BoardBuilder>();
    world.Run(0.06s);
    EXPECT_EQ(ground, "chip_dark");
}
