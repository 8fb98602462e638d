#pragma once

#include "engine/scene/component.h"
#include "game/core/object_pool.h"

// The parents of all that a room brings forth, so that leaving it can clear them.
class PooledEffectGroup : public Component {
public:
    static PooledEffectGroup& get_Instance();

    Ref<GameObject> spawnRoot;     // monsters: destroyed when the room is left
    Ref<GameObject> effectHolder;  // shots, zones, effects: back to the pool then

    // From the pool, until the room is left. It wakes at the place of its prefab, or at the given one.
    static Ref<GameObject> Spawn(const std::string& name) {
        return ObjectPool::Spawn(name, get_Instance().effectHolder);
    }
    static Ref<GameObject> Spawn(const std::string& name, Vec3 place, Quat rotation = {1, 0, 0, 0}) {
        return ObjectPool::Spawn(name, get_Instance().effectHolder, place, rotation);
    }

    void RegisterEffect(GameObject& effect);  // of looping ones of a kind, only the last two stay at one place
    void ClearLevelObjects();

    void Awake() override;

private:
    std::vector<Ref<GameObject>> activeEffects;
};
