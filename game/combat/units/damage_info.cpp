#include "game/combat/units/damage_info.h"
#include "engine/base/rounding.h"
#include "game/combat/units/unit.h"
#include "game/run/names.h"

Attacker::Attacker(Unit& unit) : Ref(unit), isMonster(unit.gameObject.tag == Tags::monster) {}
Attacker::Attacker(Unit* unit) : Attacker(Ref(unit)) {}
Attacker::Attacker(const Ref<Unit>& unit) {
    if (unit) *this = *unit;
}

void DamageInfo::SetKind(HitKind newKind) {
    kind = newKind;
    if (!source) return;
    if (kind == HitKind::Attack && statusId == StatusId::None) lethal = source->RollLethal();
    if (kind == HitKind::Attack || kind == HitKind::Shot || kind == HitKind::Contact)
        critMultiplier = source->RollCritMultiplier();
}

void DamageInfo::RollModifiers() {
    lethal = source->RollLethal();
    critMultiplier = source->RollCritMultiplier();
}

DamageInfo& DamageInfo::Scale(float factor) {
    for (int* each : {&amount, &bonusVsKind1, &bonusVsKind2, &bonusVsBoss}) *each = RoundToInt(factor * *each);
    return *this;
}
