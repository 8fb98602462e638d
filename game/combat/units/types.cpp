/*
 * Tells the type registry which fields and methods of units, effects and zones can be reached by
 * name. SkillInfo finds the actions of a timeline through such entries. The names come from the
 * members given as template arguments, so renaming an action here also changes what the timelines
 * must write.
 */
#include "game/combat/units/aggro_trail.h"
#include "game/combat/units/clip_events.h"
#include "game/combat/units/damage_zone.h"

void RegisterUnits(Types& types) {
    {
        using enum StatusId;
        types.Add<StatusId>().Members<None, Poison, Burn, Frost, Lightning>();
    }
    // The callbacks, the caster and the effect object are not registered: code fills them in.
    types.Add<HitEffect>().Fields<&HitEffect::kind, &HitEffect::value, &HitEffect::duration, &HitEffect::level>();
    types.Add<EffectRow>().Fields<&EffectRow::blockingStatuses, &EffectRow::anchorKind, &EffectRow::baseSize>();
    // PlaySound and its neighbours are free functions, registered beside the members so that they
    // are called in the same way.
    types.Add<ActorBase>()
        .Methods<&ActorBase::PlayTimeline, &ActorBase::EndAction>()
        .Method<&ActorBase::PlayClip>(-1)
        .Methods<PlaySound, AttachEffect, PlayChildEffect, SpawnAfterimage>()
        .Method<SpawnEffect>(0, 0, 0);
    // maxHp is registered but hp is not, as InitUnit derives hp from it.
    types.Add<Unit, ActorBase>()
        .Fields<&Unit::bulletPrefab, &Unit::usesTimelines, &Unit::freesCellsOnContact, &Unit::onHurt, &Unit::maxHp>()
        .Fields<&Unit::attackRange, &Unit::bulletSpeed, &Unit::turnSpeed>()
        .Methods<&Unit::FireVolley, &Unit::SetMoving>();
    types.Add<DamageZone>()
        .Fields<&DamageZone::mode, &DamageZone::statusId, &DamageZone::hitInterval, &DamageZone::activeDuration>()
        .Fields<&DamageZone::soundKind, &DamageZone::poisonInterval, &DamageZone::pushStrength>()
        .Fields<&DamageZone::targetPriority, &DamageZone::tauntPriority, &DamageZone::effects,
                &DamageZone::entryEvent>();
    types.Add<DamageZone::ZoneEffectEntry>()
        .Fields<&DamageZone::ZoneEffectEntry::kind, &DamageZone::ZoneEffectEntry::value,
                &DamageZone::ZoneEffectEntry::duration>()
        .Fields<&DamageZone::ZoneEffectEntry::interval>();
    types.Add<AggroTrail::TimedEvent>().Fields<&AggroTrail::TimedEvent::interval, &AggroTrail::TimedEvent::event>();
    types.Add<AggroTrail>()
        .Fields<&AggroTrail::events, &AggroTrail::onCall, &AggroTrail::sweeps, &AggroTrail::width,
                &AggroTrail::weight>()
        .Methods<&AggroTrail::FireTimedEvent>();
}
