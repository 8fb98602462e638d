#include "engine/base/type.h"
#include "game/ui/popups/gifts/daily_sign_in_panel.h"
#include "game/ui/popups/gifts/free_reward_panel.h"
#include "game/ui/popups/gifts/grid_list_builder.h"
#include "game/ui/popups/gifts/level_cell_view.h"
#include "game/ui/popups/gifts/level_reward_road.h"
#include "game/ui/popups/gifts/reward_popup.h"
#include "game/ui/popups/gifts/task_panel.h"

static void RegisterTaskPanel(Types& types) {
    types.Add<TaskEntryView>()
        .Fields<&TaskEntryView::name, &TaskEntryView::about, &TaskEntryView::progress, &TaskEntryView::target>()
        .Fields<&TaskEntryView::points, &TaskEntryView::status, &TaskEntryView::reward>();
    types.Add<TaskItemView>().Fields<&TaskItemView::points, &TaskItemView::status>();
    types.Add<TaskCategory>().Fields<&TaskCategory::name, &TaskCategory::waiting>();
    types.Add<TaskPanel, BasePanel>()
        .Fields<&TaskPanel::page, &TaskPanel::tasks, &TaskPanel::points, &TaskPanel::mostPoints>()
        .Fields<&TaskPanel::shownPoints, &TaskPanel::chests, &TaskPanel::waitingToday>()
        .Fields<&TaskPanel::categories, &TaskPanel::category, &TaskPanel::achievements>()
        .Fields<&TaskPanel::waitingAchievements, &TaskPanel::rerollsLeft, &TaskPanel::pay, &TaskPanel::price>()
        .Fields<&TaskPanel::canReroll>()
        .Methods<&TaskPanel::ClaimTask, &TaskPanel::ClaimAchievement, &TaskPanel::OpenChest>()
        .Methods<&TaskPanel::TellAboutDone, &TaskPanel::OnRerollClicked>();
}

static void RegisterDays(Types& types) {
    using Day = DailySignInPanel::Day;
    types.Add<Day>().Fields<&Day::number, &Day::state, &Day::gift>();
    types.Add<SignInDay>()
        .Fields<&SignInDay::number, &SignInDay::isFirstWeek, &SignInDay::isTaken, &SignInDay::total>();
    types.Add<DailySignInPanel, BasePanel>()
        .Fields<&DailySignInPanel::days, &DailySignInPanel::seventh, &DailySignInPanel::today>()
        .Methods<&DailySignInPanel::OnClaimClick>();

    using Gift = FreeRewardPanel::Gift;
    types.Add<Gift>().Fields<&Gift::id, &Gift::cells, &Gift::isTaken>();
    types.Add<FreeRewardPanel, BasePanel>()
        .Fields<&FreeRewardPanel::gifts, &FreeRewardPanel::secondsLeft, &FreeRewardPanel::occasion>()
        .Methods<&FreeRewardPanel::Take, &FreeRewardPanel::OpenShop>();
}

static void RegisterWay(Types& types) {
    types.Add<LevelGift>()
        .Fields<&LevelGift::level, &LevelGift::name, &LevelGift::about, &LevelGift::cell, &LevelGift::isClaimed>()
        .Fields<&LevelGift::what, &LevelGift::road>();
    types.Add<RewardPopup, BasePanel>().Fields<&RewardPopup::gift>().Methods<&RewardPopup::OnOkClicked>();
    types.Add<LevelRewardRoad, BasePanel>()
        .Fields<&LevelRewardRoad::levels, &LevelRewardRoad::isWalking>()
        .Methods<&LevelRewardRoad::OnLocateClicked>();

    using Milestone = GridListBuilder::Milestone;
    types.Add<Milestone>()
        .Fields<&Milestone::level, &Milestone::stage, &Milestone::isReached, &Milestone::isClaimed>()
        .Fields<&Milestone::isAhead, &Milestone::rewards>();
    types.Add<GridListBuilder, BasePanel>()
        .Fields<&GridListBuilder::window, &GridListBuilder::selected, &GridListBuilder::shown,
                &GridListBuilder::hasNext>()
        .Methods<&GridListBuilder::Next, &GridListBuilder::Previous, &GridListBuilder::Claim>();
    types.Add<LevelCellView, BasePanel>()
        .Fields<&LevelCellView::picture, &LevelCellView::heroName, &LevelCellView::chapterName>()
        .Fields<&LevelCellView::amount>()
        .Methods<&LevelCellView::Claim>();
}

void RegisterGiftPanels(Types& types) {
    RegisterTaskPanel(types);
    RegisterDays(types);
    RegisterWay(types);
}
