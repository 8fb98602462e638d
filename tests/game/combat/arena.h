#pragma once

#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/shots/projectile_base.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/skill_timeline.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "tests/test_world.h"

// What a timeline or clip could call: Do(monster, "Rotate(90_0.5)").
inline void Do(Unit& unit, const std::string& call) { SkillInfo(unit.type, call).Invoke(unit); }

// A hero in the middle of an empty room with walls, and monsters where a test puts them. The middle lies at z = 18.72.
class Arena : public TestWorld {
public:
    explicit Arena(std::uint64_t seed = 1) : TestWorld("scenes/room.json", seed) {
        LevelController& level = LevelController::get_Instance();
        level.currentRoom = &room;
        level.level = 0;
        GameObject& floor = SpawnJson(R"({ "from": "prefabs/rooms/room.json", "BoardBuilder": { "map": [
            "...........", "...........", "...........", "...........", "...........", "...........", "...........",
            "...........", "...........", "...........", "...........", "...........", "...........", "...........",
            "...........", "...........", "..........."] } })");
        BoardBuilder& board = *floor.Get<BoardBuilder>();
        GameRoot::get_Instance().levelObject = board;
        board.Setup(room, true);
        hero.transform.SetPosition(middle);
        Run(0.02s);
        hero.maxHp = 400;
        hero.SetHp(400);
        hero.attack = {25, 25};
        hero.dodgeChance = 0;
    }

    Monster& Put(int id, Vec3 fromMiddle) {  // fresh monsters cannot be hurt
        Root();
        return *EntityList::get_Instance().Spawn(id, middle + fromMiddle).Get<Monster>();
    }

    std::vector<ProjectileBase*> Shots() {
        std::vector<ProjectileBase*> shots;
        for (const auto& each : Root().GetAllInChildren<ProjectileBase>())
            if (each->gameObject.IsActive()) shots.push_back(each.Get());
        return shots;
    }

    const Vec3 middle = BoardBuilder::CellToWorld({8, 5});
    RoomConfig room = [] {
        RoomConfig empty;
        empty.kind = RoomKind::Start;
        return empty;
    }();
    PlayerController& hero = The<PlayerController>();
};
