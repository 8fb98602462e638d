#pragma once

#include "engine/base/ref.h"
#include "framework/brindlekit.h"
#include "game/ui/popups/account/place_question.h"

class AdBanner;
class AdShow;
class BasePanel;

// Draws whatever the publisher's services want to be seen, with the game's own figures and panels.
class ServiceViews : public Brindlekit::ViewController {
public:
    void SetUp();  // its tables

    bool CanPresentAds() const override;
    void PresentAd(const Brindlekit::FullScreenAd& ad) override;
    bool IsCovered() const override;  // a panel or banner would end with the world in front
    void ShowBanner(const std::string& unitId, const Brindlekit::Rectangle& frame,
                    std::function<void()> tapped) override;
    void HideBanner() override;
    void ShowPage(std::shared_ptr<Brindlekit::WebViewVC> page) override;
    void Ask(const Brindlekit::Question& question, std::function<void(bool)> answered) override;
    void ShowBoards(const std::vector<Brindlekit::Board>& boards, int time, std::function<void()> closed) override;
    void ChoosePlace(const std::vector<Brindlekit::Place>& places, bool isLastMissing,
                     std::function<void(const Brindlekit::Text&)> answered) override;
    void ShowAchievements(const std::vector<std::string>& achieved, std::function<void()> closed) override;
    bool CanShare() const override { return true; }
    void Share(const Brindlekit::ShareContent& what, std::function<void(Brindlekit::ShareResult)> done) override;
    void OpenAddress(const std::string& address) override;

    // Between two frames, since each show has a world of its own: one begins, or the game goes on and hears whether there
    // is a prize.
    void ChangeShows();

private:
    void Begin();
    void End();
    void TellWhenGone(BasePanel& panel, std::function<void()> tell);
    void EndLostPanels();

    struct OpenPanel {
        Ref<BasePanel> panel;
        std::function<void()> tell;
    };
    std::vector<OpenPanel> panels;  // whose end somebody waits for

    Brindlekit::FullScreenAd ad;
    PlaceAsker placeAsker;
    bool isWaiting = false;  // to be shown
    Ref<AdShow> show;        // in a world of its own, unless it is the ad of the start
    Ref<AdBanner> banner;
};
