/*
 * Tests the parts of the engine that touch the system: input, user folders, preferences, files,
 * assets, locale and web requests. Most cases write below the persistent path of a TestWorld and
 * read back what arrived. The web cases share a fixture that runs an HTTP server on its own
 * thread, while the test thread runs frames until the callback has stored an answer. A getaddrinfo
 * defined here hides the system's to make one host name hang.
 */
#include "engine/base/assets.h"
#include "engine/base/user_folders.h"
#include "engine/system/files.h"
#include "engine/system/input.h"
#include "engine/system/preferences.h"
#include "engine/system/web_request.h"
#include "tests/test_world.h"

#include <dlfcn.h>
#include <httplib.h>
#include <pwd.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

TEST(Input, KeepsWhatHappensWithinOneFrame) {
    TestWorld world;
    Input& input = Service<Input>();
    input.Touch({10, 20}, true);
    input.Touch({10, 20}, false);  // a quick tap
    input.Key("Escape", true);
    input.Key("Escape", false);
    // No frame has run since the press, so both edges must still be visible although the finger
    // and the key are up again.
    EXPECT_TRUE(input.touchBegan && input.touchEnded && !input.touching);
    EXPECT_TRUE(Input::WentDown("Escape") && !Input::IsDown("Escape"));
    input.Key("A", true);
    world.Run(0.02s);
    // A is already down, so this second press must not count as a new one: WentDown stays false
    // and IsDown stays true.
    input.Key("A", true);  // the keyboard repeats it
    EXPECT_FALSE(input.touchBegan || input.touchEnded || Input::WentDown("Escape") || Input::WentDown("A"));
    EXPECT_TRUE(Input::IsDown("A"));
}

TEST(UserFolders, AreTheSameWhereverTheGameIsStarted) {
    // Both are copied into strings at once: getpwuid returns storage that a later call may
    // overwrite, and HOME has to be put back at the end for the tests that follow in this process.
    const std::string home = HomeFolder(), known = getpwuid(getuid())->pw_dir;
    for (const char* none : {"", "here", "./here"}) {
        setenv("HOME", none, true);
        EXPECT_EQ(HomeFolder(), known);
        setenv("XDG_DATA_HOME", none, true);
        EXPECT_EQ(UserFolder("XDG_DATA_HOME", "/data"), "/data");
    }
    unsetenv("HOME");
    EXPECT_EQ(HomeFolder(), known);
    setenv("HOME", home.c_str(), true);
    setenv("XDG_DATA_HOME", "/there", true);
    EXPECT_EQ(UserFolder("XDG_DATA_HOME", "/data"), "/there");
    unsetenv("XDG_DATA_HOME");
}

TEST(Preferences, OutliveTheProgram) {
    TestWorld world;
    Preferences::Set("volume", 0.3f);
    Preferences::Set("name", "\"Tom\"\n");
    Preferences::Set("gone", 1);
    Preferences::Remove("gone");

    const std::string file = Application::PersistentPath() + "/preferences.json";
    // Forgets everything in memory, as a new start of the program would. Nothing is saved
    // explicitly before this, so Set and Remove must have brought the file up to date themselves.
    Service<Preferences>() = {};
    EXPECT_FALSE(Preferences::Has("volume"));
    Service<Preferences>().SetUp(file);
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.3f);
    EXPECT_EQ(Preferences::GetText("name"), "\"Tom\"\n");
    EXPECT_EQ(Preferences::GetInt("gone", 7), 7);
    // The text is there but is no number, so the fallback 7 comes back and one line is logged. The
    // missing key above gives its fallback without a line.
    EXPECT_EQ(Preferences::GetInt("name", 7), 7);
    EXPECT_EQ(world.Log(), "preferences: expected a whole number\n");

    WriteFile(file, "{broken");
    Service<Preferences>() = {};
    Service<Preferences>().SetUp(file);
    EXPECT_NE(world.Log(), "");
    Preferences::Set("volume", 0.4f);
    // Nothing of the broken file survives, and the number is kept as its short text 0.4, not as
    // the longer decimal expansion of the float.
    EXPECT_EQ(ReadFile(file), "{\n\"volume\": \"0.4\"\n}\n");
}

TEST(Files, AreWrittenWholeOrNotAtAll) {
    TestWorld world;
    const std::string file = Application::PersistentPath() + "/deep/down/file";
    EXPECT_EQ(ReadFile(file), std::nullopt);
    // The length is given because a string made from the bare literal would end at the zero byte
    // and hold just the a.
    WriteFile(file, std::string("a\0b", 3));
    EXPECT_EQ(ReadFile(file), std::string("a\0b", 3));
    // WriteFile goes by way of this name, so a folder there makes it fail before the old contents
    // are touched.
    std::filesystem::create_directory(file + ".new");  // in the way
    EXPECT_THROW(WriteFile(file, "other"), std::exception);
    EXPECT_EQ(ReadFile(file), std::string("a\0b", 3));
}

TEST(Assets, AreSharedUntilSomethingChanges) {
    TestWorld world;
    const std::string folder = Application::PersistentPath(), file = folder + "/sword.json";
    WriteFile(file, "1");
    // Each of the four stands for one moment: other loads before the change, one has its own
    // override, later loads after the change, and last loads when the file is gone.
    Assets one(folder, AllTypes()), other(folder, AllTypes()), later(folder, AllTypes()), last(folder, AllTypes());
    EXPECT_EQ(&one.Load("sword.json"), &other.Load("sword.json"));
    one.Add("sword.json", "2");
    WriteFile(file, "3");
    // Old and new contents are both one byte long, and two quick writes may get the same time
    // stamp. Moving the time ahead makes the change certain to be seen.
    std::filesystem::last_write_time(file, std::filesystem::file_time_type::clock::now() + 1s);
    EXPECT_EQ(one.Load("sword.json").As<int>(), 2);
    EXPECT_EQ(other.Load("sword.json").As<int>(), 1);
    EXPECT_EQ(later.Load("sword.json").As<int>(), 3);
    std::filesystem::remove(file);
    EXPECT_THROW(last.Load("sword.json"), std::exception);
}

TEST(Application, KnowsItsPlace) {
    TestWorld world;
    EXPECT_EQ(Application::Language() + Application::Country(), "EnglishUS");
    EXPECT_EQ(Application::DeviceId().size(), 32u);
    EXPECT_GT(Application::MemoryMegabytes(), 0);
    Application::OpenUrl("file:///etc/passwd");
    EXPECT_EQ(world.Log(), "no web address: file:///etc/passwd\n");

    for (const auto& [locale, place] :
         {std::pair("de_at.UTF-8", "GermanAT"), {"zh_TW", "ChineseTraditionalTW"}, {"POSIX", "English"}}) {
        // While these inner services live, the static calls of Application answer from them and
        // not from the world's. They go at the end of each round.
        Services services;
        services.Add<Application>(Application::Settings{.dataFolder = "/dev/shm", .locale = locale});
        EXPECT_EQ(Application::Language() + Application::Country(), place);
    }
}

// Everybody who looks for an address comes by here. The name server of "silent.example" takes its time.
static std::atomic<bool> isSearching = false;
extern "C" int getaddrinfo(const char* name, const char* port, const addrinfo* wanted, addrinfo** found) {
    // The name may be null by the rules of getaddrinfo, and a string_view must not be made from
    // null.
    if (name && std::string_view(name) == "silent.example") {
        // Set before the sleep, so that a test can act while the lookup is still stuck.
        isSearching = true;
        std::this_thread::sleep_for(5s);
        return EAI_AGAIN;
    }
    static const auto search = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return search(name, port, wanted, found);
}

namespace {
// Talks to a server on this machine.
class WebRequestTest : public testing::Test {
protected:
    WebRequestTest() {
        Service<WebRequests>().standIn = {};
        server.Post("/echo", [](const httplib::Request& request, httplib::Response& response) {
            response.set_header("X-Mood", request.get_header_value("Mood"));
            response.status = 201;
            response.body = request.body;
        });
        server.Get("/old", [](const auto&, httplib::Response& response) { response.set_redirect("/new"); });
        // A client that did follow this would reach the same server and get status 200, so status
        // 0 shows that it refused.
        server.Get("/away", [this](const auto&, httplib::Response& response) {
            response.set_redirect(fmt::format("http://0.0.0.0:{}/new", port));  // this one, by another name
        });
        for (const int status : {301, 302, 307, 308})
            server.Post("/" + std::to_string(status),
                        [status](const auto&, httplib::Response& response) { response.set_redirect("/echo", status); });
        server.Get("/new", [](const auto&, httplib::Response& response) { response.body = "moved"; });
        server.Get("/long", [](const auto&, httplib::Response& response) {
            response.body = std::string(WebAnswer::longestBody + 1, 'x');
        });
        server.Get("/slow", [this](const auto&, httplib::Response& response) {
            // Promises 100 bytes and sends 50 in the first call. The second call starts at 50 and
            // blocks until the fixture ends, then returns false to break off the answer.
            response.set_content_provider(100, "text/plain", [this](std::size_t at, std::size_t, auto& sink) {
                if (at == 0) sink.write(std::string(50, '.').data(), 50);
                else
                    while (!over) std::this_thread::sleep_for(1ms);
                return !over;
            });
        });
        // One request for each connection, so no server thread stays behind waiting for another on
        // an idle one.
        server.set_keep_alive_max_count(1);
        // Bound before the thread starts, so Url() knows the port as soon as the constructor is
        // done.
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
    }
    ~WebRequestTest() override {
        // Must come first: the /slow handler leaves its loop only when this is set, and join would
        // wait for it for ever.
        over = true;
        server.stop();
        thread.join();
    }

    std::string Url(const std::string& path) const { return fmt::format("http://127.0.0.1:{}{}", port, path); }
    int Send(WebRequest request, Ref<Object> owner = {}) {
        return WebRequests::Send(owner, std::move(request), [this](const WebAnswer& each) { answer = each; });
    }
    template <class Condition>
    bool Within(std::chrono::seconds limit, const Condition& holds) {  // runs frames until it does
        // The limit is in real time, since the network does not follow the game's clock. Each
        // round moves the game by 0.02 s but sleeps for just 1 ms.
        for (const auto end = std::chrono::steady_clock::now() + limit; std::chrono::steady_clock::now() < end;) {
            world.Run(0.02s);
            if (holds()) return true;
            std::this_thread::sleep_for(1ms);
        }
        return false;
    }
    bool Answered() {
        return Within(10s, [this] { return answer.has_value(); });
    }

    TestWorld world;
    httplib::Server server;
    std::atomic<bool> over = false;
    std::thread thread;
    int port;
    std::optional<WebAnswer> answer;
};
}

TEST_F(WebRequestTest, BringsTheAnswer) {
    const std::string bytes("a=1&\0b", 6);
    // The server knows /echo for POST only, so a client that turned into GET after a 301 or 302
    // would get a 404. The body holds a zero byte, which must not cut it short.
    for (const char* path : {"/echo", "/301", "/302", "/307", "/308"}) {
        answer.reset();
        Send({.url = Url(path), .method = "POST", .body = bytes, .headers = {{"Mood", "good"}}});
        ASSERT_TRUE(Answered());
        EXPECT_TRUE(answer->IsOk());
        EXPECT_EQ(answer->status, 201);
        EXPECT_EQ(answer->body, bytes) << path;
        EXPECT_EQ(answer->Header("x-mood"), "good");
    }
}

TEST_F(WebRequestTest, TellsWhatWentWrong) {
    // A 404 still counts as reached: it has a status and no error text. When no answer came, the
    // status is 0 and the error says why.
    const struct {
        std::string url;
        long status;
        bool reached;
    } cases[] = {
        {Url("/old"), 200, true},         {Url("/missing"), 404, true},
        {Url("/away"), 0, false},  // nothing goes to another machine in plain text
        {Url("/slow"), 0, false},  // takes longer than a second
        {"http://127.0.0.1:1", 0, false}, {"file:///etc/passwd", 0, false},
    };
    for (const auto& each : cases) {
        answer.reset();
        Send({.url = each.url, .timeoutSeconds = 1});
        ASSERT_TRUE(Answered()) << each.url;
        EXPECT_EQ(answer->status, each.status) << each.url;
        EXPECT_EQ(answer->error.empty(), each.reached) << answer->error;
    }
}

TEST_F(WebRequestTest, NoAnswerFillsTheDisk) {
    const std::string file = Application::PersistentPath() + "/new/package";
    // The order matters: the fourth case saves to package/below and so makes a folder called
    // package, which the fifth then cannot replace with a file.
    const struct {
        const char* path;
        std::string file;
        const char* error;
        bool isThere;
    } cases[] = {
        {"/long", "", "the answer is too long", false},
        {"/long", file, "the answer is too long", false},
        {"/missing", file, "", false},
        {"/new", file + "/below", "", true},
        {"/new", file, "cannot be written", true},  // there is a folder of that name now
    };
    for (const auto& each : cases) {
        answer.reset();
        Send({.url = Url(each.path), .file = each.file});
        ASSERT_TRUE(Answered());
        EXPECT_NE(answer->error.find(each.error), std::string::npos) << answer->error;
        EXPECT_LT(answer->body.size(), WebAnswer::longestBody + 1);
        EXPECT_EQ(std::filesystem::exists(each.file), each.isThere) << each.path;
    }
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file), {}), 1) << "nothing is left of the others";
}

TEST_F(WebRequestTest, NobodyWaitsForADeadNameServer) {
    Send({.url = "https://silent.example"});
    ASSERT_TRUE(Within(10s, [] { return isSearching.load(); }));
    const auto start = std::chrono::steady_clock::now();
    // The lookup sleeps for 5 s, so a restart that waited for it could not keep within the 3 s
    // allowed.
    world.Restart();
    EXPECT_LT(std::chrono::steady_clock::now() - start, 3s);
}

TEST_F(WebRequestTest, ShowsProgressAndEnds) {
    const int slow = Send({.url = Url("/slow")});
    EXPECT_TRUE(Within(10s, [&] { return WebRequests::ReceivedBytes(slow) == 50; }));
    EXPECT_EQ(WebRequests::ExpectedBytes(slow), 100);
    EXPECT_EQ(WebRequests::Progress(slow), 0.5f);
    WebRequests::Abort(slow);

    Component& owner = world.Add<Button>();
    Send({.url = Url("/new")}, owner);
    // The owner goes before a frame has run, and its request must go with it without calling back.
    owner.gameObject.DestroyNow();
    Send({.url = Url("/new")});
    Send({.url = Url("/slow")});  // still runs when the game ends
    ASSERT_TRUE(Answered());
    EXPECT_EQ(answer->body, "moved");
    answer.reset();
    EXPECT_FALSE(Within(1s, [&] { return answer.has_value(); }));
}
