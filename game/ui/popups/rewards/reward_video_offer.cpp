#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/data/tables/localization.h"
#include "game/progress/day_counter_keys.h"
#include "game/run/game_root.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/names.h"
#include "game/ui/popups/shop/shortage.h"

bool RewardVideoOffer::IsFree() { return GameRoot::get_Instance().debugMode || RemoteConfig::get_AdsRemoved(); }
bool RewardVideoOffer::IsVideo() { return !IsFree() && RemoteConfig::AreVideosOn(); }

int RewardVideoOffer::GetCost(const std::string& offer) {
    const VideoOfferRow* row = DataTable<VideoOfferRow>::Get(offer);
    return row ? row->gems : VideoOfferRow().gems;
}

RewardVideoOffer::Pay RewardVideoOffer::HowToPay(const std::string& offer) {
    if (IsVideo()) return Pay::Video;
    return IsFree() || GetCost(offer) == 0 ? Pay::Free : Pay::Gems;
}

static void Watch(const std::string& offer, const std::string& context, const std::function<void()>& onSuccess,
                  const std::function<void()>& onFail) {
    const auto failed = [onFail](int code) {
        static constexpr const char* reasons[] = {nullptr, Texts::videoFailed, Texts::noConnection, Texts::noVideo};
        if (code >= 1 && code <= 3) PanelManager::Refuse(Localization::Get(reasons[code]));
        onFail();
    };
    const auto wait = [](bool on) { on ? PanelManager::ShowOverlay() : PanelManager::HideOverlay(); };
    RemoteConfig::RunRequest({.triggerName = offer, .reason = context}, failed, wait, [onSuccess] {
        DayCounterKeys::Add(Counter::AdsWatched);
        onSuccess();
    });
}

void RewardVideoOffer::Start(Ref<Object> owner, const std::string& offer, std::function<void()> onSuccess,
                             std::function<void()> onFail, const std::string& context) {
    const auto whileThere = [owner](const std::function<void()>& call) {
        return [owner, call] {
            if (call && !owner.IsGone()) call();
        };
    };
    const auto grant = [offer, onSuccess] {
        Analytics::LogEvent("offer_granted", offer);
        onSuccess();
    };
    Analytics::LogEvent("offer_asked", offer);
    if (IsVideo()) Watch(offer, context, whileThere(grant), whileThere(onFail));
    else if (IsFree() || TakePayment(ItemIds::Gems, GetCost(offer))) grant();
}

void RewardOfferButton::Refresh() {
    pay = RewardVideoOffer::HowToPay(rewardName);
    price = Price::Of(ItemIds::Gems, RewardVideoOffer::GetCost(rewardName));
}
