/*
 * Casts a ray ahead in each frame and shows just those floor pieces that lie before the first
 * thing to stop the monster. It must hang somewhere below a Monster, whose class decides what
 * counts as a stop.
 */
#include "game/combat/monsters/warning_lane.h"
#include "engine/physics/physics.h"
#include "game/combat/monsters/monster.h"
#include "game/core/geometry.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

void WarningLane::LateUpdate() {
    const Monster& monster = *gameObject.GetInParents<Monster>();
    unsigned stops = LayerMask(Layers::wall);
    if (monster.Class() == MonsterClass::Walker) stops |= LayerMask(Layers::water);
    if (monster.Class() == MonsterClass::Walker && !monster.freesCellsOnContact) stops |= LayerMask(Layers::obstacle);
    const Vec3 from = GameUtil::WithY(transform.Position(), 0.5f);
    const auto stop = Physics::Raycast(from, GameUtil::Forward(transform), 30, stops);
    // Half a unit more, so the piece at the obstacle shows too: a hit at 4 lights pieces nearer
    // than 4.5.
    const float length = stop ? stop->distance + 0.5f : 30;
    for (const auto& each : gameObject.Children())
        each->SetActive(glm::distance(GameUtil::WithY(each->transform.Position(), 0.5f), from) < length);
}
