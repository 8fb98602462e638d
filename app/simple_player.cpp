#include "app/simple_player.h"
#include "engine/physics/navigation.h"
#include "engine/system/input.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/entity_list.h"
#include "game/run/board_builder.h"
#include "game/run/level_controller.h"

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
    const bool isCleared = LevelController::get_Instance().roomFinished;
    runs = habit != Habit::Stands && (isCleared || habit == Habit::Flees || !runs);
    if (runs) way = isCleared ? WayToGate() : WayOut();
    framesLeft = isCleared || habit == Habit::Flees ? 10 : runs ? 25 : 45;
}

Vec2 SimplePlayer::WayToGate() const {
    const Vec3 place = Hero().transform.Position(), inFront = BoardBuilder::get_Instance().RowPosition(1);
    if (std::abs(place.x - inFront.x) < 1 && place.z > inFront.z - 1) return {0, 1};
    return glm::normalize(OnBoard(Service<NavBoard>().NextCorner(place, inFront, heroRadius) - place));
}

// To where nobody is near; if that is everywhere, on as before.
Vec2 SimplePlayer::WayOut() const {
    constexpr float farEnough = 8;
    const Vec3 place = Hero().transform.Position();
    Vec2 best = -way;
    float most = 0;
    for (int angle = 0; angle < 360; angle += 45) {
        const Vec3 ahead = FromEuler({0, angle, 0}) * Vec3(0, 0, 1), end = place + 4.0f * ahead;
        if (Service<NavBoard>().NextCorner(place, end, heroRadius) != end || !Service<NavBoard>().IsFree(end)) continue;
        float room = farEnough;
        for (const Ref<Monster>& each : EntityList::get_Instance().units)
            if (each && !each->dead) room = std::min(room, glm::distance(end, each->transform.Position()));
        room += 2 + glm::dot(OnBoard(ahead), way);
        if (room > most) most = room, best = OnBoard(ahead);
    }
    return best;
}
