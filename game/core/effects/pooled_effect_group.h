#pragma once

#include "engine/scene/component.h"

// The parents of all that a room brings forth, so that leaving it can clear them.
class PooledEffectGroup : public Component {
public:
    static PooledEffectGroup& get_Instance();

    Ref<GameObject> spawnRoot;     // monsters: destroyed when the room is left
    Ref<GameObject> effectHolder;  // shots, zones, effects: back to the pool then

    void RegisterEffect(GameObject& effect);  // of looping ones of a kind, only the last two stay at one place
    void ClearLevelObjects();

    void Awake() override;

private:
    std::vector<Ref<GameObject>> activeEffects;
};
