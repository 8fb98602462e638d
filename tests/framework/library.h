/*
 * Runs the kit for a test in an empty folder, with the test in the place of the player, the clock
 * and the network. What the kit wants from its surroundings arrives in the private overrides,
 * which note it in public fields and answer at once as the flags say. Web calls pass through Serve
 * to the publisher's test server, and what the kit tells the game collects in heard. So a test
 * acts, lets frames pass with Run, and then looks at the fields, Heard or TakeLog.
 */
#pragma once

#include "framework/core/kit.h"
#include "framework/platform/places.h"
#include "tools/ear.h"
#include "tools/local_server/publisher_server.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

using namespace Brindlekit;

// Runs frames until what happens beside them is done. Half a minute is enough for a busy machine.
inline bool WaitFor(const std::function<bool()>& isDone) {
    // Unlike Library::Run this spends real time, up to 6000 pauses of 5 ms, and leaves
    // Library::date where it is. isDone is asked again after the loop, so it must stay true once
    // it is.
    for (int i = 0; i < 6000 && !isDone(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5)), Frame(0.005);
    return isDone();
}

// The library with an empty folder, a clock that the test moves, a server of its own, and a player who answers at once.
class Library : public ViewController {
public:
    explicit Library(Options given = {}) : options(std::move(given)) {
        char path[] = "/dev/shm/brindlekit-XXXXXX";
        folder = mkdtemp(path);
        Restart();
    }
    // Ends the kit before its folder goes, and reads the log last, so that lines logged while
    // ending count too. A test that expects log lines must call TakeLog before it is over.
    ~Library() override {
        End();
        std::filesystem::remove_all(folder);
        EXPECT_EQ(TakeLog(), "");
    }

    void Restart() {  // as after a crash: nothing is written at the end that wasn't written before
        Options with = options;
        with.folder = with.home = folder;
        if (with.settings.empty()) with.settings = "tests/framework/settings.json";
        with.clock = [this] { return date; };
        with.log = [this](const std::string& line) { log += line + '\n'; };
        if (!with.network) with.network = [this](const WebCall& call) { return Serve(call); };
        // Points to this object without owning it, so dropping the pointer never deletes the
        // library.
        with.viewController = std::shared_ptr<ViewController>(std::shared_ptr<void>(), this);
        with.threads = false;
        Start(with);
        Shared<Places>().mounts = folder + "/mounts";
        ear = Ear::Listen([this](const std::string& line) { heard += line + '\n'; });
    }

    void Run(double seconds) {
        // Without the margin Run(1) would make eleven frames, because ten times 0.1 adds up to
        // 0.9999999999999999. The date moves first, so each frame already sees its new time.
        for (double time = 0; time < seconds - 1e-6; time += 0.1) date += 0.1, Frame(0.1);
    }
    std::string Heard() { return std::exchange(heard, ""); }
    std::string TakeLog() { return std::exchange(log, ""); }

    double date = 1'800'000'000;
    PublisherServer server{{.iv = {1, 2, 3, 4, 5, 6, 7, 8}, .clock = [this] { return date; }}};
    std::vector<WebCall> calls;
    std::string folder;
    std::shared_ptr<Ear> ear;

    // The player and what he sees.
    bool saysYes = true, watchesToTheEnd = true, adsFail = false, isBroken = false;
    std::vector<std::string> seen;
    std::shared_ptr<WebViewVC> page;
    std::vector<Board> boards;
    std::vector<std::string> achieved;
    std::vector<Place> places;  // that he was last asked about

private:
    WebReply Serve(const WebCall& call) {
        calls.push_back(call);
        const std::string base = "https://publisher.test";
        const auto answer =
            call.address.starts_with(base) ? server.Answer(call.address.substr(base.size()), call.body) : std::nullopt;
        return answer ? WebReply{.status = 200, .body = *answer} : WebReply{.status = 404};
    }

    bool CanPresentAds() const override { return true; }
    void PresentAd(const FullScreenAd& ad) override {
        seen.push_back(ad.unitId);
        if (adsFail) return ad.failed("no");
        ad.appeared();
        if (watchesToTheEnd) ad.earned();
        ad.closed();
    }
    void ShowBanner(const std::string& unitId, const Rectangle&, std::function<void()>) override {
        seen.push_back(unitId);
    }
    void HideBanner() override { seen.push_back("no banner"); }
    void ShowPage(std::shared_ptr<WebViewVC> next) override { page = std::move(next), page->viewDidLoad(); }
    void Ask(const Question& question, std::function<void(bool)> answered) override {
        // Thrown before anything is noted, so a broken question leaves no trace in seen.
        if (isBroken) throw std::runtime_error("it is broken");
        seen.push_back(question.title);
        answered(saysYes);
    }
    void ShowBoards(const std::vector<Board>& all, int, std::function<void()> closed) override {
        boards = all, closed();
    }
    void ShowAchievements(const std::vector<std::string>& all, std::function<void()> closed) override {
        achieved = all, closed();
    }
    void ChoosePlace(const std::vector<Place>& all, bool, std::function<void(const Text&)> answered) override {
        places = all;
        // An empty list counts as a refusal, whatever saysYes is.
        answered(saysYes && !all.empty() ? Text(all.front().path) : Text());
    }
    bool CanShare() const override { return true; }
    void Share(const ShareContent& what, std::function<void(ShareResult)> done) override {
        seen.push_back(what.address + what.image);
        done(saysYes ? ShareResult::Completed : ShareResult::Cancelled);
    }
    void OpenAddress(const std::string& address) override { seen.push_back(address); }

    const Options options;
    std::string heard, log;
};
