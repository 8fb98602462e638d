#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/monster_steps.h"
#include "game/combat/shots/explosive.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/core/geometry.h"
#include "game/data/tables/random_util.h"
#include "game/run/board_builder.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>

// Bombs on the board. They differ only in which cell is hit when.

namespace {
struct Bomb {
    Vec3 place;
    float wait = 0;       // seconds after the one before it
    bool isHeard = true;  // its blast
};
using Bombs = std::vector<Bomb>;
using GetDamage = std::function<DamageInfo()>;  // of each, when it is dropped
}

static void Drop(Timeline& timeline, const std::string& explosive, const Bombs& bombs, const GetDamage& damage) {
    for (const Bomb& each : bombs)
        timeline.Interval(each.wait).Callback([=] {
            if (LevelController::get_Instance().roomFinished) return;
            const auto mark = Explosive::Drop(explosive, damage(), each.place);
            if (!mark) return;
            if (!each.isHeard) mark->flag = false;
            if (!BoardBuilder::get_Instance().CellAt(each.place)) {  // beside the board, where nobody can stand
                mark->transform.localScale = Vec3(0);
                mark->mode = Explosive::Mode::Nothing;
            }
        });
}

// When the monster dies or is held up, the bombs that have not come yet never do.
static void Drop(Monster& monster, const std::string& explosive, const Bombs& bombs, HitKind kind = HitKind::Shot) {
    Drop(Tweens::Start(monster.gameObject), explosive, bombs, [&monster, kind] { return DamageOf(monster, kind); });
}

static std::optional<Cell> CellOfHero(const Monster& monster) {
    const auto hero = monster.GetHero();
    return hero ? BoardBuilder::get_Instance().CellAt(hero->transform.Position()) : std::nullopt;
}

// Near and far get their equal share, in five bands of the board.
void BombCells(Monster& monster, int count, bool atHero, const std::string& explosive) {
    const BoardBuilder& board = BoardBuilder::get_Instance();
    const auto own = board.CellAt(monster.transform.Position());
    if (!own) return;
    std::vector<Cell> cells = board.CellsInRange(*own, board.rows);
    Bombs bombs;
    if (const auto cell = atHero ? CellOfHero(monster) : std::nullopt) {
        bombs.push_back({BoardBuilder::CellToWorld(*cell)});
        std::erase(cells, *cell);
    }
    constexpr int bands = 5;
    int others = count - atHero;
    if (others < bands) {
        Log("BombCells drops at least five bombs besides that for the hero");
        others = bands;
    }
    const auto shareOf = [](int all) { return (all + bands - 1) / bands; };
    for (int band = 0; band < bands; ++band) {
        std::vector<Cell> there;
        std::ranges::copy_if(cells, std::back_inserter(there),
                             [&](Cell each) { return each.row / shareOf(board.rows) == band; });
        const int share = band < bands - 1 ? shareOf(others) : others - band * shareOf(others);  // what is left
        for (const Cell cell : RandomUtil::TakeSome(there, share))
            bombs.push_back({BoardBuilder::CellToWorld(cell), 0, band == 0});
    }
    Drop(monster, explosive, bombs);
}

// Whole columns, from the far end towards the viewer: the hero's, and those on the right.
void BombLines(Monster& monster, int lines, bool atHero, const std::string& explosive) {
    const BoardBuilder& board = BoardBuilder::get_Instance();
    if (!board.CellAt(monster.transform.Position())) return;
    std::set<int> columns;
    if (const auto cell = atHero ? CellOfHero(monster) : std::nullopt) columns.insert(cell->column);
    for (int i = 1; i <= std::min(lines - atHero, BoardBuilder::columns); ++i)
        columns.insert(BoardBuilder::columns - i);
    Bombs bombs;
    for (int row = board.rows - 1; row >= 0; --row)
        for (const int column : columns) {
            const bool isFirst = column == *columns.begin();
            bombs.push_back({BoardBuilder::CellToWorld({row, column}), isFirst ? 0.2f : 0, isFirst});
        }
    Drop(monster, explosive, bombs);
}

// While the rows of another monster are still being hit, it takes the same ones: else both together would leave no way out.
static std::vector<int> PickRows(Monster& monster, int count) {
    constexpr float sweep = 3.7f;  // seconds until the last bomb of a row has struck
    auto& last = EntityList::get_Instance().lastBombedRows;
    const bool isBusy = !last.rows.empty() && GameTime() - last.time < sweep;
    if (isBusy && last.by.Get() != &monster) return last.rows;
    std::vector<int> rows(BoardBuilder::get_Instance().rows);
    std::iota(rows.begin(), rows.end(), 0);
    last = {monster, GameTime(), RandomUtil::TakeSome(rows, count)};
    return last.rows;
}

// Whole rows, at once or from left to right.
void BombRows(Monster& monster, int mode, int count) {
    for (const int row : PickRows(monster, count)) {
        Bombs bombs;
        for (int column = 0; column < BoardBuilder::columns; ++column)
            bombs.push_back({BoardBuilder::CellToWorld({row, column}), mode == 2 ? 0.2f : 0});
        Drop(monster, Prefabs::rowBomb, bombs, HitKind::Other);
    }
}

// From each of some cells, a spiral of three rings.
void BombRings(Monster& monster, int count) {
    for (const Cell cell : RandomUtil::TakeSome(BoardBuilder::get_Instance().FreeCells(), count)) {
        const Vec3 middle = BoardBuilder::CellToWorld(cell);
        Bombs bombs{{middle}};
        for (float radius = 3, angle = 0, gap = 60; radius <= 9;) {
            angle += gap;
            if (angle >= 360) {
                angle = 0;
                gap -= 15;
                radius += 3;
            }
            bombs.push_back({middle + FromEuler({0, angle, 0}) * Vec3(0, 0, radius), 0.2f});
        }
        Drop(monster, Prefabs::ringBomb, bombs, HitKind::Other);
    }
}

// The trail goes on to the edge of the board, whatever becomes of the monster.
static void SendTrail(Monster& monster, const std::string& explosive, Vec3 step, float every) {
    BoardBuilder& board = BoardBuilder::get_Instance();
    Bombs bombs;
    Vec3 place = monster.transform.Position() + step;
    for (int tick = 1, last = 0; board.CellAt(place += step); ++tick)
        if (std::fmod(tick, every) == 0)
            bombs.push_back({place, Clock::fixedStep * (tick - std::exchange(last, tick))});
    Drop(Tweens::Start(board).FixedStep(), explosive, bombs, [damage = monster.CreateDamage()] {
        DamageInfo hit = damage;
        hit.SetKind(HitKind::Shot);
        return hit;
    });
}

void BombTrails(Monster& monster, const std::string& explosive, float step, float every) {
    if (!(step >= 0.1f)) ThrowBadData("the trail would never leave the board");
    const auto hero = monster.GetHero();
    const Vec3 way = hero ? hero->transform.Position() - monster.transform.Position() : Vec3(0);
    Vec3 ahead = GameUtil::Direction(GameUtil::WithY(way, 0));
    if (ahead == Vec3(0)) ahead = GameUtil::Forward(monster.transform);
    const int trails = 2 * monster.hp <= monster.maxHp ? 8 : 1;
    for (int i = 0; i < trails; ++i) {
        const Vec3 stride = FromEuler({0, 360.0f * i / trails, 0}) * ahead * step;
        Tweens::Start(monster.gameObject).Interval(0.3f * i).Callback([=, &monster] {
            SendTrail(monster, explosive, stride, every);
        });
    }
}
