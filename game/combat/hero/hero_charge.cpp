#include "game/combat/hero/hero_charge.h"
#include "engine/base/clock.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"

// A share of a full gauge that a burst loses each second.
constexpr float spinDrain = 66.7f, restDrain = 10;

void HeroCharge::AddCharge(float amount) {
    if (burstActive ? amount < 0 : amount > 0) charge = std::clamp(charge + amount, 0.0f, full);
    if (charge >= full || charge <= 0) ShowBurst(charge >= full);
    hero.hpBar->SetChargeSprite(burstActive);
    hero.hpBar->SetChargeFill(Share());
}

float HeroCharge::SpinSeconds() const { return full / (spinDrain * burstDrainFactor * drainScale); }

void HeroCharge::ShowBurst(bool isOn) {
    if (std::exchange(burstActive, isOn) == isOn) return;
    if (const auto ring = hero.gameObject.Find(Parts::specialReady)) ring->SetActive(isOn);
}

void HeroCharge::Step() {
    const float seconds = DeltaTime();
    if (!burstActive) return AddCharge(seconds * restDrain * gainFactor);
    if (hero.channels.spinActive) {
        AddCharge(-seconds * spinDrain * burstDrainFactor * drainScale);
        if (charge <= 0) hero.EndAction();
    } else if (charge < full) {  // a full one waits for its spin
        AddCharge(-seconds * restDrain);
    }
}
