#pragma once

#include "game/combat/hero/hero_part.h"

class Unit;
enum class StatusId;

// What circles round the hero: a pair of orbs for each ability that gives them, and shields that catch shots.
class HeroOrbs : public HeroPart {
public:
    using HeroPart::HeroPart;

    void Refresh();                   // after a gain, a loss or a change of his attack
    static bool HasAny(StatusId id);  // of this element
    void LaunchElementOrbs(const Unit& target, float factor);
    void SendAway(float seconds);  // they are gone for as long as they strike elsewhere
};
