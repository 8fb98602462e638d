#include "game/ui/popups/gear/raised_gear.h"
#include "game/data/tables/localization.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/equip_panel.h"
#include "game/ui/popups/gear/names.h"
#include "game/ui/popups/rewards/reward_panels.h"

#include <algorithm>

void ShowRefunds(const Rewards& refunds) {
    if (refunds.empty()) return;
    PanelManager::PushPanel<RewardListPanel>(PanelId::RewardList).Show(refunds, Localization::Get(Texts::refunds));
}

void TellAboveGear(const char* news) {
    constexpr float aboveCard = 440;
    PanelManager::ShowToast(Localization::Get(news), 1, aboveCard);
}

void ShowRaisedGear(EquipItem& piece, const char* news, const Rewards& refunds) {
    TellAboveGear(news);
    PanelManager::PushPanel<EquipPanel>(PanelId::GearDetail).Build(EquipPanel::Look, piece, {}, BasePanel::CloseTop);
    ShowRefunds(refunds);
}

bool LosesDice(const EquipData::Items& set) { return set.at(1)->rerollCount + set.at(2)->rerollCount > 0; }

void MergeKnowingly(const std::vector<EquipData::Items>& sets, std::function<void()> merge) {
    if (std::ranges::none_of(sets, LosesDice)) return merge();
    MessagePopup::Ask(Localization::Get(Texts::mergeQuestion), Texts::mergeTitle, std::move(merge));
}

GearTile CardWithNext(EquipItem& piece, const std::vector<RewardStat>& next) {
    GearTile card = CardOf(piece);
    for (std::size_t i = 0; i < card.stats.size(); ++i)
        if (std::string& value = card.stats[i].value; value != next[i].value)
            value = Localization::Fill(Texts::valueAndNext, value, next[i].value);
    return card;
}
