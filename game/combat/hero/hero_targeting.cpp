#include "game/combat/hero/hero_targeting.h"
#include "engine/base/clock.h"
#include "engine/physics/between_steps.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/geometry.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

void HeroTargeting::ChooseTarget() {
    const std::vector<Ref<Unit>> monsters = EntityList::get_Instance().Seen();
    const Ref<Unit> previous = hero.currentTarget;
    hero.currentTarget = monsters.empty() ? Ref<Unit>() : Choose(monsters);
    if (!hero.currentTarget) return;
    lastTargetPosition = hero.currentTarget->transform.Position();
    if (hero.specialAttackEvent.wired.empty()) return;
    if (previous && previous != hero.currentTarget) previous->ShowTargetMark(false);
    const RoomConfig* room = LevelController::get_Instance().currentRoom;
    if (hero.driver->IsDriving() && !(room && room->withholdsLeap)) AimSpecialAttack(*hero.currentTarget);
}

bool HeroTargeting::IsInLeapRange(const Unit& target) const {
    const float distance = DistanceTo(target);
    return distance > 8 && distance < 17;
}

// The mark over the target tells the player that the attack can be made.
void HeroTargeting::AimSpecialAttack(Unit& target) {
    if (hero.driver->HasRested()) return target.ShowTargetMark(false);
    const Vec3 from = GameUtil::WithY(hero.transform.Position(), 0);
    const Vec3 to = GameUtil::WithY(target.transform.Position(), 0);
    if (IsInLeapRange(target)) target.ShowTargetMark(true);
    else target.FlashTargetMark();

    const Bounds bounds = target.hitCollider->GetBounds();
    const Vec3 middle = GameUtil::WithY((bounds.min + bounds.max) / 2.0f, 0);
    const float radius = (bounds.max.x - bounds.min.x) / 2;
    const float way = std::min(4.5f, glm::distance(middle, hero.transform.Position()) - radius) + radius;
    const Vec3 place = middle + GameUtil::Direction(from - to) * way;
    if (HeroFooting::CanStandAt(place)) aimPoint = place;
    else target.ShowTargetMark(false);
}

float HeroTargeting::DistanceTo(const Unit& target) const {
    return glm::distance(target.transform.Position(), hero.transform.Position());
}

std::vector<Ref<Unit>> HeroTargeting::InRange() const {
    std::vector<Ref<Unit>> monsters = EntityList::get_Instance().Seen();
    std::erase_if(monsters, [this](const auto& each) { return DistanceTo(*each) > hero.attackRange.current; });
    return monsters;
}

// For a shot: one that grazes a hedge ends there.
bool HeroTargeting::HasFreeLine(const Unit& target) const {
    const Vec3 from = GameUtil::WithY(hero.transform.Position(), 0.5f), way = WayTo(target);
    return way == Vec3(0) || !Physics::SphereCast(from, 0.3f, way, glm::length(way), LayerMask(Layers::obstacle));
}

// Until he touches it.
Vec3 HeroTargeting::WayTo(const Unit& target) const {
    const Vec3 way = GameUtil::WithY(target.transform.Position() - hero.transform.Position(), 0);
    return GameUtil::Direction(way) * std::max(0.0f, glm::length(way) - target.anchors.size / 2);
}

Ref<Unit> HeroTargeting::Choose(const std::vector<Ref<Unit>>& monsters) const {
    const auto firstOrNearest = [&](auto suits) {
        const auto first = std::ranges::find_if(monsters, [&](const Ref<Unit>& each) { return suits(*each); });
        return first == monsters.end() ? monsters.front() : *first;
    };
    const auto isFree = [this](const Unit& each) { return HasFreeLine(each); };
    switch (hero.heroKind) {
        case HeroId::Lamplighter: return firstOrNearest(isFree);
        case HeroId::Smith: {
            const std::vector<Ref<Unit>> inRange = InRange();
            if (inRange.empty()) return {};
            return targetLast ? inRange.back() : inRange.front();
        }
        case HeroId::Stargazer:
            if (ItemEffects::HasItem(Abilities::aimAtNearest)) break;
            if (ItemEffects::HasItem(Abilities::closeTarget) && DistanceTo(*monsters.front()) <= 8) break;
            return firstOrNearest(isFree);
        case HeroId::Jester:
            return firstOrNearest([this](const Unit& each) {
                return DistanceTo(each) < hero.attackRange.current || hero.footing.CanGo(WayTo(each));
            });
        default: break;
    }
    return monsters.front();
}

void HeroTargeting::UpdateMark() {
    if (!mark) {
        mark = hero.gameObject.Find(Parts::aim);
        if (!mark) return;
        mark->SetParent(*hero.gameObject.Parent());  // below the hero it would tremble while he runs
    }
    mark->SetActive(!hero.dead && hero.HasTarget());
    if (!mark->IsActive()) return;
    const Bounds bounds = hero.currentTarget->hitCollider->GetBounds();
    mark->transform.localScale = Vec3(bounds.max.x - bounds.min.x);
    mark->transform.SetPosition(GameUtil::WithY(BetweenSteps::PlaceOf(hero.currentTarget->gameObject), 0));
    mark->Get<Sprite>()->turn += 40 * DeltaTime();
}

// Green while letting go will make him leap.
void HeroTargeting::UpdateAimLine() {
    const Ref<GameObject> object = hero.gameObject.Find(Parts::aimLine);
    const RoomConfig* room = LevelController::get_Instance().currentRoom;
    if (!object || !room) return;
    const bool isAiming = room->showsAimLine && !hero.dead && hero.HasTarget();
    const bool isMarked = isAiming && hero.currentTarget->IsTargetMarkShown();
    object->SetActive(isMarked || (isAiming && IsInLeapRange(*hero.currentTarget)));
    if (!object->IsActive()) return;
    Line& line = *object->Get<Line>();
    line.points = {GameUtil::WithY(BetweenSteps::PlaceOf(hero.gameObject), 1),
                   GameUtil::WithY(BetweenSteps::PlaceOf(hero.currentTarget->gameObject), 1)};
    line.color = line.endColor = isMarked ? Color{32, 209, 32} : Color{255, 0, 0};
}
