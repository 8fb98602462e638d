#include "game/progress/shop/notice_reader.h"
#include "engine/base/log.h"
#include "engine/base/type.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/game_data_manager.h"

// "5" is a lower bound, "5|9" are both.
void Read(const Value& from, NumberRange& to, const Place& at) {
    std::vector<double> bounds;
    Read(from, bounds, at);
    if (bounds.empty() || bounds.size() > 2) ThrowBadData("a range has one number or two");
    to.min = bounds[0];
    if (bounds.size() > 1) to.max = bounds[1];
}

// One for each slot, from the lantern on: "2|5;3".
void Read(const Value& from, SlotRanges& to, const Place& at) {
    const Value::List groups = SplitText(from.As<std::string>(), ';');
    if (groups.size() > to.size()) ThrowBadData("there are not so many slots");
    for (std::size_t i = 0; i < groups.size(); ++i) Read(groups[i], to[i], at);
}

// Times are those of the server's wall clock, eight hours east of Greenwich, and count by that of the player.
static constexpr int serverOffset = 8 * 3600;

static std::int64_t TimeOf(const JsonField& json) {
    constexpr int hourMs = 3'600'000;
    const std::int64_t playerOffset = Service<TrustedClock>().localUtcOffsetMs / hourMs * 3600;
    return json.ToLong() - (playerOffset - serverOffset);
}

// The end of the player's day, as the server counts it.
static std::int64_t EndOfToday() { return TrustedClock::TodayIndex() * std::int64_t{86400} + 86400 - serverOffset; }

static std::vector<ActivityEntry> ReadEntries(const JsonField& json, const std::string& title) {
    std::vector<ActivityEntry> entries;
    json.ForEachMember([&](const std::string&, const JsonField& each) {
        const ActivityEntry entry = {each.Get("kindName").ToStringValue(), each.Get("amountText").ToStringValue(),
                                     each.Get("itemId").ToStringValue(), each.Get("count").ToInt()};
        const int id = Shortcuts::Parse<int>(entry.itemId);
        if (DataTable<ItemRow>::Get(id) || DataTable<SpecialRewardRow>::Get(id)) entries.push_back(entry);
        else Log(fmt::format("{}: there is no item {}", title, entry.itemId));
        return true;
    });
    return entries;
}

// They are a JSON text of their own, and all of them are texts.
static void ReadConditions(ActivityRecord& notice, const std::string& json) {
    if (json.empty()) return;
    const Value conditions = ParseJson(json);
    const auto* members = conditions.Get<Value::Map>();
    if (!members) ThrowBadData("its conditions are no object");
    for (const auto& [name, value] : *members) {
        void* owner = &notice;
        const Type::Field* field = TypeOf<ActivityRecord>().FindField(owner, name);
        if (!field || value.IsNull()) continue;
        const auto* text = value.Get<std::string>();
        if (!text && name == "priority") Log(notice.title + ": its priority is no text");
        else if (!text) ThrowBadData(name + " is no text");
        else if (field->kind->read == ReadValue<int>) field->Read(owner, Shortcuts::Parse<int>(*text), {name});
        else field->Read(owner, *text, {name});
        if (name == "dayGapRange") notice.endTime = EndOfToday();
    }
}

std::optional<ActivityRecord> ReadNotice(const JsonField& json) {
    const auto text = [&](const char* name) { return json.Get(name).ToStringValue(); };
    ActivityRecord notice;
    notice.id = text("id");
    notice.startTime = TimeOf(json.Get("startTime"));
    notice.endTime = TimeOf(json.Get("endTime"));
    notice.text1 = text("text1");
    notice.text2 = text("text2");
    notice.text3 = text("text3");
    notice.title = text("title");
    notice.text5 = text("text5");
    notice.entries = ReadEntries(json.Get("entries"), notice.title);
    if (notice.entries.empty()) Log(notice.title + ": this notice brings nothing");  // so nobody sees it
    try {
        ReadConditions(notice, text("conditions"));
    } catch (const std::exception& error) {
        Log(fmt::format("{}: {}", notice.title, error.what()));
        return {};
    }
    return notice;
}
