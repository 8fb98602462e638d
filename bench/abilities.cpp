#include "app/simple_player.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_state_timer.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/data/tables/localization.h"
#include "game/run/level_controller.h"

#include <fmt/core.h>

// What abilities are worth: how many seconds a hero takes for six monsters who do nothing, and how much of that he saves.
// One that only does more damage saves about a fifth.
//     abilities 2                   each of hero 2's, and each for everybody
//     abilities 2 2005 2010 2 2     these together

using namespace std::chrono_literals;

static float SecondsWith(int hero, const std::vector<int>& abilities) {
    constexpr int fights = 3;
    constexpr std::pair<int, Vec3> monsters[] = {
        {1, {-6, 0, 14}}, {2, {0, 0, 15}}, {1, {6, 0, 14}}, {2, {-4, 0, 19}}, {2, {4, 0, 19}}};  // and one behind them
    float time = 0;
    for (std::uint64_t seed = 1; seed <= fights; ++seed) {
        Stage stage({.asset = "scenes/designer.json", .seed = seed});
        stage.Play(fmt::format("hero {}; run 0.1", hero));
        Hero().experience.levelCap = 0;  // nothing to choose in between
        for (const int id : abilities) ItemEffects::Apply(id);
        for (const auto& [id, place] : monsters) EntityList::get_Instance().Spawn(id, place);
        for (const Ref<Unit>& each : EntityList::get_Instance().units) {
            each->gameObject.Get<MonsterStateTimer>()->SetEnabled(false);
            each->maxHp *= 5;  // so that it hardly matters whether the last hit was needed
            each->SetHp(each->maxHp);
        }
        SimplePlayer player(stage);
        for (float end = time + 400; time < end && !LevelController::get_Instance().roomFinished; time += 0.1f)
            player.Play(0.1s);
    }
    return time / fights;
}

int main(int count, char** words) {
    const int hero = count > 1 ? std::stoi(words[1]) : 2;
    std::vector<int> together;
    for (int i = 2; i < count; ++i) together.push_back(std::stoi(words[i]));
    const float usual = SecondsWith(hero, {});
    const auto print = [&](const std::string& name, const std::vector<int>& abilities) {
        const float seconds = SecondsWith(hero, abilities);
        fmt::print("{:<24}{:5.1f} s{:6.0f} %\n", name, seconds, 100 * (1 - seconds / usual));
    };
    fmt::print("{:<24}{:5.1f} s\n", "without", usual);
    if (!together.empty()) return print("together", together), 0;
    std::vector<int> ids;
    {
        const Stage stage({});
        for (const auto& [id, row] : DataTable<AbilityRow>::get_Rows())
            if (row.kind == hero || row.kind == AbilityRow::Anybody) ids.push_back(id);
    }
    for (const int id : ids) print(std::to_string(id), {id});
}
