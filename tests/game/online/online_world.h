#pragma once

#include "engine/base/clock.h"
#include "engine/system/web_request.h"
#include "game/online/consent.h"
#include "game/online/handed_down.h"
#include "tests/test_world.h"
#include "tools/local_server/local_server.h"

// A game whose player has agreed, and whose servers are all on one table. Days pass in milliseconds.
//     OnlineWorld world;
//     world.Connect(&AppSettingsRow::updateUrl, "/update");
class OnlineWorld : public TestWorld {
public:
    explicit OnlineWorld(const std::string& scene = "") : OnlineWorld(Settings{.asset = scene}) {}
    explicit OnlineWorld(const Settings& settings) : TestWorld(settings) { Plug(); }

    // After a Restart, too, since the new game has another network.
    void Plug() {
        Root();
        Consent::Give();
        Service<Application>().online = true;
        Service<HandedDown>().gameKeys = [] {
            return HandedDown::GameKeys{"test-game", "test-secret-of-the-game", "0102030405060708"};
        };
        Service<WebRequests>().standIn = [this](const WebRequest& request) { return Serve(request); };
    }
    void Connect(std::string AppSettingsRow::*which, const std::string& path) {
        const_cast<AppSettingsRow&>(App::GetSdkSettings()).*which = address + path;
    }

    static constexpr auto address = "https://server.test";
    bool isOnline = true;
    LocalServer server{Application::PersistentPath() + "/server", [] { return Service<Clock>().date; }};

private:
    WebAnswer Serve(const WebRequest& request) {
        const std::string start = address;
        if (!isOnline || !request.url.starts_with(start)) return {.error = "there is no network"};
        const std::string rest = request.url.substr(start.size());
        const std::size_t mark = std::min(rest.find('?'), rest.size());
        LocalServer::Request asked = {.method = request.method, .path = rest.substr(0, mark), .body = request.body};
        if (mark < rest.size()) asked.query = rest.substr(mark + 1);
        for (const auto& [name, value] : request.headers)
            if (name == "Content-Type") asked.contentType = value;
        const LocalServer::Reply reply = server.Answer(asked);
        return {.status = reply.status, .body = reply.body, .headers = {{"Content-Type", reply.contentType}}};
    }
};
