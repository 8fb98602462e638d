#include "game/screens/home/main_menu.h"
#include "engine/motion/tweens.h"
#include "engine/scene/scene.h"
#include "game/core/effects/effects.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/framework/trusted_clock.h"
#include "game/online/switches/config_switches.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gifts.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/names.h"
#include "game/progress/run_start.h"
#include "game/progress/shop/notice_list.h"
#include "game/run/game_root.h"
#include "game/screens/names.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/heroes/hero_info_popup.h"
#include "game/ui/popups/rewards/item_tip.h"
#include "game/ui/popups/rewards/reward_cells.h"
#include "game/ui/popups/shop/shortage.h"
#include "game/ui/trusted_time.h"

#include <fmt/chrono.h>

#include <algorithm>

// Chapters, what they are worth, and the start of a run. The series stand in mode_switch.cpp.

static std::string ChapterName(int chapter) { return Localization::Get(fmt::format(Texts::chapterName, chapter)); }

void MainMenu::Start() {
    EventBus::Listen(this, Events::heroReady, [this] { GameUtil::PunchScale(gameObject.Find("Play")); });
    currentMode = GameDataManager::get_Instance().savedEnumA;
    isReplay = savedFreeReplay;
    modeList->Setup(static_cast<int>(DataTable<LevelRow>::get_Rows().Count()));
    ShowSeries();
}

// A series opens where a hero is to be celebrated, else where the player left it, and glides on to a chapter that is new.
void MainMenu::ShowSeries() {
    if (currentMode == GameMode::Endless) return;
    const int* saved = savedSelections.Value().Find(currentMode);
    selectedIndex = saved ? *saved : ConfigTableLoader::GetCurrentLevel(currentMode) - 1;
    const auto finish = ConfigTableLoader::FindPendingEntry();
    if (finish && finish->mode == currentMode) selectedIndex = finish->level - 1;
    modeList->JumpTo(selectedIndex);
    selectedIndex = modeList->get_CurrentIndex();
    leadsOn = true;
}

// Glides on to the new chapter, once the hero who has finished the one before it has been celebrated.
void MainMenu::LeadOn() {
    if (!leadsOn || currentMode == GameMode::Endless || ConfigTableLoader::FindPendingEntry()) return;
    leadsOn = false;
    for (const auto& [id, row] : DataTable<LevelRow>::get_Rows())
        if (ConfigTableLoader::GetLevel(id, currentMode)->state == LevelRecord::Unlocked && CanPlay(currentMode, id))
            Tweens::Start(this).Unscaled().Interval(0.02f).Callback([this, id] { modeList->SnapTo(id - 1); });
}

void MainMenu::Refresh() {
    isFestival = GameRoot::GetSwitch();
    hero = GameDataManager::get_Instance().selection;
    figure = DataTable<HeroRow>::Need(hero).figure;
    if (isReplay != savedFreeReplay) savedFreeReplay = isReplay;
    if (PanelManager::Top() && modeDropDown->Size().y > 0) CollapseModeList();
    LeadOn();
    FollowSelection();
    RefreshNodes();
    RefreshModes();
    if (currentMode == GameMode::Endless) RefreshEndlessInfo();
    else RefreshChapterInfo();
    RefreshCost();
}

void MainMenu::FollowSelection() {
    const int index = modeList->get_CurrentIndex();
    if (currentMode == GameMode::Endless || std::exchange(selectedIndex, index) == index) return;
    savedSelections.Value()[currentMode] = index;
    savedSelections.Save();
    SoundManager::PlaySound(Sounds::page);
    CollapseModeList();
}

void MainMenu::ShowHero(int) { Scene::Find<HeroInfoPopup>()->Show(); }

void MainMenu::NextChapter() { modeList->SnapTo(selectedIndex + 1); }
void MainMenu::PreviousChapter() { modeList->SnapTo(selectedIndex - 1); }

void MainMenu::RefreshNodes() {
    chapter = selectedIndex + 1;
    canPlay = CanPlay(currentMode, chapter);
    hasPrevious = hasNext = false;
    if (currentMode == GameMode::Endless) return;
    hasPrevious = selectedIndex > 0;
    nodes.clear();
    for (const auto& [id, row] : DataTable<LevelRow>::get_Rows()) {
        const int state = ConfigTableLoader::GetLevel(id, currentMode)->state;
        const bool isNew = state == LevelRecord::Unlocked, isOpen = CanPlay(currentMode, id);
        nodes.push_back({.chapter = id,
                         .board = row.theme,
                         .isSelected = id == chapter,
                         .isOpen = isOpen && !isNew,
                         .isComing = state == LevelRecord::NotAvailable,
                         .isNew = isOpen && isNew,
                         .isOpening = isOpen && isNew && id == chapter && !PanelManager::Top()});
    }
    hasNext = chapter < std::ssize(nodes);
}

bool MainMenu::HasLockToOpen() const {
    const bool hasChapters = currentMode != GameMode::Endless;
    return (ConfigTableLoader::IsModeOpen(GameMode::Endless) && !endlessShown) ||
           (hasChapters && (nodes.empty() || std::ranges::any_of(nodes, &ChapterNode::isNew)));
}

void MainMenu::OnUnlockStarted() { SoundManager::PlaySound(Sounds::chapterOpens); }

void MainMenu::OnUnlockShown() {
    LevelRecord* record = ConfigTableLoader::GetLevel(chapter, currentMode);
    if (!record || record->state != LevelRecord::Unlocked) return;
    record->state = LevelRecord::Seen;
    record->Save();
    DayCounterKeys::Add(Counter::LevelEntriesMarked);
}

// Why it cannot be played, what comes next, or a word about it.
static std::string InfoOn(int chapter, GameMode mode, const MilestoneRow* next) {
    const int state = ConfigTableLoader::GetLevel(chapter, mode)->state;
    if (state == LevelRecord::NotAvailable) return Localization::Get(Texts::chapterComing);
    if (state == LevelRecord::Locked) return Localization::Fill(Texts::chapterLocked, ChapterName(chapter - 1));
    if (!ConfigTableLoader::IsOpenInMode(chapter, mode)) {
        const int easier = static_cast<int>(ConfigTableLoader::ModeBefore(mode));
        return Localization::Fill(Texts::finishInOtherSeries, Localization::Get(fmt::format(Texts::series, easier)));
    }
    if (!next) return Localization::Get(Texts::goalsReached);
    if (next->level > chapter) return Localization::Fill(Texts::chapterGoal, next->level, next->stage);
    return Localization::Get(fmt::format(Texts::chapterText, chapter));
}

void MainMenu::RefreshChapterInfo() {
    const LevelRecord& record = *ConfigTableLoader::GetLevel(chapter, currentMode);
    const BestProgressRecord& best = ConfigTableLoader::GetBestProgress(currentMode);
    const MilestoneRow* next = ConfigTableLoader::GetNextMilestone(currentMode);
    title = Texts::chapter;
    name =
        record.state == LevelRecord::NotAvailable ? Texts::chapterComingName : fmt::format(Texts::chapterName, chapter);
    progressText = Texts::bestRoom;
    roomCount = record.data->stageCount;
    bestRoom = chapter < best.level ? roomCount : chapter == best.level ? best.stage : 0;
    reachedRoom = bestRoom;
    chapterInfoText = InfoOn(chapter, currentMode, next);
    const auto here = ConfigTableLoader::GetMilestoneRowsOfLevel(chapter);
    goal = !next || next->level > chapter || here.empty() ? 0 : next->level < chapter ? here[0]->stage : next->stage;
    rewardsWaiting = static_cast<int>(ConfigTableLoader::GetReachedMilestones(currentMode).size());
    canReplay = CanFreeReplay(currentMode, chapter);
    replayMeeples = CountReplayMeeples(currentMode, chapter, hero);
    replayText = std::string(isReplay ? Texts::replayTerms : Texts::replay) + (replayMeeples > 0 ? "_meeples" : "");
    rewardViews.clear();
    for (const ConfigRegistryEntry& each : record.entries)
        rewardViews.push_back(
            {each.entryId, HeroPicture(each.entryId), each.time, each.done == 0 && !PanelManager::Top()});
}

void MainMenu::RefreshEndlessInfo() {
    title = fmt::format(Texts::series, endless.number);
    name = DataTable<HeroRow>::Need(hero).name;
    progressText = Texts::endlessBest;
    bestRoom = Shortcuts::GetOrDefault(GameDataManager::get_Instance().bestValues.Value(), hero);
    goal = std::max(HeroTrackManager::NextThreshold(hero), 0);
    reachedRoom = HeroTrackManager::GetPoints(hero);
    roomCount = goal > 0 ? goal : reachedRoom;
    chapterInfoText = Localization::Get(Texts::endlessText);
    rewardsWaiting = HeroTrackManager::CountClaimable();
    canReplay = false;
    rewardViews.clear();
}

void MainMenu::RefreshCost() {
    const RunPrice cost = GetRunPrice({currentMode, chapter, isReplay});
    price = cost.count > 0 ? Price::Of(cost.item, cost.count) : Price();
    if (cost.item == ItemIds::Ticket) price.count = GameDataManager::GetItemCount(cost.item);
    const bool isDailyGift = currentMode == GameMode::Endless && cost.count == 0;
    costText = isDailyGift ? Texts::endlessFree : cost.item == ItemIds::Ticket ? Texts::endlessTickets : "";
    hasPrice = isDailyGift || cost.count > 0;
}

// One press, one run: the page is left behind the loading panel.
void MainMenu::StartRun() {
    const auto start = [this] {
        if (isStarting) return;
        const RunChoice choice{currentMode, chapter, isReplay};
        const RunPrice cost = GetRunPrice(choice);
        const RunAnswer answer = BuyRun(choice);
        if (answer == RunAnswer::TooDear) return ShowShortage(cost.item);
        isStarting = answer == RunAnswer::Started;
        if (!isStarting) return void(SoundManager::PlaySound(Sounds::refused));
        ConfigSwitches::Fetch();  // what has changed meanwhile shows when he comes home
        NoticeList::Fetch();
        GameRoot::get_Instance().SwitchStage(chapter);
    };
    // Today's first one is free. If the player had to wait until the day is known, he presses again, since it may cost
    // something.
    const bool isDailyGift = currentMode == GameMode::Endless && GetRunPrice({currentMode, chapter}).count == 0;
    if (isDailyGift) GameUtil::RunWhenTimeSynced(*this, start, nullptr, [] {});
    else start();
}

void MainMenu::OnMilestoneButton() {
    const PanelId panel = currentMode == GameMode::Endless ? PanelId::HeroTracks : PanelId::Milestones;
    PanelManager::PushPanel(panel);
}

void MainMenu::ShowFinisher(int finisher) {
    const StageRecordView& shown = rewardViews.at(finisher);
    const std::string who = HeroName(shown.hero);
    const std::time_t local = shown.time + Service<TrustedClock>().localUtcOffsetMs / 1000;
    PanelManager::PushPanel<ItemTip>(PanelId::ItemTip)
        .SetTexts(who, Localization::Fill(Texts::finishedBy, who, fmt::format("{:%Y-%m-%d}", fmt::gmtime(local))));
}
