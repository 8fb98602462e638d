#include "game/combat/hero/hero_shot.h"
#include "game/combat/hero/item_reel.h"
#include "game/core/object_pool.h"
#include "tests/game/combat/hero_world.h"

using Element = HeroElements::Element;

namespace {
// Hero 4 with elements of some level, and a monster 6 units ahead.
class HeroElementsTest : public testing::Test {
protected:
    HeroElementsTest() {
        hero.driver->SetEnabled(false);
        world.Run(0.2s);  // fresh monsters cannot be hurt
    }

    void Learn(Element element, EffectKind kind, int level, float value = 1) {
        hero.attacks.skillEffects[element] = {.kind = kind, .value = value, .level = level, .prefab = "star"};
    }
    std::vector<Ref<HeroShot>> Stars() { return world.Root().GetAllInChildren<HeroShot>(false); }

    HeroWorld world{HeroId::Stargazer};
    PlayerController& hero = world.hero;
    Monster& monster = world.AddMonster({0, 0, 6}, 100000);
};
}

TEST_F(HeroElementsTest, TheReelRollsWhileHeWalksAndRests) {
    Learn(Element::Comet, EffectKind::Comet, 1);
    Learn(Element::Poison, EffectKind::Ring, 1);
    hero.driver->SetMode(HeroDriver::Mode::Stand);
    hero.elements.ShowReel(true);
    std::vector<int> chosen;
    const auto watch = [&] {
        for (int i = 0; i < 4; ++i) {
            chosen.push_back(hero.elements.Chosen());
            world.Run(0.53s);
        }
        return std::exchange(chosen, {});
    };
    EXPECT_EQ(watch(), (std::vector<int>{Element::Comet, Element::Comet, Element::Poison, Element::Comet}));
    hero.driver->SetMode(HeroDriver::Mode::Attack);
    EXPECT_EQ(watch(), (std::vector<int>(4, Element::Poison))) << "nothing changes while he strikes";

    hero.attacks.skillEffects.Remove(Element::Poison);
    EXPECT_EQ(hero.elements.Chosen(), Element::Comet) << "the other one is lost";
}

TEST_F(HeroElementsTest, AWalkEarnsTheChosenOne) {
    Learn(Element::Lightning, EffectKind::Fan, 2);
    const Ref<ItemReel> reel = hero.gameObject.GetInChildren<ItemReel>();
    hero.driver->SetEnabled(true);
    world.Play("press 360 300; run 2.2");
    EXPECT_TRUE(reel->IsActive());
    world.Play("release 360 300");
    world.Run(1.2s);
    EXPECT_FALSE(reel->IsActive());
    EXPECT_TRUE(monster.HasStatus(EffectKind::Stun));
}

// What his shield leaves when it breaks.
TEST_F(HeroElementsTest, ABrokenShieldTurnsToFrost) {
    const struct {
        int level;
        bool reachesAll;
        std::size_t stars, starsLater;
    } cases[] = {{1, false, 0, 0}, {2, true, 0, 0}, {3, false, 16, 16}, {4, false, 16, 16}, {5, false, 16, 32}};
    for (const auto& each : cases) {
        monster.SetHp(monster.maxHp);
        Learn(Element::Shield, EffectKind::Shield, each.level, 0.2f);
        hero.elements.UseElementSkill(Element::Shield);
        EXPECT_EQ(hero.Shield(), std::lround(hero.maxHp * 0.2f));
        hero.hpBar->AddExtra(-hero.Shield());
        EXPECT_EQ(monster.hp < monster.maxHp, each.reachesAll) << each.level;
        EXPECT_EQ(Stars().size(), each.stars) << each.level;
        world.Run(0.18s);
        EXPECT_EQ(Stars().size(), each.starsLater) << each.level;
        for (const auto& star : Stars()) ObjectPool::Recycle(star->gameObject);
    }
}
