#include "game/ui/popups/gifts/task_panel.h"
#include "game/data/tables/localization.h"
#include "game/framework/trusted_clock.h"
#include "game/progress/names.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gifts/gift_views.h"
#include "game/ui/popups/gifts/names.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/shop/shortage.h"
#include "game/ui/widgets/loop_scroll_list.h"

#include <algorithm>

void TaskPanel::Awake() {
    BasePanel::Awake();
    for (const char* each : {"growth", "fights", "gear", "money"}) categories.push_back({each});
    Watch({Events::rewardsChanged}, [this] { Read(); });
}

void TaskPanel::OnEnter() {
    BasePanel::OnEnter();
    page = Page::Today;
    category = 0;
    shownPoints = 0;
    Read();
}

// All else changes only by what the player does here, while the game stands still.
void TaskPanel::Refresh() {
    if (TrustedClock::TodayIndex() != day) Read();
    if (category != shownCategory) ReadAchievements();
    ReadReroll();
}

static RewardCell FirstCell(const Rewards& rewards) { return rewards.empty() ? RewardCell() : CellsOf(rewards)[0]; }

static TaskEntryView EntryOf(const DailyTaskRow& row) {
    return {.id = row.id,
            .name = Localization::Fill(row.name, row.target),
            .progress = Tasks::GetDailyProgress(row.id),
            .target = row.target,
            .points = row.points,
            .status = Tasks::GetDailyStatus(row.id),
            .reward = FirstCell(row.rewards)};
}

// The hero or the quality that an achievement is about.
static std::string WhoseIs(const AchievementRow& row) {
    using enum AchievementRow::Measure;
    const auto name = [&](const char* key, int id) { return Localization::Get(fmt::format("{}_{}", key, id)); };
    switch (row.measure) {
        case HeroUpgrades:
        case HeroLevel5: return name("hero", row.argument);
        case SpecialReward: return name("hero", row.argument % 1000);
        case WornQuality:
        case WornQualityTopTier: return name("gear_quality", row.argument);
        default: return "";
    }
}

static bool HasStages(const AchievementRow& row) {
    const AchievementRow* next = DataTable<AchievementRow>::Get(row.id + 1);
    return row.stage > 1 || (next && next->group == row.group);
}

static TaskEntryView EntryOf(const AchievementRow& row) {
    const std::string name = Localization::Get(row.name);
    return {.id = row.id,
            .name = HasStages(row) ? Localization::Fill(Texts::achievementStage, name, row.stage) : name,
            .about = Localization::Fill(row.description, row.target, WhoseIs(row)),
            .progress = Tasks::GetAchievementProgress(row),
            .target = row.target,
            .status = Tasks::GetAchievementStatus(row),
            .reward = FirstCell(row.rewards)};
}

static int CountClaimable(const auto& entries) {
    return static_cast<int>(
        std::ranges::count(entries, TaskStatus::Claimable, [](const auto& each) { return each.status; }));
}

void TaskPanel::Read() {
    day = TrustedClock::TodayIndex();
    if (!isChanging) ReadTasks();
    points = DayCounterKeys::GetToday(Counter::ActivityPoints);
    ReadChests();
    ReadAchievements();
    Tweens::Kill(this);
    Tweens::Start(this).Unscaled().Interval(0.1f).Append(
        ValueTo(Ref(this), &TaskPanel::shownPoints, static_cast<float>(std::min(points, mostPoints))).In(0.3f));
}

void TaskPanel::ReadTasks() {
    tasks.clear();
    for (const auto& [id, state] : Tasks::GetDailyTasks())
        if (const DailyTaskRow* row = DataTable<DailyTaskRow>::Get(id)) tasks.push_back(EntryOf(*row));
}

void TaskPanel::ReadChests() {
    chests.clear();
    for (const auto& [id, row] : DataTable<ActivityChestRow>::get_Rows()) {
        chests.push_back({row.points, Tasks::GetChestStatus(id)});
        mostPoints = row.points;
    }
    waitingToday = CountClaimable(tasks) + CountClaimable(chests);
}

void TaskPanel::ReadAchievements() {
    achievements.clear();
    for (TaskCategory& each : categories) each.waiting = 0;
    const std::string& chosen = categories.at(category).name;
    for (const AchievementRow* row : Tasks::GetAchievements()) {
        const auto its = std::ranges::find(categories, row->category, &TaskCategory::name);
        if (its != categories.end()) its->waiting += Tasks::GetAchievementStatus(*row) == TaskStatus::Claimable;
        if (row->category == chosen) achievements.push_back(EntryOf(*row));
    }
    std::ranges::stable_partition(achievements,
                                  [](const TaskEntryView& each) { return each.status == TaskStatus::Claimable; });
    waitingAchievements = 0;
    for (const TaskCategory& each : categories) waitingAchievements += each.waiting;
    if (std::exchange(shownCategory, category) != category) content->GetInChildren<LoopScrollList>()->JumpTo(0);
}

void TaskPanel::ReadReroll() {
    rerollsLeft = Tasks::CountRerollsLeft();
    canReroll = rerollsLeft > 0 && !isChanging;
    const int gems = Tasks::GetRerollPrice();  // 0: it is an offer
    pay = gems > 0 ? RewardVideoOffer::Pay::Gems : RewardVideoOffer::HowToPay(Offers::otherTasks);
    price = Price::Of(ItemIds::Gems, gems > 0 ? gems : RewardVideoOffer::GetCost(Offers::otherTasks));
}

void TaskPanel::ClaimTask(int entry) { ShowGiven(Tasks::ClaimDaily(tasks.at(entry).id)); }

void TaskPanel::ClaimAchievement(int entry) { ShowGiven(Tasks::ClaimAchievement(achievements.at(entry).id)); }

void TaskPanel::OpenChest(int chest) {
    const TaskItemView& opened = chests.at(chest);
    const Rewards given = Tasks::ClaimChest(chest + 1);
    if (!given.empty()) return ShowChest(given, 1);
    const bool isEmpty = opened.status == TaskStatus::Claimed;
    PanelManager::Refuse(
        isEmpty ? Localization::Get(Texts::chestOpened) : Localization::Fill(Texts::chestLocked, opened.points),
        Toast::aboveCard);
}

void TaskPanel::TellAboutDone() { PanelManager::ShowToast(Localization::Get(Texts::tasksDone)); }

void TaskPanel::OnRerollClicked() {
    const auto change = [this, asked = TrustedClock::TodayIndex()] {
        if (TrustedClock::TodayIndex() == asked) PlayReroll();  // or it is midnight, which has brought others
    };
    const int gems = Tasks::GetRerollPrice();
    if (gems == 0) return RewardVideoOffer::Start(this, Offers::otherTasks, change);
    if (Price::Of(ItemIds::Gems, gems).isDear) return ShowShortage(ItemIds::Gems);
    MessagePopup::Ask(Localization::Fill(Texts::newTasksQuestion, gems), Texts::newTasksTitle, change);
}

// The new tasks are there at once. Then the rows leave one after the other, and come back as the new ones.
void TaskPanel::PlayReroll() {
    const auto claimed = Tasks::Reroll();
    if (!claimed) return;
    ShowGiven(*claimed);
    isChanging = true;
    ReadReroll();
    constexpr float width = 720, step = 0.1f, turn = 0.7f;
    const Ref<GameObject> rows = content->Find("Today/Tasks");
    Tweens::Kill(rows);
    Timeline& change = Tweens::Start(rows).Unscaled();
    float start = 0;
    for (const auto& row : rows->Children()) {
        change.Insert(start, MoveLocalXTo(*row, width).In(0.3f));
        change.Insert(turn + start, MoveLocalXTo(*row, 0).In(0.25f));
        start += step;
    }
    Tweens::Start(rows).Unscaled().Interval(turn).Callback([this] {
        isChanging = false;
        Read();
    });
}
