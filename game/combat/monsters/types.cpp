/*
 * Tells the type registry which fields can be filled from data and which functions can be called
 * by name for a monster. RegisterMonsters adds the table row, the small types that belong to a
 * monster and then Monster itself, whose builder it passes on to RegisterActions. That one adds
 * plain functions and members through the builder, and the text actions through the builder's
 * type. Values in brackets after a function stand in for its last parameters when the data leaves
 * them out.
 */
#include "engine/physics/physics.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/mover.h"
#include "game/combat/monsters/warning_lane.h"
#include "game/combat/units/action_text.h"
#include "game/run/names.h"

// A designer's names for all that a monster can do.
static void RegisterActions(TypeBuilder<Monster> monster) {
    // Free functions are listed by name and get the monster as their first argument; members of
    // Monster have to be given with an ampersand and their class.
    monster.Methods<MoveToRandomPoint, MoveTowardHero, StartChase, MoveForward, SetForwardSpeed, Rise, Turn>()
        .Methods<TrackHero, SnapToGround, LevelPitch, ChargeForward, DashAtHero, WarpToCenter, DelayedWarp>()
        .Methods<TweenForwardSpeed, Shove, SetDashState, SummonFromRow, BuffOthers, DestroySoon, DestroySelf>()
        .Methods<QueueEvent, ClearEvents, ApplyEnrage, SetAiState, SetPushImmune, PlaySoundByName, SetHitEffect, Hide,
                 HideAll, Show>()
        .Methods<SetBulletPrefab, SetBulletSpeed, SetBounceCount, SetShotLifetime, SetShotHoming, SetShotFinishA>()
        .Methods<SetShotFinishB, SetShotFinishOnExpire, SetSplitPlan, ShootAtHero>()
        .Methods<ClearShotFinish, ClearHitEffect, ClearShotHoming, ResetShotLifetime, ClearSplitPlan>()
        .Method<FireVolleyCode>("")
        .Method<FireFromMuzzle>(false, 0, 0, 0)
        .Method<FireAtHeroAngle>(0, 0)
        .Methods<FireTimedVolley>()
        .Methods<ShootRingPattern, RayFanFrom, Shockwave>()
        .Methods<&Monster::LandAsBoss, &Monster::FaceHero, &Monster::HopBack, &Monster::InvokeSkillEvent,
                 &Monster::OnAttackEvent, &Monster::StopActions>()
        .Methods<&Monster::SpawnOffspring, &Monster::ResetSkillState, &Monster::SetSlowed>();
    // No values follow the type, so the data has to give each argument.
    AddTextAction<Rotate>(monster.type);
    AddTextAction<DashReflect>(monster.type);
    AddTextAction<ChargeLane>(monster.type);
    AddTextAction<LapRun>(monster.type);
    // Two defaults, for the last two parameters; those before them must still be given.
    AddTextAction<Channel>(monster.type, std::string(), std::string());
    AddTextAction<Leap>(monster.type, false);
    AddTextAction<Charge>(monster.type);
    AddTextAction<Strafe>(monster.type);
    // Walls and obstacles together make the default mask; water isn't in it.
    AddTextAction<AimAndCast>(monster.type, "", LayerMask(Layers::wall, Layers::obstacle), "");
    AddTextAction<RepeatAction>(monster.type, false);
    AddTextAction<PlayStateThen>(monster.type);
    AddTextAction<SummonKin>(monster.type);
    AddTextAction<SetHitStatus>(monster.type);
    AddTextAction<ScaleStateTimesByHealth>(monster.type);
    AddTextAction<Teleport>(monster.type, false, false);
    AddTextAction<Burrow>(monster.type);
    AddTextAction<BombCells>(monster.type);
    AddTextAction<BombLines>(monster.type);
    AddTextAction<BombRows>(monster.type);
    AddTextAction<BombRings>(monster.type);
    AddTextAction<BombTrails>(monster.type);
    AddTextAction<RayFan>(monster.type);
    AddTextAction<SweepLasers>(monster.type);
    AddTextAction<SelfDestruct>(monster.type);
    AddTextAction<ScatterShot>(monster.type, 0, 0);
    AddTextAction<ScatterSpawn>(monster.type, 0, 0);
    AddTextAction<FanShot>(monster.type);
    // The defaults keep the order of the parameters: false is for the last but one, true for the
    // last.
    AddTextAction<BurstShot>(monster.type, false, true);
    AddTextAction<SpawnProjectileAtMuzzle>(monster.type, 0);
    AddTextAction<SpawnZoneAtMuzzle>(monster.type, 0);
    AddTextAction<RollRepeats>(monster.type);

    // The shot patterns. A parameter of type Repeats, as BurstAndReturn has, goes through its own
    // Read, so a count above 200 in the data throws instead of flooding the board.
    monster.Methods<BurstAndReturn, BurstAndAim, TrailEmitter, OrbitTurret, OrbitRing, WeavingShot, RecycleAll>();
    // For launchDelayMs, endMs and burst. Ten shots at 100 ms then set off 900 + 500 = 1400 ms
    // after the first appeared, and don't split, as that takes a burst.
    AddTextAction<RingWave>(monster.type, 500, 20000, std::string());
    // The width: dice stand 5 units to either side, wedges anywhere up to 10.
    AddTextAction<GridVolley>(monster.type, 10);
    // Takes whatever GridVolley has hung up, so data has to call it after that, and late enough
    // for the last shots to have appeared.
    AddTextAction<Run>(monster.type);
}

void RegisterMonsters(Types& types) {
    // The columns of the monster table. A new member of MonsterRow has to be named here as well
    // before data can fill it.
    types.Add<MonsterRow>()
        .Fields<&MonsterRow::modelId, &MonsterRow::baseId, &MonsterRow::groupId>()
        .Fields<&MonsterRow::size, &MonsterRow::rank>()
        .Fields<&MonsterRow::monsterClass, &MonsterRow::showBossBar, &MonsterRow::hitFxId, &MonsterRow::hitReaction>()
        .Fields<&MonsterRow::hp, &MonsterRow::attack, &MonsterRow::hpPerLevel, &MonsterRow::attackPerLevel>()
        .Fields<&MonsterRow::moveSpeed, &MonsterRow::actionIntervalMs, &MonsterRow::aiParameters>()
        .Fields<&MonsterRow::deathSpawn, &MonsterRow::summonTiers, &MonsterRow::skillWeights, &MonsterRow::skillCodes>()
        .Fields<&MonsterRow::timelineIds, &MonsterRow::rangeTimelines, &MonsterRow::cooldowns>()
        .Fields<&MonsterRow::attackFactors, &MonsterRow::attackSpeeds, &MonsterRow::beamFactor>();
    types.Add<AimTime>().Fields<&AimTime::seconds, &AimTime::width, &AimTime::clip>();
    types.Add<AimLeads>().Fields<&AimLeads::delay, &AimLeads::turn, &AimLeads::lines>();
    // This one and Enrage are what Monster's hpTriggers and enrage are made of, and are added
    // before it.
    types.Add<Monster::HpTrigger>()
        .Fields<&Monster::HpTrigger::hpFraction, &Monster::HpTrigger::onTrigger, &Monster::HpTrigger::cooldown>();
    types.Add<Monster::Enrage>().Fields<&Monster::Enrage::hpStep, &Monster::Enrage::speedStep>();
    // Known by its type alone: its bounce speed is a constant, so there is no field to set.
    types.Add<ForwardMover>();
    types.Add<PassiveStateTimer>();
    types.Add<WarningLane>();
    // Unit is named as the base. The fields come first, then the finished builder goes on to get
    // the actions.
    RegisterActions(
        types.Add<Monster, Unit>()
            .Fields<&Monster::attackEvents, &Monster::skillEvents, &Monster::eventWeights>()
            .Fields<&Monster::holdFacing, &Monster::aimFromMuzzle, &Monster::volley, &Monster::bounceCount>()
            .Fields<&Monster::hpTriggers, &Monster::enrage>());
}
