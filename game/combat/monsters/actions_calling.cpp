#include "engine/base/random.h"
#include "engine/base/rounding.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/framework/event_bus.h"
#include "game/run/board_builder.h"

#include <algorithm>

// The floor tells where it will stand. It comes whatever becomes of whoever has called it.
static Monster& Call(int id) {
    const Vec3 place = BoardBuilder::CellToWorld(BoardBuilder::get_Instance().RandomFreeCell());
    Monster& monster = *EntityList::get_Instance().Spawn(id, place).Get<Monster>();
    monster.AppearAfter(0.5f, States::appear);
    return monster;
}

void SummonFromRow(Monster& monster) {
    const auto& called = monster.row->deathSpawn;
    if (called.size() < 3 || called[0] != 2) return;
    for (int i = 0; i < std::min(called[2], MonsterRow::mostCalled); ++i) Call(called[1]);
}

void SummonKin(Monster& monster, int, float hpShare) {
    const auto tier = [](const MonsterRow& row, std::size_t place) {
        return place < row.summonTiers.size() ? row.summonTiers[place] : 0;
    };
    std::vector<int> kin;
    for (const auto& [id, row] : DataTable<MonsterRow>::get_Rows())
        if (row.rank == monster.row->rank && tier(row, 0) != 0 && tier(row, 0) <= tier(*monster.row, 1))
            kin.push_back(row.id);
    if (kin.empty()) return;
    Monster& called = Call(Service<Random>().Pick(kin));
    called.maxHp = RoundToInt(hpShare * monster.maxHp);
    called.SetHp(called.maxHp);
    EventBus::Send(Events::bossHealth);
}

void BuffOthers(Monster& monster) {
    const HitEffect guard{.kind = EffectKind::Invulnerable, .duration = 2};
    const HitEffect mirror{
        .kind = EffectKind::Reflect, .value = 0.2f, .duration = 2};  // else a strong hero shoots himself
    const HitEffect& buff = Service<Random>().Chance(0.5f) ? guard : mirror;
    for (const auto& each : std::vector(EntityList::get_Instance().units))
        if (each && each.Get() != &monster) each->ApplyEffect(buff);
}
