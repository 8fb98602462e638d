#include "game/combat/hero/hero_footing.h"
#include "engine/physics/navigation.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/names.h"
#include "game/core/geometry.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

constexpr float halfWidth = 0.7f;  // a little slimmer than he is, so that he passes beside what he touches
constexpr float trapReach = 1.5f;  // from the middle of a trap: nearer to it, the next step could be into it

bool HeroFooting::CrossesObstacles() {
    return ItemEffects::HasItem(Abilities::overObstacles) || PlayerSkillSet::Has(Skills::overObstacles);
}

bool HeroFooting::CrossesWater() {
    return ItemEffects::HasItem(Abilities::overWater) || PlayerSkillSet::Has(Skills::overWater);
}

static unsigned Barriers() {
    return (HeroFooting::CrossesObstacles() ? 0 : LayerMask(Layers::obstacle)) |
           (HeroFooting::CrossesWater() ? 0 : LayerMask(Layers::water));
}

// Whoever stands at a trap already may leave it, but get no nearer.
static bool MeetsTrap(Vec3 from, Vec3 way) {
    const Ref<BoardBuilder>& board = GameRoot::get_Instance().levelObject;
    if (!board) return false;
    const Vec3 ahead = GameUtil::Direction(way);
    return std::ranges::any_of(board->trapPlaces, [&](Vec3 trap) {
        const Vec3 there = GameUtil::WithY(trap - from, 0);
        const float along = std::clamp(glm::dot(there, ahead), 0.0f, glm::length(way));
        const bool isLeaving = way != Vec3(0) && along == 0;
        if (isLeaving || glm::distance(there, ahead * along) >= trapReach) return false;
        const bool isPit = !Service<NavBoard>().IsFree(trap);
        return !isPit || !HeroFooting::CrossesWater();
    });
}

bool HeroFooting::CanGo(Vec3 way, unsigned others) const {
    way.y = 0;
    if (way == Vec3(0)) return true;
    const Vec3 from = GameUtil::WithY(hero.transform.Position(), 1);
    return !Physics::SphereCast(from, halfWidth, way, glm::length(way), Barriers() | others) && !MeetsTrap(from, way);
}

void HeroFooting::HoldGround() const {
    const Vec3 push = hero.rigidbody->Pushed(), before = hero.transform.Position() - push;
    if (push != Vec3(0) && !hero.moving && MeetsTrap(before, push)) hero.transform.SetPosition(before);
}

bool HeroFooting::CanStandAt(Vec3 place) {
    return BoardBuilder::get_Instance().CellAt(place) &&
           Physics::Overlap(GameUtil::WithY(place, 1), halfWidth, Barriers()).empty() && !MeetsTrap(place, Vec3(0));
}
