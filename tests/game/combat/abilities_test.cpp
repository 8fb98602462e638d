#include "app/simple_player.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/names.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/names.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/progress/game_data_manager.h"
#include "game/run/level_controller.h"
#include "tests/game/combat/hero_world.h"

#include <set>

// All numbers of the healthy hero that a run can change, on his feet: some abilities count the shots of who stands.
static std::vector<float> NumbersOf(PlayerController& hero) {
    hero.SetHp(hero.maxHp);
    hero.moving = true;
    hero.charge.charge = 0;
    hero.RecalcStats();
    hero.ApplySpeedFactors();
    hero.moving = false;
    const float steps = hero.stats.stat24Total + hero.attacks.specialCooldownBase;
    return {hero.attack.current * 1.0f,
            hero.maxHp * 1.0f,
            hero.actionInterval,
            hero.critChance.current,
            hero.critDamage,
            hero.dodgeChance,
            hero.damageReduction,
            hero.reflect.current,
            hero.lifesteal,
            hero.moveSpeed,
            hero.stats.bonusDamage * 1.0f,
            hero.attackRange.current,
            steps};
}

static std::vector<int> AllAbilities(int hero) {
    std::vector<int> ids;
    for (const auto& [id, row] : DataTable<AbilityRow>::get_Rows())
        if (row.kind == hero || row.kind == AbilityRow::Anybody || row.kind >= AbilityRow::RoomReward)
            ids.push_back(id);
    return ids;
}

// Each ability and skill is gained, fights for a moment, survives a restart and is lost again. Then nothing is left of it.
TEST(Abilities, ComeSurviveARestartAndGo) {
    for (int kind = 1; kind <= heroCount; ++kind) {
        HeroWorld world(kind);
        PlayerController& hero = world.hero;
        hero.stats.ComputeBaseStats();
        world.AddMonster({0, 0, 5}, 1'000'000);
        const std::vector<float> before = NumbersOf(hero);
        ItemEffects& items = ItemEffects::get_Instance();
        PlayerSkillSet& skills = PlayerSkillSet::get_Instance();
        const auto restart = [&] {
            const auto ownedIds = items.ownedIds;
            const auto counts = items.counts;
            const auto learnt = skills.skills, levels = skills.gainLevels;
            items = {}, skills = {};
            items.ownedIds = ownedIds, items.counts = counts, skills.skills = learnt, skills.gainLevels = levels;
            hero.stats.ComputeBaseStats();
        };
        const auto check = [&](const std::string& name, auto gain, auto lose) {
            gain();
            world.Run(0.1s);
            const std::vector<float> with = NumbersOf(hero);
            restart();
            EXPECT_EQ(NumbersOf(hero), with) << name << " after a restart";
            lose();
            EXPECT_EQ(NumbersOf(hero), before) << name << " is lost";
        };
        for (const int id : AllAbilities(kind))
            check(
                fmt::format("ability {} of hero {}", id, kind), [id] { ItemEffects::Apply(id, 12); },
                [id] { ItemEffects::Remove(id); });
        LevelController::get_Instance().level = 40;
        for (const auto& [id, row] : DataTable<SkillRow>::get_Rows())
            if (row.heroKind == 0 || row.heroKind == kind)
                check(
                    fmt::format("skill {} of hero {}", id, kind), [id] { PlayerSkillSet::Add(id); },
                    [id] { PlayerSkillSet::Remove(id); });
    }
}

// With all that he can own at once, each hero fights among monsters, and the game is closed and opened again.
TEST(Abilities, AllOfThemTogetherSurviveARestart) {
    for (int kind = 1; kind <= heroCount; ++kind) {
        TestWorld world;
        GameDataManager::get_Instance().selection = kind;
        const auto begin = [&] { Service<Scene>().Load("scenes/run.json"), world.Run(0.1s); };
        begin();
        for (const int id : AllAbilities(kind)) ItemEffects::Apply(id, 3);
        for (const auto& [id, row] : DataTable<SkillRow>::get_Rows())
            if (row.kind != SkillRow::Pact && (row.heroKind == 0 || row.heroKind == kind)) PlayerSkillSet::Add(id);
        for (int i = 0; i < 10; ++i) EntityList::get_Instance().Spawn(1 + i, {i - 5.0f, 0, 12});
        Hero().experience.levelCap = 0;  // nothing to choose in between
        SimplePlayer(world).Play(10s);
        Hero().SetHp(Hero().maxHp);
        Hero().attacks.lastAttackTime = GameTime();  // what a walk has readied isn't kept
        world.Run(0.02s);
        const std::vector<float> before = NumbersOf(Hero());
        world.Restart();
        begin();
        EXPECT_EQ(NumbersOf(Hero()), before) << "hero " << kind;
    }
}

TEST(Abilities, AddUp) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    hero.stats.ComputeBaseStats();
    hero.attack.baseValue = 25;
    const int health = hero.maxHp;
    for (const int id : {2, 2, 2}) ItemEffects::Apply(id);
    EXPECT_EQ(hero.attack.current, 25 + 3 * 7);  // 30 %, in whole points
    ItemEffects::Apply(1);
    EXPECT_EQ(hero.maxHp, RoundToInt(1.2f * health));
    EXPECT_EQ(hero.hp, hero.maxHp);
    ItemEffects::Apply(3), ItemEffects::Apply(3), ItemEffects::Apply(513);
    EXPECT_FLOAT_EQ(ItemEffects::get_Instance().critChanceBonus, 0.5f);  // the limit
    ItemEffects::Remove(513);
    EXPECT_FLOAT_EQ(ItemEffects::get_Instance().critChanceBonus, 0.4f);

    ItemEffects::Apply(20003, 30), ItemEffects::Apply(20003, 25);
    EXPECT_EQ(ItemEffects::get_Instance().maxHpFlat, 55);
    hero.SetHp(1);
    ItemEffects::Apply(Abilities::healing);
    EXPECT_EQ(hero.hp, 1 + RoundToInt(0.4f * health));
    EXPECT_FALSE(ItemEffects::HasItem(Abilities::healing));
}

// A pact may take the first of two that belong together.
TEST(Abilities, WhatIsLostAndGainedAgainCountsAsBefore) {
    constexpr int firePuddle = 3004, longFire = 3020;
    HeroWorld smith(HeroId::Smith);
    for (const int id : {firePuddle, longFire}) ItemEffects::Apply(id);
    const float seconds = smith.hero.shooting.extraBlasts.at(0).duration;
    EXPECT_GT(seconds, 1);
    ItemEffects::Remove(firePuddle);
    ItemEffects::Apply(firePuddle);
    EXPECT_EQ(smith.hero.shooting.extraBlasts.at(0).duration, seconds);

    HeroWorld stargazer(HeroId::Stargazer);
    for (const int id : {Abilities::comets, Abilities::comets + 1}) ItemEffects::Apply(id);
    ItemEffects::Remove(Abilities::comets);
    EXPECT_TRUE(ItemEffects::FilterCandidates({Abilities::comets}, HeroId::Stargazer, false).empty())
        << "he has the next step";
}

TEST(Abilities, WhatStrengthensAnElementCountsForItsPuddles) {
    const struct {
        int ability, skill;
        StatusId status;
        float factor;
    } cases[] = {{3003, 110, StatusId::Poison, 3},
                 {3004, 112, StatusId::Burn, 3},
                 {3005, 113, StatusId::Frost, 1.3f},
                 {3006, 111, StatusId::Lightning, 1.3f}};
    for (const auto& each : cases) {
        const auto lost = [&](bool isStronger) {
            HeroWorld world(HeroId::Smith);
            world.hero.stats.ComputeBaseStats();
            world.hero.attack.baseValue = 1000;
            ItemEffects::Apply(each.ability);
            if (isStronger) PlayerSkillSet::Add(each.skill);
            world.AddMonster({0, 0, 8}, 1'000'000);
            int most = 0;
            for (int i = 0; i < 300; ++i) {
                world.Run(0.02s);
                for (const auto& thing : PooledEffectGroup::get_Instance().effectHolder->Children())
                    if (const auto zone = thing->Get<DamageZone>(); zone && zone->statusId == each.status)
                        most = std::max(most, zone->damage.amount);
            }
            return most;
        };
        const int usual = lost(false);
        EXPECT_GT(usual, 0) << each.ability;
        EXPECT_NEAR(1.0f * lost(true) / usual, each.factor, 0.02f) << each.ability;
    }
}

TEST(Abilities, RentedSkillsEndAndTakeBackWhatTheyGave) {
    HeroWorld world;
    PlayerController& hero = world.hero;
    hero.stats.ComputeBaseStats();
    LevelController& run = LevelController::get_Instance();
    const int attack = hero.attack.current, rented = 2 * DataTable<SkillRow>::Need(2008).amount;
    run.level = 40;
    PlayerSkillSet::Add(2008);
    EXPECT_EQ(hero.attack.current, attack + rented);
    for (; run.level < 60; ++run.level) PlayerSkillSet::TickTimedSkills();
    EXPECT_EQ(hero.attack.current, attack + rented) << "in room 60, the boss's";
    PlayerSkillSet::Add(2008);  // only lasts longer
    EXPECT_EQ(hero.attack.current, attack + rented);
    for (; run.level < 80; ++run.level) PlayerSkillSet::TickTimedSkills();
    EXPECT_EQ(hero.attack.current, attack + rented);
    while (PlayerSkillSet::Has(2008) && run.level++ < 90) PlayerSkillSet::TickTimedSkills();
    EXPECT_EQ(hero.attack.current, attack);
    EXPECT_FALSE(PlayerSkillSet::Has(2008));
}

TEST(Abilities, ASmallPrintCancelsOnePact) {
    HeroWorld world;
    PlayerSkillSet::Add(Skills::curseBreaker);
    EXPECT_FALSE(PlayerSkillSet::Add(507));
    EXPECT_TRUE(PlayerSkillSet::Add(507));
    ItemEffects::Apply(2);
    PlayerSkillSet::Add(Skills::brokenJar);
    EXPECT_FALSE(ItemEffects::HasItem(2));
}

TEST(Abilities, AFirstShieldLastsUntilTheNextOneIsEarned) {
    for (const int kind : {HeroId::Stargazer, HeroId::Jester}) {
        HeroWorld world(kind);
        ItemEffects::Apply(kind == HeroId::Stargazer ? Abilities::shields : Abilities::mirrorShield);
        if (kind == HeroId::Stargazer) world.hero.elements.UseElementSkill(HeroElements::Shield);
        else world.hero.strikes.ApplyHitAbilityEffect();
        world.Run(3s);
        EXPECT_GT(world.hero.Shield(), 0) << kind;
    }
}

// What is offered.
TEST(Abilities, OffersFollowWhatIsOwned) {
    HeroWorld world(4);
    const auto isOffered = [](int id) { return !ItemEffects::FilterCandidates({id}, 4, false).empty(); };
    EXPECT_TRUE(isOffered(4010));
    EXPECT_FALSE(isOffered(4011));  // needs the one before
    EXPECT_FALSE(isOffered(2005));  // another hero's
    EXPECT_FALSE(isOffered(8));     // a later level opens it
    EXPECT_FALSE(isOffered(509));   // only in special rooms
    ItemEffects::Apply(4010);
    EXPECT_FALSE(isOffered(4010));
    EXPECT_TRUE(isOffered(4011));
    ItemEffects::Apply(4011);
    EXPECT_EQ(ItemEffects::get_Instance().ListedIds(), std::vector{4011});
    GameDataManager::UnlockItem(4035);
    EXPECT_TRUE(isOffered(4035));
    ItemEffects::Apply(4034);
    EXPECT_FALSE(isOffered(4035));  // one excludes the other
    PlayerSkillSet::Add(Skills::earlyStars);
    EXPECT_FALSE(isOffered(4015));
    EXPECT_TRUE(isOffered(4016));
}

// What is offered until the hero gains something beside which it does nothing, or until a house rule stops it.
TEST(Abilities, NobodyOffersWhatWouldDoNothing) {
    const struct {
        int hero;
        std::vector<int> owned, gained;
        int rule;
        std::vector<int> useless;
    } cases[] = {{1, {}, {1018}, 0, {1001, 1020}},
                 {2, {}, {2020}, 0, {6, 510}},
                 {4, {4010, 6, 6, 6}, {510}, 0, {4033}},  // he can't attack any faster
                 {5, {}, {5021}, 0, {5013, 5016, 5017}},
                 {5, {5017}, {5021}, 0, {5018, 5019, 5020}},
                 {1, {}, {1020}, 0, {1018}},  // nor the other way round
                 {5, {}, {5017}, 0, {5021}},
                 {1, {}, {}, 103, {1001}},
                 {2, {}, {}, 103, {2021}},
                 {5, {}, {}, 103, {5016}},
                 {2, {}, {}, 104, {9, 514}},
                 {1, {}, {}, 116, {19, 1017}}};
    for (const auto& each : cases) {
        HeroWorld world(each.hero);
        const auto isOffered = [&](int id) { return !ItemEffects::FilterCandidates({id}, each.hero, true).empty(); };
        for (const int id : each.owned) ItemEffects::Apply(id);
        for (const int id : each.useless) {
            GameDataManager::UnlockItem(id);
            EXPECT_TRUE(isOffered(id)) << id;
        }
        for (const int id : each.gained) ItemEffects::Apply(id);
        if (each.rule != 0) LevelController::get_Instance().offers = {each.rule};
        for (const int id : each.useless)
            EXPECT_FALSE(isOffered(id)) << id << " beside " << (each.rule != 0 ? each.rule : each.gained.at(0));
        if (each.gained != std::vector{Abilities::secondSpin}) continue;
        for (const int longer : {5023, 5023}) ItemEffects::Apply(longer);
        EXPECT_TRUE(isOffered(each.useless.back())) << "the whirl lasts long enough to earn shields";
    }
}

TEST(Abilities, ASkillNeedsSomethingToMakeStronger) {
    const struct {
        int skill, hero, ability;
    } cases[] = {{110, 2, 2009}, {111, 3, 3006}, {112, 4, 4010}, {113, 5, 5002}, {506, 1, 1006}, {113, 4, 4016}};
    for (const auto& [skill, hero, ability] : cases) {
        HeroWorld world(hero);
        EXPECT_TRUE(PlayerSkillSet::IsUseless(skill)) << skill;
        ItemEffects::Apply(ability);
        EXPECT_FALSE(PlayerSkillSet::IsUseless(skill)) << skill << " beside " << ability;
    }
    HeroWorld stargazer(HeroId::Stargazer);
    const auto isOffered = [](int id) { return !ItemEffects::FilterCandidates({id}, 4, false).empty(); };
    for (const int id : {Abilities::elementDamage, 5, 507}) GameDataManager::UnlockItem(id);
    ItemEffects::Apply(Abilities::shields);
    EXPECT_FALSE(isOffered(Abilities::elementDamage)) << "his only sign strikes nobody";
    ItemEffects::Apply(Abilities::rings);
    EXPECT_TRUE(isOffered(Abilities::elementDamage));
    EXPECT_FALSE(isOffered(Abilities::healing)) << "he is well";
    stargazer.hero.SetHp(10);
    EXPECT_TRUE(isOffered(Abilities::healing));

    HeroExperience& experience = stargazer.hero.experience;
    constexpr int quickStudy = 5, oneMoreCard = 102;
    EXPECT_TRUE(isOffered(quickStudy));
    EXPECT_FALSE(PlayerSkillSet::IsUseless(oneMoreCard));
    experience.runLevel = experience.pickedLevel = experience.levelCap + 1;
    EXPECT_FALSE(isOffered(quickStudy)) << "no level is left";
    EXPECT_TRUE(PlayerSkillSet::IsUseless(oneMoreCard));
}

TEST(Abilities, NoLevelOpensOneBeforeWhatItNeeds) {
    const TestWorld world("scenes/room.json");
    std::map<int, int> levels;  // 0: open from the start
    for (const auto& [level, row] : DataTable<PlayerLevelRow>::get_Rows())
        for (const int id : row.heroUnlocks) levels[id] = level;
    for (const auto& [id, row] : DataTable<AbilityRow>::get_Rows()) {
        const auto isOpen = [&, level = levels[id]](int needed) { return levels[needed] <= level; };
        EXPECT_TRUE(levels[id] == 0 || row.needs.empty() || std::ranges::any_of(row.needs, isOpen)) << id;
    }
}

TEST(Abilities, ThereIsAlwaysSomethingToChoose) {
    HeroWorld world(1);
    EXPECT_EQ(ItemEffects::RollChoices(3, 1, false), (std::vector{1005, 1007, 1018}));  // a new player's first
    LevelController& run = LevelController::get_Instance();
    for (int round = 0; round < 80; ++round) {
        run.mode = round % 2 ? GameMode::Endless : GameMode::Adventure;
        const std::vector<int> choices = ItemEffects::RollChoices(3, 1, true);
        ASSERT_FALSE(choices.empty());
        EXPECT_EQ(std::set(choices.begin(), choices.end()).size(), choices.size());
        ItemEffects::Apply(choices[0]);
    }
    EXPECT_EQ(ItemEffects::RollChoices(3, 1, true), std::vector{Abilities::healing});  // all else is owned
    run.mode = GameMode::Adventure;
    EXPECT_EQ(ItemEffects::RollChoices(9, 1, true, AbilityRow::RoomReward).size(), 4u);  // 20004 waits for a level
}
