#pragma once

#include "engine/base/services.h"
#include "engine/base/signal.h"
#include "engine/base/value.h"

#include <functional>
#include <map>

// Commands to another platform, and its answers. Here nobody is on the other side, so each command answers itself, at
// once: its text begins like an answer, and comes back over the event bus.
class NativeBridge {
public:
    using Callback = std::function<void(int code, const std::string& data)>;

    void SetUp();
    static bool IsReady() { return Service<NativeBridge>().ready; }
    static void RunWhenReady(std::function<void()> callback);
    static bool IsChannelOpen() { return Service<NativeBridge>().channelOpen; }
    static std::string GetDeviceText() { return Service<NativeBridge>().deviceText; }

    static void OpenChannel(Callback callback);
    static void OpenChannelShort(Callback callback);
    static void CloseChannel();
    static void SendCommand(Callback callback);
    static void SendWithCallback(const std::string& adUnitId, int format, Callback callback);  // loads an ad
    static void SendForShow(const std::string& adUnitId, int format, Callback callback);
    static void RequestStatus(std::function<void(int)> callback);  // 0 to 3; anything else is 2

    Signal<> closed;
    Signal<const std::string&> messageReceived;

    // What screens ask a platform that has more to say.
    static bool StubTrue() { return true; }
    static int StubFalse(int = 0) { return 0; }
    static void Stub(const Value&) {}
    static void PassThrough(const Value&, const Value&) {}

    // Files that a platform may leave for the game, and take from it.
    static std::string ReadAndDeleteFile();  // throws when there is none
    static void DeleteFile();
    static void WriteFile(const std::string& bytes);

private:
    static int RegisterCallback(Callback callback);
    static void Send(const std::string& text);
    static void SendShared(Callback callback);
    void OnBridgeMessage(const Value::List& fields);

    std::map<int, Callback> callbacks;
    int callbackCounter = 0;
    bool ready = false, channelOpen = false;
    std::string deviceText;
};
