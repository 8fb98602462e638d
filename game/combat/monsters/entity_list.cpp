#include "game/combat/units/entity_list.h"
#include "engine/base/random.h"
#include "engine/scene/prefab.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/units/names.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>

#include <algorithm>
#include <set>

void EntityList::SetUp() {
    DataTable<MonsterRow>::Load("monsters");
    DataTable<ModifierRow>::Load("modifiers");
    DataTable<EffectRow>::Load("effects");
    DataTable<LevelUpRow>::Load("run_levels");
    DataTable<ChallengeRow>::Load("challenges");
    DataTable<LevelStats>::Load("level_stats");
}

GameObject& EntityList::Spawn(int monsterId, Vec3 place) {
    const MonsterRow& row = DataTable<MonsterRow>::Need(monsterId);
    GameObject& object =
        ::Spawn(fmt::format(Prefabs::monster, row.modelId), PooledEffectGroup::get_Instance().spawnRoot);
    object.transform.SetPosition(place);
    Monster& monster = *object.Get<Monster>();
    const Vec3 viewer{0, 0, -1};
    if (monster.holdFacing) object.transform.SetRotation(GameUtil::LookRotation(viewer));
    else GameUtil::LookAt(object.transform, Hero().transform.Position());
    const auto& ways = monster.skillEvents;
    const auto bounces = [](const WiredEvent& each) { return each.Calls("ChargeForward"); };
    if (std::any_of(ways.begin(), ways.end(), bounces))  // off the walls, so it starts on a diagonal
        object.transform.SetRotation(FromEuler({0, 90.0f * Service<Random>().Range(0, 4) + 45, 0}));
    monster.InitFromRow(row);
    units.push_back(monster);
    PruneAndSort();
    return object;
}

// A monster whose fuse burns counts as killed, but as long as it can hurt the hero, the room is not won.
int EntityList::Find() {
    std::erase_if(units, [](const Ref<Unit>& each) { return !each || (each->dead && !each->fuseBurns); });
    return static_cast<int>(units.size());
}

void EntityList::PruneAndSort() {
    if (Find() == 0) return;
    const auto distance = [hero = Hero().transform.Position()](const Ref<Unit>& each) {
        return glm::distance(each->transform.Position(), hero);
    };
    std::ranges::stable_sort(units, {}, distance);
}

static const Monster& AsMonster(const Ref<Unit>& unit) { return static_cast<const Monster&>(*unit); }
static const MonsterRow& RowOf(const Ref<Unit>& monster) { return *AsMonster(monster).row; }

std::vector<Ref<Unit>> EntityList::Seen() {
    PruneAndSort();
    std::vector<Ref<Unit>> seen;
    std::ranges::copy_if(units, std::back_inserter(seen), [](const Ref<Unit>& each) {
        return !each->dead && each->gameObject.IsActive() && AsMonster(each).isShown;
    });
    return seen;
}

// What will come out of a monster when it dies, and what out of that: each kind with its number, until one comes again.
template <class Visit>
static void ForEachOffspring(const MonsterRow& first, Visit visit) {
    std::set<int> known{first.id};
    const MonsterRow* row = &first;
    for (int count = 1; row->deathSpawn.size() >= 3 && row->deathSpawn[0] == 1;) {
        const int id = row->deathSpawn[1] < 0 ? row->id : row->deathSpawn[1];
        if (!known.insert(id).second) return;
        count *= row->deathSpawn[2];
        row = &DataTable<MonsterRow>::Need(id);
        visit(*row, count);
    }
}

int EntityList::CountAll() const {
    int all = 0;
    for (const Ref<Unit>& each : units) {
        if (!each) continue;  // it has left in this frame
        ++all;
        ForEachOffspring(RowOf(each), [&](const MonsterRow&, int count) { all += count; });
    }
    return all;
}

// The health that a boss will have, with the modifiers that are in force: more health, and another life.
static int FullHealth(const MonsterRow& row, int count) {
    const LevelController& level = LevelController::get_Instance();
    const auto share = [&](EffectKind kind) {
        const ModifierRow* modifier = level.FindModifier(static_cast<int>(kind));
        return modifier ? modifier->value : 0;
    };
    const bool isEndless = level.MonsterMode() == GameMode::Endless;
    const int health = isEndless ? static_cast<int>(row.hpPerLevel * LevelStats::Get(level.level).health) : row.hp;
    const float more = 1 + share(EffectKind::MoreHealth);
    return count * health + static_cast<int>((more - 1) * count * health) +
           static_cast<int>(more * count * health * share(EffectKind::ExtraLife));
}

int EntityList::BossHealth(bool maximum) const {
    int sum = 0;
    for (const Ref<Unit>& each : units) {
        if (!each) continue;
        const MonsterRow& row = DataTable<MonsterRow>::Need(RowOf(each).baseId);
        if (row.rank != Rank::Boss) continue;
        sum += maximum ? each->maxHp : std::max(each->hp, 0);
        sum += each->extraLives * AsMonster(each).HealthOfALife();
        ForEachOffspring(row, [&](const MonsterRow& child, int count) {
            if (child.rank == Rank::Boss) sum += FullHealth(child, count);
        });
    }
    return sum;
}

std::vector<int> EntityList::PickModifiers(int count) {
    const LevelController& level = LevelController::get_Instance();
    std::vector<int> candidates;
    for (const auto& [id, row] : DataTable<ModifierRow>::get_Rows())
        if (row.minLevel != 0 && level.mode != GameMode::Adventure &&
            (level.mode != GameMode::Endless || level.level >= row.minLevel))
            candidates.push_back(row.id);
    return RandomUtil::TakeSome(candidates, count);
}
