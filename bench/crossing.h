#pragma once

#include "app/stage.h"
#include "engine/base/assets.h"
#include "engine/base/random.h"
#include "engine/system/input.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/run/player_skill_set.h"
#include "game/combat/units/entity_list.h"
#include "game/run/level_controller.h"

#include <fmt/core.h>

#include <functional>

// A fight in words; what it doesn't name is as usual.
using Crossing = std::vector<std::pair<std::string, int>>;

// The fight that the command line names; empty when it begins with a number.
inline Crossing ReadCrossing(int count, char** words) {
    Crossing parts;
    if (count < 2 || !std::isalpha(words[1][0])) return parts;
    for (int i = 1; i + 1 < count; i += 2) parts.emplace_back(words[i], std::stoi(words[i + 1]));
    return parts;
}

inline std::vector<int> AllOf(const Crossing& parts, std::string_view kind) {
    std::vector<int> ids;
    for (const auto& [name, id] : parts)
        if (name == kind) ids.push_back(id);
    return ids;
}

inline int OneOf(const Crossing& parts, std::string_view kind, int usual) {
    const auto ids = AllOf(parts, kind);
    return ids.empty() ? usual : ids[0];
}

template <class Row>
inline std::vector<int> Rows(const std::function<bool(const Row&)>& fits = [](const Row&) { return true; }) {
    std::vector<int> ids;
    for (const auto& [id, row] : DataTable<Row>::get_Rows())
        if (fits(row)) ids.push_back(id);
    return ids;
}

// The hero is as strong as his monsters: some strikes end the fight, and some hits would end him.
inline void MatchHero() {
    int health = 0, attack = 0;
    for (const auto& each : EntityList::get_Instance().units)
        health += each->maxHp, attack = std::max(attack, each->attack.current);
    PlayerController& hero = Hero();
    hero.attack.baseValue = std::max(1, health / 12);
    hero.stats.maxHpBase = std::max(100, attack * 8);
    hero.RecalcStats();
    hero.RefreshHp();
    hero.SetHp(hero.maxHp);
}

inline void Enter(Stage& stage, const Crossing& parts) {
    stage.Root();
    Service<Random>() = Random(OneOf(parts, "seed", 1));
    Service<Assets>().Add("scenes/crossing.json", fmt::format(R"({{ "from": "scenes/run.json", "children": {{
        "Run": {{ "active": false }}, "Hero": {{ "from": "prefabs/heroes/{}.json" }} }} }})",
                                                              OneOf(parts, "hero", HeroId::Lamplighter)));
    GameProgress::NewGame();
    Service<Input>().Touch({360, 300}, false);
    Service<Scene>().Load("scenes/crossing.json");
    stage.Run(std::chrono::milliseconds(40));
    Hero().experience.levelCap = 0;  // nothing to choose in between
    for (const int each : AllOf(parts, "ability")) ItemEffects::Apply(each);
    for (const int each : AllOf(parts, "skill")) PlayerSkillSet::Add(each);
    ItemEffects::Rebuild();

    static RoomConfig room;  // the game looks at it until the next one
    room = DataTable<RoomConfig>::Need(OneOf(parts, "room", 1010));
    std::vector<int>& group = room.bossGroups.at(room.layout - 1);
    const std::size_t places = group.size();
    group = AllOf(parts, "monster");
    if (group.empty()) group = {1};
    group.resize(places);
    LevelController& run = LevelController::get_Instance();
    run.mode = static_cast<GameMode>(OneOf(parts, "mode", 0));
    run.chapterId = room.chapter;
    run.level = std::max(1, room.levelRange[0]);
    run.offers = AllOf(parts, "rule");
    run.currentRoom = &room;
    run.EnterRoom(true);
    MatchHero();
}
