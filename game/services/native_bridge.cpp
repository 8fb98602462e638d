#include "game/services/native_bridge.h"
#include "engine/system/files.h"
#include "game/data/program/app.h"
#include "game/framework/event_bus.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/save/keyed_value.h"

#include <fmt/format.h>

#include <filesystem>

static constexpr int bridgeVersion = 29;
static constexpr auto channelKey = "native_bridge", configText = "lumbrook";
static constexpr auto closedKind = "closed", messageKind = "message", replyKind = "reply";
static constexpr auto separator = RunnerObject::separator;
static constexpr int unclear = 2;  // the status that stands for all that is unknown

static NativeBridge& Native() { return Service<NativeBridge>(); }
static std::string FileIn() { return Application::PersistentPath() + "/from_platform"; }
static std::string FileOut() { return Application::PersistentPath() + "/to_platform"; }

void NativeBridge::SetUp() {
    EventBus::Listen({}, channelKey, [this](BusEvent& event) { OnBridgeMessage(event.data); });
    deviceText = App::GetEmptyText();
    ready = true;
}

void NativeBridge::RunWhenReady(std::function<void()> callback) {
    static int number = 0;
    PerFrameCallbacker::StartTask(PerFrameCallbacker::get_Instance(), fmt::format("bridge_{}", ++number), [callback] {
        if (IsReady()) callback();
        return !IsReady();
    });
}

void NativeBridge::OnBridgeMessage(const Value::List& fields) {
    const auto text = [&](std::size_t i) { return fields.at(i).As<std::string>(); };
    if (fields.empty()) return;
    if (text(0) == closedKind) return closed.Send();
    if (text(0) == messageKind) return messageReceived.Send(text(1));
    if (text(0) != replyKind) return;
    const auto waiting = callbacks.extract(Shortcuts::Parse<int>(text(1)));
    if (waiting && waiting.mapped()) waiting.mapped()(Shortcuts::Parse<int>(text(2)), text(3));
}

int NativeBridge::RegisterCallback(Callback callback) {
    NativeBridge& bridge = Native();
    ++bridge.callbackCounter;
    if (callback) bridge.callbacks[bridge.callbackCounter] = std::move(callback);
    return bridge.callbackCounter;
}

void NativeBridge::Send(const std::string& text) {
    auto& runner = static_cast<RunnerObject&>(PerFrameCallbacker::get_Instance());
    runner.OnPlatformMessage(fmt::format("{}{}{}", channelKey, separator, text));
}

void NativeBridge::SendShared(Callback callback) {
    const int id = RegisterCallback(std::move(callback));
    Send(fmt::format("{}{}{}{}0{}", replyKind, separator, id, separator, separator));
}

void NativeBridge::OpenChannel(Callback callback) {
    Native().channelOpen = true;
    const int id = RegisterCallback(std::move(callback));
    Send(fmt::format("{}{}{}{}0{}{} {} {} {} {}", replyKind, separator, id, separator, separator, App::GetAppVersion(),
                     bridgeVersion, configText, configText, configText));
}

void NativeBridge::OpenChannelShort(Callback callback) {
    Native().channelOpen = true;
    SendShared(std::move(callback));
}

void NativeBridge::CloseChannel() {
    Native().channelOpen = false;
    Send(closedKind);
}

void NativeBridge::SendCommand(Callback callback) { SendShared(std::move(callback)); }
void NativeBridge::SendWithCallback(const std::string&, int, Callback callback) { SendShared(std::move(callback)); }
void NativeBridge::SendForShow(const std::string&, int, Callback callback) { SendShared(std::move(callback)); }

void NativeBridge::RequestStatus(std::function<void(int)> callback) {
    SendShared([callback = std::move(callback)](int code, const std::string&) {
        if (callback) callback(code >= 0 && code <= 3 ? code : unclear);
    });
}

std::string NativeBridge::ReadAndDeleteFile() {
    const auto bytes = ReadFile(FileIn());
    if (!bytes) throw std::runtime_error(FileIn() + " is missing");
    DeleteFile();
    return *bytes;
}
void NativeBridge::DeleteFile() { std::filesystem::remove(FileIn()); }
void NativeBridge::WriteFile(const std::string& bytes) { ::WriteFile(FileOut(), bytes); }
