#include "game/combat/monsters/entity_list.h"
#include "engine/scene/prefab.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/names.h"
#include "game/core/geometry.h"
#include "game/core/pooled_effect_group.h"
#include "game/run/board_builder.h"
#include "game/run/run_rows.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>

#include <algorithm>

void EntityList::SetUp() {
    DataTable<MonsterRow>::Load("monsters");
    DataTable<ModifierRow>::Load("modifiers");
    DataTable<EffectRow>::Load("effects");
}

GameObject& EntityList::Spawn(int monsterId, Vec3 point) {
    const MonsterRow& row = DataTable<MonsterRow>::Need(monsterId);
    GameObject& object =
        ::Spawn(fmt::format(Prefabs::monster, row.modelId), PooledEffectGroup::get_Instance().spawnRoot);
    object.transform.SetPosition(point * Vec3(1, 1, BoardBuilder::depthScale));
    GameUtil::LookAt(object.transform, Hero().transform.Position());
    Monster& monster = *object.Get<Monster>();
    monster.row = &row;
    monster.baseId = row.baseId;
    monster.maxHp = row.hp;
    monster.InitUnit(Prefabs::monsterBar);
    monster.body->transform.localScale *= row.size;
    units.push_back(monster);
    PruneAndSort();
    return object;
}

int EntityList::Find() {
    std::erase_if(units, [](const Ref<Monster>& each) { return !each || each->dead; });
    return static_cast<int>(units.size());
}

int EntityList::PruneAndSort() {
    if (Find() > 0) return SortByDistance();
    distances.clear();
    inRange.clear();
    return 0;
}

int EntityList::SortByDistance() {
    const Vec3 hero = Hero().transform.Position();
    std::vector<std::pair<float, Ref<Monster>>> byDistance;
    for (const Ref<Monster>& each : units)
        byDistance.emplace_back(glm::distance(each->transform.Position(), hero), each);
    std::stable_sort(byDistance.begin(), byDistance.end(),
                     [](const auto& one, const auto& other) { return one.first < other.first; });
    distances.clear();
    inRange.clear();
    for (std::size_t i = 0; i < byDistance.size(); ++i) {
        const auto& [distance, monster] = byDistance[i];
        units[i] = monster;
        distances.push_back(distance);
        if (distance <= Hero().attackRange.current) inRange.push_back(static_cast<int>(i));
    }
    return static_cast<int>(units.size());
}
