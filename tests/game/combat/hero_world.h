#pragma once

#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_state_timer.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "tests/test_world.h"

// The hero on an empty floor, with a joystick below the player's finger, and as many monsters as a test wants.
class HeroWorld : public TestWorld {
public:
    explicit HeroWorld(int kind = 2) : TestWorld("scenes/room.json"), hero(Enter(kind)) {
        GameRoot::get_Instance().levelObject = SpawnJson(R"({ "BoardBuilder": {} })").Get<BoardBuilder>();
        SpawnJson(R"({
            "Canvas": {},
            "children": { "Steering": {
                "Graphic": { "color": "FFFFFF00" },
                "FloatingJoystick": { "background": "Stick", "handle": "Stick/Knob" },
                "children": { "Stick": { "from": "prefabs/ui/stick.json" } }
            } }
        })");
        Run(0.02s);
    }

    // The monster stands still and does nothing.
    Monster& AddMonster(Vec3 fromHero, int hp = 1000) {
        const Vec3 place = hero.transform.Position() + fromHero;
        Monster& monster = *EntityList::get_Instance().Spawn(1, place).Get<Monster>();
        monster.gameObject.Get<MonsterStateTimer>()->SetEnabled(false);
        monster.maxHp = hp;
        monster.SetHp(hp);
        return monster;
    }
    static void Own(int ability) { ++ItemEffects::get_Instance().counts[ability].count; }
    static void Learn(int skill, int count = 1) { PlayerSkillSet::get_Instance().skills[skill] = count; }

    PlayerController& hero;

private:
    PlayerController& Enter(int kind) {  // in the place of the scene's own
        GameObject& before = The<PlayerController>().gameObject;
        const Vec3 place = before.transform.Position();
        before.DestroyNow();
        GameObject& now = Spawn("prefabs/heroes/" + std::to_string(kind) + ".json");
        now.transform.SetPosition(place);
        return *now.Get<PlayerController>();
    }
};
