#include "game/screens/home/startup_chain.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"
#include "game/data/program/app.h"
#include "game/data/tables/localization.h"
#include "game/framework/event_bus.h"
#include "game/framework/trusted_clock.h"
#include "game/level/run_end.h"
#include "game/online/consent.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/gifts.h"
#include "game/progress/heroes/hero_guests.h"
#include "game/progress/heroes/hero_joins.h"
#include "game/progress/heroes/upgrades_tab.h"
#include "game/progress/one_time_gifts.h"
#include "game/progress/run_start.h"
#include "game/progress/tasks.h"
#include "game/run/game_root.h"
#include "game/screens/home/home_screen.h"
#include "game/screens/home/names.h"
#include "game/screens/unsaved_notice.h"
#include "game/services/accounts/cloud_save_manager.h"
#include "game/services/analytics.h"
#include "game/services/library.h"
#include "game/ui/message_popup.h"
#include "game/ui/names.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/account/cloud_dialogs.h"
#include "game/ui/popups/heroes/names.h"
#include "game/ui/popups/rewards/reward_panels.h"
#include "game/ui/screen_input_blocker.h"
#include "game/ui/widgets/guide_mask.h"

namespace {
// What a step of the chain has to show.
struct Popup {
    std::function<void()> open = {};  // empty: nothing
    int about = 0;                    // a step shows each thing once in a visit
    float delay = 0.5f;               // seconds
};

struct HomeVisits {
    int count = 0;  // since the game was started
};
}

static Popup Panel(PanelId id, int about = 0) {  // it finds out by itself what it is about
    return {[id] { PanelManager::PushPanel(id); }, about};
}

static Popup CheckAgreement() {  // before the game talks to any server
    return Library::HasServers() && !Consent::IsGiven() ? Panel(PanelId::Agreement) : Popup();
}

static Popup CheckUnsaved() {
    const std::string why = UnsavedNotice::Why();
    if (why.empty()) return {};
    return {[why] {
        PanelManager::PushPanel<MessagePopup>(PanelId::Message).Show(why, "", {Texts::ok, BasePanel::CloseTop}, {});
    }};
}

static Popup CheckResults() {  // the game was closed before anybody saw them
    return OnDemand<RunEnd>().last.Value().isNew ? Panel(PanelId::RunResult) : Popup();
}

static Popup CheckLateQuestion() {
    const int question = CloudDialogs::FindLateQuestion();
    return question ? Popup{CloudDialogs::AskWhichGame, question} : Popup();
}

static Popup CheckSavedRun() {
    if (!GameProgress::GetFlag()) return {};
    return {[] { GameRoot::get_Instance().AskToResume(); }};
}

static Popup CheckPendingReward() {
    const LevelRewardRecord* reward = GameDataManager::FindPendingLevelReward();
    return reward ? Panel(PanelId::LevelReward, reward->data->id) : Popup();
}

static Popup CheckLevelMilestone() {
    GameDataManager& player = GameDataManager::get_Instance();
    const int hero = player.selection;
    const IdLevelState& state = player.idLevels.Value()[hero];
    return state.shownLevel < state.level ? Panel(PanelId::HeroLevelUp, 100 * hero + state.level) : Popup();
}

static void GiveOnce(OneTimeGifts::Gift gift) {
    const char* words[] = {"", "gift_sorry", "gift_thanks", "gift_update", "gift_gear"};
    const std::string text = words[gift], title = Localization::Get(text + "_title");
    const Rewards given = OneTimeGifts::Take(gift);
    PanelManager::PushPanel<RewardListPanel>(PanelId::Gift)
        .Show(given, title.empty() ? Localization::Get(Texts::gift) : title, Localization::Get(text));
}

static Popup CheckOneTimeGifts() {
    const auto gift = OneTimeGifts::Find();
    return gift == OneTimeGifts::None ? Popup() : Popup{[gift] { GiveOnce(gift); }, gift};
}

static Popup CheckDailyCounterPopup() {
    if (GameDataManager::get_Instance().firstSession || !TrustedClock::IsSynced()) return {};
    const SignInDay day = GetSignInDay();
    if (day.isTaken) return {};
    return Panel(day.isFirstWeek ? PanelId::FirstWeek : PanelId::SignIn, TrustedClock::TodayIndex());
}

static Popup CheckActivityPopup() {  // today's gift of the month card
    const bool waits = TrustedClock::IsSynced() && ActivityCalendar::HasDays() && ActivityCalendar::IsOpen();
    return waits ? Panel(PanelId::MonthCard, TrustedClock::TodayIndex()) : Popup();
}

static Popup CheckRecordPresentation() {  // a hero has finished a chapter
    const auto finish = ConfigTableLoader::FindPendingEntry();
    if (!finish) return {};
    Popup popup = Panel(PanelId::Meeples, 100 * finish->level + 10 * static_cast<int>(finish->mode) + finish->entryId);
    popup.delay = 2;  // before, he rejoices on the battle page
    return popup;
}

static Popup CheckUnlockOffer() {
    if (!HeroJoins::HasNews()) return {};
    return Panel(HeroJoins::GetNext() == HeroId::Squire ? PanelId::SquireJoins : PanelId::SmithJoins);
}

// Each of these comes once in the player's life.
static Popup Once(const char* key, std::function<void()> open) {
    if (SaveStore::Load<bool>(key)) return {};
    return {[=] {
        SaveStore::Save(key, true);
        open();
    }};
}

static Popup CheckRating() {
    const bool likesIt = ConfigTableLoader::IsCompleted(2, GameMode::Adventure);
    if (!likesIt || App::IsReviewAsked() || !Library::HasStore()) return {};
    return Once(SaveKeys::ratingOffered, Panel(PanelId::Rating).open);
}

static Popup CheckCloudSignInPrompt() {
    const bool hasSettledIn = OnDemand<HomeVisits>().count >= 3;
    if (!hasSettledIn || !Brindlekit::IsRunning() || CloudSaveManager::IsSignedIn()) return {};
    return Once(SaveKeys::copyOffered, CloudDialogs::OfferPlace);
}

static Popup (*const steps[])() = {
    CheckUnsaved,        CheckAgreement,          CheckResults,
    CheckLateQuestion,   CheckSavedRun,           CheckPendingReward,
    CheckLevelMilestone, CheckOneTimeGifts,       CheckDailyCounterPopup,
    CheckActivityPopup,  CheckRecordPresentation, CheckUnlockOffer,
    CheckRating,         CheckCloudSignInPrompt,
};

static bool HasGearButWearsNone() {
    const auto gear = EquipData::ListItems({});  // worn pieces come first
    return !gear.empty() && !gear[0]->equipped;
}

// Points at what the player can do for the first time.
static void ShowHints() {
    const auto guide = Scene::Find<GuideMask>();
    if (!guide) return;
    const bool hasDoneTasks = DayCounterKeys::GetTotal(Counter::ActivityPoints) > 0;
    guide->Queue(Hints::heroes, HasGearButWearsNone());
    guide->Queue(Hints::tasks, !hasDoneTasks && Tasks::HasClaimable());
    guide->Queue(Hints::upgrades, IsUpgradesTabOpen() && GameDataManager::CanAdvanceChapter());
    guide->ShowNextDelayed();
}

void StartupChain::Start() {
    if (!HasEverPlayed()) return StartFirstLevel();
    ++OnDemand<HomeVisits>().count;
    gameObject.Get<HomeScreen>()->RefreshFeatureBadge();
    Analytics::LogSceneEvent("home");
    Analytics::ReportPlayerLevel(GameDataManager::GetPlayerLevel());
    Service<TrustedClock>().onSynced.Add(this, [this] { TryShowNextPopup(); });  // some wait for the day
    Service<SaveStore>().onFailure.Add(this, [this] {
        std::erase_if(shown, [](const auto& each) { return steps[each.first] == &CheckUnsaved; });
        TryShowNextPopup();
    });
    EventBus::Listen(this, Events::popupWaits, [this] { TryShowNextPopup(); });
    TryShowNextPopup();
}

void StartupChain::Update() {
    const HomeScreen& home = *gameObject.Get<HomeScreen>();
    const bool isCovered = home.IsCovered();
    if (std::exchange(wasCovered, isCovered) && !isCovered) TryShowNextPopup();
    if (isCovered || isComing || home.page != HomePage::Battle) hasPointed = false;
    else if (!hasPointed && !home.IsLockOpening()) hasPointed = true, ShowHints();
}

// Only when nothing else opens: the next panel would end the words.
static void SayGoodbye() {
    for (const int guest : HeroGuests::SayGoodbye())
        if (!GameDataManager::HasIdInList(guest))  // else he belongs to the player now
            PanelManager::ShowToast(Localization::Fill(Texts::trialOver, HeroName(guest)));
}

bool StartupChain::TryShowNextPopup() {
    if (isComing || gameObject.Get<HomeScreen>()->IsCovered()) return false;
    for (std::size_t i = 0; i < std::size(steps); ++i) {
        Popup popup;
        Guard(this, "the next popup", [&] { popup = steps[i](); });
        if (!popup.open || shown.contains({i, popup.about})) continue;
        isComing = true;
        ScreenInputBlocker::Show([=, this] { Open(i, popup.about, popup.open); }, popup.delay);
        return true;
    }
    SayGoodbye();
    return false;
}

void StartupChain::Open(std::size_t step, int about, const std::function<void()>& open) {
    isComing = false;
    if (PanelManager::Top()) return;  // a key has opened another one; this one comes behind it
    shown.insert({step, about});
    open();
}
