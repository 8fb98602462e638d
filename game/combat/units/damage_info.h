#pragma once

#include "game/combat/units/hit_effect.h"
#include "game/core/calls.h"
#include "game/core/effects/effect_player.h"

// Where a hit comes from. It decides which modifiers are rolled and which reductions count.
enum class HitKind {
    Other,
    Attack,  // an ordinary attack: rolls both modifiers
    Shot,    // from monsters, as Contact: these roll the critical factor only
    Contact,
    Reflected,
    Self,  // cannot be reduced
};

// Of the hero's strikes.
enum class DisplayMode { Usual, Light, Heavy };

// Who deals a hit. It is known whose side he is on even when he is gone: what a monster leaves behind is no friend of
// the hero.
class Attacker : public Ref<Unit> {
public:
    Attacker() = default;  // nobody; he fights monsters
    Attacker(Unit& unit);
    Attacker(Unit* unit);
    Attacker(const Ref<Unit>& unit);

    bool isMonster = false;
};

// One hit on its way: plain data, copied as it goes. Whoever receives it changes only his own copy.
//     monster.TakeHit({.amount = 5, .source = this});
struct DamageInfo {
    int amount = 0;
    Attacker source = {};  // perhaps gone, or nobody
    bool allowLifesteal = false;
    bool forceMiss = false;
    bool showHitReaction = true;  // sound and flash

    HitKind kind = HitKind::Other;  // SetKind rolls the modifiers that go with it
    bool lethal = false;            // takes all that is left
    bool execute = false;           // takes all that is left; the number tells it apart from a lethal one
    float critMultiplier = 1;
    bool ignoreHitCooldown = false;
    StatusId statusId = StatusId::None;  // the hit is the damage part of a status
    HitEffect effect{.value = 1};        // for a receiver who survives

    int bonusVsKind1 = 0;  // more for walkers
    int bonusVsKind2 = 0;  // more for flyers
    int bonusVsBoss = 0;   // more for bosses, with skill 2011

    Calls onHit = {};                              // at the end of every hit, also a dodged one
    DisplayMode displayMode = DisplayMode::Usual;  // the number of a heavy one is marked
    UnitEffectKind hitFx = UnitEffectKind::None;   // plays on the receiver

    void SetKind(HitKind newKind);
    void RollModifiers();  // anew; needs a source
    DamageInfo& Scale(float factor);
};
