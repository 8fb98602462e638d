#include "game/services/back_ends.h"
#include "engine/base/log.h"
#include "engine/scene/messages.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/services/sdk_callbacks.h"

#include <fmt/format.h>

// Another platform.
void SdkBridgeAndroid::Call(const std::string& target, const std::string& method, const Box& arguments) {
    LogNote(fmt::format("android: {}.{} with {} arguments", target, method, arguments.size()));
    if (method == "IsDebug") Service<SdkBridge>().debugLogEnabled = arguments.at(0).As<bool>();
}

static Value Boxed(const SdkBridge::Text& text) {
    const char* words = text;
    return words ? Value(words) : Value();
}
template <Scalar Number>
static Value Boxed(Number number) {
    return number;
}
template <class... Values>
static Value::List Box(const Values&... values) {
    return {Boxed(values)...};
}

template <class Result>
static Result Nothing() {
    return Result();
}

#define ENTRY(result, facade, entry, parameters, arguments, ask) \
    result SdkBridgeAndroid::facade parameters {                 \
        Call("bridge", #facade, ::Box arguments);                \
        return Nothing<result>();                                \
    }
#define API_ENTRY(result, facade, entry, parameters, arguments, ask) \
    result SdkServicesAndroid::facade parameters { SdkBridgeAndroid::Call("services", #facade, ::Box arguments); }
#include "game/services/native/entries.h"

// No platform. What would be heard of a load or a show comes one frame after the other.
using Frames = std::vector<std::vector<std::string>>;

static void Simulate(Frames frames) {
    if (frames.empty()) return;
    PerFrameCallbacker::Post([frames = std::move(frames)] {
        for (const std::string& message : frames.front()) Messages::Post(SdkCallbacks::name, message, "");
        Simulate({frames.begin() + 1, frames.end()});
    });
}

static void Act(std::string_view operation) {
    static const Frames video = {{"rewardedVideoDidAppear"},
                                 {"rewardedVideoAdShouldReward", "rewardedVideoDidDisappear"}};
    static const std::pair<std::string_view, Frames> shows[] = {
        {"LoadInterstitialAd", {{"interstitialDidLoadAd"}}},
        {"ShowInterstitialAd", {{"interstitialDidAppear"}, {"interstitialDidDisappear"}}},
        {"LoadRewardedVideoAd", {{"rewardedVideoDidLoadAd"}}},
        {"ShowRewardedVideoAd", video},
        {"ShowRewardedVideoAdWithID", video}};
    for (const auto& [name, frames] : shows)
        if (name == operation) Simulate(frames);
}

template <class Result>
static Result Answer(std::string_view operation) {
    if constexpr (std::same_as<Result, bool>) return operation.starts_with("HasRewardedVideo");
    if constexpr (std::same_as<Result, std::string>) return "default";
}

#define ENTRY(result, facade, entry, parameters, arguments, ask)                                 \
    result SdkBridgeDefault::facade parameters {                                                 \
        LogNote(fmt::format("services: {} with {} arguments", #facade, ::Box arguments.size())); \
        Act(#facade);                                                                            \
        return Answer<result>(#facade);                                                          \
    }
#define API_ENTRY(...)
#include "game/services/native/entries.h"
