#pragma once

#include "app/start_up.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "engine/system/web_request.h"
#include "game/data/player/counter_store.h"
#include "game/data/player/regen_resource.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

// A machine that can be switched off, left alone, set wrong, and started again, and time services that may answer. What
// the player has stays.
struct TimeWorld {
    static constexpr std::int64_t noon = 1'800'014'400;  // 2027-01-15 12:00 UTC

    double now = noon;
    double deviceError = 0;  // seconds by which the machine is ahead
    std::vector<std::string> services = {"first", "second"};
    std::function<std::string(const std::string& url)> answer;  // empty: there is none; null: the right time

    TimeWorld() {
        AllTypes();  // registers what is saved
        Start();
    }

    void LeaveAlone(double seconds) {  // switched off
        RunFrame(0);
        game.reset();
        now += seconds;
        Start();
    }
    void Run(double seconds) {
        now += seconds;
        RunFrame(static_cast<float>(seconds));
    }

private:
    void Start() {
        game = std::make_unique<Services>();
        game->Add<Application>(Application::Settings{.dataFolder = folder.path, .locale = "en_US"});
        game->Add<WebRequests>().standIn = [this](const WebRequest& request) {
            const std::string text = answer ? answer(request.url) : fmt::format("{:.4f}", now);
            return text.empty() ? WebAnswer{.error = "nobody answers"} : WebAnswer{.status = 200, .body = text};
        };
        if (services[0].starts_with("http")) Service<WebRequests>().standIn = nullptr;
        game->Add<Clock>().date = now + deviceError;
        Service<Clock>().sinceBoot = 1000;
        game->Add<SaveStore>(folder.path + "/save");
        game->Add<EventBus>();
        game->Add<PerFrameCallbacker>();
        game->Add<TrustedClock>().SetUp();
        Service<TrustedClock>().localUtcOffsetMs = 0;
        game->Add<CounterStore>();
        game->Add<RegenResourceRegistry>().SetUp();
        TrustedClock::EnableSync(services);
        for (int i = 0; i < 4; ++i) RunFrame(0);  // until the services have answered
    }
    void RunFrame(float seconds) {
        Service<Clock>().BeginFrame(seconds);
        Service<WebRequests>().Deliver();
        Service<PerFrameCallbacker>().Tick();
    }

    const TemporaryFolder folder;
    std::unique_ptr<Services> game;
};
