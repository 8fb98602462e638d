#include "engine/base/random.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster_row.h"
#include "game/progress/config_table_loader.h"
#include "game/run/level_controller.h"

#include <algorithm>
#include <limits>
#include <optional>

// Which room comes next. When the hero has entered one, the next is chosen for a first time, so that it can be photographed;
// when he leaves it, for good. `luck` gives the same answer then, unless his health or anything else has changed it.

using Span = std::vector<int>;  // the first and the last room

static bool IsWithin(const Span& span, int level) { return span.at(0) <= level && level <= span.at(1); }

// After each boss the rooms get harder; a hero who is nearly beaten gets easier ones.
void LevelController::AdjustTier() {
    if (mode == GameMode::Endless || level <= bossInterval || IsLastRoom()) return;
    const int room = level % bossInterval;
    const float health = Hero().HealthShare();
    if (room == 1) ++difficultyTier;
    if ((room == 3 && health <= 0.6f) || (room == 8 && health <= 0.3f)) --difficultyTier;
    difficultyTier = std::clamp(difficultyTier, 1, 3);
}

// Endless play goes through all chapters, and then from one to any other. A forced room, which was drawn before the game
// was closed, belongs to a chapter already; rooms that teach belong to none.
void LevelController::ExtendChapterSequence(const RoomConfig* forced, Random& chance) {
    if (mode != GameMode::Endless || level == 0 || (forced && forced->chapter == 0)) return;
    const bool isDue = level % roomsPerChapter == 1 || chapterSequence.empty();
    if (!isDue && (!forced || forced->chapter == chapterId)) return;
    const int chapters = ConfigTableLoader::CountOpenLevels();
    int next = forced ? forced->chapter : (level - 1) / roomsPerChapter + 1;
    if (!forced && next > chapters) {
        next = chance.Range(1, std::max(chapters, 2));  // without the last one, which is jumped over
        if (!chapterSequence.empty() && next >= chapterSequence.back()) ++next;
        next = std::min(next, chapters);
    }
    chapterSequence.push_back(next);
    chapterId = next;
}

static int GroupOf(const RoomConfig& room) {
    const MonsterRow* boss = DataTable<MonsterRow>::Get(room.bossGroups.at(room.layout - 1).at(0));
    return boss ? boss->groupId : 0;
}

static bool IsInReach(const RoomConfig& room, const LevelController& run) {
    if (room.chapter != run.chapterId || room.kind == RoomKind::Reward || ForMode(room.flags, run.mode) == 0)
        return false;
    if (run.mode != GameMode::Endless || run.level == 0) return IsWithin(room.levelRange, run.level);
    const RoomKind due = run.level % run.bossInterval == 0 ? RoomKind::Boss : RoomKind::Fight;
    return room.kind == due &&
           std::ranges::any_of(room.endlessRanges, [&](const Span& each) { return IsWithin(each, run.level); });
}

// No boss comes twice in a chapter, and in endless play none twice in a row.
static bool IsBossKnown(const RoomConfig& room, const LevelController& run) {
    const auto& bosses = run.recentBosses;
    if (room.kind != RoomKind::Boss || bosses.empty()) return false;
    const auto from = run.mode == GameMode::Endless ? bosses.end() - 1 : bosses.begin();
    return std::find(from, bosses.end(), GroupOf(room)) != bosses.end();
}

static bool IsVisited(const RoomConfig& room, const LevelController& run) {
    const auto& rooms = run.visitedRooms;
    const std::ptrdiff_t window = run.mode == GameMode::Endless ? run.roomsPerChapter - 1 : std::ssize(rooms);
    return std::find(rooms.end() - std::min(window, std::ssize(rooms)), rooms.end(), room.id) != rooms.end();
}

// Two rooms may share a board, which looks too familiar soon after.
static bool IsBoardKnown(const RoomConfig& room, const LevelController& run) {
    const std::ptrdiff_t window = std::min<std::ptrdiff_t>(6, std::ssize(run.visitedRooms));
    return room.kind == RoomKind::Fight &&
           std::any_of(run.visitedRooms.end() - window, run.visitedRooms.end(), [&](int id) {
               const RoomConfig* visited = DataTable<RoomConfig>::Get(id);  // null after some updates
               return visited && visited->map == room.map;
           });
}

// The best that there are: new ones, else suitable ones, else any within reach; else none.
static std::optional<int> DrawRoom(const LevelController& run, Random& chance) {
    std::vector<int> fresh, suitable, any;
    for (const auto& [id, room] : DataTable<RoomConfig>::get_Rows()) {
        if (!IsInReach(room, run)) continue;
        any.push_back(id);
        const bool hasTier = run.mode == GameMode::Adventure && run.chapterId == 1 && room.tier != 0;
        if ((hasTier && room.tier != run.difficultyTier) || IsBossKnown(room, run)) continue;
        suitable.push_back(id);
        if (!IsVisited(room, run) && !IsBoardKnown(room, run)) fresh.push_back(id);
    }
    for (const auto* each : {&fresh, &suitable, &any})
        if (!each->empty()) return chance.Pick(*each);
    return {};
}

bool LevelController::ChooseRoom() {
    if (!luck) luck.emplace(Service<Random>().Range(0, std::numeric_limits<int>::max()));
    Random chance = *luck;
    ++level;
    AdjustTier();
    const std::vector<int>& introduction = DataTable<HeroRow>::Need(Hero().heroKind).introduction;
    if (isIntroduction) forcedNextRoom = introduction.at(level);
    const RoomConfig* forced = DataTable<RoomConfig>::Get(std::exchange(forcedNextRoom, 0));  // null after some updates
    ExtendChapterSequence(forced, chance);
    const std::optional<int> drawn = forced ? forced->id : DrawRoom(*this, chance);
    roomId = drawn.value_or(roomId);
    currentRoom = &DataTable<RoomConfig>::Need(roomId);
    visitedRooms.push_back(roomId);
    if (IsBossRoom()) recentBosses.push_back(GroupOf(*currentRoom));
    return !!drawn;
}

bool LevelController::IsLastRoom() const {
    if (isIntroduction) return level + 1 >= std::ssize(DataTable<HeroRow>::Need(Hero().heroKind).introduction);
    return IsAtEndOfChapter();
}
