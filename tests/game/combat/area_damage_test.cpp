#include "game/combat/hero/area_damage.h"
#include "game/combat/hero/hero_shot.h"
#include "tests/game/combat/hero_world.h"

#include <glm/geometric.hpp>

TEST(AreaDamage, ThrowsBackWhoeverIsInIt) {
    HeroWorld world;
    const Monster& near = world.AddMonster({2, 0, 3});
    const Monster& far = world.AddMonster({9, 0, 3});
    world.hero.gameObject.Get<HeroDriver>()->Hold(HeroDriver::Holder::Exit);
    const Vec3 middle = world.hero.transform.Position() + Vec3(0, 0, 3), place = far.transform.Position();
    AreaDamage::Leave(AreaDamage::Mode::Push, middle);
    world.Run(1s);
    EXPECT_NEAR(glm::distance(near.transform.Position(), middle), 3.5f, 0.2f);
    EXPECT_EQ(far.transform.Position(), place);
    EXPECT_EQ(near.hp, 1000);
    EXPECT_EQ(world.Root().GetAllInChildren<AreaDamage>(false).size(), 0) << "and is gone";
}

TEST(AreaDamage, SendsSparksThatGrowWithEachCopy) {
    for (const int copies : {1, 3}) {
        HeroWorld world;
        for (int i = 0; i < copies; ++i) world.Own(1005);
        ItemEffects::get_Instance().bonus1005 = 4;
        AreaDamage::Leave(AreaDamage::Mode::Blast, world.hero.transform.Position());
        const auto sparks = world.Root().GetAllInChildren<HeroShot>(false);
        ASSERT_EQ(sparks.size(), 4);
        const double factor = std::pow(ItemEffects::ValueOf(1005), copies);
        EXPECT_EQ(sparks[0]->damage.amount, static_cast<int>(factor * world.hero.attack.current));
    }
}
