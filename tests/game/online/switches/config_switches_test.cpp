#include "game/online/switches/config_switches.h"
#include "engine/base/assets.h"
#include "engine/scene/scene.h"
#include "engine/system/files.h"
#include "engine/ui/ui.h"
#include "game/data/program/resource_version.h"
#include "game/framework/trusted_clock.h"
#include "game/online/switches/cached_condition.h"
#include "game/online/switches/condition_evaluator.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/gear/equip_purchases.h"
#include "game/progress/shop/notice_list.h"
#include "game/progress/tasks.h"
#include "game/run/game_root.h"
#include "game/screens/home/main_menu.h"
#include "game/services/ads/remote_config.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/settings/settings_page.h"
#include "tests/game/online/online_world.h"

#include <filesystem>

namespace {
// The server tells what its folder has; at first that is what lies in tools/local_server/content.
class SwitchesTest : public testing::Test {
protected:
    SwitchesTest() {
        std::filesystem::copy("tools/local_server/content", world.server.folder);
        world.Connect(&AppSettingsRow::serverUrl, "/settings/");
        Service<TrustedClock>().localUtcOffsetMs = 0;
    }
    void Begin() {  // another game, which has an address from its first moment on
        world.Restart();
        world.Plug();
        world.Connect(&AppSettingsRow::serverUrl, "/settings/");
    }
    void Tell(const std::string& switches) { WriteFile(world.server.folder + "/switches.json", switches); }
    void Fetch() {
        ConfigSwitches::Fetch();
        world.Run(0.1s);
    }

    OnlineWorld world;
};
}

TEST_F(SwitchesTest, SomeAreKept) {
    Fetch();
    EXPECT_FALSE(GameRoot::GetSwitch());
    EXPECT_TRUE(GameRoot::IsVersionSwitchOn());
    EXPECT_TRUE(GameRoot::IsConditionReached());
    EXPECT_TRUE(ConfigSwitches::IsVersionAtMostSwitch());
    EXPECT_EQ(ActivityCalendar::GetPrice(), 3200);
    EXPECT_EQ(ConfigSwitches::GetSavedText(), "lanterns");
    Tell(R"({"live": {"festival_version": 100}})");
    Fetch();
    EXPECT_TRUE(GameRoot::GetSwitch());

    Begin();
    world.isOnline = false;
    EXPECT_FALSE(GameRoot::GetSwitch());
    EXPECT_EQ(ActivityCalendar::GetPrice(), 3200);
    Tell(R"({"live": {"festival_version": "none", "countries": "CH|US"}, "keep": {"month_card_sale": 0}})");
    Fetch();
    EXPECT_EQ(ActivityCalendar::GetPrice(), 3200);
    world.isOnline = true;
    Fetch();
    EXPECT_EQ(ActivityCalendar::GetPrice(), 3600);
    EXPECT_FALSE(GameRoot::GetSwitch());
    EXPECT_TRUE(ConfigSwitches::IsCountryListed());
    EXPECT_TRUE(GameRoot::IsConditionReached());  // nobody has said anything else
}

// Whatever the server says, the save stays small, and what it said last is in it.
TEST_F(SwitchesTest, DoNotFillTheSave) {
    const std::string large(30'000, 'x');
    for (int i = 0; i < 5; ++i) {
        Tell(fmt::format(R"({{"keep": {{"news_version": 100, "{}{}": "{}"}}}})", "other", i, large));
        Fetch();
        ConfigSwitches::AskRemote(std::to_string(i), large, {}, 10);
        world.Run(0.1s);
    }
    for (const char* key : {"switches", "remote_answers"}) EXPECT_LT(SaveStore::ReadBytes(key)->size(), 70'000u);
    Begin();
    EXPECT_TRUE(ConfigSwitches::IsVersionAtMostSwitch());
    EXPECT_EQ(ConfigSwitches::Get<std::string>("other4"), large);
    EXPECT_TRUE(ConfigSwitches::GetRemoteAnswer("4", large));
    EXPECT_FALSE(ConfigSwitches::GetRemoteAnswer("0", large));
}

TEST_F(SwitchesTest, EverybodyWhoWaitsIsAnswered) {
    int answers = 0;
    const auto count = [&] { ++answers; };
    ConfigSwitches::EnsureFetched(count, false);
    EXPECT_EQ(answers, 1);  // nobody has asked
    for (int i = 0; i < 3; ++i) ConfigSwitches::EnsureFetched(count, true);
    EXPECT_EQ(answers, 1);
    world.Run(0.1s);
    EXPECT_EQ(answers, 4);
    EXPECT_EQ(world.server.heard.size(), 1);
    ConfigSwitches::EnsureFetched(count, true);
    EXPECT_EQ(answers, 5);

    Begin();
    world.isOnline = false;
    ConfigSwitches::EnsureFetched(count, true);
    world.Run(0.1s);
    EXPECT_EQ(answers, 6);
    world.Connect(&AppSettingsRow::serverUrl, "/nothing/");
    world.isOnline = true;
    ConfigSwitches::EnsureFetched(count, true);
    world.Run(0.1s);
    EXPECT_EQ(answers, 7);
}

TEST_F(SwitchesTest, TheServerDecidesForConditions) {
    Tell(R"({"groups": {"testers": ["ada"]}})");
    const std::string condition = "ada <==> testers & !(bob <==> testers)";
    std::string heard;
    const auto ask = [&] {
        ConditionEvaluator::EvaluateAsync(condition,
                                          [&](std::optional<bool> holds) { heard += holds.value() ? '1' : '0'; });
        world.Run(0.1s);
    };
    EXPECT_FALSE(ConditionEvaluator::Evaluate(condition).value());  // it asks only now
    EXPECT_FALSE(ConditionEvaluator::Evaluate(condition).value());
    world.Run(0.1s);
    EXPECT_EQ(world.server.heard.size(), 2);
    EXPECT_TRUE(ConditionEvaluator::Evaluate(condition).value());
    Tell(R"({"groups": {"testers": ["bob"]}})");
    ask();
    world.isOnline = false;  // then the last answer counts
    Tell("{}");
    ask();
    EXPECT_EQ(heard, "00");
}

TEST_F(SwitchesTest, PrizesWithoutAdsFollowTheirCondition) {
    Tell(R"({"keep": {"ad_free_when": "Country === US"}})");
    EXPECT_FALSE(CachedCondition::Evaluate());
    Fetch();
    EXPECT_FALSE(CachedCondition::Evaluate());  // it was asked a moment ago
    world.Run(10.2s);
    EXPECT_TRUE(CachedCondition::Evaluate());
}

TEST_F(SwitchesTest, GearRisesForWhatTheServerSays) {
    EquipItem& best = *EquipData::AddItemsFromSpecs({{.type = 1, .quality = bestQuality}})[0];
    const auto isTaskDrawn = [&](const char* end) {
        Tell(fmt::format(R"({{"keep": {{"tier_event": "2026-01-01|{}", "tier_price": "1000000000|5"}}}})", end));
        Fetch();
        for (int i = 0; i < 200; ++i) {
            Tasks::ResetDailyTasks();
            for (const auto& [id, state] : Tasks::GetDailyTasks())
                if (DataTable<DailyTaskRow>::Get(id)->counter == Counter::GemDraws) return true;
        }
        return false;
    };
    EXPECT_FALSE(isTaskDrawn("2026-01-01T20:00")) << "on the last day, he may come too late";
    EXPECT_TRUE(isTaskDrawn("2026-01-02T20:00"));
    best.stars = 3;
    best.Save();
    EXPECT_EQ(GetTierPrice(best).full, 4'000'000'000);
    EXPECT_EQ(GetTierPrice(best).now, 20);
}

// A festival, a time for raising gear, notices: all of it appears and goes while the player is at home.
TEST_F(SwitchesTest, HomeShowsWhatIsSwitchedOn) {
    SaveStore::Save("first_run_begun", true);
    EquipData::OnItemGained(EquipData::CreateItem(EquipType::Attack, bestQuality, false, 0), true);
    Service<Scene>().Load("scenes/home.json");
    const auto cards = [&](const std::string& switches) {
        Tell(switches);
        Fetch();
        world.Run(0.6s);
        NoticeList::Load(ResourceVersion::LoadJsonFromResources("news.json"));
        NoticeList::Evaluate();
        world.Run(0.6s);
        GameObject& page = world.The<MainMenu>().gameObject;
        std::string seen = page.Find("Garland")->IsActive() ? "Garland " : "";
        for (const char* each : {"Festival", "Free", "News", "MonthCard", "TierUp"})
            if (page.Find("Cards")->FindBelow(each)->IsActive()) seen += each + std::string(" ");
        const auto left = page.Find("Cards")->FindBelow("TierUp")->Find("Left");
        return left->IsActive() ? seen + left->Get<Text>()->text : seen;
    };
    EXPECT_EQ(cards("{}"), "Free TierUp ");
    EXPECT_EQ(cards(R"({"keep": {"news_version": 100}})"), "Free News TierUp ");
    EXPECT_EQ(cards(R"({"live": {"festival_version": 100}})"), "Garland Festival MonthCard TierUp ");
    PanelManager::PushPanel(PanelId::FreeGifts);
    world.Run(0.1s);
    EXPECT_EQ(PanelManager::Top()->content->Find("Title")->Get<Text>()->text, "Happy holidays");
    PanelManager::PopPanel();
    EXPECT_EQ(cards(R"({"live": {"festival_version": 0}, "keep": {"tier_event": "2026-01-01|2026-01-03T05:00"}})"),
              "Free News TierUp 2d 4h 59m");
    EXPECT_EQ(cards(R"({"keep": {"tier_event": "2026-01-02|2026-01-03"}})"), "Free News ");
    EXPECT_EQ(cards(R"({"keep": {"tier_event": "soon|later"}})"), "Free News TierUp ");
}

TEST_F(SwitchesTest, SettingsHaveTheLinksThatAreGood) {
    for (const auto link : {&AppSettingsRow::websiteUrl, &AppSettingsRow::communityUrl, &AppSettingsRow::supportUrl})
        world.Connect(link, "/page");
    auto& settings = world.Add<SettingsPage>();
    const auto links = [&] {
        settings.Refresh();
        std::string seen;
        for (const auto& each : {settings.websiteUrl, settings.communityUrl, settings.supportUrl})
            seen += each.empty() ? '0' : '1';
        return seen;
    };
    EXPECT_EQ(links(), "000");  // nobody has said anything yet
    Tell(R"({"keep": {"news_version": 99, "links_version": 100}})");
    Fetch();
    EXPECT_EQ(links(), "011");
    const_cast<AppSettingsRow&>(App::GetSdkSettings()).serverUrl.clear();
    EXPECT_EQ(links(), "111");
}

TEST_F(SwitchesTest, NoticesComeFromTheServer) {
    EXPECT_FALSE(NoticeList::CountActive());
    const auto content = LocalServer::ReadFile("tools/local_server/content/publisher.json");
    world.server.publisher.content = PublisherServer::Json::parse(content.value());
    world.Connect(&AppSettingsRow::gameServerUrl, "");
    NoticeList::Fetch();
    world.Run(0.1s);
    EXPECT_EQ(NoticeList::GetActive().size(), 3);
}

TEST(NoticeList, ComesAlsoWhereTheClockIsWrong) {
    struct : OnlineWorld {
        void ForgetTime() { game->services.Add<TrustedClock>().SetUp(); }
    } world;
    const auto content = LocalServer::ReadFile("tools/local_server/content/publisher.json");
    world.server.publisher.content = PublisherServer::Json::parse(content.value());
    world.Connect(&AppSettingsRow::gameServerUrl, "");
    WebRequests& web = Service<WebRequests>();
    web.standIn = [serve = web.standIn](const WebRequest& request) {
        Service<Clock>().date += 3600;  // for the server
        const WebAnswer answer = serve(request);
        Service<Clock>().date -= 3600;
        return answer;
    };
    world.ForgetTime();
    TrustedClock::EnableSync({OnlineWorld::address + std::string("/time")});
    TrustedClock::RequestSync();
    NoticeList::Fetch();
    world.Run(0.2s);
    EXPECT_EQ(NoticeList::GetActive().size(), 3);
}

TEST_F(SwitchesTest, ANewerAdConfigurationCountsFromTheNextStartOn) {
    const auto fetch = [&] {
        RemoteConfig::FetchServerConfig();
        world.Run(0.1s);
        Begin();
        return RemoteConfig::get_Info().version;
    };
    EXPECT_EQ(fetch(), 2);
    EXPECT_TRUE(RemoteConfig::get_Info().usingServerCopy);
    EXPECT_EQ(RemoteConfig::ListOf("wheel")->mode, 2);
    EXPECT_EQ(RemoteConfig::Get(1)->GetCount(), 2);
    EXPECT_EQ(RemoteConfig::GetAdEntry(100)->name, "video_1");
    EXPECT_EQ(RemoteConfig::GetText("sponsor"), "Brindlekit");
    EXPECT_TRUE(RemoteConfig::HasFeatureBit(0));
    EXPECT_FALSE(RemoteConfig::HasFeatureBit(33));

    Service<Assets>().Add("ads/header.json", R"({"version": 3})");  // a newer game brings its own
    RemoteConfig::Reload();
    EXPECT_FALSE(RemoteConfig::get_Info().usingServerCopy);
    EXPECT_EQ(RemoteConfig::ListOf("wheel")->mode, 1);
    Begin();

    const struct {
        const char* data;
        int version;
    } cases[] = {
        {R"({"version": "1,1,0,2", "lists": {"1": {}}})", 2},  // older
        {R"({"version": "3,3", "lists": {"1": {}}})", 2},      // for other games
        {R"({"version": "?", "lists": 7})", 2},
        {R"("nonsense")", 2},
        {R"({"version": "1,4", "lists": {"1": {"type": "1"}}})",
         1},  // without the rest it can't be used: the built-in one
    };
    for (const auto& each : cases) {
        WriteFile(world.server.folder + "/ads.json", fmt::format(R"({{"code": 1, "data": {}}})", each.data));
        EXPECT_EQ(fetch(), each.version) << each.data;
    }
    SaveStore::Save("server_ads", std::string("{\"version\": 9, \"lists\": 5"));  // whatever has happened to it
    Begin();
    EXPECT_EQ(RemoteConfig::get_Info().version, 1);
    EXPECT_TRUE(RemoteConfig::AreVideosOn());
    world.Log();
}

TEST_F(SwitchesTest, AValueOfTheServerIsNoFailure) {
    Tell(R"({"numbers": {"lumbrook.ada": 7}})");
    std::string heard;
    const auto ask = [&](const char* key) {
        RemoteConfig::Fetch(key, [&](std::optional<int> number) { heard += number ? std::to_string(*number) : "-"; });
        world.Run(0.1s);
    };
    ask("ada"), ask("bob");
    world.isOnline = false;
    ask("ada");
    world.Connect(&AppSettingsRow::serverUrl, "/nothing/");
    world.isOnline = true;
    ask("ada");
    EXPECT_EQ(heard, "70--");
}

// As the game is delivered.
TEST(Switches, WithoutAddressNobodyAsksOrWaits) {
    OnlineWorld world;
    bool hasGoneOn = false;
    ConfigSwitches::EnsureFetched([&] { hasGoneOn = true; }, true);
    EXPECT_TRUE(hasGoneOn);
    ConfigSwitches::Fetch();
    RemoteConfig::FetchServerConfig();
    EXPECT_FALSE(ConditionEvaluator::Evaluate("ada <==> testers").value());
    world.Run(0.1s);
    EXPECT_TRUE(world.server.heard.empty());
}
