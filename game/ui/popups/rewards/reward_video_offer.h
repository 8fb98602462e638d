#pragma once

#include "game/data/tables/data_table.h"
#include "game/progress/price.h"
#include "game/ui/shows.h"

struct VideoOfferRow : ConfigRow {  // tables/video_offers.json, by the name of the offer
    int gems = 5;
};

// Small extras for whoever watches a video: another draw, a revival, a reroll. Where there are no videos they cost gems,
// and nothing for players who have bought the ads away.
class RewardVideoOffer {
public:
    void SetUp() { DataTable<VideoOfferRow>::Load("video_offers", true); }

    static bool IsFree();
    static bool IsVideo();  // else it costs gems
    static int GetCost(const std::string& offer);
    // onFail: the video ended early, or there was none. Whoever lacks gems is led to them instead.
    static void Start(const std::string& offer, std::function<void()> onSuccess, std::function<void()> onFail = {},
                      const std::string& context = "");
};

// On a button that starts an offer: what it costs. prefabs/ui/rewards/offer_button.json shows it.
class RewardOfferButton : public Screen {
public:
    std::string rewardName;  // of the offer
    bool isFree = false, isVideo = false;
    Price price;

    void Refresh() override;
};
