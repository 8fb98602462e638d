#pragma once

#include "game/data/tables/data_table.h"
#include "game/progress/shop/price.h"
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
    enum class Pay { Free = 1, Video, Gems };
    static Pay HowToPay(const std::string& offer);

    // onFail: the video ended early, or there was none. Whoever lacks gems is led to them instead. Neither is called once
    // the owner is gone.
    static void Start(Ref<Object> owner, const std::string& offer, std::function<void()> onSuccess,
                      std::function<void()> onFail = {}, const std::string& context = "");
};

// On a button that starts an offer. prefabs/ui/rewards/offer_cost.json shows what it costs.
class RewardOfferButton : public Screen {
public:
    std::string rewardName;  // of the offer
    RewardVideoOffer::Pay pay = RewardVideoOffer::Pay::Gems;
    Price price;

    void Refresh() override;
};
