#include "engine/base/assets.h"
#include "game/data/player/saved_data_manager.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/gifts.h"
#include "game/progress/heroes/hero_joins.h"
#include "game/progress/one_time_gifts.h"
#include "game/progress/reward_grant.h"
#include "tests/game/skip_time.h"
#include "tests/test_world.h"

// Each of them waits until it is taken, and comes once.
TEST(OneTimeGifts, AreForThoseWhoHadTheGameBefore) {
    TestWorld world;
    EXPECT_EQ(OneTimeGifts::Find(), OneTimeGifts::None);
    OneTimeGifts::OrderCompensation();
    EXPECT_EQ(OneTimeGifts::Take(OneTimeGifts::Sorry).at(0).count, 100);
    EXPECT_EQ(OneTimeGifts::Find(), OneTimeGifts::None);

    for (const char* key : {"gift_thanks_given", "gift_update_given"}) SaveStore::Delete(key);
    world.Restart();
    for (const auto gift : {OneTimeGifts::Thanks, OneTimeGifts::Update}) {
        world.Restart();
        ASSERT_EQ(OneTimeGifts::Find(), gift);
        EXPECT_EQ(OneTimeGifts::Take(gift).size(), 1);
        EXPECT_TRUE(OneTimeGifts::Take(gift).empty());
    }
    EXPECT_EQ(GameDataManager::GetGems(), 600);
}

TEST(OneTimeGifts, EpicGearIsForThoseWhoLackIt) {
    const struct {
        int level, pieces;  // of the player; epic ones of his tier that he has
        bool waits;
    } cases[] = {{15, 0, false}, {21, 0, true}, {21, 5, true}, {21, 6, false}};
    for (const auto& each : cases) {
        TestWorld world;
        NoticeRecord& notice = *TableRegistry<NoticeRecord>::Get("gear_gift");
        notice.state = NoticeRecord::New;  // the game is older than this gift
        notice.Save();
        GameDataManager::get_Instance().playerLevel = PlayerLevelState{.level = each.level};
        for (int type = 1; type <= each.pieces; ++type) GrantRewards({{{}, RewardKind::EquipmentCode, 230 + type, 1}});
        EXPECT_EQ(OneTimeGifts::Find() == OneTimeGifts::Gear, each.waits) << each.level << ' ' << each.pieces;
        EXPECT_EQ(OneTimeGifts::Take(OneTimeGifts::Gear).size(), each.waits ? 6 : 0);
        EXPECT_EQ(OneTimeGifts::Find(), OneTimeGifts::None);
    }
}

TEST(Gifts, WaitForTheProgramThatKnowsTheirRewards) {
    TestWorld world;
    const auto promise = [&](const std::string& rewards) {
        Service<Assets>().Add("tables/free_gifts.json", R"({ "100": { "rewards": )" + rewards + " } }");
        DataTable<FreeGiftRow>::Load("free_gifts");
    };
    for (const char* newer : {R"([{ "kind": "Gems", "count": 5 }, { "kind": "Newer", "id": 1, "count": 1 }])",
                              R"([{ "kind": "Item", "id": "Newer", "count": 1 }])", R"({ "newer": 1 })"}) {
        promise(newer);
        EXPECT_TRUE(ClaimFreeGift(100).empty()) << newer;
        EXPECT_FALSE(IsFreeGiftTaken(100)) << newer;
        EXPECT_NE(world.Log(), "");
    }
    promise(R"([{ "kind": "Gems", "count": 5 }])");
    EXPECT_EQ(ClaimFreeGift(100).size(), 1u);
    EXPECT_TRUE(ClaimFreeGift(100).empty());
}

TEST(HeroJoins, OneComesEachDay) {
    TestWorld world;
    world.Run(0.1s);  // until the time is known
    EXPECT_FALSE(HeroJoins::HasNews());
    GameDataManager::Count(GameDataManager::get_Instance().startsByHero, HeroId::Lamplighter);
    std::string told;
    for (int today = 0; today < 4; ++today) {
        for (const auto& [hero, day] : {std::pair(HeroId::Squire, 1), std::pair(HeroId::Smith, 2)}) {
            const auto wait = HeroJoins::DaysUntil(hero);  // as whoever would buy him is told
            EXPECT_EQ(wait.has_value(), today < day || (today == day && HeroJoins::ComesToday()));
            EXPECT_EQ(wait.value_or(day - today), day - today);
        }
        while (HeroJoins::HasNews()) {
            const int hero = HeroJoins::GetNext();
            told += fmt::format("{}:{}", today, hero) + (HeroJoins::Answer(hero) ? "! " : " ");
            EXPECT_FALSE(HeroJoins::Answer(hero));  // pressed twice
        }
        SkipTime(86400);
        world.Restart();
        world.Run(0.1s);
    }
    EXPECT_EQ(told, "0:1 1:1! 2:3! ");
    EXPECT_EQ(HeroJoins::GetNext(), 0);
}
