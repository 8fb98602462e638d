#include "app/simple_player.h"
#include "bench/crossing.h"
#include "engine/base/clock.h"
#include "game/progress/game_data_manager.h"

#include <span>

// Does each card that is offered bring something? Draws what a hero may have after some choices, and plays short fights with
// and without the last card. Names it if it does nothing beside the others, and if it harms.
//     cards                                     a hundred, some minutes
//     cards 400 501                             so many, from number 501 on
//     cards hero 3 ability 3001 ability 3002    what the last of these changes
// `crossings` makes a picture of a fight with the words behind a finding.

using namespace std::chrono_literals;

// The hero and what he has, last of all the card in question.
static Crossing DrawCards(int number) {
    Random chance(number);
    Stage stage({.asset = "scenes/stage.json"});
    const int hero = chance.Range(1, heroCount + 1);
    Crossing cards{{"hero", hero}};
    if (chance.Chance(0.3f)) cards.emplace_back("rule", chance.Pick(Rows<ModifierRow>()));
    Enter(stage, cards);
    const std::vector<int> all = Rows<AbilityRow>();
    for (const int id : all) GameDataManager::UnlockItem(id);
    for (int count = chance.Range(2, 5); count > 0; --count) {
        std::vector<int> offered = ItemEffects::FilterCandidates(all, hero, true);
        if (chance.Chance(0.8f))  // most that get into each other's way are this hero's own
            std::erase_if(offered, [=](int id) { return DataTable<AbilityRow>::Need(id).kind != hero; });
        cards.emplace_back("ability", chance.Pick(offered));
        ItemEffects::Apply(cards.back().second);
    }
    return cards;
}

// Real rooms with their monsters, in any order.
static std::vector<Crossing> DrawFights(int count) {
    const Stage tables{Stage::Settings{}};
    const std::vector<int> rooms = Rows<RoomConfig>([](const RoomConfig& row) {
        return row.HasFight() && row.chapter > 0 && row.bossGroups.at(row.layout - 1).size() >= 3;
    });
    std::vector<Crossing> fights;
    for (int number = 1; number <= count; ++number) {
        const auto& room = DataTable<RoomConfig>::Need(Random(number).Pick(rooms));
        Crossing& fight = fights.emplace_back(Crossing{{"seed", number}, {"room", room.id}});
        for (const int each : room.bossGroups.at(room.layout - 1)) fight.emplace_back("monster", each);
    }
    return fights;
}

static Crossing With(const Crossing& cards, Crossing fight) {
    fight.insert(fight.end(), cards.begin(), cards.end());
    return fight;
}

static Crossing WithoutLast(const Crossing& cards) { return {cards.begin(), cards.end() - 1}; }

// Cards that do nothing: the same fights go the same way with and without them.

namespace {
// Some cards only count for who stands, who runs from danger, or who stops after a walk.
class AnyPlayer {
public:
    AnyPlayer(Stage& stage, int number) : stage(stage), chance(number), way(number % 3) {
        if (way != Dances) player.emplace(stage, way == Stands ? Habit::Stands : Habit::Shoots);
    }

    void Play() {
        if (way == Dances && (secondsLeft -= Clock::fixedStep) < 0) Turn();
        player->Play(0.02s);
    }

private:
    using Habit = SimplePlayer::Habit;
    enum Way { Shoots, Stands, Dances };

    // He walks for 0.3 to 3 seconds, and then stands for as long.
    void Turn() {
        if (!std::exchange(isWalking, !isWalking)) length = chance.Range(0.3f, 3.0f);
        secondsLeft = length;
        Service<Input>().Touch({360, 300}, false);
        player.emplace(stage, isWalking ? Habit::Flees : Habit::Stands);
    }

    Stage& stage;
    Random chance;
    const int way;
    std::optional<SimplePlayer> player;
    bool isWalking = false;
    float length = 0, secondsLeft = 0;
};
}

static std::vector<int> CourseOf(const Crossing& fight) {
    constexpr int frames = 500;
    Stage stage({.asset = "scenes/stage.json"});
    Enter(stage, fight);
    const int number = OneOf(fight, "seed", 1);
    Service<Random>() = Random(number);  // whatever the card has drawn as it came
    AnyPlayer player(stage, number);
    std::vector<int> health;
    for (int frame = 0; frame < frames; ++frame) {
        player.Play();
        if (Hero().dead) Hero().Revive();
        health.push_back(Hero().hp);
        for (const Ref<Unit>& each : EntityList::get_Instance().units) health.push_back(each ? each->hp : 0);
    }
    return health;
}

// In none of some fights the last card makes a difference.
static bool IsBlank(const Crossing& cards, std::span<const Crossing> fights) {
    return std::ranges::all_of(fights.first(60), [&](const Crossing& each) {
        return CourseOf(With(cards, each)) == CourseOf(With(WithoutLast(cards), each));
    });
}

// Some work only now and then. So it counts only if the same card does make a difference for who has nothing else.
static bool IsIdle(const Crossing& cards, std::span<const Crossing> fights) {
    return cards.size() > 2 && IsBlank(cards, fights) && !IsBlank({cards.front(), cards.back()}, fights);
}

// Cards that harm: whoever has them loses more health until he has won.

namespace {
struct Toll {
    double lives = 0, seconds = 0;
    void operator+=(const Toll& other) { lives += other.lives, seconds += other.seconds; }
};
}

// Whoever is half beaten gets up at once.
static Toll TollOf(Stage& stage, const Crossing& fight) {
    constexpr double longest = 60;
    Enter(stage, fight);
    SimplePlayer player(stage);
    Toll toll;
    for (; !LevelController::get_Instance().roomFinished && toll.seconds < longest; toll.seconds += Clock::fixedStep) {
        player.Play(0.02s);
        if (Hero().HealthShare() > 0.5f) continue;
        toll.lives += 1 - Hero().HealthShare();
        if (Hero().dead) Hero().Revive();
        Hero().SetHp(Hero().maxHp);
    }
    toll.lives += 1 - Hero().HealthShare();
    return toll;
}

namespace {
// What the last card changes, as shares of what the same fights cost without it.
struct Change {
    int fights = 0;
    double health = 0, seconds = 0;

    // More health lost than the time that it saves is worth.
    bool IsHarm() const { return health + std::min(seconds, 0.0) > 0.2; }
};
}

// Chance alone changes the health lost by 30 % in 20 fights, and by 5 % in 1000. So whoever only looks for harm goes on
// while it looks like that.
static Change ChangeBy(const Crossing& cards, std::span<const Crossing> fights, bool seeksHarm) {
    Stage stage({.asset = "scenes/stage.json"});
    Toll with, without;
    Change change;
    for (const Crossing& each : fights) {
        with += TollOf(stage, With(cards, each));
        without += TollOf(stage, With(WithoutLast(cards), each));
        change = {change.fights + 1, with.lives / without.lives - 1, with.seconds / without.seconds - 1};
        const bool isStop = change.fights == 20 || change.fights == 100 || change.fights == 400;
        if (seeksHarm && isStop && !change.IsHarm()) break;
    }
    return change;
}

static std::string Tell(const Change& change) {
    return fmt::format("{} fights with and without it: {:+.0f} % health lost, {:+.0f} % time until they are won",
                       change.fights, 100 * change.health, 100 * change.seconds);
}

static std::string Judge(const Crossing& cards, std::span<const Crossing> fights) {
    if (IsIdle(cards, fights)) return "does nothing";
    const Change change = ChangeBy(cards, fights, true);
    return change.IsHarm() ? fmt::format("harms ({})", Tell(change)) : "";
}

static bool JudgeMany(int first, int count, std::span<const Crossing> fights) {
    bool isWell = true;
    for (int number = first; number < first + count; ++number) {
        const Crossing cards = DrawCards(number);
        const std::string found = Judge(cards, fights);
        if (found.empty()) continue;
        isWell = false;
        fmt::print("{}: ability {} {}:", number, cards.back().second, found);
        for (const auto& [name, id] : cards) fmt::print(" {} {}", name, id);
        fmt::print("\n");
        std::fflush(stdout);
    }
    return isWell;
}

int main(int count, char** words) {
    const std::vector<Crossing> fights = DrawFights(1000);
    const Crossing cards = ReadCrossing(count, words);
    if (cards.empty())
        return !JudgeMany(count > 2 ? std::stoi(words[2]) : 1, count > 1 ? std::stoi(words[1]) : 100, fights);
    fmt::print("{}\n", Tell(ChangeBy(cards, fights, false)));
}
