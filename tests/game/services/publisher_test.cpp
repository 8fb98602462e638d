/*
 * Runs a small HTTP server on this machine in place of the publisher's and checks which calls the
 * game makes at a start, a pause and a restart. The server notes each call from its own threads,
 * and HearFrom lets the world run until enough have come, then hands them over and empties the
 * list. Nothing may go out before the player's consent.
 */
#include "app/server_settings.h"
#include "engine/system/application.h"
#include "game/online/consent.h"
#include "tests/test_world.h"

#include <httplib.h>

#include <mutex>
#include <thread>

namespace {
// The publisher's server, behind a port of this machine. It writes down what is called there: "active" for that report.
class Publisher {
public:
    Publisher() {
        server.Post("/api/.*", [this](const httplib::Request& asked, httplib::Response& reply) {
            const std::string mark = "\"event_key\":\"";
            const std::size_t event = asked.body.find(mark);
            // Zero stands for a body without an event key; a found key can't give zero, as the
            // length of the mark is added. Such calls are noted by their path instead.
            const std::size_t start = event == asked.body.npos ? 0 : event + mark.size();
            const std::scoped_lock lock(mutex);
            heard.insert(start ? asked.body.substr(start, asked.body.find('"', start) - start) : asked.path);
            reply.set_content(R"({"code": 200, "data": ""})", "application/json");
        });
        server.set_keep_alive_max_count(1);
        ServerSettings::all = ServerSettings::StandIn(fmt::format("http://127.0.0.1:{}", port));
        thread = std::thread([this] { server.listen_after_bind(); });
    }
    ~Publisher() {
        // The settings go first, then the loop is stopped, and only then can the join return. A
        // thread that is still joinable when destroyed would end the program.
        ServerSettings::all.clear();
        server.stop(), thread.join();
    }

    using Calls = std::multiset<std::string>;  // they pass each other on their way
    Calls HearFrom(TestWorld& world, std::size_t count) {
        const auto isDone = [&] {
            const std::scoped_lock lock(mutex);
            return heard.size() >= count;
        };
        // At least 20 rounds are run even when enough calls have come, so that one too many is
        // caught as well. The sleep gives the server's threads real time, since the world's time
        // passes without waiting.
        for (int i = 0; i < 1000 && (i < 20 || !isDone()); ++i) world.Run(0.1s), std::this_thread::sleep_for(5ms);
        const std::scoped_lock lock(mutex);
        return std::exchange(heard, {});
    }

private:
    httplib::Server server;
    // The port is bound while the members are set up, so it must stand after the server; the
    // constructor needs the number for the settings.
    const int port = server.bind_to_any_port("127.0.0.1");
    std::mutex mutex;
    Calls heard;
    std::thread thread;
};
}

TEST(Publisher, HearsOfEachStartOnce) {
    // Made before the world, so the settings point here when the game starts, and the server
    // outlives it.
    Publisher publisher;
    TestWorld world{Stage::Settings{.withLibrary = true}};
    const Publisher::Calls start = {"/api/CheckParameter", "/api/Config/Sync", "active", "conversionData"};
    EXPECT_EQ(publisher.HearFrom(world, 0), Publisher::Calls());
    // This pause comes before the consent and must not turn up later among the calls of the start.
    for (const bool away : {true, false}) Service<Application>().SetPaused(away);
    Consent::Give();
    EXPECT_EQ(publisher.HearFrom(world, 4), start) << "a new player has agreed late";

    world.Restart();
    EXPECT_EQ(publisher.HearFrom(world, 4), start);
    for (const bool away : {true, false}) Service<Application>().SetPaused(away);
    EXPECT_EQ(publisher.HearFrom(world, 2), (Publisher::Calls{"active", "inactive"}));

    Application::Restart();  // new data have come
    EXPECT_EQ(publisher.HearFrom(world, 1), Publisher::Calls{"/api/Config/Sync"});
}
