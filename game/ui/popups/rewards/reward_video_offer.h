#pragma once

#include "game/data/tables/data_table.h"
#include "game/progress/price.h"
#include "game/ui/shows.h"

struct VideoOfferRow : ConfigRow {  // tables/video_offers.json, by the name of the offer
    int gems = 5;
};

// Small extras, which will be there for a video one day: another draw, a revival, a reroll. Until then they cost gems,
// but nothing for players without ads.
class RewardVideoOffer {
public:
    void SetUp() { DataTable<VideoOfferRow>::Load("video_offers", true); }

    static bool IsFree();
    static int GetCost(const std::string& offer);
    static void Start(const std::string& offer, const std::function<void()>& onSuccess);  // or leads to gems
};

// On a button that starts an offer: what it costs. prefabs/ui/rewards/offer_button.json shows it.
class RewardOfferButton : public Screen {
public:
    std::string rewardName;  // of the offer
    bool isFree = false;
    Price price;

    void Refresh() override;
};
