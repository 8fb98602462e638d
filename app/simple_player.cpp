#include "app/simple_player.h"
#include "engine/motion/animator.h"
#include "engine/physics/navigation.h"
#include "engine/system/input.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/shots/projectile_base.h"
#include "game/combat/units/damage_zone.h"
#include "game/combat/units/entity_list.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/geometry.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

#include <glm/geometric.hpp>

using namespace std::chrono_literals;

constexpr float heroRadius = 0.7f;

static Vec2 OnBoard(Vec3 way) { return {way.x, way.z}; }

void SimplePlayer::Play(std::chrono::duration<double> time) {
    for (long frames = std::lround(time / 0.02s); frames > 0; --frames) {
        stage.Root();
        if (framesLeft-- <= 0) Decide();
        const Vec2 pad{360, 300}, finger = touches ? pad + 60.0f * way : pad;
        if (runs || touches) Service<Input>().Touch(finger, runs);
        touches = runs;
        stage.Run(0.02s);
    }
}

// Each decision holds for a moment, as people's do.
void SimplePlayer::Decide() {
    framesLeft = 12;
    const bool isCleared = LevelController::get_Instance().roomFinished;
    const bool isTight = RoomAt(Hero().transform.Position()) < 4, isInVain = ShootsInVain();
    runs = habit != Habit::Stands && (isCleared || isTight || isInVain || habit == Habit::Flees);
    if (!runs) return;
    if (isCleared) way = WayToGate();
    else if (isTight || habit == Habit::Flees) way = WayOut();
    else way = WayToMonster();
}

// Something stands in the way of the shots, so it walks a little nearer, and tries again.
bool SimplePlayer::ShootsInVain() {
    int health = 0;
    for (const Ref<Unit>& each : EntityList::get_Instance().units) health += each ? each->hp : 0;
    vainDecisions = std::exchange(lastHealth, health) == health ? vainDecisions + 1 : 0;
    return health > 0 && vainDecisions % 12 > 8;
}

Vec2 SimplePlayer::WayTo(Vec3 goal) {
    const Vec3 place = Hero().transform.Position();
    return glm::normalize(OnBoard(Service<NavBoard>().NextCorner(place, goal, heroRadius) - place));
}

Vec2 SimplePlayer::WayToMonster() {
    for (const Ref<Unit>& each : EntityList::get_Instance().units)  // the nearest first
        if (each) return WayTo(each->transform.Position());
    return {0, 1};
}

Vec2 SimplePlayer::WayToGate() {
    const Vec3 place = Hero().transform.Position(), inFront = BoardBuilder::get_Instance().RowPosition(1);
    if (std::abs(place.x - inFront.x) < 1 && place.z > inFront.z - 1) return {0, 1};
    return WayTo(inFront);
}

// To where there is most room; if that is everywhere, on as before.
Vec2 SimplePlayer::WayOut() const {
    const Vec3 place = Hero().transform.Position();
    Vec2 best = -way;
    float most = 0;
    for (int angle = 0; angle < 360; angle += 45) {
        const Vec3 ahead = FromEuler({0, angle, 0}) * Vec3(0, 0, 1), end = place + 3.5f * ahead;
        if (Service<NavBoard>().NextCorner(place, end, heroRadius) != end || !Service<NavBoard>().IsFree(end)) continue;
        const float room = RoomAt(end) + 2 + glm::dot(OnBoard(ahead), way);
        if (room > most) most = room, best = OnBoard(ahead);
    }
    return best;
}

static bool IsInWay(const Transform& mover, Vec3 place, float reach) {
    const Vec3 way = GameUtil::WithY(place - mover.Position(), 0), ahead = GameUtil::Forward(mover);
    const float along = glm::dot(way, ahead);
    return along > 0 && along < reach && glm::length(way - ahead * along) < 1.4f;
}

// Units to the nearest monster; 0 where a shot or a charge will come, and in puddles.
float SimplePlayer::RoomAt(Vec3 place) {
    float room = 8;  // is enough
    for (const Ref<Unit>& each : EntityList::get_Instance().units) {
        if (!each || each->dead || !each->gameObject.IsActive()) continue;
        if (each->animator->State() == "aim" && IsInWay(each->transform, place, 30)) return 0;
        room = std::min(room, glm::distance(place, each->transform.Position()));
    }
    const GameObject& things = *PooledEffectGroup::get_Instance().effectHolder;
    for (const auto& each : things.GetAllInChildren<ProjectileBase>(false))
        if (each->gameObject.layer == Layers::monsterShot && IsInWay(each->transform, place, 8)) return 0;
    for (const auto& each : things.GetAllInChildren<DamageZone>(false))
        if (each->targetTag == Tags::hero && glm::distance(place, each->transform.Position()) < 2.2f) return 0;
    return room;
}
