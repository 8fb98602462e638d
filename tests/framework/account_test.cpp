#include "framework/core/files.h"
#include "framework/platform/player_folder.h"
#include "framework/player_account.h"
#include "tests/framework/library.h"

#include <fstream>

namespace fs = std::filesystem;

namespace {
class Account : public testing::Test {
protected:
    bool SignIn(bool hasPressed) {
        std::optional<bool> answer;
        The().SignIn(false, hasPressed, [&](bool success) { answer = success; });
        library.Run(0.3);
        return answer.value();
    }
    static PlayerAccount& The() { return PlayerAccount::Instance(); }
    bool Unlock(const std::string& achievement) {
        bool isTaken = false;
        The().Unlock(achievement, [&](bool success) { isTaken = success; });
        library.Run(0.1);
        return isTaken;
    }
    std::string Load() {
        The().LoadCloud();
        library.Run(0.1);
        return The().GetText("save");
    }
    void Save(const std::string& text) {
        The().SetText("save", text);
        The().SaveCloud();
        library.Run(0.1);
    }
    void SetUp() override { The().Initialise(true, false, false); }

    Library library{{.name = "Lumbrook"}};
    const std::string disk = library.folder + "/media/My disk";
};
}

TEST_F(Account, LiesWhereThePlayerWantsIt) {
    EXPECT_FALSE(SignIn(false));  // and he isn't asked
    EXPECT_TRUE(library.places.empty());
    library.TakeLog();

    // Folders that exist come first.
    for (const char* each : {"/Cloud", "/Drawings", "/.hidden", "/Cloud/Lumbrook"})
        fs::create_directory(library.folder + each);
    WriteWhole(library.folder + "/Drawings/Lumbrook/player.json", R"({"id": "7", "name": "Ada"})");
    EXPECT_TRUE(SignIn(true));
    std::string names;
    for (const Place& each : library.places) names += each.in + (each.isThere ? "! " : " ");
    EXPECT_TRUE(names.starts_with("Drawings! ")) << names;
    EXPECT_NE(names.find("Cloud "), names.npos);
    EXPECT_EQ(names.find("hidden"), names.npos);
    EXPECT_EQ(The().PlayerId(), "7");
    EXPECT_EQ(The().PlayerName(), "Ada");

    library.places.clear();
    library.Restart();
    EXPECT_TRUE(SignIn(false));  // the place is remembered
    The().SignOut();
    EXPECT_FALSE(SignIn(false));
    EXPECT_TRUE(SignIn(true));
    The().SignIn(false, false, {});
    The().SignOut();  // before that has ended
    library.Run(0.3);
    EXPECT_FALSE(The().IsSignedIn());
    library.TakeLog();
}

TEST_F(Account, IsGoneWithItsDisk) {
    fs::create_directories(disk);
    WriteWhole(disk + "/Lumbrook/player.json", R"({"id": "7", "name": "Ada"})");
    TheKit().defaults.Set("PlayerFolder", disk + "/Lumbrook");
    EXPECT_TRUE(SignIn(false));
    EXPECT_TRUE(Unlock("first"));

    fs::rename(disk, library.folder + "/drawer");
    EXPECT_FALSE(Unlock("second"));
    EXPECT_FALSE(The().IsSignedIn());
    EXPECT_FALSE(SignIn(false));
    EXPECT_FALSE(fs::exists(disk)) << "something was written where it is usually mounted";
    library.saysYes = false;
    EXPECT_FALSE(SignIn(true));  // he may choose another place, and doesn't
    library.TakeLog();

    fs::rename(library.folder + "/drawer", disk);
    EXPECT_TRUE(SignIn(false));
    The().ShowAchievements();
    library.Run(0.1);
    EXPECT_EQ(library.achieved, std::vector<std::string>{"first"});
}

TEST_F(Account, ComesBackWithItsDisk) {
    const std::string stick = library.folder + "/Stick", drawer = library.folder + "/.drawer";
    int returns = 0;
    fs::create_directories(stick);
    WriteWhole(stick + "/Lumbrook/player.json", R"({"id": "7", "name": "Ada"})");
    TheKit().defaults.Set("PlayerFolder", stick + "/Lumbrook");
    EXPECT_TRUE(SignIn(false));
    The().onReturned = [&] { ++returns; };

    fs::rename(stick, drawer);  // for one copy
    Save("30|mine");
    EXPECT_FALSE(The().IsSignedIn());
    library.Run(20);
    fs::rename(drawer, stick);
    library.Run(6);
    EXPECT_TRUE(The().IsSignedIn());

    library.Restart();  // and it comes late
    The().Initialise(true, false, false);
    The().onReturned = [&] { ++returns; };
    fs::rename(stick, drawer);
    EXPECT_FALSE(SignIn(false));
    WriteWhole(stick + "/Lumbrook/player.json", R"({"id": "8", "name": "Bob"})");  // his has the same name
    library.Run(6);
    EXPECT_FALSE(SignIn(false));
    EXPECT_TRUE(SignIn(true)) << "he was asked, and chose it";
    EXPECT_EQ(library.places.at(0).owner, "Bob");
    EXPECT_EQ(returns, 1);

    fs::remove_all(stick);  // while he plays, the first stick takes its place again
    fs::rename(drawer, stick);
    Save("30|Bob's");
    EXPECT_FALSE(The().IsSignedIn());
    EXPECT_FALSE(fs::exists(stick + "/Lumbrook/computers"));

    // Two computers had made one folder before they saw each other's.
    WriteWhole(stick + "/Lumbrook/player (conflicted copy).json", R"({"id": "8", "name": "Ada"})");
    library.Run(6);
    EXPECT_TRUE(The().IsSignedIn());
    library.TakeLog();
}

TEST_F(Account, ReadsNothingThatIsNoneOfItsFiles) {
    ASSERT_TRUE(SignIn(true));
    const PlayerFolder other(library.folder + "/Lumbrook", "other", "Laptop");
    other.Save("castle", "mine", 1);
    other.WriteText("save", "30|mine", 1);
    for (const char* each : {"games", "texts"}) {
        const fs::path folder = library.folder + "/Lumbrook/computers/other/" + each;
        const fs::path file = fs::directory_iterator(folder)->path();
        fs::copy(file, file.string() + ".sync-conflict-20270101-120000-ABCDEFG");
        fs::create_symlink("/dev/zero", folder / "endless");
        std::ofstream(folder / "large") << "{}\n";
        fs::resize_file(folder / "large", std::uintmax_t(1) << 33);
    }
    EXPECT_EQ(other.Games().size(), 1u);
    EXPECT_EQ(Load(), "30|mine");
    EXPECT_THROW(other.WriteText("save", "99|" + std::string(60'000'000, '1'), 2), std::exception)
        << "nobody could read it";

    const std::string owner = library.folder + "/Lumbrook/player.json";
    fs::remove(owner);
    fs::create_symlink("/dev/zero", owner);  // as on a share that fails for a moment
    EXPECT_THROW(other.Make("Bob"), std::exception) << "he has got her folder";
}

TEST_F(Account, KeepsTheLongestGameOfAllComputers) {
    ASSERT_TRUE(SignIn(true));
    const PlayerFolder other(library.folder + "/Lumbrook", "other", "Laptop");
    EXPECT_EQ(Load(), "");
    Save("30|mine");
    other.WriteText("save", "9|older", 1);
    EXPECT_EQ(Load(), "30|mine");
    other.WriteText("save", "100|longer", 2);
    Save("99|mine");
    EXPECT_EQ(Load(), "100|longer");
    Save("100|the same");
    Save("101|on");
    EXPECT_EQ(Load(), "101|on");

    for (const auto& file : fs::recursive_directory_iterator(library.folder + "/Lumbrook/computers"))
        if (file.is_regular_file() && ReadWhole(file.path())->ends_with("on"))
            fs::resize_file(file, file.file_size() - 1);
    EXPECT_EQ(Load(), "100|longer") << "a damaged one counts";
    The().isWhole = [](const std::string& text) { return text != "100|longer"; };
    EXPECT_EQ(Load(), "") << "so does one that the game can't use";
    Save("50|mine");
    EXPECT_EQ(Load(), "50|mine");
}

TEST_F(Account, AnswersWhoeverAsksMeanwhile) {
    int answers = 0;
    for (const bool hasPressed : {false, true, false})
        The().SignIn(false, hasPressed, [&](bool success) { answers += success ? 1 : 100; });
    library.Run(0.3);
    EXPECT_EQ(answers, 102);  // the first had ended before somebody pressed a button
    library.TakeLog();
}
