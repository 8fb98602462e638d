#include "tests/game/save/busy_player.h"
#include "engine/system/files.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/run/item_effects.h"
#include "game/combat/units/entity_list.h"
#include "game/data/player/saved_data_manager.h"
#include "game/data/program/app_config.h"
#include "game/data/program/resource_version.h"
#include "game/data/program/sample_flag.h"
#include "game/data/program/settings_values.h"
#include "game/framework/app_bootstrap.h"
#include "game/level/run_end.h"
#include "game/online/reports/install_tracker.h"
#include "game/online/reports/online_client.h"
#include "game/online/switches/config_switches.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gathering.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/gifts.h"
#include "game/progress/heroes/hero_joins.h"
#include "game/progress/heroes/hero_tracks.h"
#include "game/progress/names.h"
#include "game/progress/one_time_gifts.h"
#include "game/progress/run_start.h"
#include "game/progress/shop/gem_exchange.h"
#include "game/progress/shop/notice_list.h"
#include "game/progress/shop/shop_chests.h"
#include "game/progress/shop/shop_products.h"
#include "game/progress/shop/timed_offer.h"
#include "game/progress/tasks.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/screens/home/main_menu.h"
#include "game/screens/home/names.h"
#include "game/services/accounts/install_identity.h"
#include "game/services/accounts/user_session.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"
#include "game/services/library.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/heroes/hero_grid.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/run/chest_event_panel.h"
#include "game/ui/popups/run/health_altar_panel.h"
#include "game/ui/popups/run/reward_double_panel.h"
#include "game/ui/popups/run/skill_card_panel.h"
#include "game/ui/popups/run/skill_offer_panel.h"
#include "game/ui/widgets/guide_mask.h"
#include "tests/game/skip_time.h"

#include <filesystem>

static constexpr int hero = HeroId::Lamplighter;

void BusyPlayer::PlayForAWeek() {
    GoOnline();
    UseThePublishersServices();
    ChangeSettings();
    Grow();
    LookAround();
    for (int day = 0; day < 8; ++day) {
        TakeGifts();
        SkipTime(86400);
        world.Run(0.04s);
    }
    GoShopping();
    ImproveGear();
    BeginARun();
    MeetStrangers();
}

void BusyPlayer::CloseWhateverOpens(int seconds) {
    for (; seconds > 0; --seconds) {
        world.Run(1s);
        while (PanelManager::Top()) BasePanel::CloseTop();
    }
}

void BusyPlayer::GoOnline() {
    const std::string& folder = world.server.folder;
    std::filesystem::copy("tools/local_server/content", folder, std::filesystem::copy_options::recursive);
    WriteFile(folder + "/switches.json",
              fmt::format(R"({{"keep": {{"player_number": 1}}, "numbers": {{"lumbrook.{}": 1}}}})",
                          Service<SettingsValues>().generatedId.Value()));
    world.Connect(&AppSettingsRow::serverUrl, "/settings/");
    world.Connect(&AppSettingsRow::reportUrl, "/reports/");
    world.Connect(&AppSettingsRow::trackerUrl, "/tracker/");
    const_cast<AppSettingsRow&>(App::GetSdkSettings()).applicationKey = "test";
    const_cast<AppSettingsRow&>(App::GetSdkSettings()).trackerKey = "one|two";

    ConfigSwitches::Fetch();
    ConfigSwitches::AskRemote("testers", "me", {}, 5);
    RemoteConfig::FetchServerConfig();
    RemoteConfig::CheckForUpdate([](auto&&...) {}, 5);
    AppBootstrap::CheckResourceVersion([](auto&&...) {});
    OnlineClient::OnAttributionReport(R"({"af_status":"Non-organic"})");
    InstallTracker::Register({.deviceId = "his computer"});
    world.Run(1s);
    InstallIdentity::CheckDevice();
    OnlineClient::ReportEvent("step", {"1"});
}

void BusyPlayer::UseThePublishersServices() {
    Library::SetMayRecognise(true);
    UserSession::Login(1);
    world.Run(1s);
    UserSession::PersistAll(false);
    GameRoot::CloudCall(60);
    for (const AdFormat each : {AdFormat::RewardedVideo, AdFormat::Interstitial}) {
        Analytics::OnAdEvent(each);
        Analytics::OnAdRewardEvent(each, "");
    }
    RemoteConfig::ClearAdsRemoved();
    RewardVideoOffer::Start({}, "task_again", [] {});
    world.Run(15s);
    ResourceVersion::ClearPackages();
    InstallIdentity::AddPending({PendingNotice::ServerIsAhead, "his other computer"});
}

void BusyPlayer::Grow() {
    Service<AppConfigJson>().root = JsonUtil::Parse(R"({"season": 100})");  // so that no season to come changes him
    Service<HeroTrackManager>().SetUp();
    GameDataManager::AddCoins(100'000, false);
    GameDataManager::AddGems(20'000, false);
    for (const int each : {ItemIds::Meeple, ItemIds::Die, ItemIds::Ticket}) GameDataManager::AddItem(each, 100, false);
    for (const int each : ItemIds::materials) GameDataManager::AddItem(each, 100, false);
    GameDataManager::AddExperience(2000);
    GameDataManager::AddIdExperience(hero, 1000);
    for (const GameMode mode : chapterModes)
        for (int chapter = 1; chapter <= 4 - static_cast<int>(mode); ++chapter)
            GameDataManager::RecordLevelProgress(chapter, 50, mode);
    GameDataManager::RaiseRecord(hero, 60);
    HeroTrackManager::ClaimTier(hero, 1);
    GameDataManager::AdvanceChapter();
    HeroUpgradeStore::Train(hero);
    for (const auto& [name, number] : TypeOf<Counter>().members) DayCounterKeys::Add(Counter(number), 100);
}

void BusyPlayer::TakeGifts() {
    ClaimDay();
    for (const auto& [id, gift] : DataTable<FreeGiftRow>::get_Rows()) ClaimFreeGift(id);
    for (const auto& [id, state] : OrderedMap(Tasks::GetDailyTasks())) Tasks::ClaimDaily(id);
    for (const AchievementRow* each : Tasks::GetAchievements()) Tasks::ClaimAchievement(each->id);
    while (const LevelRewardRecord* level = GameDataManager::FindPendingLevelReward()) ClaimLevel(level->data->id);
    for (const MilestoneRow* each : ConfigTableLoader::GetReachedMilestones(GameMode::Adventure))
        ClaimMilestone(each->id, GameMode::Adventure);
    HeroJoins::Answer(HeroJoins::GetNext());
    if (TimedOffer::Current()) TimedOffer::MarkSeen();
}

void BusyPlayer::GoShopping() {
    ActivityCalendar::Buy();
    ActivityCalendar::ClaimGift();
    BeginChestTimers();
    for (const ChestKind kind : {ChestKind::Oak, ChestKind::Plum, ChestKind::Royal}) {
        GrantFreeOpen(kind);
        OpenChest(kind);
    }
    BuyShopProduct(ShopProductId::StarterPack);
    ExchangeGems(1);
    RefillEnergy(DataTable<RefillRow>::Need(1));
    NoticeList::Load(ResourceVersion::LoadJsonFromResources("news.json"));
    NoticeList::Evaluate();
    if (NoticeList::CountActive()) NoticeList::Buy(ActivityRecord(NoticeList::GetActive()[0]));
    NoticeList::MarkRead("welcome");
}

void BusyPlayer::ImproveGear() {
    const EquipSpec best = {.type = 1, .quality = bestQuality}, good = {.type = 2, .quality = 2};
    const EquipData::Items lanterns = EquipData::AddItemsFromSpecs({best, best});
    EquipItem& lantern = *lanterns[0];
    EquipData::Equip(lantern, true);
    BuyStar(lantern, {lanterns[1]});
    BuyLevel(lantern);
    BuyReroll(lantern, 0);
    MergeSets({EquipData::AddItemsFromSpecs({good, good, good})});
    EquipData::EquipBest();
}

void BusyPlayer::LookAround() {
    StartFirstLevel();
    world.Run(1s);
    RunEnd::GiveUp();
    OneTimeGifts::OrderCompensation();
    Gathering::Send(1, hero);
    for (int visit = 0; visit < 3; ++visit) {
        Service<Scene>().Load("scenes/home.json");
        CloseWhateverOpens(3);
    }
    auto& menu = world.The<MainMenu>();
    menu.isReplay = true;
    menu.NextChapter();
    world.Run(1s);
    for (int there = 0; there < 2; ++there) {  // and back
        menu.OnEndlessButton();
        world.Run(2s);
    }
    menu.OnEndlessShown();
    world.The<HeroGrid>().OnTrialClicked(4);
}

void BusyPlayer::ChangeSettings() {
    SettingsRecord::Set({.musicOn = true, .soundOn = false, .language = "English"});
    App::SetHapticsOn(false);
    App::RequestReview();
    App::SetSavedFlag();
    SettingsValues::MarkDay(1, 1);
    // Nobody asks for these but servers and the conditions that they send.
    App::GetUserId();
    SampleFlag::get_Value();
    SavedDataManager::GetFirstVersion(), SavedDataManager::GetCurrentVersion();
    GuideMask::SetStepDone(Hints::upgrades, true);
    RemoteConfig::SetAdsSwitch(true);
    RemoteConfig::SetAdsRemoved(true);
    DayCounterKeys::GiveAdsBonus();
}

void BusyPlayer::WinTheNextRoom() {
    LevelController& run = LevelController::get_Instance();
    run.NextRoom();
    for (int second = 0; second < 20 && !run.roomFinished; ++second) {
        CloseWhateverOpens(1);
        for (const Ref<Unit>& each : std::vector(EntityList::get_Instance().units))
            if (each) each->TakeHit({.amount = 1'000'000});
    }
}

void BusyPlayer::BeginARun() {
    GameDataManager::AddRegenResource(50, false);
    BuyRun({.chapter = 1});
    GameRoot::get_Instance().SwitchStage(1);
    CloseWhateverOpens(2);
    LevelController& run = LevelController::get_Instance();
    run.isIntroduction = false, run.level = 29;
    WinTheNextRoom();  // which has the first boss with gear
    run.Meet(RoomReward::Stranger);
    for (const auto& [id, room] : DataTable<RoomConfig>::get_Rows())
        if (room.chapter == 1 && room.kind == RoomKind::Reward) run.forcedNextRoom = id;
    WinTheNextRoom();
}

void BusyPlayer::MeetStrangers() {
    LevelController& run = LevelController::get_Instance();
    ItemEffects::RollChoices(4, HeroId::Squire, true);
    const auto meet = [&]<class Panel>(void (Panel::*use)(), int event, RoomReward guest = RoomReward::Stranger) {
        run.eventId = event;
        run.Meet(guest);
        world.Run(0.3s);
        (world.The<Panel>().*use)();
        PanelManager::PopAll();
        world.Run(0.3s);
    };
    meet(&ChestEventPanel::Pick, 9);  // a skill
    meet(&HealthAltarPanel::OnAcceptClick, 6);
    meet(&SkillCardPanel::Confirm, 5);
    meet(&SkillOfferPanel::Claim, 7);
    meet(&RewardDoublePanel::DoubleFree, 0, RoomReward::TreasureChest);
    world.Run(1s);
}
