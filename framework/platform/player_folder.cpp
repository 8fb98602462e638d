#include "framework/platform/player_folder.h"
#include "framework/core/files.h"
#include "framework/core/kit.h"
#include "framework/toolkit.h"

#include <openssl/evp.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <system_error>

namespace fs = std::filesystem;

namespace Brindlekit {

PlayerFolder::PlayerFolder(std::string where, std::string computer, std::string name)
    : place(std::move(where)),
      own(place + "/computers/" + std::move(computer)),
      computerName(std::move(name)) {}

static std::string Digest(const std::string& text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_sha256(), nullptr);
    return *convertToNSString(std::string(reinterpret_cast<char*>(digest), size));
}

// Others write here, too. Nothing of ours is larger than the copy of a save, which has three digits for each byte.
static constexpr std::uintmax_t largest = 50'000'000;

static Text ReadShared(const std::string& file) {
    std::error_code failed;  // then there is no such file, or it has no end
    return fs::file_size(file, failed) <= largest ? ReadWhole(file) : Text();
}

static Json ReadObject(const std::string& file) {
    const auto text = ReadShared(file);
    const auto object = text ? ParseJson(*text) : std::nullopt;
    return object && object->is_object() ? *object : Json::object();
}

static PlayerFolder::Player ReadPlayer(const std::string& file) {
    static constexpr std::size_t longest = 200;  // bytes, since it is shown
    const Json player = ReadObject(file);
    const auto read = [&](const char* key) {
        const auto found = player.find(key);
        const std::string text = found != player.end() && found->is_string() ? found->get<std::string>() : "";
        return text.size() <= longest ? text : "";
    };
    return {.id = read("id"), .name = read("name")};
}

PlayerFolder::Player PlayerFolder::Owner() const { return ReadPlayer(place + "/player.json"); }

void PlayerFolder::Make(const std::string& name) const {
    if (!Owner().id.empty()) return;
    const std::string file = place + "/player.json";
    if (fs::exists(file) && !ReadShared(file))
        throw std::system_error(EIO, std::generic_category(), file);  // somebody's, but we can't read whose
    fs::create_directory(place);  // but not the folder above it: that may be a disk which isn't there
    WriteWhole(file, WriteJson({{"id", MakeId()}, {"name", name}}, 1));
}

// Two computers may have made the folder before they saw each other's. Then the program that keeps it alike has renamed one
// player.json, and both ids are his.
bool PlayerFolder::HasBelongedTo(const std::string& owner) const {
    std::error_code failed;
    for (const fs::directory_entry& file : fs::directory_iterator(place, failed))
        if (file.path().filename().string().starts_with("player") && ReadPlayer(file.path()).id == owner) return true;
    return false;
}

PlayerFolder::Player PlayerFolder::Open(const Text& owner) const {
    const Player player = Owner();
    if (player.id.empty() || (owner && player.id != *owner && !HasBelongedTo(*owner)))
        throw std::system_error(ENOENT, std::generic_category(), place);
    return player;
}

// All files of that name, one for each computer that has one.
std::vector<std::string> PlayerFolder::Files(const std::string& name) const {
    std::vector<std::string> files;
    std::error_code failed;  // then there are none
    for (const fs::directory_entry& computer : fs::directory_iterator(place + "/computers", failed))
        if (fs::exists(computer.path() / name, failed)) files.push_back(computer.path() / name);
    std::ranges::sort(files);
    return files;
}

// Saved games. A line about the game stands before it. A name could be anything, so the file is called by its digest.
struct PlayerFolder::Saved {
    SavedGame game = {};
    std::vector<std::string> replaces = {};  // versions of other computers
    bool isDeleted = false;
    bool isConflictCopy = false;  // made by a program that keeps the folder alike
};

std::string PlayerFolder::FileOf(const std::string& name) const { return own + "/games/" + Digest(name); }

std::optional<PlayerFolder::Saved> PlayerFolder::Read(const std::string& file) try {
    const auto text = ReadShared(file);
    const std::size_t end = text ? text->find('\n') : std::string::npos;
    const auto about = end != std::string::npos ? ParseJson(text->substr(0, end)) : std::nullopt;
    if (!about || !about->is_object()) return {};
    Saved saved = {.game = {.name = about->value("name", ""),
                            .device = about->value("device", ""),
                            .version = about->value("version", ""),
                            .date = about->value("date", 0.0)},
                   .replaces = about->value("replaces", std::vector<std::string>()),
                   .isDeleted = about->value("deleted", false)};
    std::string data = text->substr(end + 1);
    saved.isConflictCopy = fs::path(file).filename() != Digest(saved.game.name);
    if (Digest(data) == about->value("digest", "")) saved.game.data = std::move(data);
    return saved;
} catch (const Json::exception&) {  // something else than we write stands there
    return {};
}

void PlayerFolder::Write(const std::string& file, Saved saved) const {
    const std::string data = saved.game.data.value_or("");
    if (data.size() > largest - 100'000) throw std::system_error(EFBIG, std::generic_category(), file);
    const Json about = {{"name", saved.game.name}, {"device", computerName},     {"version", MakeId()},
                        {"date", saved.game.date}, {"replaces", saved.replaces}, {"deleted", saved.isDeleted},
                        {"digest", Digest(data)}};
    WriteWhole(file, WriteJson(about) + '\n' + data);
}

std::vector<PlayerFolder::Saved> PlayerFolder::ReadAll(const std::string& folder) const {
    std::vector<Saved> all;
    for (const std::string& computer : Files(folder)) {
        std::error_code failed;
        for (const fs::directory_entry& file : fs::directory_iterator(computer, failed))
            if (auto saved = Read(file.path())) all.push_back(std::move(*saved));
    }
    return all;
}

std::vector<SavedGame> PlayerFolder::Games() const {
    std::vector<Saved> all = ReadAll("games");
    std::erase_if(all, [](const Saved& each) { return each.isConflictCopy; });  // or it would be listed twice
    std::vector<SavedGame> games;
    for (const Saved& each : all) {
        const auto replacesIt = [&](const Saved& other) {
            return std::ranges::find(other.replaces, each.game.version) != other.replaces.end();
        };
        if (!each.isDeleted && std::ranges::none_of(all, replacesIt)) games.push_back(each.game);
    }
    std::ranges::sort(games, {}, &SavedGame::date);
    return games;
}

void PlayerFolder::Save(const std::string& name, const std::string& data, double date) const {
    const auto last = Read(FileOf(name));  // whatever it has replaced stays replaced
    Write(FileOf(name), {.game = {.name = name, .date = date, .data = data},
                         .replaces = last ? last->replaces : std::vector<std::string>()});
}

void PlayerFolder::Replace(const std::string& name, const Text& data, double date,
                           const std::vector<SavedGame>& games) const {
    const auto last = Read(FileOf(name));
    Saved saved = {.game = {.name = name, .date = date, .data = data}, .isDeleted = !data};
    if (last) saved.replaces = last->replaces;
    for (const SavedGame& each : games)
        if (each.name == name) saved.replaces.push_back(each.version);
    Write(FileOf(name), std::move(saved));
}

// Texts. They are files like those of games.
static std::int64_t LeadingNumber(const std::string& text) {
    std::int64_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::map<std::string, std::string> PlayerFolder::Texts(const Check& isWhole) const {
    std::map<std::string, std::string> texts;
    for (const Saved& each : ReadAll("texts")) {
        if (!each.game.data || (isWhole && !isWhole(*each.game.data))) continue;
        const auto [text, isFirst] = texts.try_emplace(each.game.name, *each.game.data);
        if (!isFirst && LeadingNumber(*each.game.data) > LeadingNumber(text->second)) text->second = *each.game.data;
    }
    return texts;
}

void PlayerFolder::WriteText(const std::string& key, const std::string& text, double date, const Check& isWhole) const {
    const auto texts = Texts(isWhole);
    const auto last = texts.find(key);
    if (last != texts.end() && LeadingNumber(last->second) > LeadingNumber(text)) return;
    Write(own + "/texts/" + Digest(key), {.game = {.name = key, .date = date, .data = text}});
}

// Achievements: {"third_hero": 1800000000}.
void PlayerFolder::Achieve(const std::string& achievement, double date) const {
    const std::string file = own + "/achievements.json";
    Json mine = ReadObject(file);
    if (mine.contains(achievement)) return;
    mine[achievement] = date;
    WriteWhole(file, WriteJson(mine, 1));
}

std::set<std::string> PlayerFolder::Achievements() const {
    std::set<std::string> all;
    for (const std::string& file : Files("achievements.json")) {
        const Json achieved = ReadObject(file);
        for (const auto& [id, date] : achieved.items()) all.insert(id);
    }
    return all;
}

// Scores: {"board": {"ever": 30, "days": {"2027-01-01": 12}}}.
static bool IsBetter(std::int64_t score, std::optional<std::int64_t> than, bool isLowerBetter) {
    return !than || (isLowerBetter ? score < *than : score > *than);
}

static bool IsIn(const Json& list, const std::string& name) {
    return std::ranges::find(list, Json(name)) != list.end();
}

void PlayerFolder::Submit(const std::string& board, std::int64_t score, const std::string& day,
                          const Json& lowerIsBetter) const {
    static constexpr std::size_t keptDays = 7;
    const std::string file = own + "/scores.json";
    Json scores = ReadObject(file);
    Json& mine = scores[board];
    if (!mine.is_object() || !mine.value("days", Json::object()).is_object()) mine = Json::object();
    const auto improve = [&](Json& best) {
        const auto last = best.is_number_integer() ? std::optional(best.get<std::int64_t>()) : std::nullopt;
        if (IsBetter(score, last, IsIn(lowerIsBetter, board))) best = score;
    };
    improve(mine["ever"]);
    improve(mine["days"][day]);
    while (mine["days"].size() > keptDays) mine["days"].erase(mine["days"].begin());
    WriteWhole(file, WriteJson(scores, 1));
}

std::vector<Board> PlayerFolder::Boards(const std::string& today, const std::string& weekAgo,
                                        const Json& lowerIsBetter) const {
    std::vector<Board> boards;
    const auto boardOf = [&](const std::string& id) -> Board& {
        const auto found = std::ranges::find(boards, id, &Board::leaderboardId);
        return found != boards.end() ? *found : boards.emplace_back(Board{.leaderboardId = id});
    };
    const auto improve = [&](std::optional<std::int64_t>& best, const Json& score, const std::string& id) {
        if (score.is_number_integer() && IsBetter(score, best, IsIn(lowerIsBetter, id)))
            best = score.get<std::int64_t>();
    };
    for (const std::string& file : Files("scores.json")) {
        const Json all = ReadObject(file);
        for (const auto& [id, scores] : all.items()) {
            if (!scores.is_object()) continue;
            Board& board = boardOf(id);
            improve(board.ever, scores.value("ever", Json()), id);
            const Json days = scores.value("days", Json::object());
            for (const auto& [day, score] : days.items()) {
                if (day == today) improve(board.today, score, id);
                if (day > weekAgo && day <= today) improve(board.thisWeek, score, id);
            }
        }
    }
    return boards;
}

}
