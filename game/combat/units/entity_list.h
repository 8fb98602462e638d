#pragma once

#include "engine/base/services.h"
#include "game/combat/units/unit.h"

// The living monsters of the room. All of them come from here. Everybody asks for them, so it is declared down here, while
// what it does stands in monsters/entity_list.cpp.
class EntityList {
public:
    static EntityList& get_Instance() { return Service<EntityList>(); }
    void SetUp();

    std::vector<Ref<Unit>> units;  // since the last PruneAndSort, the nearest to the hero first
    double lastHeroWarpTime = -1;  // when one of them last teleported onto the hero: all together may once a second
    struct {
        Ref<Unit> by;
        double time = 0;
        std::vector<int> rows;
    } lastBombedRows;

    int Find();                     // forgets the dead, and returns how many are left
    void PruneAndSort();            // as Find, and sorts the others
    std::vector<Ref<Unit>> Seen();  // sorted, without those who are dug in or have yet to appear

    GameObject& Spawn(int monsterId, Vec3 place);
    int BossHealth(bool maximum) const;                // with all that will come out of the bosses
    int CountAll() const;                              // with all that will come out of them
    static std::vector<int> PickModifiers(int count);  // of those that may harden this room
};
