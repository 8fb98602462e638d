#include "game/combat/shots/damage_zone.h"
#include "game/combat/monsters/monster.h"
#include "game/run/names.h"

void DamageZone::SetDamageInfo(const DamageInfo& info) {
    damage = info;
    const bool isMonsters = dynamic_cast<Monster*>(info.source.Get());
    targetTag = isMonsters ? Tags::hero : Tags::monster;
}
