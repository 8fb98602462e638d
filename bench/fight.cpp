#include "app/stage.h"
#include "bench/milliseconds.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/frame.h"
#include "engine/picture/drawing.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/skill_timeline.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/run/board_builder.h"

#include <epoxy/gl.h>
#include <fmt/core.h>

#include <algorithm>
#include <functional>

// A real room at its fullest: what a frame of 0.02 s costs on average and at worst.

static Vec3 Anywhere() { return BoardBuilder::CellToWorld(BoardBuilder::get_Instance().RandomFreeCell()); }

static void Shoot(int count) {  // back up to this many in the air
    GameObject& holder = *PooledEffectGroup::get_Instance().effectHolder;
    int flying = 0;
    for (const auto& each : holder.Children()) flying += each->IsActiveSelf();
    for (; flying < count; ++flying) {
        const bool isHeroes = Service<Random>().Chance(0.5f);
        const Quat way = FromEuler({0, Service<Random>().Range(0.0f, 360.0f), 0});
        DamageInfo damage{.amount = 1};
        if (isHeroes) damage.source = Hero();
        else if (!EntityList::get_Instance().units.empty()) damage.source = *EntityList::get_Instance().units[0];
        const auto shot = Fire(isHeroes ? "spark" : "orb",
                               {.place = Anywhere() + Vec3(0, 1, 0), .rotation = way, .damage = damage, .speed = 8});
        shot->maxBounces = 3;
    }
}

static void Measure(int monsters, int shots) {
    Stage stage({.asset = "scenes/run.json"});
    stage.Play("run 1");
    EntityList& list = EntityList::get_Instance();
    for (int i = list.Find(); i < monsters; ++i) list.Spawn(1 + i % 21, Anywhere());
    double all = 0, worst = 0;
    constexpr int frames = 500;
    for (int i = 0; i < frames; ++i) {
        for (const auto& each : list.units)
            if (each) each->hp = each->maxHp;
        Hero().hp = Hero().maxHp;
        Shoot(shots);
        const double time = MillisecondsOf([] { RunFrame(Clock::fixedStep); });
        if (i < 50) continue;  // the pool fills
        all += time;
        worst = std::max(worst, time);
    }
    fmt::print("{:4} monsters, {:4} shots: {:.2f} ms a frame, at worst {:.2f} ms\n", list.Find(), shots,
               all / (frames - 50), worst);
}

// And the same on the screen: frames of two minutes, of which the first only fills the pool. `stir` comes before each.
static void MeasureOnScreen(const char* name, Stage& stage, const std::function<void(int frame)>& stir) {
    constexpr int minute = 3000;
    std::vector<double> times;
    int made = 0;  // the number of the newest object
    for (int i = 0; i < 2 * minute; ++i) {
        for (const auto& each : EntityList::get_Instance().units) each->hp = each->maxHp / 2;
        Hero().hp = Hero().maxHp;
        stir(i);
        if (i == minute) made = stage.Root().AddChild("now").id;
        const double time = MillisecondsOf([] {
            RunFrame(Clock::fixedStep);
            Service<Drawing>().Draw();
            glFinish();
        });
        if (i >= minute) times.push_back(time);
    }
    made = stage.Root().AddChild("then").id - made - 1;
    std::ranges::sort(times);
    fmt::print("{}: {:.1f} ms a frame, 1 in 100 takes {:.1f} ms; {} new objects in the second minute\n", name,
               times[times.size() / 2], times[times.size() * 99 / 100], made);
}

static void AddMonsters(int count) {
    for (int i = 0; i < count; ++i) EntityList::get_Instance().Spawn(1 + i % 21, Anywhere());
}

// A boss burns all he can: three beams that turn, and eight trails of bombs.
static void MeasureFireworks() {
    Stage stage({.asset = "scenes/run.json", .picture = {720, 1280}});
    stage.Play("run 1");
    AddMonsters(12);
    const Ref<Monster> boss = EntityList::get_Instance().Spawn(101, {0, 0, 21}).Get<Monster>();
    MeasureOnScreen("fireworks", stage, [&](int frame) {
        if (frame % 250 == 0)
            for (const char* each : {"BombTrails(ember_0.12_12)", "SweepLasers(0_180_3_Hero_4_40)"})
                SkillInfo(boss->type, each).Invoke(*boss);
    });
}

// A hero who owns every ability that he can have.
static void MeasureAbilities(int hero) {
    Stage stage({.asset = "scenes/designer.json", .picture = {720, 1280}});
    stage.Play(fmt::format("hero {}; run 1", hero));
    Hero().experience.levelCap = 0;  // nothing to choose in between
    for (const auto& [id, row] : DataTable<AbilityRow>::get_Rows())
        if (row.kind == hero || row.kind == AbilityRow::Anybody) ItemEffects::Apply(id);
    AddMonsters(20);
    MeasureOnScreen(fmt::format("hero {} with all abilities", hero).c_str(), stage, [](int) {});
}

int main() {
    Measure(10, 200);
    Measure(100, 500);
    MeasureFireworks();
    for (int hero = 1; hero <= heroCount; ++hero) MeasureAbilities(hero);
}
