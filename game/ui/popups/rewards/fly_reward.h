#pragma once

#include "engine/scene/component.h"
#include "game/progress/item_ids.h"

// Where rewards fly to. A counter's icon says in its prefab what belongs there: "RewardTarget": { "items": ["Coins"] }.
// Without any it takes whatever has no counter.
class RewardTarget : public Component {
public:
    std::vector<ItemIds::Item> items;

    static Ref<RewardTarget> For(int item);  // that can be seen now; null when there is none
    void Greet(int item);                    // one has arrived; 0: none of ItemIds
};

// Small pictures scatter and fly to their counter: Events::flyReward. They are the children of a pooled object.
class FlyReward : public Component {
public:
    // They start at an object, without one at the button that was pressed last, else in the middle.
    static void Show(int item, int count, Ref<GameObject> from = {});

    void OnEnable() override { transform.localScale = Vec3(1); }
    void Play(int item, int count, RewardTarget& target);

    static int CountFlying(int item);  // pictures that have not arrived

    void Awake() override;

private:
    int item = 0;
};
