#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/progress/game_data_manager.h"
#include "game/run/level_controller.h"
#include "game/services/ads/remote_config.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/run_abilities_panel.h"
#include "game/ui/popups/abilities/skill_choice_panel.h"
#include "game/ui/popups/abilities/skill_gained_panel.h"
#include "game/ui/popups/rewards/reward_cells.h"
#include "game/ui/popups/run/room_reward_panel.h"
#include "game/ui/popups/run/skill_offer_panel.h"
#include "tests/test_world.h"

namespace {
class AbilityPanels : public testing::Test {
protected:
    AbilityPanels() { Begin(); }
    void Begin() { Service<Scene>().Load("scenes/run.json"), world.Run(0.5s); }
    void GainLevels(int count) {
        for (int i = 0; i < count; ++i) Hero().experience.AddExperience(1, Hero().experience.expNeeded);
        world.Run(2s);
    }
    static Ref<SkillChoicePanel> Choice() {
        const auto panel = Scene::Find<SkillChoicePanel>();
        return panel && panel->IsActive() ? panel : nullptr;
    }
    void Choose(int card) {
        world.Run(3s);  // until all have landed
        world.Click(*Choice()->content->Find("Cards")->Children()[card]->Get<Button>());
        world.Run(0.5s);
    }

    TestWorld world;
};
}

TEST_F(AbilityPanels, EachLevelBringsAChoice) {
    GainLevels(2);
    ASSERT_TRUE(Choice());
    EXPECT_TRUE(Service<Clock>().isPaused);
    EXPECT_EQ(Choice()->cards.size(), 3u);
    Choose(0);
    ASSERT_TRUE(Choice());  // there were two levels
    EXPECT_EQ(Choice()->nextLevel, 3);
    Choose(2);
    EXPECT_FALSE(Choice());
    EXPECT_FALSE(Service<Clock>().isPaused);
    EXPECT_EQ(Hero().experience.pickedLevel, 3);
}

TEST_F(AbilityPanels, ARunMayBeginWithAChoice) {
    GameDataManager::SetFlag(Opened::StartAbility);
    GameProgress::NewGame();
    Begin();
    world.Run(1s);
    ASSERT_TRUE(Choice());
    EXPECT_EQ(Choice()->occasion, SkillChoicePanel::Occasion::RunStart);
    world.Restart();  // it is not lost
    Begin();
    Choose(0);
    EXPECT_FALSE(Choice());
    EXPECT_EQ(ItemEffects::get_Instance().ownedIds.size(), 1u);
}

TEST_F(AbilityPanels, WhatWasBoughtForGoodComesAlong) {
    GameDataManager::get_Instance().claimedIds = {102, 1002, 1005};  // 1005 is the jester's
    GameProgress::NewGame();
    Begin();
    EXPECT_TRUE(PlayerSkillSet::Has(1002));
    EXPECT_FALSE(PlayerSkillSet::Has(1005));
    GainLevels(1);
    ASSERT_TRUE(Choice());
    EXPECT_EQ(Choice()->cards.size(), 4u);
}

TEST_F(AbilityPanels, SkillsAreHisBeforeTheyAreShown) {
    auto& panel = PanelManager::PushPanel<SkillGainedPanel>(PanelId::SkillGained);
    panel.Show({SkillGainedPanel::Gain(107), SkillGainedPanel::Gain(120)});
    EXPECT_TRUE(PlayerSkillSet::Has(107));
    EXPECT_TRUE(PlayerSkillSet::HasPositive(120));
    panel.Continue();
    panel.Continue();
    ASSERT_TRUE(Choice());  // for the blank card, which is there until then
    EXPECT_TRUE(PlayerSkillSet::HasPositive(120));
    Choose(0);
    EXPECT_FALSE(PlayerSkillSet::HasPositive(120));
    EXPECT_EQ(Hero().experience.pickedLevel, 1);
    EXPECT_FALSE(Choice());
}

TEST_F(AbilityPanels, EachPactHealsAndBringsASkill) {
    RemoteConfig::Get(1)->mode = 0;  // no videos, so it costs gems
    GameDataManager::AddGems(100, false);
    LevelController::get_Instance().eventId = 7;
    for (const std::size_t signedBefore : {0, 1}) {
        Hero().SetHp(100);
        PanelManager::PushPanel<SkillOfferPanel>(PanelId::SkillOffer).Claim();
        EXPECT_GT(Hero().hp, 100);
        EXPECT_EQ(PlayerSkillSet::get_Instance().skills.Count(), signedBefore + 1);
        EXPECT_TRUE(PlayerSkillSet::Has(501)) << "the first one ever";
        PanelManager::PopAll();
    }
}

// With "Good appetite", a meal brings more than a share of his health.
TEST_F(AbilityPanels, WhatHealingBringsStandsThereBefore) {
    ItemEffects::Apply(4);
    const auto gain = [](const std::function<void()>& heal) {
        Hero().SetHp(100);
        heal();
        return Hero().hp - 100;
    };
    const std::string supper = AbilityCell(Abilities::healing).about;
    const int served = gain([] { ItemEffects::Apply(Abilities::healing); });
    EXPECT_EQ(supper, fmt::format("Restores {} health", served));

    LevelController::get_Instance().met = RoomReward::Teapot;
    const int cup = PanelManager::PushPanel<RoomRewardPanel>(PanelId::RoomReward).health;
    const LevelDrop tea = LevelController::get_Instance().goods.at(0);
    EXPECT_EQ(cup, gain([&] { ItemEffects::Apply(tea.id, tea.amount); }));
    PanelManager::PopAll();
    LevelController::get_Instance().goods.clear();

    RemoteConfig::Get(1)->mode = 0;  // no videos, so it costs gems
    GameDataManager::AddGems(100, false);
    LevelController::get_Instance().eventId = 7;
    Hero().SetHp(100);
    auto& pact = PanelManager::PushPanel<SkillOfferPanel>(PanelId::SkillOffer);
    const int promised = pact.health;
    EXPECT_EQ(promised, gain([&] { pact.Claim(); }));
    PanelManager::PopAll();
    Hero().SetHp(Hero().maxHp);
    EXPECT_EQ(PanelManager::PushPanel<SkillOfferPanel>(PanelId::SkillOffer).health, 0) << "he is well";
}

TEST_F(AbilityPanels, RentedSkillsSayHowLongTheyLast) {
    constexpr int ladder = 2001;
    LevelController& run = LevelController::get_Instance();
    run.roomFinished = true;
    EXPECT_EQ(SkillCell(ladder).about, "For 20 rooms, you walk over obstacles");
    PlayerSkillSet::Add(ladder);
    EXPECT_EQ(OwnedSkillCell(ladder).about, SkillCell(ladder).about);
    for (int i = 0; i < 20; ++i) PlayerSkillSet::TickTimedSkills();
    run.roomFinished = false;  // he fights in the last of them
    EXPECT_EQ(OwnedSkillCell(ladder).about, "For one room, you walk over obstacles");
}

// Late in endless play the cards run out. Then a level only heals, and asks nothing.
TEST_F(AbilityPanels, NoChoiceIsEverEmpty) {
    LevelController::get_Instance().mode = GameMode::Endless;
    int choices = 0;
    for (GainLevels(1); Choice() && choices < 200; ++choices) {
        ASSERT_FALSE(Choice()->cards.empty()) << choices;
        Choose(0);
        GainLevels(1);
    }
    EXPECT_GT(choices, 30);
    EXPECT_LT(choices, 200);
    EXPECT_FALSE(Service<Clock>().isPaused);
    EXPECT_EQ(Hero().experience.pickedLevel, Hero().experience.runLevel);
    Hero().SetHp(10);
    GainLevels(1);
    EXPECT_FALSE(Choice());
    EXPECT_GE(Hero().hp, 10 + RoundToInt(0.4 * Hero().stats.maxHpBase));
}

TEST_F(AbilityPanels, AChoiceWaitsThroughARestartWithTheSameCards) {
    GameDataManager::AddGems(10, false);
    GainLevels(1);
    ASSERT_TRUE(Choice());
    const auto names = [] {
        std::string all;
        for (const RewardCell& each : Choice()->cards) all += each.name + ' ';
        return all;
    };
    const auto restart = [&] {
        world.Run(0.02s);
        world.Restart();
        Service<Random>() = Random(7);
        Begin();
    };
    const std::string first = names();
    restart();
    EXPECT_EQ(names(), first);
    RemoteConfig::Get(1)->mode = 0;  // no videos, so it costs gems
    Choice()->OnRedrawClick();
    const std::string redrawn = names();
    EXPECT_NE(redrawn, first);
    EXPECT_EQ(GameDataManager::GetGems(), 0);
    restart();
    EXPECT_EQ(names(), redrawn);
    Choose(1);
    EXPECT_FALSE(Choice());
    restart();
    EXPECT_FALSE(Choice());
}
