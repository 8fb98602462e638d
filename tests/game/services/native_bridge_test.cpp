/*
 * Checks that the bridge answers its own commands within the call, with no frame run in between,
 * and that it turns events of the bus into signals.
 */
#include "game/services/native_bridge.h"
#include "game/framework/event_bus.h"
#include "tests/test_world.h"

TEST(NativeBridge, AnswersItsOwnCommands) {
    TestWorld world;
    std::string heard;
    const auto note = [&](int code, const std::string& data) { heard += std::to_string(code) + data + " "; };
    NativeBridge::SendCommand(note);
    NativeBridge::SendCommand({});  // uses up a number
    NativeBridge::RequestStatus([&](int status) { heard += "status " + std::to_string(status) + " "; });
    // The first command gives code 0 and empty data, hence "0 "; the empty callback adds nothing.
    EXPECT_EQ(heard, "0 status 0 ");

    heard.clear();
    Service<NativeBridge>().closed.Add({}, [&] { heard += "closed "; });
    Service<NativeBridge>().messageReceived.Add({}, [&](const std::string& text) { heard += text + " "; });
    NativeBridge::OpenChannelShort({});
    EXPECT_TRUE(NativeBridge::IsChannelOpen());
    NativeBridge::CloseChannel();
    EXPECT_FALSE(NativeBridge::IsChannelOpen());
    EventBus::Send("native_bridge", "message", "hello");
    EventBus::Send("native_bridge", "reply", "3", "7", "late");  // nobody waits for it any more
    EventBus::Send("native_bridge", "something else");
    // Only "closed" and the text of "message" come through; a reply with no one waiting and an
    // unknown event are dropped without harm.
    EXPECT_EQ(heard, "closed hello ");
}

TEST(NativeBridge, TakesAFileOnce) {
    TestWorld world;
    EXPECT_ANY_THROW(NativeBridge::ReadAndDeleteFile());
    NativeBridge::DeleteFile();  // no matter
}
