#include "game/combat/hero/hero_targeting.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/entity_list.h"
#include "game/combat/run/item_effects.h"
#include "game/core/geometry.h"
#include "game/run/board_builder.h"
#include "game/run/ground_probe.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

void HeroTargeting::ChooseTarget() {
    EntityList& monsters = EntityList::get_Instance();
    const Ref<Monster> previous = hero.currentTarget;
    hero.currentTarget = monsters.PruneAndSort() > 0 ? Choose(monsters) : Ref<Monster>();
    if (!hero.currentTarget) return;
    lastTargetPosition = hero.currentTarget->transform.Position();
    if (hero.specialAttackEvent.wired.empty()) return;
    if (previous && previous != hero.currentTarget) previous->ShowTargetMark(false);
    if (hero.targetable) AimSpecialAttack(*hero.currentTarget);
}

// The mark over the target tells the player that the attack can be made.
void HeroTargeting::AimSpecialAttack(Monster& target) {
    if (hero.driver->HasRested()) return target.ShowTargetMark(false);
    const Vec3 from = GameUtil::WithY(hero.transform.Position(), 0);
    const Vec3 to = GameUtil::WithY(target.transform.Position(), 0);
    const float distance = glm::distance(hero.transform.Position(), target.transform.Position());
    if (distance > 8 && distance < 17) target.ShowTargetMark(true);
    else target.FlashTargetMark();

    const Bounds bounds = target.hitCollider->GetBounds();
    const Vec3 middle = GameUtil::WithY((bounds.min + bounds.max) / 2.0f, 0);
    const float radius = (bounds.max.x - bounds.min.x) / 2;
    const float way = std::min(4.5f, glm::distance(middle, hero.transform.Position()) - radius) + radius;
    const Vec3 place = middle + GameUtil::Direction(from - to) * way;
    if (CanLandAt(place)) aimPoint = place;
    else target.ShowTargetMark(false);
}

bool HeroTargeting::CanLandAt(Vec3 place) {
    const bool overObstacles = ItemEffects::HasItem(Abilities::overObstacles);
    const bool overWater = ItemEffects::HasItem(Abilities::overWater);
    if (!BoardBuilder::get_Instance().CellAt(place)) return false;
    const Ground ground = GroundProbe::GroundKind(BoardBuilder::CellToWorld(BoardBuilder::WorldToCell(place)));
    if (ground == Ground::Obstacle && !overObstacles) return false;
    if (ground == Ground::Water && !overWater) return false;
    const unsigned mask =
        (overObstacles ? 0 : LayerMask(Layers::obstacle)) | (overWater ? 0 : LayerMask(Layers::water));
    for (const Vec3 corner : {Vec3(1, 0, 1), Vec3(1, 0, -1), Vec3(-1, 0, 1), Vec3(-1, 0, -1)})
        if (Physics::Raycast(GameUtil::WithY(place, 0.2f), GameUtil::Direction(corner), 0.7071f, mask)) return false;
    return true;
}

template <class Suits>
Ref<Monster> HeroTargeting::FirstOrNearest(const EntityList& monsters, const Suits& suits) {
    if (monsters.units.size() > 1)
        for (std::size_t i = 0; i < monsters.units.size(); ++i)
            if (suits(i)) return monsters.units[i];
    return monsters.units.front();
}

Ref<Monster> HeroTargeting::Choose(const EntityList& monsters) const {
    const auto isFree = [&](std::size_t i, unsigned mask) {  // the line of fire
        const Vec3 from = GameUtil::WithY(hero.transform.Position(), 0.5f);
        const Vec3 way = GameUtil::WithY(monsters.units[i]->transform.Position(), 0.5f) - from;
        return !Physics::Raycast(from, GameUtil::Direction(way), monsters.distances[i], mask);
    };
    constexpr unsigned obstacles = LayerMask(Layers::obstacle), anyBlock = LayerMask(Layers::obstacle, Layers::water);
    switch (hero.heroKind) {
        case 2: return FirstOrNearest(monsters, [&](std::size_t i) { return isFree(i, obstacles); });
        case 3:
            if (monsters.inRange.empty()) return {};
            return monsters.units[targetLast ? monsters.inRange.back() : monsters.inRange.front()];
        case 4:
            if (ItemEffects::HasItem(Abilities::aimAtNearest)) break;
            if (ItemEffects::HasItem(Abilities::closeTarget) && monsters.distances.front() <= 8) break;
            return FirstOrNearest(monsters, [&](std::size_t i) { return isFree(i, obstacles); });
        case 5:
            return FirstOrNearest(monsters, [&](std::size_t i) {
                return monsters.distances[i] < hero.attackRange.current || isFree(i, anyBlock);
            });
        default: break;
    }
    return monsters.units.front();
}

void HeroTargeting::UpdateMark() {
    if (!mark) {
        mark = hero.gameObject.Find(Parts::aim);
        if (!mark) return;
        mark->SetParent(*hero.gameObject.Parent());  // below the hero it would tremble while he runs
    }
    mark->SetActive(!hero.dead && hero.HasTarget() && hero.currentTarget->gameObject.IsActive());  // moles dig in
    if (!mark->IsActive()) return;
    const Bounds bounds = hero.currentTarget->hitCollider->GetBounds();
    mark->transform.localScale = Vec3(bounds.max.x - bounds.min.x);
    mark->transform.SetPosition(GameUtil::WithY(hero.currentTarget->transform.Position(), 0));
    mark->Get<Sprite>()->turn += 40 * DeltaTime();
}
