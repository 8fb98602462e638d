#include "game/combat/hero/hero_driver.h"
#include "engine/base/clock.h"
#include "engine/scene/scene.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/units/entity_list.h"

void HeroDriver::Start() {
    hero = gameObject.Get<PlayerController>();
    joystick = Service<Scene>().root.GetInChildren<VirtualJoystick>();
    SetMode(mode);
}

void HeroDriver::SetMode(Mode newMode) {
    mode = newMode;
    modeHistory.push_back(mode);
    if (modeHistory.size() > 3) modeHistory.erase(modeHistory.begin());
}

// All on the beat of physics: a mode that no fixed step has seen would be lost.
void HeroDriver::FixedUpdate() {
    hero->footing.HoldGround();
    if (joystick && joystick->IsActive()) Step();
    ApplyMode();
}

void HeroDriver::Update() {
    if (Service<Clock>().isPaused && hero->moving) hero->StopMoving();  // and his steps fall silent
}

void HeroDriver::Step() {
    if (!IsDriving() || hero->dead) return;
    if (const Mode next = NextMode(); next != mode || next == Mode::Move) SetMode(next);
}

HeroDriver::Mode HeroDriver::NextMode() const {
    if (joystick->isHeld) return Mode::Move;
    if (mode == Mode::Stand) return EntityList::get_Instance().Find() > 0 ? Mode::Attack : Mode::Stand;
    return mode == Mode::Attack && !hero->canAttack ? Mode::Attack : Mode::Stand;
}

void HeroDriver::ApplyMode() {
    if (hero->dead) return;
    switch (mode) {
        case Mode::Stand: return hero->StopMoving();
        case Mode::Move: return hero->MoveStep(joystick->Direction() * static_cast<float>(speedFactor));
        case Mode::Attack: return hero->TryAttack();
    }
}
