#include "engine/base/rounding.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_state_timer.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/action_text.h"
#include "game/combat/units/entity_list.h"
#include "game/run/board_builder.h"
#include "tests/test_world.h"

#include <fmt/format.h>

namespace {
// The designers' room with a hero of the player's choice, where monsters only stand about.
class Duel : public TestWorld {
public:
    explicit Duel(int kind) : TestWorld("scenes/designer.json") {
        Play(fmt::format("hero {}; run 0.1", kind));
        EntityList::get_Instance().units[0]->gameObject.DestroyNow();
        hero.transform.SetPosition(middle);
        hero.transform.SetRotation({1, 0, 0, 0});
    }
    Monster& Put(Vec3 fromMiddle) {
        Root();
        Monster& monster = *EntityList::get_Instance().Spawn(1, {0, 0, 0}).Get<Monster>();
        monster.gameObject.Get<MonsterStateTimer>()->SetEnabled(false);
        monster.transform.SetPosition(middle + fromMiddle);
        monster.maxHp = monster.hp = 10000;
        return monster;
    }
    // He goes a step towards the far end of the room.
    void Step() { Play("press 360 300; drag 360 400; run 0.1; release"); }
    bool IsFree() {
        const float before = hero.transform.Position().z;
        Play("press 360 300; drag 360 200; run 0.1");
        const bool hasWalked = hero.transform.Position().z < before;
        Play("release");
        return hasWalked && hero.hitCollider->IsActive() && !hero.HasStatus(EffectKind::StunProof);
    }
    static void Own(int ability) { ++ItemEffects::get_Instance().counts[ability].count; }

    const Vec3 middle = BoardBuilder::CellToWorld({8, 5});
    PlayerController& hero = The<PlayerController>();
};
}

TEST(Blades, ReachAllWithinTheirFan) {
    Duel duel(HeroId::Squire);
    const Ref<Monster> monsters[] = {duel.Put({0, 0, 5}), duel.Put({0.5f, 0, 9.2f}), duel.Put({5, 0, 4}),
                                     duel.Put({0, 0, -5})};
    duel.Run(0.2s);  // fresh monsters cannot be hurt
    duel.hero.canAttack = false;
    const struct {
        const char *action, *text, *hurt;
    } cases[] = {
        {"RaycastStrike", "", "x..."},  // his range is 8
        {"RaycastStrike", "1_60", "x.x."},     {"RaycastStrike", "1_60_1.2_true", "xxx."},
        {"RaycastStrike", "1_180", "x.xx"},    {"SwingStrike", "", "xx.."},  // a swing reaches a little farther
        {"SwingStrike", "1_30_1_0_1", "x..."},                               // a short swing reaches less far
    };
    for (const auto& each : cases) {
        duel.Root();
        duel.hero.transform.SetRotation({1, 0, 0, 0});
        for (const auto& monster : monsters) monster->hp = 10000;
        EXPECT_TRUE(CallAction(duel.hero, each.action, each.text));
        std::string hurt;
        for (const auto& monster : monsters) hurt += monster->hp < 10000 ? 'x' : '.';
        EXPECT_EQ(hurt, each.hurt) << each.action << ' ' << each.text;
        duel.Run(0.4s);
    }
}

TEST(Blades, TheSquireLeapsOntoTheMarkedMonster) {
    Duel duel(HeroId::Squire);
    Monster& monster = duel.Put({0, 0, 13});
    duel.Run(1s);
    EXPECT_EQ(monster.hp, 10000) << "it is out of reach, and whoever only stands there does not leap";
    duel.Step();
    EXPECT_TRUE(monster.IsTargetMarkShown());
    duel.Run(0.1s);
    EXPECT_FALSE(duel.hero.hitCollider->IsActive()) << "nothing reaches him in the air";
    duel.Run(0.6s);
    EXPECT_LT(duel.hero.targeting.DistanceTo(monster), 6);
    EXPECT_LT(monster.hp, 10000);
    EXPECT_TRUE(duel.IsFree());
}

// In the rooms that teach it.
TEST(Blades, ALineTellsWhetherTheSquireWillLeap) {
    Duel duel(HeroId::Squire);
    Monster& monster = duel.Put({0, 0, 13});
    const GameObject& line = *duel.hero.gameObject.Find(Parts::aimLine);
    RoomConfig room;
    LevelController::get_Instance().currentRoom = &room;
    duel.Run(0.1s);
    EXPECT_FALSE(line.IsActive());
    room.showsAimLine = true;
    duel.Run(0.1s);
    ASSERT_TRUE(line.IsActive());
    EXPECT_GT(line.Get<Line>()->color.red, 200) << "he only stands there";
    duel.Step();
    duel.Run(0.02s);
    EXPECT_GT(line.Get<Line>()->color.green, 200);
    monster.gameObject.Destroy();
    duel.Run(0.1s);
    EXPECT_FALSE(line.IsActive());

    room.withholdsLeap = true;
    const Monster& next = duel.Put({0, 0, 13});
    duel.Step();
    EXPECT_FALSE(next.IsTargetMarkShown());
}

// Onto a ring round the hero, but never through a wall. Then his orbs fly through the target.
TEST(Blades, ALandingPullsMonstersToWhereTheBladeReachesThem) {
    Duel duel(HeroId::Squire);
    constexpr int burningOrbs = 1007;
    for (const int ability : {Abilities::pullingLanding, Abilities::landingOrbs, burningOrbs}) duel.Own(ability);
    duel.hero.transform.SetPosition(duel.middle + Vec3(-8, 0, 0));
    const Monster& target = duel.Put({-8, 0, 12});
    const Ref<Monster> far = duel.Put({8, 0, 14}), atWall = duel.Put({8, 0, 16}), heavy = duel.Put({8, 0, 18});
    heavy->pushImmune = true;
    duel.Run(0.2s);
    duel.Step();
    duel.Run(0.1s);
    ASSERT_FALSE(duel.hero.hitCollider->IsActive()) << "he is in the air";
    const Vec3 landing = duel.hero.targeting.aimPoint;
    far->transform.SetPosition(landing + Vec3(9, 0, 0));
    atWall->transform.SetPosition(landing + Vec3(-2, 0, 0));
    heavy->transform.SetPosition(landing + Vec3(8, 0, -3));
    duel.Run(0.7s);
    EXPECT_NEAR(duel.hero.targeting.DistanceTo(*far), 5, 1);
    EXPECT_NEAR(duel.hero.targeting.DistanceTo(*heavy), 8.5f, 1);
    EXPECT_TRUE(BoardBuilder::get_Instance().CellAt(atWall->transform.Position()));
    duel.Run(0.4s);
    EXPECT_TRUE(target.HasStatus(EffectKind::Burn));
}

TEST(Blades, TheJesterDashesIntoWhoeverIsFarther) {
    Duel duel(HeroId::Jester);
    Monster& monster = duel.Put({0, 0, 14});
    duel.Run(0.2s);
    const float charge = duel.hero.charge.charge;
    duel.Step();
    duel.Run(0.5s);
    EXPECT_LT(duel.hero.targeting.DistanceTo(monster), 6);
    EXPECT_EQ(monster.hp, 10000 - RoundToInt(1.5f * duel.hero.attack.current));
    EXPECT_NEAR(duel.hero.charge.charge, charge + 15 + 6, 3);
    EXPECT_TRUE(duel.IsFree());

    duel.hero.channels.StartDashAttack();  // the way he looks now: at the near wall
    duel.Run(0.6s);
    EXPECT_TRUE(BoardBuilder::get_Instance().CellAt(duel.hero.transform.Position()));
    EXPECT_TRUE(duel.IsFree());
}

TEST(Blades, ASpinLastsAsLongAsTheGauge) {
    Duel duel(HeroId::Jester);
    duel.Own(Abilities::secondSpin);
    const Ref<Monster> around[] = {duel.Put({0, 0, 4}), duel.Put({0, 0, -3})};
    duel.Run(0.2s);
    duel.hero.charge.AddCharge(HeroCharge::full);
    duel.Step();
    duel.Run(0.3s);
    ASSERT_TRUE(duel.hero.channels.spinActive);
    const Quat way = duel.hero.transform.Rotation();
    const Vec3 place = duel.hero.transform.Position();
    duel.Play("press 360 300; drag 460 300; run 0.2");
    EXPECT_TRUE(duel.hero.channels.spinActive) << "he may walk meanwhile,";
    EXPECT_GT(duel.hero.transform.Position().x, place.x + 1);
    EXPECT_EQ(duel.hero.transform.Rotation(), way) << "but does not turn";
    duel.Play("release; run 0.8");
    EXPECT_TRUE(duel.hero.channels.spinActive);
    duel.Run(0.2s);
    EXPECT_FALSE(duel.hero.channels.spinActive);
    for (const auto& each : around) {
        const int blows = (10000 - each->hp) / RoundToInt(0.8f * duel.hero.attack.current);
        EXPECT_NEAR(blows, 4, 1);
    }
    EXPECT_TRUE(duel.IsFree());
}

// Whatever he is at, and whatever comes between.
TEST(Blades, EndProperlyWhenTheyAreCutShort) {
    const struct {
        const char* name;
        int hero;
        float distance;
        bool (*isOn)(PlayerController&);
    } actions[] = {
        {"leap", HeroId::Squire, 13, [](auto& hero) { return !hero.hitCollider->IsActive(); }},
        {"dash", HeroId::Jester, 20, [](auto& hero) { return hero.channels.dashActive; }},
        {"spin", HeroId::Jester, 5, [](auto& hero) { return hero.channels.spinActive; }},
    };
    const std::pair<const char*, void (*)(PlayerController&)> ends[] = {
        {"leaves the room", [](auto& hero) { hero.EndAction(); }},
        {"is stunned", [](auto& hero) { hero.Stun(0.1f); }},
        {"dies and comes back",
         [](auto& hero) {
             hero.canSurviveLethal = false;
             hero.TakeHit({.amount = 100000, .kind = HitKind::Self});
             ASSERT_TRUE(hero.dead);
             hero.Revive();
         }},
    };
    for (const auto& action : actions)
        for (const auto& [end, cutShort] : ends) {
            Duel duel(action.hero);
            duel.Own(Abilities::secondSpin);
            duel.Put({0, 0, action.distance});
            duel.Run(0.2s);
            if (duel.hero.heroKind == HeroId::Jester) duel.hero.charge.AddCharge(HeroCharge::full);
            duel.Step();
            for (int i = 0; i < 30 && !action.isOn(duel.hero); ++i) duel.Run(0.02s);
            ASSERT_TRUE(action.isOn(duel.hero)) << action.name;
            duel.Run(0.04s);
            cutShort(duel.hero);
            duel.Run(0.2s);
            EXPECT_FALSE(action.isOn(duel.hero)) << action.name << ", and he " << end;
            EXPECT_TRUE(duel.IsFree()) << action.name << ", and he " << end;
        }
}

TEST(Blades, AHeavyBlowRaisesAShieldThatBursts) {
    Duel duel(HeroId::Jester);
    Monster& near = duel.Put({6, 0, 0});
    Monster& far = duel.Put({-10, 0, 0});
    duel.Run(0.2s);
    PlayerController& hero = duel.hero;
    hero.maxHp = hero.hp = 1000;
    duel.Own(Abilities::burstingShield);
    hero.strikes.ApplyHitAbilityEffect();
    EXPECT_EQ(hero.Shield(), 0) << "nothing without the shield itself";
    duel.Own(Abilities::mirrorShield);
    hero.strikes.ApplyHitAbilityEffect();
    const float size = 1000 * ItemEffects::ValueOf(Abilities::mirrorShield);
    EXPECT_EQ(hero.Shield(), RoundToInt(size));
    hero.hpBar->AddExtra(-hero.Shield());
    EXPECT_EQ(near.hp, 10000 - RoundToInt(size * ItemEffects::ValueOf(Abilities::burstingShield)));
    EXPECT_EQ(far.hp, 10000);
}

TEST(Blades, AWaveRunsAhead) {
    Duel duel(HeroId::Jester);
    const Ref<Monster> monsters[] = {duel.Put({0, 0, 4}), duel.Put({1, 0, 12}), duel.Put({0, 0, -5})};
    duel.Run(0.2s);
    duel.hero.canAttack = false;
    duel.hero.transform.SetRotation({1, 0, 0, 0});
    EXPECT_TRUE(CallAction(duel.hero, "SpawnStrike", "wave_1"));
    duel.Run(0.6s);
    EXPECT_LT(monsters[0]->hp, 10000);
    EXPECT_LT(monsters[1]->hp, 10000);
    EXPECT_EQ(monsters[2]->hp, 10000);
}

TEST(Blades, ElementsFallOnMonstersAndTheirLifeIsDrained) {
    Duel duel(HeroId::Jester);
    Monster& monster = duel.Put({0, 0, 6});
    PlayerController& hero = duel.hero;
    hero.ApplyEffect({.kind = EffectKind::Disarm, .duration = 100});
    duel.Run(0.2s);
    hero.hexes.RefreshElementStrikes();
    duel.Run(1s);
    EXPECT_EQ(monster.hp, 10000) << "he holds no element yet";
    for (const int ability : {5001, 5002, Abilities::elementStrikes}) duel.Own(ability);
    hero.hexes.RefreshElementStrikes();
    duel.Run(0.5s);
    const auto circling = hero.gameObject.Find(Parts::orbits);
    EXPECT_FALSE(circling->IsActive());
    EXPECT_TRUE(monster.HasStatus(EffectKind::Burn));
    EXPECT_FALSE(monster.HasStatus(EffectKind::Frost)) << "one after the other";
    duel.Run(0.3s);
    EXPECT_TRUE(monster.HasStatus(EffectKind::Frost));

    duel.Run(3s);
    EXPECT_TRUE(circling->IsActive());
    const int health = monster.hp;
    hero.SetHp(100);
    duel.Own(Abilities::lifeDrain);
    duel.Run(2.1s);
    EXPECT_NEAR(monster.hp, health - 4 * 2, 3);
    EXPECT_NEAR(hero.hp, 100 + 2 * 2, 3);
}
