#include "game/ui/popups/home/activity_panel.h"
#include "game/ui/popups/home/notice_pages_panel.h"
#include "game/ui/popups/home/start_stage_panel.h"

void RegisterHomePanels(Types& types) {
    types.Add<ActivityPanel, BasePanel>()
        .Fields<&ActivityPanel::rewardRecordId, &ActivityPanel::mode, &ActivityPanel::name>()
        .Methods<&ActivityPanel::OnClaimClick>();
    types.Add<ShopCatalog>()
        .Fields<&ShopCatalog::tab, &ShopCatalog::title, &ShopCatalog::text, &ShopCatalog::note>()
        .Fields<&ShopCatalog::rewards, &ShopCatalog::gems, &ShopCatalog::price, &ShopCatalog::isNew>()
        .Fields<&ShopCatalog::isOver>();
    types.Add<NoticePagesPanel, BasePanel>()
        .Fields<&NoticePagesPanel::pages, &NoticePagesPanel::currentPage>()
        .Methods<&NoticePagesPanel::Buy>();
    types.Add<StartStagePanel, BasePanel>().Methods<&StartStagePanel::Hide, &StartStagePanel::OnStart>();
}
