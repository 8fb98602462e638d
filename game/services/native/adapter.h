#pragma once

#include "framework/ad_manager.h"
#include "framework/game_center_manager.h"
#include "framework/kr_apis_manager.h"
#include "framework/login_manager.h"
#include "framework/tools_manager.h"
#include "framework/unitls_manager.h"

#include <cstdint>

// Stands between the game and Brindlekit: asks the manager that serves an operation, and posts what it answers to the
// game's receivers.
class BrindlekitUnityAdapter : public Brindlekit::AdManagerDelegate,
                               public Brindlekit::LoginManagerDelegate,
                               public Brindlekit::UnitlsManagerDelegate,
                               public Brindlekit::KRApisManagerDelegate,
                               public Brindlekit::GameCenterManagerDelegate,
                               public Brindlekit::ToolsManagerDelegate {
public:
    struct Text {  // as C has it
        const char* text;
        operator std::string() const { return text ? text : ""; }
        Brindlekit::Text OrNone() const { return text ? Brindlekit::Text(text) : Brindlekit::Text(); }
    };

    static const std::shared_ptr<BrindlekitUnityAdapter>& Shared();

#define ENTRY(result, facade, entry, parameters, arguments, ask) static result entry parameters;
#define BOUND(result, entry, parameters, arguments, ask) static result entry parameters;
#define ADAPTER(result, name, parameters, arguments, ask) static result name parameters;
#include "game/services/native/entries.h"

    static void showAlertWithTitle(const std::string& message);

    // A banner has one of seven places: "TopLeft" to "BottomRight". Another height than 50, 90, 250 or 280 is 50.
    static Brindlekit::Rectangle BannerFrame(const std::string& position, int height);

private:
    using Json = Brindlekit::Json;
#define TELLS_Nothing(delegate) void delegate() override;
#define TELLS_Words(delegate) void delegate(const std::string& text) override;
#define TELLS_Dictionary(delegate) void delegate(const Json& result) override;
#define TELLS_State(delegate) void delegate(const Json& result) override;
#define TELLS_NamedDictionary(delegate) void delegate(const Json& result, const std::string& name) override;
#define TELLS_Permission(delegate) void delegate(const std::string& type, bool granted, bool firstTime) override;
#define ANSWER(delegate, brings, message, signal, carries) TELLS_##brings(delegate)
#include "game/services/native/answers.h"
    void requestSucessedWithMethodName(const std::string& method, const std::string& json) override;
    void requestFailWithMethodName(const std::string& method, const std::string& error) override;
};
