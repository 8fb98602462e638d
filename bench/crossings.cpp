#include "app/simple_player.h"
#include "bench/crossing.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/navigation.h"
#include "engine/physics/physics.h"
#include "engine/system/input.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/units/entity_list.h"
#include "game/combat/units/names.h"
#include "game/run/board_builder.h"
#include "game/run/ground_probe.h"
#include "game/ui/panel_manager.h"

#include <fmt/core.h>

// Everything meets everything: short fights whose hero, room, monsters, abilities, skills, house rules and effects are
// drawn from the tables, so whatever is new there is crossed with all the rest. Before about half of them, the hero
// sleeps beside a trap, if there is any. Tells what must never be, with the smallest fight that still shows it. Its words
// play it again, and make a picture of that moment, crossing.png.
//     crossings             some hundred
//     crossings 2000 501    so many, from number 501 on
//     crossings hero 1 room 1010 monster 2 ability 1004 seed 7    this one

using namespace std::chrono_literals;

namespace {
// What looks wrong and is right, with the model of the monster.
constexpr std::pair<std::string_view, int> exceptions[] = {
    {"does nothing", 24},        // a mouse runs along the walls, even on the spot when something stands in its way
    {"stays in one skill", 24},  // and until it gets away
    {"stays in one skill", 31},  // a top rides for 14 s, and longer in frost
};

// Looks at everybody after each frame, and says what has been wrong for too long.
class Witness {
public:
    std::string found;  // the first thing

    void Look() {
        if (Service<Clock>().isPaused) return;
        LookAtHero();
        for (const Ref<Unit>& each : EntityList::get_Instance().units)
            if (each && !each->dead && each->gameObject.IsActive()) LookAtMonster(dynamic_cast<const Monster&>(*each));
    }

private:
    void LookAtHero() {
        constexpr float longestSkill = 2.5f, longestWhirl = 6;
        const PlayerController& hero = Hero();
        LookAtPlace(hero, HeroFooting::CrossesWater(), HeroFooting::CrossesObstacles(), 1);
        Lasts(hero, "has no control", !hero.driver->IsDriving() && !hero.dead, longestSkill);
        Lasts(hero, "never ends his attack", !hero.canAttack && !hero.moving && !hero.dead,
              hero.channels.spinActive ? longestWhirl : longestSkill);
        const bool isWon = LevelController::get_Instance().roomFinished;
        Lasts(hero, "is hurt after the win", std::exchange(wasWon, isWon) && hero.hp < health, 0);
        health = hero.hp;
        const bool isSteered = hero.driver->joystick->isHeld && std::exchange(wasDriving, hero.driver->IsDriving());
        resting = isSteered ? 0 : resting + Clock::fixedStep;
        const bool isFalling = hero.transform.localScale.x < 1;
        Lasts(hero, "falls into a pit by himself", isFalling && !wasFalling && resting > 0.05f, 0);
        wasFalling = isFalling;
    }

    void LookAtMonster(const Monster& monster) {
        const bool flies = monster.Class() == MonsterClass::Flyer;
        LookAtPlace(monster, flies, flies, 10);  // a leap at the hero may end there, and the next one leads out
        const Vec3 place = monster.transform.Position();
        const double skill = monster.skill.current, last = monster.lastActionTime;
        Lasts(monster, "stays in one skill", skill >= 0, 16, {skill, last});
        Lasts(monster, "does nothing", monster.targetable, 12,
              {place.x, place.z, skill, last, static_cast<double>(monster.aiState->state)});
    }

    void LookAtPlace(const Unit& unit, bool walksOnWater, bool walksOnStones, float longest) {
        const Vec3 place = unit.transform.Position();
        if (!std::isfinite(place.x + place.y + place.z)) return Lasts(unit, "is nowhere", true, 0);
        const float far = BoardBuilder::get_Instance().RowPosition(1).z;
        Lasts(unit, "is off the floor", std::abs(place.x) > 11.5f || place.z < -1.6f || place.z > far + 1.5f, 1);
        const Ground ground = unit.hitCollider->IsActive() ? GroundProbe::GroundKind(place) : Ground::Free;
        Lasts(unit, "stands in water", ground == Ground::Water && !walksOnWater, longest);
        Lasts(unit, "stands in stones", ground == Ground::Obstacle && !walksOnStones, longest);
    }

    // Something is so, and these facts stay the same, for more seconds than it may.
    void Lasts(const Unit& unit, const char* what, bool isSo, float longest, const std::vector<double>& facts = {}) {
        auto& [time, before] = lasting[{unit.gameObject.id, what}];
        time = isSo && facts == before ? time + Clock::fixedStep : 0;
        before = facts;
        if (time <= longest || !found.empty()) return;
        const auto* monster = dynamic_cast<const Monster*>(&unit);
        const int model = monster ? monster->row->modelId : 0;
        if (std::ranges::count(exceptions, std::pair<std::string_view, int>(what, model)) > 0) return;
        found = monster ? fmt::format("monster {} {}", model, what) : fmt::format("the hero {}", what);
    }

    std::map<std::pair<int, std::string_view>, std::pair<float, std::vector<double>>> lasting;  // by object
    int health = 0;                                                                             // of the hero
    bool wasWon = false, wasFalling = false, wasDriving = false;
    float resting = 0;  // seconds since the player last steered him
};
}

static Crossing Draw(int number) {
    Random chance(number);
    Crossing parts{{"seed", number}};
    const auto add = [&](const char* kind, int least, int most, const std::vector<int>& ids) {
        for (int count = chance.Range(least, most + 1); count > 0; --count) parts.push_back({kind, chance.Pick(ids)});
    };
    const int hero = chance.Range(1, heroCount + 1);
    parts.push_back({"hero", hero});
    add("mode", 1, 1, {0, 1, 2, 3});
    std::map<std::string, std::vector<int>> rooms;  // by map, so that each comes as often as the others
    for (const auto& [id, row] : DataTable<RoomConfig>::get_Rows())
        if (row.HasFight() && row.chapter > 0) rooms[row.map].push_back(id);
    add("room", 1, 1, std::next(rooms.begin(), chance.Range(0, static_cast<int>(rooms.size())))->second);
    add("monster", 1, 3, Rows<MonsterRow>());
    add("ability", 0, 4, Rows<AbilityRow>([=](const AbilityRow& row) {
            return row.kind == hero || row.kind == AbilityRow::Anybody || row.kind == AbilityRow::SpecialRoom;
        }));
    add("skill", 0, 2, Rows<SkillRow>([=](const SkillRow& row) { return row.heroKind == 0 || row.heroKind == hero; }));
    add("rule", 0, 2, Rows<ModifierRow>());
    const auto effects = Rows<EffectRow>([](const EffectRow& row) { return !DataTable<ModifierRow>::Get(row.id); });
    add("effect", 0, 2, effects);
    add("curse", 0, 2, effects);
    if (chance.Chance(0.5f)) return parts;
    add("place", 1, 1, {chance.Range(0, 1000)});
    add("ability", 6, 6, Rows<AbilityRow>([=](const AbilityRow& row) { return row.kind == hero; }));  // some move him
    return parts;
}

// Beside a trap, if there is any. In the outer columns he leans against the wall.
static void PutDown(int number) {
    const BoardBuilder& board = BoardBuilder::get_Instance();
    const std::vector<Cell> cells = board.FreeCells();
    Vec3 place = BoardBuilder::CellToWorld(cells[number % cells.size()]);
    if (const auto& traps = board.trapPlaces; !traps.empty()) place = traps[number % traps.size()] + Vec3(0, 0, 1.4f);
    place.x *= 1.02f;
    if (Service<NavBoard>().IsFree(place)) Hero().transform.SetPosition(place);
}

static void Befall(Unit& unit, int kind) {
    HitEffect effect = Unit::LastingEffect(static_cast<EffectKind>(kind), 1);
    if (effect.value == 0) effect.value = effect.kind == EffectKind::Pull ? 30 : 0.2f;
    effect.level = 1;
    effect.caster = Hero();
    effect.prefab = "spark";
    effect.point = unit.transform.Position() + FromEuler({0, Service<Random>().Range(0, 360), 0}) * Vec3(0, 0, 8);
    unit.ApplyEffect(effect);
}

// Each comes every few seconds, but never to whoever is held already: only together they might look like a fault.
static void BefallAll(const Crossing& parts) {
    Random& chance = Service<Random>();
    const auto isDue = [&] { return chance.Chance(0.6f); };
    if (Service<Clock>().isPaused || Hero().dead) return;
    for (const int each : AllOf(parts, "effect"))
        if (isDue() && Hero().driver->IsDriving()) Befall(Hero(), each);
    for (const int each : AllOf(parts, "curse"))
        for (const Ref<Unit>& unit : std::vector(EntityList::get_Instance().units))
            if (isDue() && unit && !unit->dead && unit->targetable && unit->gameObject.IsActive()) Befall(*unit, each);
}

static void Rest(Stage& stage) {
    while (PanelManager::Top()) PanelManager::PopPanel();
    Service<Input>().Touch({360, 300}, false);
    stage.Run(0.02s);
}

// Before the fight, he sleeps wherever he was put down: whatever moves him then must lead nowhere.
static void Sleep(Stage& stage, Witness& witness, int place) {
    const Vec3 start = Hero().transform.Position();
    PutDown(place);
    for (float time = 0; time < 12 && witness.found.empty(); time += Clock::fixedStep) {
        Rest(stage);
        witness.Look();
        if (Hero().dead) Hero().Revive();
        Hero().SetHp(Hero().maxHp);
    }
    Hero().transform.SetPosition(start);
}

// What was wrong; nothing: the fight is won, and the hero was well for a while.
static std::string Play(Stage& stage, const Crossing& parts) {
    constexpr float troubled = 15, longest = 120, afterwards = 3;  // seconds
    Enter(stage, parts);
    SimplePlayer player(stage);
    Witness witness;
    for (const int each : AllOf(parts, "place")) Sleep(stage, witness, each);
    float won = 0;
    for (float time = 0; won < afterwards; time += Clock::fixedStep) {
        const bool isWon = LevelController::get_Instance().roomFinished;
        if (isWon) won += Clock::fixedStep;
        const bool isTired = std::fmod(time, 30.0f) > 25;  // else he may dance around somebody for ever
        if (isWon || isTired) Rest(stage);
        else player.Play(0.02s);
        if (!isWon && time < troubled && std::fmod(time, 2.0f) < Clock::fixedStep) BefallAll(parts);
        if (Hero().dead) Hero().Revive();
        witness.Look();
        if (const std::string log = stage.Log(); !log.empty()) return log.substr(0, log.find('\n'));
        if (!witness.found.empty()) return witness.found;
        if (time > longest) return "the fight doesn't end";
        if (Hero().HealthShare() < 0.3f) Hero().SetHp(Hero().maxHp);
    }
    return "";
}

// In a new game, where it goes the same way each time.
static std::string PlayAlone(const Crossing& parts) {
    Stage stage({.asset = "scenes/stage.json"});
    return Play(stage, parts);
}

// Leaves out whatever the finding does without. Behind other fights, chance went another way: so it may need another
// seed, or never come again.
static std::optional<Crossing> Shrink(Crossing parts, const std::string& found) {
    const int last = parts[0].second + 20;
    while (PlayAlone(parts) != found)
        if (++parts[0].second == last) return {};
    for (std::size_t i = parts.size(); i-- > 0;) {
        Crossing fewer = parts;
        fewer.erase(fewer.begin() + static_cast<std::ptrdiff_t>(i));
        if (PlayAlone(fewer) == found) parts = fewer;
    }
    return parts;
}

static bool PlayMany(int first, int count) {
    Stage stage({.asset = "scenes/stage.json"});
    bool isWell = true;
    for (int number = first; number < first + count; ++number) {
        stage.Root();
        const Crossing parts = Draw(number);
        const std::string found = Play(stage, parts);
        if (found.empty()) continue;
        isWell = false;
        const std::optional<Crossing> least = Shrink(parts, found);
        fmt::print("{}: {}{}: crossings", number, found, least ? "" : ", but not again");
        for (const auto& [name, id] : least.value_or(parts)) fmt::print(" {} {}", name, id);
        fmt::print("\n");
        std::fflush(stdout);
    }
    return isWell;
}

static bool PlayAgain(const Crossing& parts) {
    Stage stage({.asset = "scenes/stage.json", .picture = {720, 1280}});
    const std::string found = Play(stage, parts);
    fmt::print("{}\n", found.empty() ? "nothing is wrong" : found);
    stage.Play("picture crossing.png");
    return found.empty();
}

int main(int count, char** words) {
    if (const Crossing parts = ReadCrossing(count, words); !parts.empty()) return !PlayAgain(parts);
    return !PlayMany(count > 2 ? std::stoi(words[2]) : 1, count > 1 ? std::stoi(words[1]) : 300);
}
