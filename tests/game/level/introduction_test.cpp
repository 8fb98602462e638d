#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/run_start.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/screens/battle_hud.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/abilities/sliding_choice_panel.h"
#include "game/ui/popups/run/run_result_panel.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

// Each hero is taught in rooms of his own, once, and behind them the chapter begins.

namespace {
class IntroductionTest : public testing::Test {
protected:
    void Begin(int hero, GameMode mode, int chapter = 1) {
        world.Root();
        GameDataManager::get_Instance().selection = hero;
        NoteRun({.mode = mode, .chapter = chapter});
        GameRoot::get_Instance().SwitchStage(chapter);
        Enter();
    }
    void Restart() {
        world.Restart();
        GameRoot::get_Instance().AskToResume();
        world.Click(*PanelManager::Top<MessagePopup>()->okButton);
        Enter();
    }
    void Enter() {
        world.Run(1.2s);
        const_cast<LevelRow&>(DataTable<LevelRow>::Need(1)).itemDropChance = 1;
        if (const auto elements = PanelManager::Top<SlidingChoicePanel>()) {
            world.Run(1s);
            elements->OnChoose(0, 0);
        }
    }
    void Clear() {
        world.Run(2s);  // until all monsters are there
        Level().ResetRoomObjects();
        world.Run(1.5s);
    }
    void Leave() {
        Hero().transform.SetPosition({0, 0, 41});
        world.Run(1.5s);
    }
    static LevelController& Level() { return LevelController::get_Instance(); }
    static std::vector<int> RoomsOf(int hero) { return DataTable<HeroRow>::Need(hero).introduction; }
    static std::size_t CountRareLoot() {
        const HeroExperience& counts = Hero().experience;
        return Hero().itemPickups.size() + Hero().equipmentPickups.size() + counts.kind6Drops + counts.kind7Drops;
    }

    TestWorld world{"scenes/stage.json"};
};
}

TEST_F(IntroductionTest, TeachesEveryHeroAndLeavesThePlayerHisCoins) {
    for (const GameMode mode : {GameMode::Adventure, GameMode::Endless})
        for (int hero = 1; hero <= heroCount; ++hero) {
            SCOPED_TRACE(fmt::format("hero {}, {}", hero, MemberName(mode)));
            TableRegistry<HeroRecord>::Get(hero)->sequenceActive = true;
            TableRegistry<HeroRecord>::Get(hero)->Save();
            const int chapter = mode == GameMode::Endless ? 1 : hero;
            Begin(hero, mode, chapter);
            const auto coins = GameDataManager::GetCoins();
            const std::vector<int> rooms = RoomsOf(hero);
            std::set<std::string> maps;
            for (const int room : rooms) {
                ASSERT_EQ(Level().roomId, room);
                maps.insert(Level().currentRoom->map);
                EXPECT_FALSE(world.The<BattleHud>().roomText->IsActive());
                EXPECT_TRUE(hero != HeroId::Stargazer || ItemEffects::get_Instance().ownedIds.size() == 1);
                for (const auto& each : EntityList::get_Instance().units)
                    EXPECT_EQ(each->maxHp, dynamic_cast<const Monster&>(*each).row->hp);
                const Ref<Graphic> words = Scene::Find("Words")->Get<Graphic>();
                EXPECT_TRUE(words->IsActive());
                Clear();
                EXPECT_EQ(words->color.alpha == 0, Level().currentRoom->HasFight()) << "they go with the last monster";
                if (room == rooms[1]) Restart();
                EXPECT_EQ(CountRareLoot(), 0u);
                if (room == rooms.back()) break;
                Leave();
            }
            const int found = Hero().experience.runCoins;
            Leave();
            EXPECT_GT(found, 50);
            EXPECT_EQ(GameDataManager::GetCoins(), coins + found);
            EXPECT_EQ(maps.size(), rooms.size());
            EXPECT_FALSE(maps.contains(Level().currentRoom->map)) << "the next board is new, too";
            EXPECT_EQ(Level().level, 0);
            EXPECT_EQ(Level().currentRoom->chapter, chapter);
            EXPECT_EQ(Level().mode, mode);
            EXPECT_EQ(GetRunPrice({.mode = GameMode::Endless}).count > 0, mode == GameMode::Endless);
            EXPECT_EQ(Hero().heroKind, hero);
            EXPECT_TRUE(world.The<BattleHud>().roomText->IsActive());
            Begin(hero, mode);
            EXPECT_FALSE(Level().isIntroduction) << "once is enough";
        }
}

TEST_F(IntroductionTest, LeavesTheFreeRunOfTheNextDayAloneWhenItEndsAfterMidnight) {
    for (const bool isLate : {true, false}) {
        TableRegistry<HeroRecord>::Get(HeroId::Jester)->sequenceActive = true;
        Begin(HeroId::Jester, GameMode::Endless);
        if (isLate) SkipTime(86400);
        for (std::size_t room = 0; room < RoomsOf(HeroId::Jester).size(); ++room) Clear(), Leave();
        ASSERT_FALSE(Level().isIntroduction);
        EXPECT_EQ(GetRunPrice({.mode = GameMode::Endless}).count == 0, isLate);
    }
}

TEST_F(IntroductionTest, ComesAgainAfterAFall) {
    Begin(HeroId::Jester, GameMode::Endless);
    Leave();
    Clear();
    Leave();
    const int found = Hero().experience.runCoins;
    EXPECT_GT(found, 0);
    GameRoot::get_Instance().revivesLeft = 0;
    Hero().Die();
    Hero().AfterDeath();
    world.Run(1s);
    EXPECT_EQ(GameDataManager::GetCoins(), found);
    EXPECT_FALSE(PanelManager::Top<RunResultPanel>()->isRecord);
    EXPECT_EQ(PanelManager::Top<RunResultPanel>()->room, 0) << "those that teach belong to no chapter";
    EXPECT_EQ(GetRunPrice({.mode = GameMode::Endless}).count, 0) << "the day's free run is still to come";
    Begin(HeroId::Jester, GameMode::Endless);
    EXPECT_EQ(Level().roomId, RoomsOf(HeroId::Jester)[0]);
}
