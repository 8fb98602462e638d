#include "game/ui/popups/rewards/buff_icon_view.h"
#include "engine/ui/ui.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/object_pool.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "tests/test_world.h"

namespace {
class BuffIconViewTest : public testing::Test {
protected:
    BuffIconView& ShowSkill(int skill, int count) {
        world.Run(0.02s);  // the run begins, without any
        PlayerSkillSet::get_Instance().skills[skill] = count;
        BuffIconView& icon = *ObjectPool::Spawn("buff icon")->Get<BuffIconView>();
        icon.Show(BuffIconView::Kind::Skill, skill);
        world.Run(0.1s);
        return icon;
    }
    TestWorld world{"scenes/run.json"};
};
}

TEST_F(BuffIconViewTest, SwellsOnceMoreBeforeItGoes) {
    BuffIconView& icon = ShowSkill(Skills::survival, 1);
    EXPECT_TRUE(PlayerSkillSet::Consume(Skills::survival));
    world.Run(0.3s);
    EXPECT_GT(icon.transform.localScale.x, 1.5f);
    world.Run(0.2s);
    EXPECT_FALSE(icon.gameObject.IsActive());
    EXPECT_EQ(icon.transform.localScale.x, 1);
}

TEST_F(BuffIconViewTest, SwellsWheneverItsSkillHelps) {
    const BuffIconView &block = ShowSkill(Skills::block, 1), &crits = ShowSkill(Skills::sureCrits, 1);
    PlayerController& hero = *GameRoot::get_Instance().hero;
    LevelController::get_Instance().roomFinished = false;
    hero.SetBlockCharges(2), hero.SetCharges116(2);
    hero.TakeHit({.amount = 5});
    hero.CreateDamage({.isShot = true});
    world.Run(0.3s);
    EXPECT_GT(block.transform.localScale.x, 1.5f);
    EXPECT_GT(crits.transform.localScale.x, 1.5f);
}

TEST_F(BuffIconViewTest, IsGreyWhileItsChargesAreSpent) {
    const BuffIconView& icon = ShowSkill(Skills::block, 1);
    const auto color = [&] { return icon.gameObject.Find("Icon")->Get<Image>()->color; };
    GameRoot::get_Instance().hero->SetBlockCharges(0);
    EXPECT_EQ(color(), icon.tintColors[1]);
    GameRoot::get_Instance().hero->SetBlockCharges(2);
    EXPECT_EQ(color(), icon.tintColors[0]);
    EXPECT_TRUE(icon.gameObject.IsActive());
}

TEST_F(BuffIconViewTest, IsThereAgainWhenTheRunGoesOn) {
    world.Run(0.02s);
    PlayerSkillSet::Add(Skills::survival);
    world.Run(0.02s);
    world.Restart();
    world.Run(0.1s);
    ASSERT_TRUE(Scene::Find<BuffIconView>());
    EXPECT_EQ(Scene::Find<BuffIconView>()->skillId, Skills::survival);
}
