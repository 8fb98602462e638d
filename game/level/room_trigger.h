#pragma once

#include "engine/scene/component.h"
#include "game/run/run_state.h"

// Somebody or something that the hero can meet in a cleared room. One touch is enough.
class RoomTrigger : public Component {
public:
    RoomReward kind = RoomReward::Stranger;

    void OnTriggerEnter(Collider& other) override;
};
