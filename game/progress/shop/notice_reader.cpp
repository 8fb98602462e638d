#include "game/progress/shop/notice_reader.h"
#include "engine/base/log.h"
#include "engine/base/type.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/game_data_manager.h"

// "5" is a lower bound, "5|9" are both. A part that is no number is left out.
void Read(const Value& from, NumberRange& to, const Place& at) {
    const Value::List parts = ReadList(from, false);
    if (parts.empty() || parts.size() > 2) ThrowBadData("a range has one number or two");
    std::vector<double> bounds;
    for (const Value& each : parts) {
        try {
            bounds.push_back(ReadReal(each));
        } catch (const std::exception& error) {
            Log(fmt::format("{}: {}", at.Text(), error.what()));
        }
    }
    if (!bounds.empty()) to.min = bounds[0];
    if (bounds.size() > 1) to.max = bounds[1];
}

// One for each slot, from the lantern on: "2|5;3". Here, a part that is no number costs the notice.
void Read(const Value& from, SlotRanges& to, const Place& at) {
    const Value::List groups = SplitText(from.As<std::string>(), ';');
    if (groups.size() > to.size()) ThrowBadData("there are not so many slots");
    for (std::size_t i = 0; i < groups.size(); ++i) {
        std::ignore = groups[i].As<std::vector<double>>();
        Read(groups[i], to[i], at);
    }
}

// Times are those of the server's wall clock, eight hours east of Greenwich, and count by that of the player.
static constexpr int serverOffset = 8 * 3600;

static std::int64_t TimeOf(const JsonField& json) {
    constexpr int hourMs = 3'600'000;
    const std::int64_t playerOffset = Service<TrustedClock>().localUtcOffsetMs / hourMs * 3600;
    return json.ToLong() - (playerOffset - serverOffset);
}

// The player's midnight.
static std::int64_t EndOfToday() {
    const std::int64_t tomorrow = TrustedClock::CalendarDay() + 1;
    return tomorrow * 86400 - Service<TrustedClock>().localUtcOffsetMs / 1000;
}

static std::vector<ActivityEntry> ReadEntries(const JsonField& json, const std::string& title) {
    std::vector<ActivityEntry> entries;
    json.ForEachMember([&](const std::string&, const JsonField& each) {
        const ActivityEntry entry = {each.Get("kindName").ToStringValue(), each.Get("amountText").ToStringValue(),
                                     each.Get("itemId").ToStringValue(), each.Get("count").ToInt()};
        const int id = Shortcuts::Parse<int>(entry.itemId);
        if (!DataTable<ItemRow>::Get(id) && !DataTable<SpecialRewardRow>::Get(id))
            Log(fmt::format("{}: there is no item {}", title, entry.itemId));
        else if (entry.count <= 0) ThrowBadData(fmt::format("it doesn't say how many of item {}", entry.itemId));
        else entries.push_back(entry);
        return true;
    });
    return entries;
}

// Only a notice that names no price is a gift.
static std::string ReadPrice(const JsonField& json) {
    const std::string gems = json.ToStringValue();
    if (json.get_IsNull() || (json.get_IsValue() && gems.empty())) return "";
    if (Value(gems).As<int>() < 0) ThrowBadData("its price is below 0");
    return gems;
}

// Conditions are a JSON text of their own, and all of them are texts.
static void ReadConditions(ActivityRecord& notice, const std::string& json) {
    if (json.empty()) return;
    const Value conditions = ParseJson(json);
    const auto* members = conditions.Get<Value::Map>();
    if (!members) ThrowBadData("its conditions are no object");
    const Place record{notice.title};
    for (const auto& [name, value] : *members) {
        void* owner = &notice;
        const Type::Field* field = TypeOf<ActivityRecord>().FindField(owner, name);
        if (!field || value.IsNull()) continue;
        const auto* text = value.Get<std::string>();
        if (!text && name == "priority") Log(notice.title + ": its priority is no text");
        else if (!text) ThrowBadData(name + " is no text");
        else if (field->kind->read == ReadValue<int>) field->Read(owner, Shortcuts::Parse<int>(*text), {name, &record});
        else field->Read(owner, *text, {name, &record});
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
    try {
        if (notice.id.size() > 100) ThrowBadData("its id is too long to be kept");
        notice.text5 = ReadPrice(json.Get("text5"));
        notice.entries = ReadEntries(json.Get("entries"), notice.title);
        if (notice.entries.empty()) Log(notice.title + ": this notice brings nothing");  // so nobody sees it
        ReadConditions(notice, text("conditions"));
    } catch (const std::exception& error) {
        Log(fmt::format("{}: {}", notice.title, error.what()));
        return {};
    }
    return notice;
}
