#include "game/ui/popups/gear/raised_gear.h"
#include "game/data/tables/localization.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/equip_panel.h"
#include "game/ui/popups/gear/names.h"
#include "game/ui/popups/rewards/reward_panels.h"
#include "game/ui/toast.h"

#include <algorithm>

void ShowRefunds(const Rewards& refunds) {
    if (refunds.empty()) return;
    PanelManager::PushPanel<RewardListPanel>(PanelId::RewardList).Show(refunds, Localization::Get(Texts::refunds));
}

void TellAboveGear(const char* news) {
    PanelManager::ShowToast(Localization::Get(news), Toast::Loud, Toast::aboveCard);
}

void ShowRaisedGear(EquipItem& piece, const char* news, const Rewards& refunds) {
    PanelManager::PushPanel<EquipPanel>(PanelId::GearDetail).Build(EquipPanel::Look, piece, {}, BasePanel::CloseTop);
    ShowRefunds(refunds);
    TellAboveGear(news);
}

static bool LosesDice(const EquipData::Items& set) { return set.at(1)->rerollCount + set.at(2)->rerollCount > 0; }

static bool LosesBetter(const EquipData::Items& set) {
    const auto isBetter = [&](const Ref<EquipItem>& used) { return used->equipped || used->level > set[0]->level; };
    return isBetter(set.at(1)) || isBetter(set.at(2));
}

bool IsHarmless(const EquipData::Items& set) { return !LosesDice(set) && !LosesBetter(set); }

void MergeKnowingly(const std::vector<EquipData::Items>& sets, std::function<void()> merge) {
    if (std::ranges::all_of(sets, IsHarmless)) return merge();
    std::string question;
    if (std::ranges::any_of(sets, LosesBetter)) question += Localization::Get(Texts::mergeLosesBetter) + '\n';
    if (std::ranges::any_of(sets, LosesDice)) question += Localization::Get(Texts::mergeLosesDice) + '\n';
    MessagePopup::Ask(question + Localization::Get(Texts::mergeQuestion), Texts::mergeTitle, std::move(merge));
}

GearTile CardWithNext(EquipItem& piece, const std::vector<RewardStat>& next) {
    GearTile card = CardOf(piece);
    for (std::size_t i = 0; i < card.stats.size(); ++i)
        if (std::string& value = card.stats[i].value; value != next[i].value)
            value = Localization::Fill(Texts::valueAndNext, value, next[i].value);
    return card;
}
