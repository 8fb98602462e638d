#include "game/framework/event_bus.h"
#include "game/ui/names.h"
#include "game/ui/popups/rewards/buff_icon_view.h"
#include "game/ui/popups/rewards/fly_reward.h"
#include "game/ui/popups/rewards/item_tip.h"
#include "game/ui/popups/rewards/purse.h"
#include "game/ui/popups/rewards/reward_cell_view.h"
#include "game/ui/popups/rewards/reward_list_view.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

void RegisterRewardPanels(Types& types) {
    types.Add<TokenRow>().Fields<&TokenRow::icon, &TokenRow::color>();
    types.Add<RewardStat>().Fields<&RewardStat::name, &RewardStat::value>();
    types.Add<RewardCell>()
        .Fields<&RewardCell::name, &RewardCell::about, &RewardCell::label, &RewardCell::quality, &RewardCell::tier>()
        .Fields<&RewardCell::stats, &RewardCell::picture, &RewardCell::ground, &RewardCell::isToken>()
        .Fields<&RewardCell::color, &RewardCell::count>();
    types.Add<RewardCellView>().Methods<&RewardCellView::OnInfoClick>();
    types.Add<RewardTarget>().Fields<&RewardTarget::items>();
    types.Add<FlyReward>();

    types.Add<ItemTip, BasePanel>().Fields<&ItemTip::cell>();
    types.Add<RewardPanel, BasePanel>().Fields<&RewardPanel::rewards, &RewardPanel::cells>();
    types.Add<RewardListPanel, RewardPanel>().Fields<&RewardListPanel::title, &RewardListPanel::text>();
    types.Add<RewardListView, RewardPanel>()
        .Fields<&RewardListView::chests, &RewardListView::style, &RewardListView::chest, &RewardListView::phase>()
        .Fields<&RewardListView::shown, &RewardListView::left, &RewardListView::canGoOn>()
        .Methods<&RewardListView::ShowNext, &RewardListView::ApplyOpenedBackground, &RewardListView::Reveal,
                 &RewardListView::OnRevealFinished>();

    types.Add<BuffIconView>().Fields<&BuffIconView::tintColors>();
    types.Add<VideoOfferRow>().Fields<&VideoOfferRow::gems>();
    types.Add<RewardOfferButton>()
        .Fields<&RewardOfferButton::rewardName, &RewardOfferButton::pay, &RewardOfferButton::price>();
    types.Add<Purse>()
        .Fields<&Purse::coins, &Purse::gems, &Purse::energy, &Purse::mostEnergy, &Purse::energySeconds>()
        .Fields<&Purse::meeples, &Purse::level, &Purse::experience, &Purse::neededExperience>();
}

void StartRewardPanels(Services& services) {
    DataTable<TokenRow>::Load("tokens", true);
    services.Start(&RewardVideoOffer::SetUp);
    EventBus::Listen({}, Events::flyReward, [](int item, int count) { FlyReward::Show(item, count); });
}
