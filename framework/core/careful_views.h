#pragma once

#include "framework/core/kit.h"
#include "framework/web_view_vc.h"

#include <deque>

namespace Brindlekit {

// The game's view controller, which may make mistakes: whoever waits for an answer then gets that of a game that shows
// nothing. While it is covered, all that comes waits, in its order.
class CarefulViews : public ViewController {
public:
    explicit CarefulViews(std::shared_ptr<ViewController> game) : game(std::move(game)) {}

    bool CanPresentAds() const override { return Is(&ViewController::CanPresentAds); }
    void PresentAd(const FullScreenAd& ad) override { DoNow(&ViewController::PresentAd, ad); }
    bool IsCovered() const override { return Is(&ViewController::IsCovered); }
    void ShowBanner(const std::string& unitId, const Rectangle& frame, std::function<void()> tapped) override {
        Do(&ViewController::ShowBanner, unitId, frame, tapped);
    }
    void HideBanner() override { Do(&ViewController::HideBanner); }
    void ShowPage(std::shared_ptr<WebViewVC> page) override {
        DoInTurn([this, page] {
            if (!Border("view", [&] { game->ShowPage(page); })) page->closeBtnAc();
        });
    }
    void Ask(const Question& question, std::function<void(bool)> answered) override {
        Do(&ViewController::Ask, question, answered);
    }
    void ShowBoards(const std::vector<Board>& boards, int time, std::function<void()> closed) override {
        Do(&ViewController::ShowBoards, boards, time, closed);
    }
    void ShowAchievements(const std::vector<std::string>& achieved, std::function<void()> closed) override {
        Do(&ViewController::ShowAchievements, achieved, closed);
    }
    void ChoosePlace(const std::vector<Place>& places, bool isLastMissing,
                     std::function<void(const Text&)> answered) override {
        Do(&ViewController::ChoosePlace, places, isLastMissing, answered);
    }
    bool CanShare() const override { return Is(&ViewController::CanShare); }
    void Share(const ShareContent& content, std::function<void(ShareResult)> done) override {
        Do(&ViewController::Share, content, done);
    }
    void OpenAddress(const std::string& address) override { Do(&ViewController::OpenAddress, address); }

    void ShowWaiting() {
        while (!waiting.empty() && !IsCovered()) {
            const auto next = std::move(waiting.front());
            waiting.pop_front();
            next();
        }
    }

private:
    void DoInTurn(std::function<void()> call) {
        waiting.push_back(Outlive(std::move(call)));
        ShowWaiting();
    }
    template <class... Parameters, class... Values>
    void Do(void (ViewController::*what)(Parameters...), const Values&... values) {
        DoInTurn([=, this] { DoNow(what, values...); });
    }
    template <class... Parameters, class... Values>
    void DoNow(void (ViewController::*what)(Parameters...), const Values&... values) {
        if (!Border("view", [&] { (game.get()->*what)(values...); })) (ViewController().*what)(values...);
    }
    bool Is(bool (ViewController::*what)() const) const {
        bool answer = false;
        Border("view", [&] { answer = (game.get()->*what)(); });
        return answer;
    }

    const std::shared_ptr<ViewController> game;
    std::deque<std::function<void()>> waiting;
};

}
