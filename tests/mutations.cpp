/*
 * Damages good data at random and feeds it to the readers of saves, tables, settings and server
 * answers. Most results are thrown away, since it matters that the calls return, not what they
 * give. Mutate makes the damage from one generator per test, so the order of calls decides which
 * bytes change. The saves are written anew in each round, the other inputs start from a constant
 * text.
 */
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/system/files.h"
#include "game/data/tables/data_table.h"
#include "game/data/tables/json_field.h"
#include "game/data/tables/sectioned_text.h"
#include "game/online/server/json_node.h"
#include "game/save/save_archive.h"
#include "game/save/save_store.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <random>

// Whatever stands in files, archives, tables and answers from servers: no crash, no hang, no large allocation. A program
// of its own, since it always runs under the sanitisers. Other damage than usual:
//     mutations --gtest_repeat=1000 --gtest_shuffle

extern "C" const char* __asan_default_options() { return "max_allocation_size_mb=64"; }

namespace {
struct Thing {
    int count = 0;
    float size = 0;
    std::string name;
};

struct ThingRow : ConfigRow {
    int price = 0;
    std::vector<int> rooms;
    Thing thing;
    std::vector<Thing> things;
};

class Mutations : public testing::Test {
protected:
    Mutations() {
        // The types outlive the single test, so with repeats they are found and not added a second
        // time.
        static Types types;
        if (!types.Find("Thing")) {
            types.Add<Thing>().Saved<&Thing::count, &Thing::size, &Thing::name>();
            types.Add<ThingRow>().Fields<&ThingRow::price, &ThingRow::rooms, &ThingRow::thing, &ThingRow::things>();
        }
        services.Add<Assets>("assets", types);
        // Googletest allows one capture of stderr at a time, so the destructor has to end this one
        // before the next test begins.
        testing::internal::CaptureStderr();  // thousands of lines about damage
    }
    ~Mutations() override { testing::internal::GetCapturedStderr(); }

    // Makes one to four changes to its own copy: a random byte put in, up to seven taken out, up
    // to fifteen copied from elsewhere in the text, or one bit turned over.
    std::string Mutate(std::string bytes) {
        for (auto changes = random() % 4 + 1; changes > 0; --changes) {
            // The place may be the end itself. Inserting and erasing allow that, and it keeps the
            // remainder defined for an empty text; turning a bit needs a real byte and so checks
            // the place.
            const std::size_t place = random() % (bytes.size() + 1);
            switch (random() % 4) {
                case 0: bytes.insert(place, 1, static_cast<char>(random())); break;
                case 1: bytes.erase(place, random() % 8); break;
                case 2: bytes.insert(place, bytes.substr(random() % (bytes.size() + 1), random() % 16)); break;
                case 3:
                    if (place < bytes.size()) bytes[place] ^= static_cast<char>(1 << random() % 8);
            }
        }
        return bytes;
    }

    // Members are destroyed in reverse order, so standing before the services makes the folder
    // outlast them.
    const TemporaryFolder folder;  // the save writes into it until its end
    Services services;
    // Without shuffling, the seed is the same in every repeat and so is the damage; shuffling
    // gives each repeat another one.
    std::mt19937 random{static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed())};
};
}

TEST_F(Mutations, OfSaves) {
    services.Add<SaveStore>(folder.path + "/save");
    OrderedMap<std::string, std::vector<int>> map;
    // Naming "two" is enough to create it with an empty list, so that case is saved as well.
    map["one"] = {1, 2}, map["two"];
    const auto saveAll = [&] {
        SaveStore::Save("list", std::vector<Thing>{{1, 2, "a"}, {4, 5, "b"}});
        SaveStore::Save("map", map);
        SaveStore::Save("set", std::set<std::string>{"a", "\n"});
        SaveStore::Save("number", 1.5);
        SaveStore::Save("numbers", Array<std::int64_t>{1, 5});
        SaveStore::FlushIndex();
    };
    const auto loadAll = [] {
        SaveStore::TryLoad<std::vector<Thing>>("list");
        SaveStore::TryLoad<OrderedMap<std::string, std::vector<int>>>("map");
        SaveStore::TryLoad<std::set<std::string>>("set");
        SaveStore::TryLoad<double>("number");
        SaveStore::TryLoad<Array<std::int64_t>>("numbers");
    };
    saveAll();
    // Taken once from undamaged saves, so each round damages a good archive and not the remains of
    // the last one.
    const std::string archive = SaveArchive::ExportAll().value();
    for (int i = 0; i < 300; ++i) {
        if (SaveArchive::ImportAll(Mutate(archive), true)) loadAll();
        // An import may have replaced or dropped keys. Saving again puts good values back, so that
        // reading each key below finds something to damage.
        saveAll();
        for (const char* key : {"list", "map", "set", "number", "numbers"})
            SaveStore::WriteBytes(key, Mutate(SaveStore::ReadBytes(key).value()));
        loadAll();
        for (const std::filesystem::path& file : std::filesystem::directory_iterator(folder.path + "/save"))
            if (const auto content = ReadFile(file)) std::ofstream(file) << Mutate(*content);
        // The files were changed behind the store's back, so the index is read again before the
        // values are.
        SaveStore::LoadIndex();
        loadAll();
    }
    // More than a million open brackets: a reader that calls itself for each level without a limit
    // would run out of stack.
    SaveStore::WriteBytes("list", R"({"items":)" + std::string(1 << 20, '['));
    EXPECT_FALSE(SaveStore::TryLoad<std::vector<Thing>>("list"));
}

TEST_F(Mutations, OfTables) {
    // The rows mix both ways to write a value, real JSON and text split by bars and semicolons, so
    // damage reaches both readers.
    const std::string table = R"({"1": {"price": "12", "rooms": "1|2|3", "thing": "5|0.5|moss"},
        "2": {"price": 7, "things": "5|1|a;6|2|b", "thing": {"count": 1, "size": 1e3}}, "3": {"rooms": [1, 2]}})";
    for (int i = 0; i < 3000; ++i) {
        Guard(nullptr, "table", [&] { Service<Assets>().Add("tables/things.json", Mutate(table)); });
        // Loads outside the guard, so the table has to cope by itself with whatever was let in
        // above.
        DataTable<ThingRow>::Load("things");
    }
}

TEST_F(Mutations, OfSettingsAndAnswers) {
    for (int i = 0; i < 3000; ++i) {
        const JsonField settings(SectionedText::Parse(Mutate("# regions\neast\ncountries=DE, FR\nurl=a=b\r\nwest\n")));
        // A list of countries is no number, so the conversion meets a wrong type even where the
        // damage missed it.
        settings.Get("east").Get("countries").ToInt();
        const JsonField answer = JsonUtil::Parse(Mutate(R"({"code": 0, "data": [{"time": "1e3", "ok": true}, null]})"));
        const JsonField first = answer.Get("data").GetAt(0);
        answer.Get("code").ToBool();
        first.Get("time").ToLong();
        first.Get("time").ToDouble();
        Guard(nullptr, "answer", [&] {
            const JsonRef node =
                JsonNode::Parse(Mutate(R"({"a": [1, "\n\u00e9\ud83d\ude00", {"b": null}], "c": 1e9})"));
            JsonNode::TextOf(node->GetByKey("c"));
            // What the damaged tree writes is read once more, which tries the writer too.
            JsonNode::Parse(node->ToIndentedString(2));
        });
    }
}
