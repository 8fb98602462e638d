#include "game/combat/hero/hero_orbs.h"
#include "engine/base/rounding.h"
#include "game/combat/hero/motion_step.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/core/object_pool.h"

#include <fmt/format.h>

static constexpr struct {
    int ability;
    StatusId status;  // none: shields
} givers[] = {{14, StatusId::Poison},    {15, StatusId::Burn},        {16, StatusId::Frost},
              {17, StatusId::Lightning}, {1006, StatusId::Poison},    {1007, StatusId::Burn},
              {1008, StatusId::Frost},   {1009, StatusId::Lightning}, {5001, StatusId::Burn},
              {5002, StatusId::Frost},   {5003, StatusId::Lightning}, {5004, StatusId::Poison},
              {1011, StatusId::None},    {5010, StatusId::None}};

void HeroOrbs::Refresh() {
    GameObject& middle = *hero.gameObject.Find(Parts::orbits);
    std::vector<Ref<GameObject>> pairs;
    for (const auto& child : middle.Children())
        if (child->IsActiveSelf()) pairs.push_back(*child);
    for (const auto& each : pairs) ObjectPool::Recycle(*each);
    pairs.clear();

    for (const auto& [ability, status] : givers) {
        if (!ItemEffects::HasItem(ability)) continue;
        const auto pair = ObjectPool::Spawn(fmt::format(Prefabs::orbit, MemberName(status)), middle);
        if (!pair) continue;
        pairs.push_back(pair);
        const int damage = RoundToInt(ItemEffects::ValueOf(ability) * hero.attack.current);
        for (const Ref<MotionStep>& each : pair->GetAllInChildren<MotionStep>()) each->Apply(status, hero, damage);
    }
    for (std::size_t i = 0; i < pairs.size(); ++i)  // over half a turn, since each has two sides
        pairs[i]->transform.localRotation = FromEuler({0, 180.0f * i / pairs.size(), 0});
}
