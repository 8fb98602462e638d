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
    double lastHeroWarpTime = -1;  // when one of them last teleported onto the hero: all together may once a second

    int Find();          // forgets the dead; how many are left
    int PruneAndSort();  // and sorts the others
    int SortByDistance();

    GameObject& Spawn(int monsterId, Vec3 point);      // its z counts 2 for each row: the board's depth is added
    int BossHealth(bool maximum) const;                // with all that will come out of the bosses
    int CountAll() const;                              // likewise, of all
    static std::vector<int> PickModifiers(int count);  // of those that may harden this room
};
