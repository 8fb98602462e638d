#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/data/program/remote_config.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/ui/popups/shop/shortage.h"

bool RewardVideoOffer::IsFree() { return GameRoot::get_Instance().debugMode || RemoteConfig::get_AdsRemoved(); }

int RewardVideoOffer::GetCost(const std::string& offer) {
    const VideoOfferRow* row = DataTable<VideoOfferRow>::Get(offer);
    return row ? row->gems : VideoOfferRow().gems;
}

void RewardVideoOffer::Start(const std::string& offer, const std::function<void()>& onSuccess) {
    if (IsFree() || GameDataManager::AddGems(-GetCost(offer), true)) onSuccess();
    else ShowShortage(ItemIds::gems);
}

void RewardOfferButton::Refresh() {
    isFree = RewardVideoOffer::IsFree();
    price = Price::Of(ItemIds::gems, RewardVideoOffer::GetCost(rewardName));
}
