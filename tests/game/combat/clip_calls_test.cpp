#include "engine/motion/animator.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/names.h"
#include "game/combat/units/skill_timeline.h"
#include "tests/game/combat/hero_world.h"

static void Do(Unit& unit, const char* call) { SkillInfo(unit.type, call).Invoke(unit); }

TEST(ClipCalls, SomeStrikesNeedAnAbility) {
    HeroWorld world;
    world.hero.attackEvents.resize(4);
    int strikes = 0;
    world.hero.attackEvents[3].Add({}, [&] { ++strikes; });
    for (const char* call : {"HeroAttackFromText(3_2)", "HeroAttackWithItem(3)"}) {
        strikes = 0;
        Do(world.hero, call);
        EXPECT_EQ(strikes, 0) << call;
        ItemEffects::get_Instance().frontShots = 2;
        HeroWorld::Own(Abilities::twinElements);
        Do(world.hero, call);
        EXPECT_EQ(strikes, 1) << call;
        ItemEffects::get_Instance().counts.Clear();
    }
}

TEST(ClipCalls, PlayTheParticlesOfTheBody) {
    HeroWorld world;
    GameObject& body = world.hero.animator->gameObject;
    std::vector<Ref<Particles>> all;
    for (const char* name : {"Dust", "Sparks"}) {
        all.push_back(body.AddChild(name).Add<Particles>());
        all.back()->playOnEnable = false;
        all.back()->Stop();
    }
    Do(world.hero, "PlayChildEffect(1)");
    EXPECT_FALSE(all[0]->IsPlaying());
    EXPECT_TRUE(all[1]->IsPlaying());
    Do(world.hero, "PlayChildEffect(7)");
    EXPECT_NE(world.Log(), "") << "there is no such one";
}
