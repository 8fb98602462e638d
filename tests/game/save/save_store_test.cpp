#include "game/save/save_store.h"
#include "engine/system/files.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/gear/equip_spec.h"
#include "game/progress/shop/shop_chests.h"
#include "game/run/heroes_and_modes.h"
#include "game/save/kept_saves.h"
#include "game/save/save_archive.h"
#include "game/save/scramble.h"
#include "tests/game/save/full_disk.h"
#include "tests/test_world.h"

#include <filesystem>

namespace fs = std::filesystem;

namespace {
class SaveTest : public testing::Test {
protected:
    std::string Folder() { return Application::PersistentPath() + "/save/"; }
    std::string File(const std::string& key) { return Folder() + FileNameForKey(key); }

    TestWorld world;
    const std::string other = Application::PersistentPath() + "/other";  // save, without a game
};

struct Start {
    explicit Start(const std::string& folder, bool withoutMissing = false) {
        services.Add<SaveStore>(folder, withoutMissing);
    }
    Services services;
};

bool Asks(const std::string& folder) {
    try {
        const Start start(folder);
        return false;
    } catch (const SaveStore::Incomplete&) {
        return true;
    }
}
}

template <class T>
static void ExpectKept(const T& value, std::string_view bytes) {
    SaveStore::Save("key", value);
    EXPECT_EQ(SaveStore::ReadBytes("key").value_or(""), bytes);
    EXPECT_EQ(SaveStore::Load<T>("key"), value);
}

TEST_F(SaveTest, KeepsEveryKindOfValue) {
    using namespace std::string_view_literals;
    enum class Kind { Third = 3 };
    ExpectKept(true, "\1"sv);
    ExpectKept(false, "\0"sv);
    ExpectKept(258, "\2\1\0\0"sv);
    ExpectKept(std::int8_t{-2}, "\xfe\xff"sv);
    ExpectKept(std::int64_t{-1}, "\xff\xff\xff\xff\xff\xff\xff\xff"sv);
    ExpectKept(1.0f, "\0\0\x80\x3f"sv);
    ExpectKept(Kind::Third, "\3\0\0\0"sv);
    ExpectKept(std::string("Grüße"), "Grüße"sv);
    ExpectKept(EquipSpec{1, 2, 3}, R"({"type":1,"quality":2,"level":3})");
    ExpectKept(Array<std::int16_t>{1, 2}, "\1\0\2\0"sv);
    ExpectKept(std::vector<int>{}, R"({"items":[]})");
    ExpectKept(std::vector<float>{0.1f, -INFINITY}, R"({"items":[0.1,"-inf"]})");
    ExpectKept(std::vector<EquipSpec>{{1, 0, 0}}, R"({"items":[{"type":1,"quality":0,"level":0}]})");
    ExpectKept(std::set<std::string>{"a|b", "\""}, R"({"items":["\"","a|b"]})");

    OrderedMap<std::string, int> map;
    map["z"] = 1, map["a"] = 2;
    SaveStore::Save("key", map);
    EXPECT_EQ(SaveStore::ReadBytes("key"), R"({"keys":["z","a"],"values":[1,2]})");
    EXPECT_EQ((SaveStore::Load<OrderedMap<std::string, int>>("key").begin()->first), "z");

    SaveStore::WriteBytes("key", R"({"keys":["a","b","c"],"values":[1,2]})");
    EXPECT_FALSE((SaveStore::Load<OrderedMap<std::string, int>>("key").Find("c")));
    SaveStore::Save("key", std::string());
    EXPECT_FALSE(SaveStore::TryLoad<std::string>("key"));  // an empty text counts as none
}

// A type has changed since, or lost an enumerator.
TEST_F(SaveTest, ReadsWhatItCanOfOlderValues) {
    SaveStore::Save("number", -5);
    EXPECT_EQ(SaveStore::Load<std::int64_t>("number"), -5);
    SaveStore::Save("flag", true);
    EXPECT_EQ(SaveStore::Load<int>("flag"), 1);
    SaveStore::WriteBytes("counts", R"({"keys":[1,2,"x",4],"values":[10,5000000000,30,40]})");
    const auto counts = SaveStore::Load<OrderedMap<int, int>>("counts");
    EXPECT_EQ(counts.Count(), 2u);
    EXPECT_EQ(*counts.Find(1) + *counts.Find(4), 50);
    SaveStore::WriteBytes("modes", R"({"items":[2,77,1]})");
    EXPECT_EQ(SaveStore::Load<std::vector<GameMode>>("modes"), (std::vector{GameMode::Hard, GameMode::Endless}));
    SaveStore::Save("mode", 77);
    EXPECT_EQ(SaveStore::Load("mode", GameMode::Heroic), GameMode::Heroic);
    SaveStore::WriteBytes("gear", "[]");
    EXPECT_FALSE(SaveStore::TryLoad<EquipSpec>("gear"));
    EXPECT_EQ(world.Log(),
              "save counts: 1: the number is out of range\nsave counts: 2: expected a whole number\n"
              "save modes: 1: expected a GameMode: Adventure, Endless, Hard, Heroic\n"
              "save mode: expected a GameMode: Adventure, Endless, Hard, Heroic\nsave gear: expected a map\n");
}

// What may become of a file.
static void Remove(const std::string& file) { fs::remove(file); }
static void Cut(const std::string& file) { fs::resize_file(file, fs::file_size(file) - 4); }
static void Replace(const std::string& file) {  // by what can't be read
    fs::remove(file);
    fs::create_directory(file);
}
static std::function<void(const std::string& file)> Fill(const std::string& content) {
    return [=](const std::string& file) { WriteFile(file, content); };
}

// What becomes of a file or the index, and what the next start finds of the keys "a" (saved as 1) and "b" (as 2). What is
// listed but missing, the game asks about first, and only once.
TEST_F(SaveTest, AsksBeforeItGoesOnWithDamagedFiles) {
    const std::string index = ".index", a = FileNameForKey("a"), hugeLength = "\xff\xff\xff\x7f";
    const struct {
        const char* rule;
        std::vector<std::string> files;
        std::function<void(const std::string& file)> harm;
        int a;
        bool asks = false, isLogged = false;
    } cases[] = {
        {"nothing", {}, Remove, 1},
        {"no index: the other one", {index}, Remove, 1},
        {"an empty index: the other one", {index}, Fill(""), 1},
        {"no index at all: the files' names", {index, ".index_backup"}, Remove, 1},
        {"strange keys", {index}, Fill("||a|../x|/etc/passwd|b|c"), 1},
        {"a key without a file", {a}, Remove, 0, true},
        {"an empty file", {a}, Fill(""), 0, true},
        {"half a length", {a}, Fill("\4"), 0, true, true},
        {"too little", {a}, Fill(hugeLength), 0, true, true},
        {"a bad sector", {a}, Replace, 0, true, true},
        {"no checksum, as in older games", {a}, Cut, 1},
        {"less than nothing", {a}, Fill("\xff\xff\xff\xff"), 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.rule);
        fs::remove_all(other);
        {
            const Start first(other);
            SaveStore::Save("a", 1);
            SaveStore::Save("b", 2);
        }
        for (const std::string& file : each.files) {
            fs::remove(other + '/' + file + ".old");  // or it would help out
            each.harm(other + '/' + file);
        }
        for (const bool isAnswered : {false, true}) EXPECT_EQ(Asks(other), each.asks) << isAnswered;
        {
            const Start next(other, true);
            EXPECT_EQ(SaveStore::Load<int>("a"), each.a);
            EXPECT_EQ(SaveStore::Load<int>("b"), 2);
            EXPECT_FALSE(SaveStore::Has("../x"));
            SaveStore::FlushIndex();
        }
        EXPECT_FALSE(Asks(other));
        EXPECT_EQ(!world.Log().empty(), each.isLogged);
    }
}

// The older game finds no value, begins anew, and lists what it makes of the names.
TEST_F(SaveTest, OutlivesAnOlderGameInItsFolder) {
    std::set<std::string> keys, listed = {"coins", "some_gems"};
    {
        const Start start(other);
        SaveStore::Save("coins", 1000);
        for (int i = 0; i < 50; ++i) SaveStore::Save("Some_" + std::to_string(i), i);
        keys = SaveStore::GetKeys();
    }
    const std::string value = ReadFile(other + '/' + FileNameForKey("Some_0")).value();
    for (const std::string& key : listed) WriteFile(other + '/' + ArchivedNameForKey(key), value);
    for (const std::string& key : keys) listed.insert(KeyForArchivedName(FileNameForKey(key)));
    WriteFile(other + "/.index", fmt::format("{}", fmt::join(listed, "|")));
    const Start next(other);
    EXPECT_EQ(SaveStore::Load<int>("coins"), 1000);
    for (const std::string& key : keys) EXPECT_TRUE(SaveStore::Has(key));
}

// An older game was played longer there, or its save was copied over ours. Either way its game goes on, and ours is kept.
TEST_F(SaveTest, KeepsWhatAnOlderSaveReplaces) {
    for (const int ours : {50, 200}) {
        SCOPED_TRACE(ours);
        for (const char* each : {"", ".kept"}) fs::remove_all(other + each);
        {
            const Start start(other);
            for (int i = 0; i < ours; ++i) SaveStore::Save("our_value_" + std::to_string(i), i);
        }
        const std::string value = ReadFile(other + '/' + FileNameForKey("our_value_7")).value();
        std::set<std::string> theirs;
        for (int i = 0; i < 100; ++i) theirs.insert("THEIR_value_" + std::to_string(i));
        for (const std::string& key : theirs) WriteFile(other + '/' + ArchivedNameForKey(key), value);
        for (const char* list : {"/.index", "/.index_backup"})
            WriteFile(other + list, fmt::format("{}", fmt::join(theirs, "|")));
        for (const char* copy : {"/copy", "/save.old"}) fs::copy(other, other + copy);  // which he has made by hand
        fs::create_directory_symlink(other + "/copy", other + "/link");
        {
            std::optional<FullDisk> full(std::in_place, 1);
            const Start start(other);
            EXPECT_FALSE(SaveStore::Save(*theirs.begin(), 7));
            EXPECT_NE(world.Log(), "");
            full.reset();  // there is room
            SaveStore::FlushIndex();
        }
        for (int start = 0; start < 2; ++start) {
            const Start next(other);
            EXPECT_EQ(SaveStore::GetKeys(), theirs);
            SaveStore::FlushIndex();
        }
        EXPECT_FALSE(fs::exists(other + "/.due")) << "all has reached its place";
        for (const char* his : {"/copy", "/save.old", "/link"}) EXPECT_TRUE(fs::exists(other + his)) << his;
        const Start last(other);
        ASSERT_EQ(SaveStore::Kept().GetNames().size(), 1u);
        EXPECT_TRUE(SaveStore::BringBack(SaveStore::Kept().GetNames()[0]));
        SaveStore::LoadIndex();
        EXPECT_EQ(std::ssize(SaveStore::GetKeys()), ours);
        EXPECT_EQ(SaveStore::Load<int>("our_value_7"), 7);
        EXPECT_NE(world.Log(), "") << "the copy is no value";
    }
}

// Older games gave their folders names with colons.
TEST_F(SaveTest, RenamesKeptSavesOfOlderGames) {
    const std::string old = other + ".kept/2027-01-01 12:30:05/";
    SaveStore::Save("a", 7);
    world.Restart();
    const std::string value = ReadFile(File("a")).value();
    for (const char* key : {"some_coins", "SOME_GEMS"}) WriteFile(old + ArchivedNameForKey(key), value);
    WriteFile(old + ".index", "some_coins|SOME_GEMS");
    const Start start(other);
    EXPECT_EQ(SaveStore::Kept().GetNames(), std::vector<std::string>{"2027-01-01 12.30.05"});
    for (const fs::path& each : fs::recursive_directory_iterator(other + ".kept"))
        EXPECT_EQ(each.filename().string().find_first_of("<>?:\"|*\\"), std::string::npos) << each;
    EXPECT_TRUE(SaveStore::BringBack(SaveStore::Kept().GetNames()[0]));
    SaveStore::LoadIndex();
    EXPECT_EQ(SaveStore::GetKeys(), (std::set<std::string>{"SOME_GEMS", "some_coins"}));
    EXPECT_EQ(SaveStore::Load<int>("some_coins"), 7);
}

// The save lies in a folder that a program keeps alike on several computers.
TEST_F(SaveTest, KnowsConflictCopies) {
    SaveStore::Save("a", 1);
    SaveStore::Save("summer-2027", 2);
    world.Restart();
    world.Restart();
    const std::set<std::string> keys = SaveStore::GetKeys();
    for (const char* key : {"a", "summer-2027"})
        for (const char* ending : {" (Ada's conflicted copy 2027-01-01)", ".sync-conflict-20270101-120000-ABCDEFG.old"})
            fs::copy(File(key), File(key) + ending);
    world.Restart();
    EXPECT_EQ(SaveStore::GetKeys(), keys);
}

TEST_F(SaveTest, ForgetsWhatIsDeleted) {
    SaveStore::Save("a", 1);
    SaveStore::Save("b", 2);
    SaveStore::Delete("a");
    EXPECT_FALSE(fs::exists(File("a")));
    world.Run(0.02s);
    world.Restart();
    EXPECT_FALSE(SaveStore::Has("a"));
    EXPECT_EQ(SaveStore::Load("b", 7), 2);
    SaveStore::DeleteAll();
    world.Restart();
    EXPECT_EQ(SaveStore::Load("b", 7), 7);
    EXPECT_THROW(SaveStore::Save("../a", 1), std::invalid_argument);
}

// A disk without room keeps him from deleting, too.
TEST_F(SaveTest, DoesNotMissWhatWasDeleted) {
    {
        const Start start(other);
        SaveStore::Save("a", 1);
        SaveStore::Save("b", 2);
        std::optional<FullDisk> full(std::in_place, 1);
        SaveStore::Delete("a");
        SaveStore::LoadIndex();
        EXPECT_FALSE(SaveStore::Has("a"));
        EXPECT_NE(world.Log(), "");
        full.reset();
        SaveStore::FlushIndex();
    }
    EXPECT_FALSE(Asks(other));
}

// Of an archive.
static std::string Entry(const std::string& text) { return ToBytes(std::int32_t(text.size())) + text; }

TEST_F(SaveTest, TriesAgainWhenTheDiskIsFull) {
    const std::string large(1 << 18, 'x');
    SaveStore::Save("large", std::string("old"));
    int told = 0;
    {
        const FullDisk full(large.size());
        EXPECT_FALSE(SaveStore::Save("large", large));
        const std::string archive = Entry(".index") + Entry("a") + Entry(ArchivedNameForKey("a"));
        EXPECT_FALSE(SaveArchive::ImportAll(archive + Entry(Entry(large)), true));
        EXPECT_FALSE(fs::exists(Folder() + ".draft.new") || fs::exists(Application::PersistentPath() + "/save.new"));
        world.Restart();
        EXPECT_EQ(SaveStore::Load<std::string>("large"), "old");
        EXPECT_NE(world.Log().find("File too large"), std::string::npos);

        Service<SaveStore>().onFailure.Add({}, [&] { ++told; });
        EXPECT_FALSE(SaveStore::Save("large", large));
        EXPECT_FALSE(SaveStore::Save("new", large));
        EXPECT_FALSE(SaveStore::Save("small", 1));                // it may be what the others have cost
        EXPECT_EQ(SaveStore::Load<std::string>("large"), large);  // counts for this game
        EXPECT_ANY_THROW(SaveStore::DeleteAll()) << "today's save would be kept without its latest changes";
        world.Run(1.1s);
        EXPECT_FALSE(SaveStore::Save("another", large));
        world.Run(1.1s);
        EXPECT_NE(world.Log(), "");
    }
    EXPECT_EQ(SaveStore::GetTrouble(), SaveStore::Trouble::DiskIsFull);
    world.Run(0.02s);
    EXPECT_EQ(SaveStore::GetTrouble(), SaveStore::Trouble::None);
    EXPECT_EQ(told, 1);
    world.Restart();
    for (const char* key : {"large", "new", "another"}) EXPECT_EQ(SaveStore::Load<std::string>(key), large);
}

TEST_F(SaveTest, PaysForNothingInVainWhenTheDiskIsFull) {
    const auto pieces = [] { return EquipData::ListItems({}).size(); };
    GameDataManager::AddGems(60 - GameDataManager::GetGems(), false);
    world.Run(0.02s);
    const std::size_t before = pieces();
    const auto buy = [&](rlim_t bytes) {
        const FullDisk full(bytes);
        EXPECT_TRUE(OpenChest(ChestKind::Plum));
        world.Run(0.02s);
    };
    buy(50);  // the gems would fit, the piece would not
    EXPECT_NE(world.Log(), "");
    world.Restart();
    EXPECT_EQ(GameDataManager::GetGems(), 60);
    EXPECT_EQ(pieces(), before);
    buy(1 << 20);
    world.Restart();
    EXPECT_EQ(GameDataManager::GetGems(), 0);
    EXPECT_EQ(pieces(), before + 1);
}

TEST_F(SaveTest, KeepsTheOldValueAfterAPowerCut) {
    SaveStore::Save("a", 1);
    SaveStore::Save("b", 2);
    world.Restart();  // by now they are on the disk
    const std::string whole = ReadFile(File("b")).value();
    for (const std::string& torn : {std::string(), whole.substr(0, 7), std::string(whole.size(), '\0')}) {
        WriteFile(File("a") + ".new", torn);
        world.Restart();
        EXPECT_EQ(SaveStore::Load<int>("a"), 1);
        EXPECT_EQ(world.Log().empty(), torn.empty());
    }
    WriteFile(File("a") + ".new", whole);
    world.Restart();
    EXPECT_EQ(SaveStore::Load<int>("a"), 2);
}

TEST_F(SaveTest, LosesAtMostTheLastChangeToADamagedByte) {
    const std::string before = "before", latest = "and now";
    const auto save = [&](const char* key, const std::string& value) {
        const Start start(other);
        SaveStore::Save(key, value);
    };
    const auto load = [&](const char* key) {
        const Start start(other);
        return SaveStore::Load<std::string>(key);
    };
    const auto fileOf = [&](const char* key) { return other + '/' + FileNameForKey(key); };
    save("never changed", latest);
    save("key", before);
    save("key", latest);
    for (const std::string& file : {fileOf("key"), fileOf("key") + ".old"}) {
        const std::string whole = ReadFile(file).value();
        for (std::size_t i = 0; i < whole.size(); ++i) {
            std::string damaged = whole;
            damaged[i] ^= static_cast<char>(1 << i % 8);
            WriteFile(file, damaged, DiskWrite::Later);
            const std::string found = load("key");
            EXPECT_TRUE(found == latest || (found == before && file == fileOf("key"))) << file << ", byte " << i;
        }
        WriteFile(file, whole);
    }
    WriteFile(fileOf("never changed"), "damaged");
    EXPECT_EQ(load("never changed"), latest);
    EXPECT_NE(world.Log(), "");
}

TEST_F(SaveTest, WritesTheIndexAsSoonAsItCan) {
    SaveStore::Save("a", 1);
    fs::create_directory(Folder() + ".draft.new");  // where everything is written first
    SaveStore::FlushIndex();
    fs::remove(Folder() + ".draft.new");
    world.Run(0.02s);
    world.Restart();
    EXPECT_TRUE(SaveStore::Has("a"));
}

TEST_F(SaveTest, BelongsToOneGame) {
    GameSettings settings;
    settings.application.dataFolder = Application::PersistentPath();
    const auto startAnother = [&] {
        try {
            const Game other(settings);
            SaveStore::Save("by", std::string("the other"));
            return std::string("it started");
        } catch (const std::exception& error) {
            return std::string(error.what());
        }
    };
    EXPECT_EQ(startAnother(), "The game is running already.");
    world.Root();
    SaveStore::Save("before", 1);
    SaveStore::Close();
    EXPECT_EQ(startAnother(), "it started");
    world.Root();
    EXPECT_FALSE(SaveStore::Save("by", std::string("this one")));
    world.Run(0.1s);
    world.Restart();
    EXPECT_EQ(SaveStore::Load<std::string>("by"), "the other");
    EXPECT_EQ(SaveStore::Load<int>("before"), 1);
}

TEST_F(SaveTest, MovesAsOneText) {
    SaveStore::DeleteAll();
    EXPECT_FALSE(SaveArchive::ExportAll());
    SaveStore::Save("a", 1);
    SaveStore::Save("b", std::string("two"));
    world.Run(0.02s);
    const std::string archive = SaveArchive::ExportAll().value();

    TestWorld other;
    SaveStore::Save("c", 3);
    const struct {
        std::string text;
        const char* log;
    } damaged[] = {
        {"", ""},
        {std::string(8, '\0'), "import of a save: this is no archive\n"},
        {archive.substr(0, archive.size() - 1), "import of a save: the archive is damaged\n"},
        {archive.substr(0, archive.rfind(Entry(ArchivedNameForKey("b")))),
         "import of a save: the archive is cut short\n"},
    };
    for (const auto& each : damaged) {
        EXPECT_FALSE(SaveArchive::ImportAll(each.text, true));
        EXPECT_EQ(other.Log(), each.log);
    }
    EXPECT_EQ(SaveStore::Load<int>("c"), 3);

    EXPECT_TRUE(SaveArchive::ImportAll(Entry("../d") + Entry("x") + archive, true));
    EXPECT_FALSE(fs::exists(Folder() + "../d"));
    EXPECT_FALSE(SaveStore::Has("c"));
    EXPECT_EQ(SaveStore::Load<int>("a"), 1);
    EXPECT_EQ(SaveStore::Load<std::string>("b"), "two");

    EXPECT_TRUE(SaveArchive::ImportAll(archive, false));  // counts from the next start on
    EXPECT_FALSE(SaveStore::Save("a", 5));
    other.Restart();
    EXPECT_EQ(SaveStore::Load<int>("a"), 1);
}

TEST_F(SaveTest, OnlyTheLatestOfReplacedSavesAreKept) {
    const auto replace = [](int number) {
        SaveStore::Save("number", number);
        SaveStore::DeleteAll();
    };
    for (int number = 0; number < 12; ++number) {
        Service<Clock>().date += 60;
        replace(number);
    }
    Service<Clock>().date -= 86400;  // it was ahead, so all others seem newer
    replace(12);
    EXPECT_EQ(SaveStore::Kept().GetNames().size(), KeptSaves::most);
    ASSERT_TRUE(SaveStore::BringBack(SaveStore::Kept().GetNames().front()));
    world.Restart();
    EXPECT_EQ(SaveStore::Load<int>("number"), 12);
}
