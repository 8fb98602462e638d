#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/mover.h"
#include "game/combat/units/action_text.h"

// A designer's names for all that a monster can do.
static void RegisterActions(TypeBuilder<Monster> monster) {
    monster.Methods<MoveToRandomPoint, MoveTowardHero, StartChase, MoveForward, SetForwardSpeed, Rise, Turn>()
        .Methods<TrackHero, SnapToGround, LevelPitch, ChargeForward, DashAtHero, WarpToCenter, DelayedWarp>()
        .Methods<SummonFromRow, DestroySoon, SetBulletPrefab, SetSplitPlan, ShootAtHero>()
        .Method<FireVolleyCode>("")
        .Methods<ShootRingPattern>()
        .Methods<&Monster::FaceHero, &Monster::InvokeSkillEvent, &Monster::OnAttackEvent, &Monster::StopActions>()
        .Methods<&Monster::SpawnOffspring, &Monster::ResetSkillState, &Monster::SetSlowed>();
    AddTextAction<Rotate>(monster.type);
    AddTextAction<DashReflect>(monster.type);
    AddTextAction<ChargeLane>(monster.type);
    AddTextAction<LapRun>(monster.type);
    AddTextAction<Channel>(monster.type, std::string(), std::string());
    AddTextAction<Leap>(monster.type, false);
    AddTextAction<Teleport>(monster.type, false, false);
    AddTextAction<Burrow>(monster.type);
    AddTextAction<ScatterShot>(monster.type, 0, 0);
    AddTextAction<ScatterSpawn>(monster.type, 0, 0);
    AddTextAction<FanShot>(monster.type);
    AddTextAction<BurstShot>(monster.type, false, true);
    AddTextAction<SpawnProjectileAtMuzzle>(monster.type, 0);
    AddTextAction<SpawnZoneAtMuzzle>(monster.type, 0);
    AddTextAction<RollRepeats>(monster.type);
}

void RegisterMonsters(Types& types) {
    types.Add<MonsterRow>()
        .Fields<&MonsterRow::modelId, &MonsterRow::baseId, &MonsterRow::size, &MonsterRow::rank>()
        .Fields<&MonsterRow::monsterClass, &MonsterRow::showBossBar, &MonsterRow::hitFxId, &MonsterRow::hitReaction>()
        .Fields<&MonsterRow::hp, &MonsterRow::attack, &MonsterRow::hpPerLevel, &MonsterRow::attackPerLevel>()
        .Fields<&MonsterRow::moveSpeed, &MonsterRow::actionIntervalMs, &MonsterRow::aiParameters>()
        .Fields<&MonsterRow::deathSpawn, &MonsterRow::summonTiers, &MonsterRow::skillWeights, &MonsterRow::skillCodes>()
        .Fields<&MonsterRow::timelineIds, &MonsterRow::rangeTimelines, &MonsterRow::cooldowns>()
        .Fields<&MonsterRow::attackFactors, &MonsterRow::attackSpeeds, &MonsterRow::beamFactor>();
    types.Add<ForwardMover>();
    types.Add<PassiveStateTimer>();
    RegisterActions(
        types.Add<Monster, Unit>()
            .Fields<&Monster::attackEvents, &Monster::skillEvents, &Monster::eventWeights>()
            .Fields<&Monster::holdFacing, &Monster::aimFromMuzzle, &Monster::volley, &Monster::bounceCount>());
}
