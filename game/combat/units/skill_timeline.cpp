/*
 * Turns the text of the monsters' timelines into skills that are looked up by id. SetUp loads the
 * texts and Read walks through their lines: a header opens a skill, the lines after it add calls
 * at their times, and an end line stores it. Calls are bound to methods of the type Monster during
 * reading, so that type must be registered before SetUp. Find takes the first skill with an id, so
 * the order of reading decides which text wins.
 */
#include "game/combat/units/skill_timeline.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "game/data/program/resource_version.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <set>

constexpr auto file = "timelines/monsters.txt";

SkillInfo::SkillInfo(const Type& actor, const std::string& text) {
    const std::size_t open = text.find('(');
    // An empty text has no parenthesis either, so back() is not reached with one.
    if (open == text.npos || text.back() != ')') ThrowBadData("expected Name(arguments)");
    // Rotate(90_0.5) has its parenthesis at 6 and 14 characters in all, which leaves 14 - 6 - 2 =
    // 6 for the inside: 90_0.5.
    const std::string name = text.substr(0, open), inside = text.substr(open + 1, text.size() - open - 2);
    method = actor.FindMethod(name);
    if (!method) ThrowBadData("there is no action " + name);
    if (!inside.empty()) arguments = SplitText(inside, ',');
    // Checked while the text is read, so that wrong arguments show up with their line and not in a
    // fight.
    method->Check(arguments);
}

void SkillInfo::Invoke(Object& target) const {
    Guard(&target, method->name, [&] { method->Call(target, arguments); });
}

void SkillTimeline::Moment::Run(Object& target) const {
    for (const SkillInfo& call : calls) call.Invoke(target);
}

static std::string Trim(const std::string& line) {
    const std::size_t start = line.find_first_not_of(" \t\r");
    return start == line.npos ? "" : line.substr(start, line.find_last_not_of(" \t\r") + 1 - start);
}

static SkillTimeline ReadHeader(const std::string& line) {  // "skill 12 0 9.5"
    const Value::List words = SplitText(line, ' ');
    if (words.size() != 4) ThrowBadData("expected skill, its id and the range of distances");
    return {.id = words[1].As<int>(), .minRange = words[2].As<float>(), .maxRange = words[3].As<float>()};
}

static void AddCall(SkillTimeline& timeline, const std::string& line) {  // "1.5, Rotate(90_0.5)"
    // Only the first comma splits the line, as the arguments may have commas of their own.
    const std::size_t comma = line.find(',');
    if (comma == line.npos) ThrowBadData("expected a time and a call");
    const float time = Value(line.substr(0, comma)).As<float>();
    // Made before its moment is looked for: a bad call throws here and leaves no empty moment
    // behind.
    SkillInfo call(*Service<Assets>().types.Find("Monster"), Trim(line.substr(comma + 1)));
    auto& moments = timeline.moments;
    auto moment = std::find_if(moments.begin(), moments.end(), [=](const auto& each) { return each.time == time; });
    if (moment == moments.end()) moment = moments.insert(moments.end(), {time, {}});
    moment->calls.push_back(std::move(call));
}

void SkillTimelineLibrary::SetUp() {
    const std::string own = Service<Assets>().LoadText(file);
    std::string newer = ResourceVersion::LoadText(file);
    std::ranges::replace(newer, '\r', '\n');  // which ends the lines of a downloaded text
    // Read first, so that its skills win in Find. One with a bad line is left out whole, and the
    // game's own skill of that id counts instead.
    if (newer != own) Read(newer, true);
    Read(own);
}

void SkillTimelineLibrary::Read(const std::string& text, bool onlyWhole) {
    const Value::List lines = SplitText(text, '\n');
    // Ids of this text only: the game's own text may repeat those of the newer one.
    std::set<int> known;
    std::optional<SkillTimeline> open;
    bool isWhole = true;
    for (std::size_t i = 0; i < lines.size(); ++i)
        isWhole &= Guard(nullptr, fmt::format("{}:{}", file, i + 1), [&] {
            const std::string line = Trim(lines[i].As<std::string>());
            if (line.empty() || line.starts_with('#')) return;
            if (line.starts_with("skill")) {
                // The result of Guard is added after this, so a header that throws still leaves
                // isWhole false.
                isWhole = true;
                open.reset();  // a broken header must not leave its calls to the skill before it
                open = ReadHeader(line);
                if (!known.insert(open->id).second) ThrowBadData(fmt::format("there are two skills {}", open->id));
            } else if (!open) {
                ThrowBadData("no skill has begun");
            } else if (line.starts_with("end")) {
                if (isWhole || !onlyWhole) timelines.push_back(*open);
                open.reset();
            } else {
                AddCall(*open, line);
            }
        });
}

const SkillTimeline* SkillTimelineLibrary::Find(int id) {
    // The pointer leads into the vector, so it holds only until Read adds more skills.
    for (const SkillTimeline& each : Service<SkillTimelineLibrary>().timelines)
        if (each.id == id) return &each;
    Log(fmt::format("{}: there is no skill {}", file, id));
    return nullptr;
}
