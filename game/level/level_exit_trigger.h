#pragma once

#include "engine/scene/component.h"

// In the open gate: the hero who walks in there gets to the next room while the screen is covered.
class LevelExitTrigger : public Component {
public:
    void OnTriggerStay(Collider& other) override;

    static void LeaveRoom();  // whichever way he goes
};
