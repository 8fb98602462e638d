#include "game/combat/run/item_effects.h"
#include "game/combat/units/names.h"
#include "game/core/object_pool.h"
#include "game/level/drop_pickup.h"
#include "tests/game/combat/arena.h"

// What a monster leaves when it dies or goes, and when the room is clear.

TEST(MonsterEnd, SplitsIntoOthersWithoutEnd) {
    Arena world;
    for (const auto& [id, first] : DataTable<MonsterRow>::get_Rows()) {
        std::vector<int> line{first.id};
        for (const MonsterRow* row = &first; row->deathSpawn.size() >= 3 && row->deathSpawn[0] == 1;) {
            row = &DataTable<MonsterRow>::Need(row->deathSpawn[1]);
            ASSERT_EQ(std::count(line.begin(), line.end(), row->id), 0)
                << "monster " << row->id << " comes out of itself";
            line.push_back(row->id);
        }
    }
}

TEST(MonsterEnd, LeavesOffspringAndCoins) {
    Arena world;
    world.room.kind = RoomKind::Fight;
    Monster& jelly = world.Put(6, {0, 0, 8});
    EXPECT_EQ(EntityList::get_Instance().CountAll(), 4);
    world.Run(0.2s);
    jelly.TakeHit({.amount = 1000});
    EXPECT_TRUE(jelly.dead);
    EXPECT_EQ(EntityList::get_Instance().Find(), 3);
    EXPECT_FALSE(LevelController::get_Instance().roomFinished);
    world.Run(0.2s);
    EXPECT_GE(world.Root().GetAllInChildren<DropPickup>().size(), 2u);
    for (const auto& each : std::vector(EntityList::get_Instance().units)) each->TakeHit({.amount = 1000});
    EXPECT_EQ(EntityList::get_Instance().Find(), 0);
    EXPECT_FALSE(LevelController::get_Instance().roomFinished) << "a question ends nothing";
    EXPECT_EQ(world.hero.TakeHit({.amount = 10}), 0) << "what is won is over at once";
    world.Run(0.02s);
    EXPECT_TRUE(LevelController::get_Instance().roomFinished);
    EXPECT_EQ(world.hero.experience.killCount, 4);
    world.Run(2s);
    EXPECT_EQ(world.Root().GetAllInChildren<Monster>().size(), 0u);
}

TEST(MonsterEnd, TheRoomIsClearedHoweverTheLastOneWent) {
    Arena world;
    world.room.kind = RoomKind::Fight;
    Monster& thief = world.Put(4, {0, 0, 8});
    world.Run(0.2s);
    Do(thief, "DestroySoon()");
    EXPECT_FALSE(LevelController::get_Instance().roomFinished);
    world.Run(0.5s);
    EXPECT_TRUE(LevelController::get_Instance().roomFinished);
}

TEST(MonsterEnd, AThiefMayLeaveWhileABossIsHit) {
    Arena world;
    Monster& boss = world.Put(101, {0, 0, 8});
    Monster& thief = world.Put(24, {3, 0, 8});
    world.Run(0.2s);
    Do(thief, "DestroySelf()");
    EXPECT_EQ(boss.TakeHit({.amount = 10}), 10);
    EXPECT_EQ(EntityList::get_Instance().BossHealth(false), boss.hp);
}

// The next one gets its bar.
TEST(MonsterEnd, NothingGoesOnWithTheBarOfWhoeverIsGone) {
    Arena world;
    Monster& first = world.Put(1, {0, 0, 8});
    first.ShowTargetMark(true);
    first.FlashTargetMark();
    world.Run(0.5s);
    const Ref<ValueBar> bar = first.hpBar;
    ObjectPool::Destroy(first.gameObject);
    Monster& next = world.Put(1, {0, 0, 8});
    ASSERT_EQ(next.hpBar, bar);
    bar->ShowMark(true);
    world.Run(0.6s);
    EXPECT_TRUE(next.IsTargetMarkShown());
}

TEST(MonsterEnd, BossesLeaveAllAtTheEnd) {
    Arena world;
    world.room.kind = RoomKind::Boss;
    Monster& first = world.Put(7, {0, 0, 8});
    Monster& last = world.Put(7, {3, 0, 8});
    world.Run(0.2s);
    first.TakeHit({.amount = 1000});
    EXPECT_TRUE(world.Root().GetAllInChildren<DropPickup>().empty());
    last.TakeHit({.amount = 1000});
    EXPECT_GE(world.Root().GetAllInChildren<DropPickup>().size(), 6u);  // coins and two hearts
}

TEST(MonsterEnd, ItsDeathSendsShotsWithTheItem) {
    Arena world;
    ItemEffects& items = ItemEffects::get_Instance();
    ++items.counts[Abilities::killShots].count;
    items.bonus12 = 8;
    Monster& monster = world.Put(4, {0, 0, 8});
    Monster& other = world.Put(4, {8, 0, 8});
    world.Run(0.2s);
    const int before = other.hp;
    monster.TakeHit({.amount = 1000});
    EXPECT_EQ(world.Shots().size(), 8u);
    world.Run(0.3s);
    EXPECT_LT(other.hp, before);
}

TEST(MonsterEnd, ItsDeathHoldsOthersBackWithTheItem) {
    Arena world;
    ++ItemEffects::get_Instance().counts[Abilities::killCloud].count;
    Monster& monster = world.Put(4, {0, 0, 8});
    const Monster &near = world.Put(4, {2, 0, 8}), &far = world.Put(4, {8, 0, 8});
    world.Run(0.2s);
    monster.TakeHit({.amount = 1000});
    world.Run(0.3s);
    EXPECT_EQ(near.moveSpeedFactor, 0.5f);
    EXPECT_EQ(far.moveSpeedFactor, 1);
}
