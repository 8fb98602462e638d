#include "engine/base/assets.h"
#include "game/combat/hero/names.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/run/level_controller.h"
#include "tests/game/combat/hero_world.h"

constexpr int healthShare = 1027, attackShare = 1028;  // rows of tables/affixes.json

// What a player has who has played for a while: bought steps, five levels of each hero, and a coat and a lantern.
static void GiveWealth() {
    GameDataManager::get_Instance().chapterData.Value().bonuses = {{UpgradeKind::Health, 50},
                                                                   {UpgradeKind::Attack, 6},
                                                                   {UpgradeKind::AttackInterval, 100},
                                                                   {UpgradeKind::LevelUpHeal, 30},
                                                                   {UpgradeKind::BonusDamage, 2}};
    for (int hero = 1; hero <= heroCount; ++hero) HeroUpgradeStore::AddLevel(hero, 5);
    const auto wear = [](EquipType type, int value, const EquipAffix& affix) {
        auto item = EquipData::CreateItem(type, 1, true, 0);
        item->value = value;
        item->affixes = {affix};
        EquipData::Equip(EquipData::OnItemGained(std::move(item), false), false);
    };
    wear(EquipType::Health, 30, {.rowId = healthShare, .ratio = 0.1f});
    wear(EquipType::Attack, 4, {.rowId = attackShare, .ratio = 0.5f});
}

TEST(HeroStats, ComeFromTheRowAndAllThatThePlayerHas) {
    const struct {
        int hero;
        struct {
            int hp, attack;
            float interval;
        } plain, wealthy, challenge;
    } cases[] = {
        {1, {400, 27, 0.65f}, {605, 59, 0.55f}, {550, 33, 0.65f}},  // (400 + 65 + 30) * 1.1 + 5 * 12; (27 + 5 + 4) * 1.5 + 5
        {2, {360, 24, 0.7f}, {514, 58, 0.6f}, {500, 30, 0.7f}},
        {3, {400, 40, 0.68f}, {595, 87, 0.58f}, {525, 31, 0.68f}},
        {4, {400, 34, 0.7f}, {573, 77, 0.6f}, {575, 28, 0.7f}},
        {5, {400, 28, 0.8f}, {584, 67, 0.7f}, {600, 34, 0.8f}},
    };
    for (const auto& each : cases) {
        HeroWorld world(each.hero);
        PlayerController& hero = world.hero;
        const auto expect = [&](const auto& wanted, const char* who) {
            hero.stats.ComputeBaseStats();
            EXPECT_EQ(hero.maxHp, wanted.hp) << who << each.hero;
            EXPECT_EQ(hero.attack.current, wanted.attack) << who << each.hero;
            EXPECT_NEAR(hero.actionInterval, wanted.interval, 0.0001f) << who << each.hero;
        };
        expect(each.plain, "hero ");
        EXPECT_EQ(hero.stats.bonusDamage, 0);
        GiveWealth();
        expect(each.wealthy, "wealthy hero ");
        EXPECT_EQ(hero.stats.bonusDamage, 2);
        EXPECT_EQ(hero.stats.levelUpHeal, 30);
        Service<Assets>().Add("tables/challenges.json", R"({ "1": { "health": [500], "attack": [30] } })");
        DataTable<ChallengeRow>::Load("challenges");
        GameDataManager::get_Instance().levelRewardsOff = true;
        expect(each.challenge, "challenged hero ");
        EXPECT_EQ(hero.stats.bonusDamage, 0);
    }
}

// The plain hero has an attack of 100 and health of 100.
TEST(HeroStats, AttackFollowsTheRun) {
    using World = HeroWorld;
    ItemEffects& (*items)() = ItemEffects::get_Instance;
    PlayerSkillSet& (*skills)() = PlayerSkillSet::get_Instance;
    const struct {
        const char* rule;
        std::function<void()> gain;
        int hp, attack;
        bool moving = false;
    } cases[] = {
        {"nothing", [] {}, 100, 100},
        {"factors, then what is added",
         [=] {
             items().damageFactors = {2, 1.5f}, items().attackFlat = 7;
         },
         100, 307},
        {"all shares together", [=] { items().attackFactorBonus = 0.2f, skills().attackFactor = 0.3f; }, 100, 150},
        {"rage", [] { World::Own(Abilities::rage); }, 25, 175},
        {"good mood", [] { World::Learn(Skills::mood); }, 51, 108},
        {"neither good nor bad", [] { World::Learn(Skills::mood); }, 50, 100},
        {"bad mood", [] { World::Learn(Skills::mood); }, 49, 92},
        {"bad mood and hardly any strength", [] { World::Learn(Skills::mood), Hero().attack.baseValue = 6; }, 49, 1},
        {"power that hurts", [] { World::Learn(Skills::painfulPower); }, 100, 200},
        {"rapid fire", [] { World::Own(Abilities::rapidFire); }, 100, 45},
        {"steady fire begins", [] { World::Own(Abilities::steadyFire); }, 100, 100},
        {"for what was beaten", [] { Hero().experience.killCount = 3, Hero().stats.stat34Flat = 2; }, 100, 106},
        {"a buff", [] { Hero().modifiers.attackRate = {0.5f}, Hero().modifiers.flatAttack = {10}; }, 100, 165},
    };
    for (const auto& each : cases) {
        HeroWorld world;
        PlayerController& hero = world.hero;
        hero.maxHp = 100;
        hero.hp = each.hp;
        hero.attack.baseValue = 100;
        each.gain();
        hero.RecalcStats();
        EXPECT_EQ(hero.attack.current, each.attack) << each.rule;
    }
}

TEST(HeroStats, SteadyFireGetsQuickerAndWeakerDownToItsLimit) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    hero.attack.baseValue = 100;
    world.Own(Abilities::steadyFire);
    for (const int attack : {100, 90, 80, 70, 60, 50, 50}) EXPECT_EQ(hero.CreateDamage().amount, attack);
    EXPECT_FLOAT_EQ(hero.actionInterval, hero.stats.row->minAttackInterval);
    hero.moving = true;
    EXPECT_EQ(hero.CreateDamage().amount, 100);
    EXPECT_FLOAT_EQ(hero.actionInterval, hero.stats.row->attackInterval);
}

TEST(HeroStats, ChancesAndFactorsHaveTheirLimits) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    ItemEffects& items = ItemEffects::get_Instance();
    EXPECT_FLOAT_EQ(hero.dodgeChance, 0.05f);
    items.dodgeBonus = 2;
    hero.stats.RecomputeDodgeChance();
    EXPECT_FLOAT_EQ(hero.dodgeChance, 0.7f);

    hero.stats.lowHpCritBonus = 1;
    hero.hp = hero.maxHp / 2;
    hero.RecalcStats();
    EXPECT_FLOAT_EQ(hero.critDamage, 2);
    --hero.hp;
    hero.RecalcStats();
    EXPECT_FLOAT_EQ(hero.critDamage, 3);

    items.maxHpFactor = 1.5f;  // more health also heals
    const int before = hero.hp;
    hero.RefreshHp();
    EXPECT_EQ(hero.maxHp, 540);
    EXPECT_EQ(hero.hp, before + 180);
    items.maxHpFactor = 0.25f;
    hero.RefreshHp();
    EXPECT_EQ(hero.hp, 90);
}

TEST(HeroStats, SomeShotsOfARoomAreStronger) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    hero.attack.baseValue = 100;
    hero.stats.row = [&] {  // never critical by chance
        static HeroRow row;
        row = *hero.stats.row;
        row.critChance = 0;
        return &row;
    }();
    world.Own(Abilities::strongThird);
    ItemEffects::get_Instance().stackCount1013 = 2;
    world.Learn(Skills::critEverySixth);
    world.Learn(Skills::sureCrits);
    hero.experience.ResetRoomCounters();
    std::string volley;
    for (int i = 0; i < 12; ++i) {
        const DamageInfo shot = hero.CreateDamage({.isShot = true});
        volley += std::to_string(shot.amount) + (shot.critMultiplier > 1 ? "! " : " ");
    }
    EXPECT_EQ(volley, "100! 180! 100! 100 180 100 100! 180 100 100 180 100! ");
    EXPECT_FLOAT_EQ(hero.CreateDamage().critMultiplier, 1) << "only shots count";

    ItemEffects::get_Instance().stackCount1013 = 0;
    world.Learn(Skills::misses);
    PlayerSkillSet::get_Instance().missChance = 1;
    EXPECT_TRUE(hero.CreateDamage({.isShot = true}).forceMiss);
    PlayerSkillSet::get_Instance().missChance = 0;
    hero.stats.ApplyMissAndBonuses(false, {});  // he only chooses his next attack
    EXPECT_EQ(hero.CreateDamage({.isShot = true}).amount, 300) << "after a miss";
}

TEST(HeroExperience, RaisesLevels) {
    const struct {
        const char* rule;
        GameMode mode;
        int level, cap;
        float gained;
        int newLevel;
        float left;
        int nextNeeded;
    } cases[] = {
        {"not enough", GameMode::Adventure, 1, 10, 59, 1, 59, 60},
        {"one", GameMode::Adventure, 1, 10, 70, 2, 10, 90},
        {"three at once", GameMode::Adventure, 1, 10, 60 + 90 + 120 + 5, 4, 5, 150},
        {"one more at the cap", GameMode::Adventure, 10, 10, 2000, 11, 1570, 500},
        {"but not a second", GameMode::Adventure, 11, 10, 2000, 11, 2000, 500},
        {"no cap in endless play", GameMode::Endless, 11, 21, 500 + 554 + 1, 13, 1, 554},
        {"experience can be lost", GameMode::Adventure, 3, 10, -20, 3, -20, 120},
    };
    for (const auto& each : cases) {
        HeroWorld world;
        HeroExperience& it = world.hero.experience;
        LevelController::get_Instance().mode = each.mode;
        it.runLevel = each.level;
        it.levelCap = each.cap;
        it.expNeeded = static_cast<float>(DataTable<LevelUpRow>::Get(std::min(each.level, 11))->expNeeded);
        it.AddExperience(1, each.gained);
        EXPECT_EQ(it.runLevel, each.newLevel) << each.rule;
        EXPECT_FLOAT_EQ(it.exp, each.left) << each.rule;
        EXPECT_FLOAT_EQ(it.expNeeded, each.nextNeeded) << each.rule;
    }
}

TEST(HeroExperience, LevelsHealAndAskForAnAbility) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    hero.stats.levelUpHeal = 30;
    hero.SetHp(100);
    int asked = 0;
    EventBus::Listen(hero, Events::choiceDue, [&] { ++asked; });
    hero.experience.AddExperience(14, 160);
    EXPECT_EQ(hero.hp, 160) << "twice";
    EXPECT_EQ(hero.experience.runCoins, 14);
    world.Run(0.5s);
    EXPECT_EQ(asked, 0);
    world.Run(1s);
    EXPECT_EQ(asked, 1);
    EXPECT_FALSE(hero.experience.levelUpPending);
}
