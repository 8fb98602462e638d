#pragma once

#include "game/ui/virtual_joystick.h"

class PlayerController;

// Turns the joystick into what the hero does: he walks while it is held; when it is let go, he stops, looks for a target
// and attacks, again and again.
class HeroDriver : public Component {
public:
    enum class Mode { Stand, Move, Attack };
    enum class Holder { Status = 1, Exit = 2, Action = 4, Fall = 8 };  // what can take the controls from the player

    Mode mode = Mode::Stand;
    int speedFactor = 1;            // -1: confused, he walks the other way
    Ref<VirtualJoystick> joystick;  // the scene's; without one, the hero waits

    // The joystick is obeyed when all have let go.
    void Hold(Holder who) { holders |= static_cast<unsigned>(who); }
    void Release(Holder who) { holders &= ~static_cast<unsigned>(who); }
    bool IsDriving() const { return holders == 0; }

    void SetMode(Mode newMode);
    void Step();       // chooses the mode
    void ApplyMode();  // does what the mode says
    bool HasRested() const {
        return modeHistory.size() == 3 && modeHistory.front() == Mode::Stand && modeHistory.back() == Mode::Stand;
    }
    bool HasJustMoved() const { return modeHistory.size() == 3 && modeHistory.front() == Mode::Move; }

    void Start() override;
    void FixedUpdate() override;
    void Update() override;

private:
    Mode NextMode() const;

    Ref<PlayerController> hero;
    unsigned holders = 0;
    std::vector<Mode> modeHistory;  // the last three
};
