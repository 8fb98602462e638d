#include "game/ui/popups/heroes/hero_track_panel.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/heroes/names.h"
#include "game/ui/popups/rewards/item_tip.h"
#include "game/ui/popups/rewards/reward_list_view.h"
#include "game/ui/trusted_time.h"

#include <algorithm>

static RewardTrackItem ItemOf(const TierRow& row, int hero, int from, int best) {
    const float way = static_cast<float>(best - from) / static_cast<float>(std::max(row.threshold - from, 1));
    RewardTrackItem item{.milestoneId = row.id, .toValue = row.threshold, .progress = std::clamp(way, 0.0f, 1.0f)};
    const auto index = static_cast<std::size_t>(hero - 1);
    if (index < row.rewards.size()) item.reward = CellsOf({row.rewards[index]})[0];
    return item;
}

static RewardTrackView TrackOf(int hero) {
    constexpr int itemsOnPage = 4;
    RewardTrackView track{.recordId = hero,
                          .picture = HeroPicture(hero),
                          .bestValue = HeroTrackManager::GetPoints(hero),
                          .isLocked = !GameDataManager::HasIdInList(hero)};
    int from = 0;
    for (const auto& [id, row] : DataTable<TierRow>::get_Rows()) {
        if (track.pages.empty() || track.pages.back().items.size() == itemsOnPage) track.pages.emplace_back();
        track.pages.back().items.push_back(ItemOf(row, hero, from, track.bestValue));
        from = row.threshold;
    }
    return track;
}

void HeroTrackPanel::OnEnter() {
    rows.clear();
    for (int hero = 1; hero <= heroCount; ++hero) rows.push_back(TrackOf(hero));
    RefreshStates();
    for (RewardTrackView& each : rows) ShowFirst(each);
    const RewardTrackView& leader = *std::ranges::max_element(rows, {}, &RewardTrackView::bestValue);
    topHero = leader.recordId, topRoom = leader.bestValue;
    topName = HeroName(topHero);
    topPicture = HeroPicture(topHero);
    BasePanel::OnEnter();
}

void HeroTrackPanel::RefreshStates() {
    for (RewardTrackView& track : rows)
        for (RewardTrackPage& page : track.pages)
            for (RewardTrackItem& each : page.items) {
                const auto state = HeroTrackManager::GetSlotState(track.recordId, each.milestoneId);
                each.isClaimable = state == HeroTrackManager::Claimable;
                each.isClaimed = state == HeroTrackManager::Claimed;
            }
}

// The page where something waits, or else that of the last reward taken.
void HeroTrackPanel::ShowFirst(RewardTrackView& track) {
    const auto has = [](bool RewardTrackItem::*what) {
        return [=](const RewardTrackPage& page) { return std::ranges::any_of(page.items, what); };
    };
    const auto& pages = track.pages;
    const auto waiting = std::ranges::find_if(pages, has(&RewardTrackItem::isClaimable));
    const auto taken = std::find_if(pages.rbegin(), pages.rend(), has(&RewardTrackItem::isClaimed));
    if (waiting != pages.end()) track.currentPage = static_cast<int>(waiting - pages.begin());
    else track.currentPage = taken == pages.rend() ? 0 : static_cast<int>(pages.rend() - taken) - 1;
}

void HeroTrackPanel::Refresh() {
    for (RewardTrackView& each : rows) {
        each.hasPrevious = each.currentPage > 0;
        each.hasNext = !each.isLocked && each.currentPage + 1 < std::ssize(each.pages);
    }
    const HeroTrackManager::Daily state = HeroTrackManager::GetDailyState();
    canClaim = state == HeroTrackManager::Daily::Claimable;
    hasClaimed = state == HeroTrackManager::Daily::Claimed;
    runsDone = state == HeroTrackManager::Daily::Waits ? 0 : runsWanted;
}

// What does not fly to a counter is shown.
static void ShowGear(const RewardEntry& reward, const Rewards& given) {
    if (reward.kind == RewardKind::Chest) ShowChest(given, reward.id);
    else if (!given.empty() && given[0].piece)
        PanelManager::PushPanel<RewardListPanel>(PanelId::RewardList).Show(given, Localization::Get(Texts::tracks));
}

void HeroTrackPanel::Claim(int row, int page, int item) {
    const int hero = rows.at(row).recordId;
    const RewardTrackItem& wanted = rows[row].pages.at(page).items.at(item);
    if (!wanted.isClaimable) return PanelManager::PushPanel<ItemTip>(PanelId::ItemTip).Show(wanted.reward);
    const Rewards given = HeroTrackManager::ClaimTier(hero, wanted.milestoneId);
    ShowGear(DataTable<TierRow>::Need(wanted.milestoneId).rewards.at(hero - 1), given);
    RefreshStates();
}

void HeroTrackPanel::ClaimBonus() {
    GameUtil::RunWhenTimeSynced(*this, [] { HeroTrackManager::ClaimDailyGems(); });
}
