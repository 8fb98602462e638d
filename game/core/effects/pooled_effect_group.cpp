#include "game/core/effects/pooled_effect_group.h"
#include "engine/motion/tweens.h"
#include "game/run/game_root.h"

#include <glm/geometric.hpp>

PooledEffectGroup& PooledEffectGroup::get_Instance() { return *GameRoot::get_Instance().effectGroup; }

void PooledEffectGroup::Awake() {
    GameRoot::get_Instance().effectGroup = this;
    if (!spawnRoot) spawnRoot = gameObject.AddChild("Monsters");
    if (!effectHolder) effectHolder = gameObject.AddChild("Effects");
}

void PooledEffectGroup::RegisterEffect(GameObject& effect) {
    std::erase_if(activeEffects, [&](const auto& each) { return !each || !each->IsActive() || each == &effect; });
    bool isFirst = true;
    for (std::size_t i = activeEffects.size(); i-- > 0;) {
        GameObject& other = *activeEffects[i];
        if (other.name != effect.name) continue;
        if (glm::distance(other.transform.Position(), effect.transform.Position()) >= 0.3f) continue;
        if (!std::exchange(isFirst, false)) ObjectPool::Recycle(other);
    }
    activeEffects.push_back(effect);
}

void PooledEffectGroup::ClearLevelObjects() {
    const auto forEachActive = [](GameObject& parent, auto act) {
        std::vector<Ref<GameObject>> active;
        for (const auto& child : parent.Children())
            if (child->IsActiveSelf()) active.push_back(*child);
        for (const auto& each : active)
            if (each) act(*each);
    };
    forEachActive(*spawnRoot, &ObjectPool::Destroy);
    forEachActive(*effectHolder, [](GameObject& each) {
        Tweens::Kill(each);
        ObjectPool::Recycle(each);
    });
    activeEffects.clear();
}
