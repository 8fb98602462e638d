#pragma once

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Whatever stands here can be called from outside; all else stays hidden in the library.
#define BRINDLEKIT __attribute__((visibility("default")))

// The publisher's services for any game: ads, events, notices, sign-in, scores, saved games, pages. It knows neither
// this game nor its engine.
//
//     Brindlekit::Start({.folder = "...", .settings = "framework/settings.json", .viewController = views});
//     AdManager::sharedManager().delegate = listener;  // hears what became of each call
//     Brindlekit::Frame(seconds);                      // in every frame, whatever else stands still
//     Brindlekit::End();
//
// Timers and answers, and the delegates that hear of them, run within Frame. So nobody waits and nobody needs a lock.
namespace Brindlekit {

using Json = nlohmann::ordered_json;      // framework/json.h has all of it, which is slow to compile
using Text = std::optional<std::string>;  // where a missing one is something else than an empty one

struct Error;  // there, too

// A bool, and nothing that merely could become one: a literal address would.
struct Flag {
    template <std::same_as<bool> Bool>
    Flag(Bool on) : on(on) {}
    operator bool() const { return on; }
    bool on;
};

struct Rectangle {
    double x = 0, y = 0, width = 0, height = 0;  // in points
};

// A full-screen ad that is loaded and shall be seen now.
struct FullScreenAd {
    enum class Kind { Interstitial, RewardedVideo, RewardedInterstitial, AppOpen };
    Kind kind = Kind::Interstitial;
    std::string unitId = {};
    // One of `appeared` and `failed`; then perhaps `earned`, when it was watched to its end; then `closed`.
    std::function<void()> appeared = {}, earned = {}, closed = {};
    std::function<void(const std::string& reason)> failed = {};
};

struct Question {
    std::string title = {}, text = {}, no = {}, yes = {};
};

// The player's best scores of one board; empty where there is none.
struct Board {
    std::string leaderboardId = {};
    std::optional<std::int64_t> today = {}, thisWeek = {}, ever = {};
};

// Where the player's folder is, or could be.
struct Place {
    enum class Kind { Home, Folder, Disk };  // in his home folder, in a folder there, or on a disk that comes and goes
    Kind kind = Kind::Home;
    std::string path = {}, in = {};  // and the name of the folder or disk in which it lies
    bool isThere = false;            // already
    std::string owner = {};          // then: his name
};

struct ShareContent {                                             // what the player gives away, as far as it is there
    std::string text = {}, address = {}, image = {}, video = {};  // the last two are files
};
enum class ShareResult { Completed, Failed, Cancelled };

class WebViewVC;

// Draws whatever the library wants to be seen, and says what became of it. This one draws nothing: an ad fails, a
// question counts as no, and all else is closed at once. So it is, too, when the game's own makes a mistake.
class BRINDLEKIT ViewController {
public:
    virtual ~ViewController() = default;

    virtual bool CanPresentAds() const { return false; }
    virtual void PresentAd(const FullScreenAd& ad) { ad.failed("there is nobody who shows it"); }
    virtual bool IsCovered() const { return false; }  // by a film, say: all that follows here waits for its end
    virtual void ShowBanner(const std::string&, const Rectangle&, std::function<void()> /*tapped*/) {}
    virtual void HideBanner() {}                          // a new banner replaces the old one without this
    virtual void ShowPage(std::shared_ptr<WebViewVC>) {}  // until the page says that it is closed
    virtual void Ask(const Question&, std::function<void(bool yes)> answered) { answered(false); }
    virtual void ShowBoards(const std::vector<Board>&, int /*time, as in GameCenterManager*/,
                            std::function<void()> closed) {
        closed();
    }
    virtual void ShowAchievements(const std::vector<std::string>& /*achieved*/, std::function<void()> closed) {
        closed();
    }
    virtual void ChoosePlace(const std::vector<Place>&, bool /*isLastMissing: the disk that had it*/,
                             std::function<void(const Text& path)> answered) {  // none: nowhere
        answered({});
    }
    virtual bool CanShare() const { return false; }
    virtual void Share(const ShareContent&, std::function<void(ShareResult)> done) { done(ShareResult::Failed); }
    virtual void OpenAddress(const std::string&) {}  // with whatever program the system has for it
};

// A call to a web server and its answer, for those who stand in for the network.
struct WebCall {
    std::string address = {}, method = "GET", body = {};
    std::vector<std::pair<std::string, std::string>> headers = {};
    double timeout = 0;     // seconds; 0: none
    std::string file = {};  // where the body of the answer goes; empty: into the answer
};
struct WebReply {
    int status = 0;  // 0: none came
    std::string body = {}, contentType = "application/json";
};

struct CommandResult {
    int code = -1;            // -1: it could not be started
    std::string output = {};  // that of its mistakes, too
};

struct Options {
    std::string folder = ".";   // for the library's own files
    std::string home = {};      // the player's own; empty: HOME
    std::string settings = {};  // a file; one beside it whose name ends in .local.json lies over it

    // The program.
    std::string name = "Game", identifier = "game", version = "1.0.0", build = "1", language = "en", country = {};
    double width = 360, height = 640, scale = 2;  // of its window: points, and pixels per point

    std::function<double()> clock = {};                    // seconds since 1970; none: the machine's
    std::function<void(const std::string&)> log = {};      // one line; none: nobody reads them
    std::function<bool()> mayTrack = {};                   // has the player said yes? None: no
    std::function<WebReply(const WebCall&)> network = {};  // instead of the real one
    std::function<CommandResult(const std::vector<std::string>& words)> command = {};  // instead of running a program
    std::shared_ptr<ViewController> viewController = {};

    bool mayConnect = true;  // false: no address counts yet; see LetConnect
    bool goesOn = false;     // the program has begun anew by itself, so the publisher knows of this start
    bool threads = true;     // false: files are read and written within Frame, so that a test sees each step
};

BRINDLEKIT void Start(Options options);
BRINDLEKIT void Frame(double seconds);  // since the last one
BRINDLEKIT void End();                  // of all managers, too; waits two seconds for a slow disk at most
BRINDLEKIT bool IsRunning();

// As soon as the player has agreed. What the publisher hears of each start has waited for it.
BRINDLEKIT void LetConnect(bool on);
BRINDLEKIT bool HasAddresses();  // do the settings name any server at all?

// What the program goes through. The last report goes out on WillTerminate, which waits for it: five seconds at most.
enum class Moment { BecameActive, EnteredBackground, WillTerminate, MemoryWarning, Resized };
BRINDLEKIT void Resize(double width, double height, double scale);  // tells Resized, unless it is so already
BRINDLEKIT void Tell(Moment moment);

}
