#pragma once

#include "game/combat/hero/hero_part.h"

// Hero 5's gauge. It fills by itself and with every hit; when it is full, the burst begins, and spins spend it.
class HeroCharge : public HeroPart {
public:
    using HeroPart::HeroPart;

    static constexpr float full = 100;
    float charge = 0;
    bool burstActive = false;

    float gainFactor = 1;
    float burstDrainFactor = 1;  // of what spins take of it
    float drainScale = 1;        // of all that attacks take of it

    void AddCharge(float amount);  // a burst only loses, otherwise it only gains
    void DrainCharge(float seconds) { AddCharge(-drainScale * full * seconds); }
    void Step();  // once a frame
    float Share() const { return charge / full; }
    float SpinSeconds() const;  // for which a full one lasts

private:
    void ShowBurst(bool isOn);
};
