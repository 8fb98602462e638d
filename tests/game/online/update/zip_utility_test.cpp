#include "game/online/update/zip_utility.h"
#include "engine/system/files.h"
#include "game/online/update/threading.h"
#include "tests/test_world.h"

#include <zip.h>

#include <filesystem>
#include <sstream>

namespace fs = std::filesystem;

namespace {
struct Notes : UnzipCallback, ZipCallback {
    explicit Notes(std::string leftOut = "") : leftOut(std::move(leftOut)) {}
    const std::string leftOut;
    std::string heard;
    bool OnPreUnzip(const ZipEntry& entry) override { return entry.name != leftOut; }
    void OnPostUnzip(const ZipEntry& entry) override { heard += entry.name + ' '; }
    bool OnPreZip(const ZipEntry& entry) override { return entry.name != leftOut; }
    void OnPostZip(const ZipEntry& entry) override { heard += entry.name + ' '; }
    void OnFinished(bool result) override { heard += result ? "done " : "failed "; }
};

class ZipUtilityTest : public testing::Test {
protected:
    // An archive whose entries have any names, and their own names as content.
    std::string Pack(const std::vector<std::string>& names) {
        fs::create_directories(folder);
        fs::remove(folder + "made.zip");
        zip_t* archive = zip_open((folder + "made.zip").c_str(), ZIP_CREATE, nullptr);
        for (const std::string& each : names)
            zip_file_add(archive, each.c_str(), zip_source_buffer(archive, each.data(), each.size(), 0), 0);
        zip_close(archive);
        return *ReadFile(folder + "made.zip");
    }
    std::string Unpack(const std::string& archive, const std::string& password = "") {
        Notes notes(leftOut);
        const bool result = ZipUtility::UnzipFile(std::span<const char>(archive), out, password, &notes);
        EXPECT_EQ(notes.heard.ends_with("done "), result);
        return notes.heard;
    }
    std::string Read(const std::string& name) { return ReadFile(folder + name).value_or("nothing"); }

    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/zip/", out = folder + "out";
    std::string leftOut;
};
}

TEST_F(ZipUtilityTest, PacksFoldersAndUnpacksThemAgain) {
    for (const char* each : {"d/f.txt", "d/s/g.txt", "h.txt"}) WriteFile(folder + each, each);
    for (const std::string password : {"", "secret"}) {
        Notes notes;
        const std::string file = folder + "all.zip";
        EXPECT_TRUE(ZipUtility::Zip({folder + "d", folder + "h.txt"}, file, password, &notes));
        EXPECT_EQ(notes.heard, "d/f.txt d/s/g.txt d/s/ d/ h.txt done ");
        WriteFile(out + "/h.txt", "an old one");
        EXPECT_EQ(Unpack(*ReadFile(file), password), "d/f.txt d/s/g.txt h.txt done ");
        EXPECT_EQ(Read("out/d/f.txt") + Read("out/d/s/g.txt") + Read("out/h.txt"), "d/f.txtd/s/g.txth.txt");
        std::istringstream stream(*ReadFile(file));
        EXPECT_TRUE(ZipUtility::UnzipFile(&stream, folder + "again", password));
        EXPECT_TRUE(ZipUtility::UnzipFile(fs::path(file), folder + "again", password));
        if (password.empty()) continue;
        EXPECT_EQ(Unpack(*ReadFile(file), "wrong"), "failed ");
        EXPECT_EQ(world.Log(), "unpacking: Wrong password provided\n");
    }
    Notes notes("d/s/");
    EXPECT_FALSE(
        ZipUtility::Zip({folder + "d", folder + "nothing", folder + "h.txt"}, folder + "part.zip", "", &notes));
    EXPECT_EQ(notes.heard, "d/f.txt d/ failed ");
    leftOut = "d/f.txt";
    EXPECT_EQ(Unpack(*ReadFile(folder + "part.zip")), "done ");
    EXPECT_EQ(Unpack(""), "failed ");
}

TEST_F(ZipUtilityTest, NothingLeadsOutOfTheFolder) {
    fs::create_directories(out + "/real");
    fs::create_directory_symlink(folder, out + "/link");
    WriteFile(folder + "mine.txt", "mine");
    fs::create_symlink(folder + "mine.txt", out + "/file");
    const struct {
        const char* name;
        const char* log;  // empty: it is unpacked
    } cases[] = {
        {"../mine.txt", "unpacking: ../mine.txt leads out of the folder\n"},
        {"real/../../mine.txt", "unpacking: real/../../mine.txt leads out of the folder\n"},
        {"/tmp/lumbrook_escape", "unpacking: /tmp/lumbrook_escape leads out of the folder\n"},
        {"../made/", "unpacking: ../made/ leads out of the folder\n"},
        {"link/mine.txt", "unpacking: link/mine.txt leads through a link\n"},
        {"file", ""},  // takes the place of the link
        {"real/../inside", ""},
    };
    for (const auto& each : cases) {
        const std::string heard = Unpack(Pack({"first", each.name, "last"}));
        EXPECT_EQ(world.Log(), each.log);
        EXPECT_EQ(heard, *each.log ? "first failed " : fmt::format("first {} last done ", each.name));
        EXPECT_EQ(Read("mine.txt"), "mine") << each.name;
    }
    EXPECT_EQ(Read("out/inside"), "real/../inside");
    EXPECT_FALSE(fs::exists("/tmp/lumbrook_escape") || fs::exists(folder + "made"));
}

TEST_F(ZipUtilityTest, AnArchiveHasBounds) {
    const std::string zeros(ZipUtility::largest / 2, '\0');
    WriteFile(folder + "half", zeros);
    ASSERT_TRUE(ZipUtility::Zip({folder + "half"}, folder + "one.zip", ""));
    EXPECT_EQ(Unpack(*ReadFile(folder + "one.zip")), "half done ");
    fs::copy_file(folder + "half", folder + "other");
    ASSERT_TRUE(ZipUtility::Zip({folder + "half", folder + "other"}, folder + "both.zip", ""));
    EXPECT_EQ(Unpack(*ReadFile(folder + "both.zip")), "half failed ");
    EXPECT_EQ(world.Log(), "unpacking: the archive is too large\n");
    EXPECT_EQ(Unpack(Pack({"a"}), "secret"), "failed ");
    EXPECT_EQ(world.Log(), "unpacking: a is not encrypted\n");
}

// Whoever doesn't want to wait, or ends the game, needn't.
TEST_F(ZipUtilityTest, EndsAtOnce) {
    struct Impatient : UnzipCallback {
        int asked = 0;
        std::string heard;
        bool GoesOn() override { return ++asked < 5; }
        void OnPostUnzip(const ZipEntry& entry) override { heard += entry.name; }
        void OnFinished(bool result) override { heard += result ? " done" : " failed"; }
    } impatient;
    WriteFile(folder + "long", std::string(1 << 20, 'x'));
    ASSERT_TRUE(ZipUtility::Zip({folder + "long"}, folder + "long.zip", ""));
    EXPECT_FALSE(ZipUtility::UnzipFile(fs::path(folder + "long.zip"), out, "", &impatient));
    EXPECT_EQ(impatient.heard, " failed");
    EXPECT_LT(fs::file_size(out + "/long"), 10'000u);
}

TEST_F(ZipUtilityTest, WorksBesideTheGame) {
    const std::string archive = Pack({"a"});
    for (const bool threads : {false, true}) {
        Service<Threading>().threads = threads;
        const auto main = std::this_thread::get_id();
        std::string heard;
        const auto hear = [&](bool result) {
            EXPECT_EQ(std::this_thread::get_id(), main);
            heard += result ? "done " : "failed ";
        };
        Threading::RunInBackground(archive, out, hear, "");
        Threading::RunInBackgroundFromFile(folder + "made.zip", out, hear, "");
        EXPECT_EQ(heard, "");
        for (int tries = 0; tries < 1000 && heard.size() < 10; ++tries) {
            world.Run(0.02s);
            std::this_thread::sleep_for(1ms);
        }
        EXPECT_EQ(heard, "done done ");
    }
    Service<Threading>().threads = false;
    std::string heard;
    Threading::RunInBackground(
        "no archive", out, [&](bool result) { heard += result ? "done " : "failed "; }, "");
    world.Run(0.1s);
    EXPECT_EQ(heard, "failed ");
    EXPECT_EQ(world.Log(), "unpacking: Not a zip archive\n");
}
