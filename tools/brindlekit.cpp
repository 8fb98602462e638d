/*
 * Runs the framework's services from a terminal, with questions and printed lines in place of a
 * game's screen. The main function starts the framework, sets up ads and the account, and then
 * takes either one command from its arguments or one from each input line. A command calls a
 * manager, and the frames that follow let its answer arrive. These answers reach the user through
 * Say, which also serves as the log.
 */
#include "framework/analytics_manager.h"
#include "framework/player_account.h"
#include "framework/push_manager.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"
#include "tools/ear.h"

#include <cstdlib>
#include <iomanip>
#include <iostream>
#include <map>
#include <sstream>
#include <thread>

// Tries the publisher's services without a game:
//
//     tools/brindlekit notice 5 "The lamp is still on" "Your heroes aren't waiting."
//     tools/brindlekit            # then one command a line; "help" lists them
//
// The program says what the delegates hear, asks what a game would show, and keeps its files in ~/.local/share/brindlekit.

using namespace Brindlekit;
using Words = std::vector<std::string>;

// Flushes each line, so it is seen before the program sleeps or waits for an answer.
static void Say(const std::string& line) { std::cout << line << std::endl; }

// Takes a small y at the start as yes. Anything else is no, and so is the end of the input, so a
// script that runs out of lines doesn't hang here.
static bool AskPlayer(const std::string& question) {
    std::cout << question << " [y/n] " << std::flush;
    std::string answer;
    return std::getline(std::cin, answer) && answer.starts_with('y');
}

// What a game would draw, in words.
class Terminal : public ViewController {
    bool CanPresentAds() const override { return true; }
    // The order is that of a real ad: it appears, may be earned, and closes. Earning needs a
    // watched ad and a listener, as an ad without a reward may leave that callback empty.
    void PresentAd(const FullScreenAd& ad) override {
        ad.appeared();
        const bool isWatched = AskPlayer("An ad of " + ad.unitId + ". Do you watch it to its end?");
        if (isWatched && ad.earned) ad.earned();
        ad.closed();
    }
    void ShowBanner(const std::string& unitId, const Rectangle&, std::function<void()> tapped) override {
        if (AskPlayer("A banner of " + unitId + ". Do you tap on it?")) tapped();
    }
    // The page is loaded first, so that its title and address are read afterwards, and then closed
    // at once since there is nothing to look at.
    void ShowPage(std::shared_ptr<WebViewVC> page) override {
        page->viewDidLoad();
        Say("A page: " + page->titleLab + " " + page->loadUrlStr);
        page->closeBtnAc();
    }
    void Ask(const Question& question, std::function<void(bool)> answered) override {
        answered(AskPlayer(question.title + ": " + question.text));
    }
    void ShowBoards(const std::vector<Board>& boards, int, std::function<void()> closed) override {
        // A board without a score for a span of time shows a dash, which keeps it apart from a
        // score of 0.
        const auto text = [](std::optional<std::int64_t> score) { return score ? std::to_string(*score) : "-"; };
        for (const Board& each : boards)
            Say(each.leaderboardId + ": today " + text(each.today) + ", this week " + text(each.thisWeek) + ", ever " +
                text(each.ever));
        closed();
    }
    void ShowAchievements(const std::vector<std::string>& achieved, std::function<void()> closed) override {
        for (const std::string& each : achieved) Say(each);
        closed();
    }
    // Offers the places in turn and takes the first yes. If all are refused, the answer is an
    // empty one, so the caller hears back either way. The owner is named just for a folder that is
    // there.
    void ChoosePlace(const std::vector<Place>& places, bool, std::function<void(const Text&)> answered) override {
        for (const Place& each : places)
            if (AskPlayer("Shall the player's folder be " + each.path + (each.isThere ? ", of " + each.owner : "") +
                          "?"))
                return answered(each.path);
        answered({});
    }
    bool CanShare() const override { return true; }
    void Share(const ShareContent& what, std::function<void(ShareResult)> done) override {
        const bool yes = AskPlayer("Share " + what.text + what.address + what.image + what.video + "?");
        // A no is reported as cancelled, so the one who asked gets a result in both cases.
        done(yes ? ShareResult::Completed : ShareResult::Cancelled);
    }
    void OpenAddress(const std::string& address) override { Say("In the browser: " + address); }
};

// The arguments are a hint for the list of commands; nothing compares them with the words that
// were typed.
struct Command {
    const char* arguments;
    std::function<void(const Words&)> run;  // as many words as there are arguments; missing ones are empty
};

// A missing or unreadable number becomes 0, so a notice without seconds is set for 0 seconds.
static int Number(const std::string& word) { return std::atoi(word.c_str()); }

// Read through a function each time the framework asks, so the "recognise" command takes effect
// without a new start.
static bool mayRecognise = false;

// The map sorts its keys, so the help comes in alphabetical order. The name of the command is
// already gone from the words: w[0] is the first argument.
static const std::map<std::string, Command> commands = {
    {"video", {"", [](const Words&) { AdManager::sharedManager().showRewardedVideoAdWithViewController(nullptr); }}},
    {"interstitial",
     {"", [](const Words&) { AdManager::sharedManager().showInterstitialAdWithViewController(nullptr); }}},
    {"mixed",
     {"", [](const Words&) { AdManager::sharedManager().showRewardedInterstitialAdWithViewController(nullptr); }}},
    {"open-ad", {"", [](const Words&) { AdManager::sharedManager().showAppOpenAdWithViewController(nullptr); }}},
    {"banner",
     {"",
      [](const Words&) {
          // The terminal ignores the rectangle and asks about the banner by its id.
          AdManager::sharedManager().loadAndShowBannerAdWithFrame({0, 0, 320, 50});
      }}},
    {"event", {"NAME JSON", [](const Words& w) { AnalyticsManager::customEventWithKey(w[0], w[1]); }}},
    {"notice",
     {"SECONDS TITLE TEXT",
      [](const Words& w) { PushManager::shareManager().setLocalNotificationWithID("1", w[1], w[2], Number(w[0])); }}},
    {"no-notice", {"", [](const Words&) { PushManager::shareManager().cancleAllLocalNotification(); }}},
    {"player", {"", [](const Words&) { GameCenterManager::shareM().authPlayer(); }}},  // before all about him
    {"score",
     {"BOARD SCORE",
      [](const Words& w) { GameCenterManager::shareM().saveHighScoreWithLeaderboardId(w[0], Number(w[1])); }}},
    {"boards",
     {"BOARD", [](const Words& w) { GameCenterManager::shareM().ShowSystomGameCenterWithLeaderboardId(w[0], 2); }}},
    {"save", {"NAME TEXT", [](const Words& w) { GameCenterManager::shareM().uploadAcriveWithDataStr(w[1], w[0]); }}},
    {"saved", {"", [](const Words&) { GameCenterManager::shareM().fetchAllSavedGames(); }}},
    {"delete", {"NAME", [](const Words& w) { GameCenterManager::shareM().deleteSavedGamesWithName(w[0]); }}},
    {"resolve",
     {"NAME TEXT", [](const Words& w) { GameCenterManager::shareM().resolveConflictingSavedGames(w[1], w[0]); }}},
    {"sign-in", {"", [](const Words&) { LoginManager::shareM().loginUseAppleSign(); }}},
    {"sign-in-once", {"", [](const Words&) { LoginManager::shareM().loginUseFacebook(); }}},
    {"sign-out", {"", [](const Words&) { LoginManager::shareM().logOutFacebook(); }}},
    {"page", {"ADDRESS", [](const Words& w) { UnitlsManager::shareM().showOneWebViewWithUrlStr(w[0]); }}},
    {"share", {"ADDRESS IMAGE", [](const Words& w) { UnitlsManager::shareM().shareToFacebookWithUrl(w[0], w[1]); }}},
    {"find-players", {"", [](const Words&) { UnitlsManager::shareM().launchFacebookPlayerFinderDialog(); }}},
    {"rate", {"APP", [](const Words& w) { UnitlsManager::shareM().gotoAppStoreWriteReviewWithAppId(w[0]); }}},
    {"device", {"", [](const Words&) { Say(Unitls::getDeviceInfo().dump(2)); }}},
    {"network", {"", [](const Words&) { Say(Unitls::getCurrentNetworkState()); }}},
    {"login", {"NAME", [](const Words& w) { KRApisManager::sharedManager().userLoginWithMarkId(w[0], 0, w[0], ""); }}},
    {"sync",
     {"TEXT VERSION", [](const Words& w) { KRApisManager::sharedManager().userSyncWithArchive(w[0], Number(w[1])); }}},
    {"configuration", {"", [](const Words&) { KRApisManager::sharedManager().configSyncWithAppVer("0", 0); }}},
    {"feedback", {"TEXT", [](const Words& w) { AdManager::sharedManager().feedbackSubmitWithMsg(w[0], "", ""); }}},
    {"remote-notice",
     {"JSON",
      [](const Words& w) {
          // Text that isn't a JSON object is handed on as an empty value instead of ending the
          // program.
          PushManager::shareManager().didReceiveRemoteNotification(
              convertJsonStringToNSDictionary(w[0]).value_or(Json()));
      }}},
    {"recognise", {"yes|no", [](const Words& w) { mayRecognise = w[0] == "yes", Tell(Moment::BecameActive); }}},
    {"mistake",  // within a delegate: it is reported, and nothing else happens
     {"",
      [](const Words&) {
          struct Clumsy : LoginManagerDelegate {
              void loginUseAppleSignDidCompleteWithDic(const Json&) override { throw std::runtime_error("a mistake"); }
          };
          // Static, so the delegate is made once and outlives the command that sets it.
          static const auto clumsy = std::make_shared<Clumsy>();
          LoginManager::shareM().delegate = clumsy;
          LoginManager::shareM().loginUseAppleSign();
      }}},
    {"ping",
     {"HOST",
      [](const Words& w) {
          // Both have to outlive the command, since the pings are answered while Pass runs the
          // frames. A further ping replaces the tester and so ends the one before.
          static std::shared_ptr<XFPingDelegate> said;
          static std::unique_ptr<XFPingTester> tester;
          struct Said : XFPingDelegate {
              void didPingSucccessWithHostName(const std::string& host, float time,
                                               const std::optional<Error>& error) override {
                  // A failed ping has no time worth telling, so the error takes its place.
                  Say(host + ": " + (error ? error->description : std::to_string(time) + " ms"));
              }
          };
          tester = std::make_unique<XFPingTester>(w[0]);
          tester->delegate = said = std::make_shared<Said>();
          tester->startPing();
      }}},
};

// Sleeps and then tells the framework that as much time has passed, so timers and real answers
// keep in step. One second is about fifty frames, and no input is read meanwhile.
static void Pass(double seconds) {
    for (double time = 0; time < seconds; time += 0.02) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        Frame(0.02);
    }
}

// Takes the words by value because it changes them: the name is removed and the rest filled up.
static void Run(Words words) {
    const auto command = commands.find(words.empty() ? "" : words[0]);
    // An empty line, "help" and any misspelt name are all unknown here and bring up the list.
    if (command == commands.end()) {
        for (const auto& [name, each] : commands) Say(name + ' ' + each.arguments);
        return;
    }
    words.erase(words.begin());
    // Commands read up to w[2] without looking at the size. Thus "notice 5 Hello" becomes "5",
    // "Hello" and an empty text, and surplus words stay unread.
    words.resize(std::max<std::size_t>(words.size(), 3));
    command->second.run(words);
    // Pings need longer than the other commands, so their frames go on for eight seconds.
    Pass(command->first == "ping" ? 8 : 1);
}

// A variable that isn't set gives a null pointer, from which no string may be made, so it turns
// into an empty one.
static std::string Environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

int main(int count, char** arguments) {
    Start({.folder = Environment("HOME") + "/.local/share/brindlekit",
           .settings = "framework/settings.json",
           .name = "Brindlekit",
           .identifier = "brindlekit",
           .log = Say,
           .mayTrack = [] { return mayRecognise; },
           .viewController = std::make_shared<Terminal>()});
    // Listens before the first manager is set up, so that what the delegates hear during the setup
    // is told too.
    const auto ear = Ear::Listen(Say);
    AdManager::sharedManager().initAdWithAdUnitsJson(
        R"({"bannerIds": ["banner"], "interstIds": ["interstitial"], "videoIds": ["video-1", "video-2"],
            "rewardedInterstitiaIds": ["mixed"], "openIds": ["open"], "NeedDebugLog": true})",
        {}, {}, "", "", "");
    AdManager::sharedManager().initServicesGameID(Environment("GAME_ID"), Environment("GAME_SECRET"), "");
    AdManager::sharedManager().loadAppOpenAd();
    PlayerAccount::Instance().SignIn(false, false, {});  // if he has chosen his folder
    // Gives the answers to the setup time to arrive, so that they stand above the empty line and
    // not among those of the first command.
    Pass(1);
    Say("");

    // The first argument is the program's own name and is skipped. The shell has already dealt
    // with quotes, so the words go on as they are.
    if (count > 1) Run(Words(arguments + 1, arguments + count));
    // With arguments the count is above 1 and the loop is passed over; without them it reads until
    // the input ends.
    for (std::string line; count == 1 && std::getline(std::cin, line);) {
        std::istringstream stream(line);
        Words words;
        // Text in double quotes counts as one word, spaces included. A word that starts otherwise
        // ends at the next space and keeps its quotes, so JSON without spaces can be typed as it
        // is.
        for (std::string word; stream >> std::quoted(word);) words.push_back(word);
        Run(words);
    }
    // The end is announced while the services still run, so they can react to it before End stops
    // them.
    Tell(Moment::WillTerminate);
    End();
}
