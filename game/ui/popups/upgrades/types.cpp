#include "game/ui/popups/upgrades/upgrade_panel.h"

void RegisterUpgradePanels(Types& types) {
    types.Add<RewardReel, Screen>()
        .Fields<&RewardReel::spacing, &RewardReel::speed, &RewardReel::pictures, &RewardReel::name,
                &RewardReel::hasResult>()
        .Methods<&RewardReel::RollToId, &RewardReel::OnResultClick>();
    types.Add<UpgradeSlotView, RewardCell>().Fields<&UpgradeSlotView::level, &UpgradeSlotView::reach>();
    types.Add<UpgradePanel, Screen>()
        .Fields<&UpgradePanel::slotViews, &UpgradePanel::roller, &UpgradePanel::price, &UpgradePanel::canUpgrade,
                &UpgradePanel::nextLevel, &UpgradePanel::isComplete, &UpgradePanel::canClose>()
        .Methods<&UpgradePanel::OnUpgradeClick, &UpgradePanel::OnCloseClick, &UpgradePanel::ShowKindTip>();
}
