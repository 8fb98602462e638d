#include "game/combat/monsters/monster.h"

void RegisterMonsters(Types& types) {
    types.Add<MonsterRow>()
        .Fields<&MonsterRow::modelId, &MonsterRow::baseId, &MonsterRow::size, &MonsterRow::rank>()
        .Fields<&MonsterRow::monsterClass, &MonsterRow::showBossBar, &MonsterRow::hitFxId, &MonsterRow::hitReaction>()
        .Fields<&MonsterRow::hp, &MonsterRow::attack, &MonsterRow::hpPerLevel, &MonsterRow::attackPerLevel>()
        .Fields<&MonsterRow::moveSpeed, &MonsterRow::actionIntervalMs, &MonsterRow::aiParameters>()
        .Fields<&MonsterRow::deathSpawn, &MonsterRow::summonTiers, &MonsterRow::skillWeights, &MonsterRow::skillCodes>()
        .Fields<&MonsterRow::timelineIds, &MonsterRow::rangeTimelines, &MonsterRow::cooldowns>()
        .Fields<&MonsterRow::attackFactors, &MonsterRow::attackSpeeds, &MonsterRow::beamFactor>();
    types.Add<Monster, Unit>()
        .Fields<&Monster::attackEvents, &Monster::skillEvents, &Monster::eventWeights>()
        .Fields<&Monster::holdFacing, &Monster::aimFromMuzzle>();
}
