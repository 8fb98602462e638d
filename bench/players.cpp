#include "app/simple_player.h"
#include "engine/base/assets.h"
#include "engine/picture/picture.h"
#include "engine/scene/prefab.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/units/entity_list.h"
#include "game/run/level_controller.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>

// A player who moves must lose least. For each monster, three of them in the first room: how much of his health a hero
// loses who shoots and runs, who only stands there, and who flees; and after how many seconds the first two have won. A
// boss is alone, and met only by the first.
//     players            all monsters at the first step of strength, against hero 2
//     players 1 6 106    hero 1 against monsters 6 and 106
//     players 1 4101 5105 6104 7102 8106 9103 10107    the bosses of the last rooms

using namespace std::chrono_literals;
using Habit = SimplePlayer::Habit;

constexpr int fights = 5;

namespace {
struct Result {
    float lost = 0;  // shares of his health; he may lose more than he has
    float seconds = 0;
};

struct Strength {
    float attack = 1, health = 1;  // factors of a new hero's
};
}

// Whoever meets stronger monsters is as much stronger as they are. A boss meets heroes as they come to a chapter, whose
// attack has grown fivefold by the last room.
static Strength StrengthAt(const MonsterRow& monster) {
    static constexpr Strength comers[] = {{1.5f, 1.4f}, {3.5f, 2.2f},  {4.8f, 2.7f}, {6.7f, 3.6f},
                                          {9.0f, 4.4f}, {13.5f, 5.6f}, {17.3f, 7.3f}};
    const float step = static_cast<float>(monster.hp) / DataTable<MonsterRow>::Need(monster.id % 1000).hp;
    if (monster.rank != Rank::Boss) return {step, step};
    const int room = monster.id / 1000 + 1;  // by tens, in the first chapter; the last ones of the others follow
    const Strength& comer = comers[std::clamp(room - 5, 0, 6)];
    return {comer.attack * std::pow(5.0f, std::min(room, 5) / 5.0f), comer.health};
}

static void Enter(Stage& stage, int hero, const MonsterRow& monster) {
    Assets& assets = Service<Assets>();
    const std::string crowd = monster.rank == Rank::Boss ? "{}, 0, 0" : "{0}, {0}, {0}";
    assets.Add("tables/rooms.json",
               fmt::format(R"({{ "1": {{ "bossGroups": [[{}]] }} }})", fmt::format(fmt::runtime(crowd), monster.id)));
    DataTable<RoomConfig>::Load("rooms");
    const std::string prefab = fmt::format("prefabs/heroes/{}.json", hero);
    assets.Add("scenes/fight.json",
               fmt::format(R"({{ "from": "scenes/run.json", "children": {{ "Hero": {{ "from": "{}" }} }} }})",
                           assets.Has(prefab) ? prefab : "prefabs/units/hero.json"));
    Service<Scene>().Load("scenes/fight.json");
    stage.Run(0.04s);
    const Strength strength = StrengthAt(monster);
    Hero().attack.baseValue *= strength.attack;
    Hero().stats.maxHpBase *= strength.health;
    Hero().RefreshHp();
}

static Result Fight(int hero, const MonsterRow& monster, Habit habit) {
    Result sum;
    const float longest = monster.rank == Rank::Boss ? 150 : 30;  // seconds
    for (std::uint64_t seed = 1; seed <= fights; ++seed) {
        Stage stage({.seed = seed});
        Enter(stage, hero, monster);
        SimplePlayer player(stage, habit);
        for (float time = 0; time < longest && !LevelController::get_Instance().roomFinished; time += 0.1f) {
            player.Play(0.1s);
            sum.seconds += 0.1f;
            sum.lost += 1 - Hero().HealthShare();
            Hero().SetHp(Hero().maxHp);
        }
    }
    return {sum.lost / fights, sum.seconds / fights};
}

int main(int count, char** words) {
    const int hero = count > 1 ? std::stoi(words[1]) : 2;
    std::vector<int> wanted;
    for (int i = 2; i < count; ++i) wanted.push_back(std::stoi(words[i]));
    Stage tables{Stage::Settings{}};
    const auto rows = DataTable<MonsterRow>::get_Rows();
    fmt::print("monster                 shoots         stands          flees\n");
    for (const auto& [id, row] : rows) {
        if (wanted.empty() ? id > 1000 : std::ranges::count(wanted, id) == 0) continue;
        tables.Root();
        const GameObject& look = Spawn(fmt::format("prefabs/monsters/{}.json", row.modelId));
        fmt::print("{:4} {:<12}", row.id, look.GetInChildren<Figure>()->recipe);
        for (const Habit habit : {Habit::Shoots, Habit::Stands, Habit::Flees}) {
            if (row.rank == Rank::Boss && habit != Habit::Shoots) continue;
            const Result result = Fight(hero, row, habit);
            fmt::print("{:5.0f} % in {:2.0f} s", 100 * result.lost, result.seconds);
        }
        fmt::print("\n");
        std::fflush(stdout);
    }
}
