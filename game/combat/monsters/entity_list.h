#pragma once

#include "game/combat/monsters/monster.h"

// The living monsters of the room, the nearest to the hero first. All monsters come from here.
class EntityList {
public:
    static EntityList& get_Instance() { return Service<EntityList>(); }
    void SetUp();

    std::vector<Ref<Monster>> units;
    std::vector<float> distances;  // to the hero, of each unit
    std::vector<int> inRange;      // places in `units` of those whom the hero can reach

    int Find();          // forgets the dead; how many are left
    int PruneAndSort();  // and sorts the others
    int SortByDistance();

    GameObject& Spawn(int monsterId, Vec3 point);  // its z counts cells: the board's depth is added
    int BossHealth(bool maximum) const;            // with all that will come out of the bosses
    int CountAll() const;                          // likewise, of all
};
