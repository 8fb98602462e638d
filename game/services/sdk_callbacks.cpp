#include "game/services/sdk_callbacks.h"
#include "engine/scene/scene.h"
#include "game/services/sdk_json.h"

#include <fmt/format.h>

namespace {
struct Receivers {
    Ref<SdkCallbacks> callbacks;
    Ref<SdkServicesCallbacks> services;
};
}

// On an object of its own, which outlives the scene and by whose name Messages finds it.
template <class T>
static T& Find(Ref<T> Receivers::*which) {
    Ref<T>& receiver = OnDemand<Receivers>().*which;
    if (!receiver) {
        GameObject& object = Service<Scene>().root.AddChild(T::name);
        object.survivesSceneLoad = true;
        receiver = &object.Add<T>();
    }
    return *receiver;
}

SdkCallbacks& SdkCallbacks::Instance() { return Find(&Receivers::callbacks); }
SdkServicesCallbacks& SdkServicesCallbacks::Instance() { return Find(&Receivers::services); }

static void Note(const char* message, const std::string& payload = "") {
    LogNote(fmt::format("services: {} {}", message, payload));
}

// Only failures stand in the log: an answer may bring a key, a name or a whole save.
void SdkCallbacks::Tell(const char* message, OneText& signal, const std::string& payload) {
    Note(message);
    signal.Send(payload);
}
void SdkCallbacks::Tell(const char* message, TwoTexts& signal, const std::string& payload) {
    Note(message, payload);
    signal.Send(payload, "");
}
void SdkCallbacks::Tell(const char* message, TextAndAmount& signal, const std::string& payload) {
    Note(message);
    signal.Send(payload, 0);
}
void SdkCallbacks::Tell(const char* message, Prize& signal, const std::string& payload) {
    Note(message);
    signal.Send(payload, "", 1);
}

// Either {"unit": true} or a list of {"id", "state", "message"}.
void SdkCallbacks::Tell(const char*, States& signal, const std::string& payload) {
    const Value all = SdkJson::Deserialize(payload);
    std::vector<RewardedVideoState> states;
    if (const auto* byUnit = all.Get<Value::Map>())
        for (const auto& [unit, isReady] : *byUnit) states.push_back({unit, isReady.As<bool>() ? "true" : "false", ""});
    if (const auto* list = all.Get<Value::List>())
        for (const Value& each : *list) {
            const auto* fields = each.Get<Value::Map>();
            const auto text = [&](const char* key) {
                const Value* field = fields ? fields->Find(key) : nullptr;
                if (!field) ThrowBadData(fmt::format("a state without {}", key));
                return field->IsNull() ? "" : field->As<std::string>();
            };
            states.push_back({text("id"), text("state"), text("message")});
        }
    signal.Send(states);
}

void SdkServicesCallbacks::Tell(const char* message, Signal<const std::string&>& signal, const std::string& payload) {
    Note(message);
    signal.Send(payload);
}
