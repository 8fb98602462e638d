/*
 * Checks the kit's helpers for texts and dates, its event reports, and how the kit holds up
 * against mistakes, damaged files and disks that can't be written. The text and date tests feed a
 * function ordinary values and then those at its limits. The later ones drive the whole kit: a
 * Library is made, something goes wrong on purpose, and in several of them Restart shows what had
 * really been saved. Whatever the kit logs on the way must be taken, or the Library's end fails
 * the test.
 */
#include "framework/toolkit.h"
#include "framework/analytics_manager.h"
#include "framework/core/border.h"
#include "framework/core/files.h"
#include "framework/local_data_m.h"
#include "framework/platform/event_services.h"
#include "framework/tools_manager.h"
#include "tests/framework/library.h"

#include <unicode/timezone.h>

#include <thread>

TEST(Toolkit, ReadsAndWritesTexts) {
    Library library;
    EXPECT_EQ(convertJsonStringToNSDictionary("no json"), (Json{{"DataError", "no json"}}));
    EXPECT_EQ(convertJsonStringToNSDictionary("[1]"), Json::parse("[1]"));
    // Valid JSON, but 101 levels are too deep here, so it comes back under DataError like a broken
    // text.
    EXPECT_EQ(convertJsonStringToNSDictionary(std::string(101, '[') + std::string(101, ']'))->count("DataError"), 1u);
    EXPECT_EQ(jm_urlEncode("a=b&c"), "a%3Db%26c");
    EXPECT_EQ(jm_urlDecode("a%3Db%2"), std::nullopt);
    EXPECT_EQ(jm_hexStringConvertToBytesData("0aFF"), "\x0a\xff");
    EXPECT_EQ(jm_hexStringConvertToBytesData("0aF"), std::nullopt);
    // The count is even, so it is the length that is refused and not a missing half of a byte.
    EXPECT_EQ(jm_hexStringConvertToBytesData(std::string(6146, '0')), std::nullopt);
    char masked[] = {'O' ^ 90, 'k' ^ 90, 0};
    EXPECT_EQ(decryptConstString(masked), "Ok");

    // A Chinese character costs 2 and a Latin letter 1, so 4 is enough for both of 你好. The first
    // character comes out even if the budget is too small, and none is cut in half: after a, what
    // remains of 2 doesn't pay for the emoji, and the text stops there.
    for (const auto& [text, budget, cut] : {std::tuple("abc", 2, "ab"),
                                            {"abc", 0, "a"},
                                            {"你好", 2, "你"},
                                            {"你好", 1, "你"},
                                            {"a😀b", 2, "a"},
                                            {"你好", 4, "你好"}})
        EXPECT_EQ(cutByteWithNSStingByeBytesCount(text, budget), cut) << text << budget;
    EXPECT_TRUE(isPureNumandCharacters("12٣") && !isPureNumandCharacters("1a2"));
    EXPECT_TRUE(isPureFloat(" 1.5e3") && !isPureFloat("1.5x") && !isPureFloat("nan") && !isPureFloat(""));
    EXPECT_EQ(changeMobileNumber("13812345678") + changeMobileNumber("138"), "138****5678138");
    EXPECT_TRUE(isValidVinCode("1A") && !isValidVinCode("11") && !isValidVinCode("AA"));
    EXPECT_TRUE(validateIdentityCard("11010519491231002X") && !validateIdentityCard("1101051949"));
    // 曾 counts as the surname, which is read with Z, and the accent of é is dropped.
    EXPECT_EQ(firstCharactor("中国") + firstCharactor("曾") + firstCharactor("élan"), "ZZE");
    EXPECT_EQ(dw_NotRounding(1.279f, 2) + " " + dw_DecimalNumberWithDouble(12.5), "1.27 12.5");
    EXPECT_EQ(ret32bitStringWithByteCount(32).size() + ret32bitStringWithByteCount(-1).size(), 32u);
    library.TakeLog();
}

TEST(Toolkit, KnowsTheCalendar) {
    Library library;
    // Sets the zone for the whole process, so that the texts don't depend on the machine: 86400
    // seconds is midnight in UTC and 8 o'clock in Shanghai.
    icu::TimeZone::adoptDefault(icu::TimeZone::createTimeZone("Asia/Shanghai"));
    const auto at = [](const char* text) { return *dw_dateWithString(text, dw_ymdHmsFormat); };
    EXPECT_EQ(changeTimeWithInterval("86400") + changeTimeWithInterval("0"), "1970-01-02 08:00:00 ");
    EXPECT_EQ(dw_dateWithString("2026-13-41", dw_ymdFormat), std::nullopt);
    const Date date = at("2024-01-31 12:00:00");
    // February has no 31st, so the day is moved back to the last one, the 29th in the leap year
    // 2024.
    EXPECT_EQ(dw_stringWithDate(dw_dateAfterMonth(date, 1), dw_ymdFormat), "2024-02-29");
    EXPECT_EQ(dw_stringWithDate(dw_lastdayOfMonth(date), dw_ymdhmFormat), "2024-01-31 12:00");
    // 1900 was no leap year though 4 divides it, and a month that doesn't exist gives 30.
    EXPECT_EQ(dw_daysInMonth(at("1900-05-01 00:00:00"), 2) + dw_daysInMonth(date, 2) + dw_daysInMonth(date, 13),
              28 + 29 + 30);
    EXPECT_EQ(dw_weekday(date), 4);
    EXPECT_EQ(dw_weeksOfMonth(at("2026-12-05 00:00:00")), 5);  // the last of them is the first one of 2027
    EXPECT_EQ(dw_dayFromWeekday(date) + dw_monthChineseWithMonthNumber(12) + dw_monthWithMonthNumber(13),
              "星期三十二月");
    EXPECT_EQ(nanosecond(date + std::chrono::nanoseconds(1'500'000'000)), 500'000'000);
    EXPECT_TRUE(dw_compareSmallDate(date, dw_dateByAddingMinutes(date, 31), 30));
    EXPECT_FALSE(dw_compareSmallDate(date, dw_dateByAddingMinutes(date, 29), 30));
    EXPECT_FALSE(dw_compareSmallDate(dw_dateByAddingMinutes(date, 31), date, 30));

    // Moves the kit's clock to the given day, since the function compares with the kit's time and
    // not with the machine's.
    const auto ago = [&](const char* today, const char* then) {
        library.date = std::chrono::duration<double>(at(today).time_since_epoch()).count();
        return dw_timeInfoWithDateString(then);
    };
    EXPECT_EQ(ago("2026-01-05 12:00:00", "2026-01-05 10:00:00"), "2小时前");
    EXPECT_EQ(ago("2026-01-05 12:00:00", "2026-01-04 06:00:00"), "昨天");
    EXPECT_EQ(ago("2026-01-05 12:00:00", "2025-12-20 12:00:00"), "16天前");
    EXPECT_EQ(ago("2026-01-05 12:00:00", "2025-10-20 12:00:00"), "3个月前");
    // A text that is no date falls back to the shortest span.
    EXPECT_EQ(ago("2026-01-05 12:00:00", "nonsense"), "1分钟前");
}

TEST(Events, GoToAllFourServices) {
    struct Services : EventServices {
        void Send(Service service, const std::string& event, const Json& parameters, std::optional<double>) override {
            sent += std::to_string(static_cast<int>(service)) + event +
                    parameters["previous_eventid"].get<std::string>() + " ";
            last = parameters;
        }
        std::string sent;
        Json last;
    };
    Library library;
    const auto services = std::make_shared<Services>();
    Replace<EventServices>(services);
    AnalyticsManager::startLevel("3");
    AnalyticsManager::customEventWithKey("x", R"({"platform": "mine", "a": 1})");
    // Each part is the service, the event and the previous event. Service 0 gets the one before,
    // which is empty at first; the other three get the current event.
    EXPECT_EQ(services->sent,
              "0um_plus_game_startlevel 1um_plus_game_startlevelum_plus_game_startlevel "
              "2um_plus_game_startlevelum_plus_game_startlevel 3um_plus_game_startlevelum_plus_game_startlevel "
              "0xum_plus_game_startlevel 1xx 2xx 3xx ");
    // The caller's platform is overruled, while its other value passes through.
    EXPECT_EQ(services->last["platform"], "iOS");
    EXPECT_EQ(services->last["a"], 1);
    services->sent.clear();
    AnalyticsManager::payWithCash(9.9, true);
    EXPECT_EQ(services->sent, "");
    library.TakeLog();
}

TEST(Library, OutlivesMistakesAndDamage) {
    Library library;
    struct Clumsy : LoginManagerDelegate {
        void loginUseFacebookDidCompleteWithDic(const Json&) override { throw std::runtime_error("clumsy"); }
    };
    const auto clumsy = std::make_shared<Clumsy>();
    LoginManager::shareM().delegate = clumsy;
    AdManager::sharedManager();  // reports it
    LoginManager::shareM().loginUseFacebook();
    EXPECT_EQ(library.TakeLog(), "Brindlekit: mistake in a delegate: clumsy\n");
    const Text id = Unitls::getDeviceIDFV();
    EXPECT_EQ(Unitls::getDeviceIDFA(), std::nullopt);  // nobody has allowed it
    library.Run(1.1);
    library.Restart();
    EXPECT_EQ(Unitls::getDeviceIDFV(), id);

    // Half a file, as a crash may leave it. The kit has to start with a new id and keep the broken
    // text beside it.
    WriteWhole(library.folder + "/brindlekit.json", "{\"VendorID\": \"ab");
    library.Restart();
    EXPECT_NE(Unitls::getDeviceIDFV(), id);
    EXPECT_EQ(ReadWhole(library.folder + "/brindlekit.json.damaged"), "{\"VendorID\": \"ab");
}

// The kernel answers for this machine, where it lets us ask.
TEST(Network, CanBeProbed) {
    struct Heard : XFPingDelegate {
        void didPingSucccessWithHostName(const std::string&, float time, const std::optional<Error>& error) override {
            ++answers, milliseconds = error ? -1 : time;
        }
        int answers = 0;
        float milliseconds = 0;
    };
    Library library;
    const auto heard = std::make_shared<Heard>();
    XFPingTester tester("127.0.0.1");
    tester.delegate = heard;
    tester.startPing();
    EXPECT_TRUE(WaitFor([&] { return heard->answers == 1; }));
    const std::string log = library.TakeLog();  // some machines let nobody ping, and then it says so
    EXPECT_TRUE(heard->milliseconds >= 0 || log.find("hostname:127.0.0.1") != log.npos) << log;
}

// Whoever hears of something may end the library in there, and start it anew. What it was about to do is over then.
TEST(Library, CanEndWithinItsCalls) {
    Library library;
    struct Impatient : AdManagerDelegate {
        explicit Impatient(Library& library) : library(library) {}
        void bannerDidLoadAd() override { AdManager::sharedManager().hiddenBannerAd(); }
        void rewardedVideoDidAppear() override { library.Restart(); }
        Library& library;
    };
    const auto impatient = std::make_shared<Impatient>(library);
    const auto start = [&] {
        AdManager::sharedManager().initAdWithAdUnitsJson(R"({"videoIds": ["film"], "bannerIds": ["flag"]})", {}, {}, "",
                                                         "", "");
        AdManager::sharedManager().delegate = impatient;
    };
    start();
    AdManager::sharedManager().loadAndShowBannerAdWithFrame({});
    library.Run(1);
    library.Heard();
    // The first timer restarts the library in the middle of an ad. PresentAd still calls earned
    // and closed afterwards, and neither may be heard. The second timer was due in the same frame,
    // but belongs to the kit that has ended.
    TheKit().timers.After(0, [] { AdManager::sharedManager().showRewardedVideoAdWithViewController(nullptr); });
    TheKit().timers.After(0, [] { ADD_FAILURE() << "it has ended"; });
    library.Run(0.2);
    EXPECT_EQ(library.Heard().find("rewardedVideo"), std::string::npos);
    library.TakeLog();
}

TEST(Library, WritesAsSoonAsTheDiskHasRoom) {
    Library library;
    const std::string file = library.folder + "/brindlekit.json";
    std::filesystem::create_directory(file);  // nothing can take its place
    library.Restart();
    const Text id = Unitls::getDeviceIDFV();
    library.Run(1.1);
    EXPECT_NE(library.TakeLog(), "");
    std::filesystem::remove_all(file);
    // The failed write must have been kept for another try, or the id would be a new one after the
    // restart.
    library.Run(1.1);
    library.Restart();
    EXPECT_EQ(Unitls::getDeviceIDFV(), id);
}

TEST(Library, LeavesNothingWhereADiskWas) {
    Library library;
    // Nobody has made the folder disk, as if it were unplugged; writing must fail rather than
    // create it.
    UserDefaults defaults(library.folder + "/disk/game/own.json", TheKit().writing);
    defaults.Set("a", "b");
    defaults.Write();
    library.Run(0.1);
    EXPECT_FALSE(std::filesystem::exists(library.folder + "/disk"));
    EXPECT_NE(library.TakeLog(), "");
}

TEST(Library, CatchesUpOnceAfterALongSleep) {
    Library library;
    int calls = 0;
    TheKit().timers.Every(1, [&] { ++calls; });
    // An hour brings one call instead of 3600. The next is due a second later: 0.5 is too early,
    // 0.5 + 0.6 is enough.
    Frame(3600);
    Frame(0.5);
    Frame(0.6);
    EXPECT_EQ(calls, 2);
}
