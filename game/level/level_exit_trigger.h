#pragma once

#include "engine/scene/component.h"

// Beyond the gate: the hero who walks in there gets to the next room while the screen is covered.
class LevelExitTrigger : public Component {
public:
    void OnTriggerEnter(Collider& other) override;

    static void LeaveRoom();  // whichever way he goes
};
