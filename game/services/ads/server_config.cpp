/*
 * Gets the ad configuration from the server and keeps it in the save as rows. FetchServerConfig
 * asks, ApplyServerConfig checks the versions in the answer, and the Read functions unpack its
 * short texts into the lists, placements and triggers of one ServerAdConfig. The lists in use
 * aren't touched here, but the feature bits, the extra value and the texts are taken even when the
 * version is then refused. Fetch stands apart and reads a single number.
 */
#include "engine/base/log.h"
#include "game/online/consent.h"
#include "game/online/online_reply.h"
#include "game/save/keyed_value.h"
#include "game/services/ads/config_rows.h"
#include "game/services/ads/remote_config.h"

#include <fmt/format.h>

#include <algorithm>

// What the server has to say about ads. It writes some fields together into one text.

static std::string Address() { return Consent::Address(&AppSettingsRow::serverUrl); }

// An empty address returns before the flag is set, so a later call can still ask. The exchange
// tests and sets the flag in one step, which keeps a second call from asking while the first is
// under way.
void RemoteConfig::FetchServerConfig() {
    RemoteConfig& config = Service<RemoteConfig>();
    if (Address().empty() || std::exchange(config.fetching, true)) return;
    const auto take = [](const WebRequestHandle& handle) {
        const JsonField answer = OnlineReply::ReadJson(handle);
        if (answer.get_IsObject()) ApplyServerConfig(answer);
        else LogNote("ads: the server has no configuration " + handle.ErrorText());  // and isn't asked again
    };
    HttpClient(Address()).Get({}, "ads", {{"name", App::GetSettingsName()}, {"system", "desktop"}}, take, 20);
}

// Without an address done is called at once, before Fetch returns; otherwise it waits for the
// answer. An error and an answer without a plain value both give none.
void RemoteConfig::Fetch(const std::string& key, std::function<void(std::optional<int>)> done) {
    if (Address().empty()) return done({});
    const auto read = [done = std::move(done)](const WebRequestHandle& handle) {
        const OnlineReply reply = OnlineReply::Parse(handle, 1);
        const JsonField number = reply.data.Get("data");
        done(reply.IsError() || !number.get_IsValue() ? std::nullopt : std::optional(number.ToInt()));
    };
    HttpClient(Address()).Get({}, "value", {{"key", App::GetSdkSettings().identifier + '.' + key}}, read);
}

// The fields that stand in a JSON text; none when it is none.
static Value::Map FieldsIn(const std::string& json) {
    Value::Map fields;
    JsonUtil::Parse(json).ForEachMember([&](const std::string& name, const JsonField& each) {
        fields[name] = each.ToStringValue();
        return true;
    });
    return fields;
}

// A field that is absent counts as zero, so callers needn't tell the two apart.
static bool IsZero(const Value::Map& fields, const std::string& name) {
    const Value* number = fields.Find(name);
    return !number || Shortcuts::Parse<int>(number->As<std::string>()) == 0;
}

// { "ids": "1,2,", "type": "1", "fields": "{…}" }
static std::optional<Value::Map> ReadList(const JsonField& from) {
    // "1,2," loses its last comma and becomes "1|2"; with the comma left on, the text would end in
    // an empty part.
    std::string ids = from.Get("ids").ToStringValue();
    if (ids.ends_with(',')) ids.pop_back();
    std::ranges::replace(ids, ',', '|');
    Value::Map fields = FieldsIn(from.Get("fields").ToStringValue());
    // Set after the inner fields are read, so these two win over members of the same name in
    // there.
    fields["mode"] = from.Get("type").ToStringValue();
    fields["placementIds"] = ids;
    if (IsZero(fields, "pageSize")) fields["pageSize"] = "1";
    return fields;
}

// "video_1,{…}"
static std::optional<Value::Map> ReadPlacement(const JsonField& from) {
    const std::string text = from.ToStringValue();
    // In "video_1,{…}" the comma is at 7, so the JSON starts at 8. Without a comma, npos + 1 would
    // wrap to 0 and the whole text would be parsed; the limit makes the JSON part empty instead,
    // and the placement is dropped for want of a format.
    const std::size_t mark = std::min(text.find(','), text.size());
    Value::Map fields = FieldsIn(text.substr(std::min(mark + 1, text.size())));
    if (IsZero(fields, "format")) return {};
    fields["name"] = text.substr(0, mark);
    return fields;
}

template <class T>
static void ReadAll(const JsonField& from, OrderedMap<int, T>& to,
                    std::optional<Value::Map> (*read)(const JsonField&)) {
    // The member's name is the row's id. A row is created only after the entry could be read, so
    // refused placements leave no empty rows to be counted later.
    from.ForEachMember([&](const std::string& id, const JsonField& each) {
        if (const auto fields = read(each)) Read(Value(*fields), to[Shortcuts::Parse<int>(id)], {"ad " + id});
        return true;
    });
}

// "wheel,1": which list an occasion shows. Without a number it is none.
static void ReadTriggers(const JsonField& from, OrderedMap<std::string, AdTriggerRow>& to) {
    from.ForEachMember([&](const std::string&, const JsonField& each) {
        const std::string text = each.ToStringValue(), name = text.substr(0, text.find(','));
        // "wheel,1" gives list 1, as 5 + 1 is less than 7. "wheel" and "wheel," both give 0.
        if (!name.empty()) to[name].list = name.size() + 1 < text.size() ? text.substr(name.size() + 1) : "0";
        return true;
    });
}

void RemoteConfig::ApplyServerConfig(const JsonField& answer) {
    RemoteConfig& config = Service<RemoteConfig>();
    config.fetching = false;
    const JsonField data = answer.Get("data"), lists = data.Get("lists");
    std::string version = data.Get("version").ToStringValue();  // "1,2,0,5": oldest, this one, extra, features
    if (version.empty()) return;
    std::ranges::replace(version, ',', '|');
    auto numbers = Shortcuts::Parse<std::vector<std::int64_t>>(version);
    // A shorter text is filled up with zeros, so the four indexes below exist.
    numbers.resize(4);

    ServerAdConfig copy = {.minVersion = static_cast<int>(numbers[0]),
                           .version = static_cast<int>(numbers[1]),
                           .extraValue = static_cast<int>(numbers[2])};
    config.serverExtraValue = copy.extraValue;
    if (config.featureBits != numbers[3]) config.featureBits = numbers[3];
    data.Get("texts").ForEachMember([](const std::string&, const JsonField& texts) {
        SaveStore::Save(serverTexts, texts.ToStringValue());
        return false;  // there is one
    });
    // Our version must lie between the oldest one allowed and the offered one. With version 3 in
    // use, "2,3" passes, while "1,2" is older and "4,5" asks for at least 4. A refusal leaves the
    // saved copy as it was.
    if (config.info.version < copy.minVersion || copy.version < config.info.version)
        return LogNote(fmt::format("ads: version {} doesn't fit to {}", copy.version, config.info.version));
    if (lists.get_IsNull()) return;
    ReadAll(lists, copy.lists.map, ReadList);
    ReadAll(data.Get("placements"), copy.placements.map, ReadPlacement);
    ReadTriggers(data.Get("triggers"), copy.triggers.map);
    // Lists, placements and triggers refer to each other, so a copy lacking one of them isn't
    // kept. The earlier copy goes as well.
    const bool isWhole = copy.lists.map.Count() && copy.placements.map.Count() && copy.triggers.map.Count();
    if (isWhole) SaveStore::Save(serverCopy, copy);
    else SaveStore::Delete(serverCopy);
}
