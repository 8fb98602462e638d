#include "game/online/http_client.h"
#include "engine/system/application.h"
#include "engine/system/files.h"
#include "tests/test_world.h"

#include <zip.h>
#include <zlib.h>

TEST(HttpClient, FormsWholeRequests) {
    TestWorld world;
    Service<Application>().online = true;
    std::string sent;
    Service<WebRequests>().standIn = [&](const WebRequest& request) {
        sent = fmt::format("{} {} [{}] {}", request.method, request.url, request.body, request.headers.size());
        return WebAnswer{.status = request.url.ends_with("lost") ? 404 : 200, .body = "hello"};
    };
    std::string heard;
    const auto hear = [&](const WebRequestHandle& answer) { heard = answer.body + answer.ErrorText(); };
    HttpClient client("https://h/");

    client.Get({}, "p", {{"a", "1"}, {"b", "x & y"}}, hear);
    EXPECT_EQ(sent, "GET https://h/p?a=1&b=x%20%26%20y [] 0");
    EXPECT_EQ(heard, "");
    world.Run(0.02s);
    EXPECT_EQ(heard, "hello");
    client.Send({}, "form", {{"name", "Tom"}}, hear);
    EXPECT_EQ(sent, "POST https://h/form [name=Tom] 1");
    client.PostForm({}, "files", {.fields = {{"name", "Tom"}}, .files = {{"save", "lumbrook"}}}, hear);
    EXPECT_EQ(sent,
              "POST https://h/files ["
              "--lumbrook+\r\nContent-Disposition: form-data; name=\"name\"\r\n\r\nTom\r\n"
              "--lumbrook+\r\nContent-Disposition: form-data; name=\"save\"; filename=\"file\"\r\n"
              "Content-Type: application/octet-stream\r\n\r\nlumbrook\r\n--lumbrook+--\r\n] 1");
    client.PostQuery({}, "q", "sign=1", hear);
    EXPECT_EQ(sent, "POST https://h/q?sign=1 [] 0");
    client.Get({}, "lost", {}, hear);
    world.Run(0.02s);
    EXPECT_EQ(heard, "hellothe server answered 404");

    Service<Application>().online = false;
    client.Get({}, "p", {}, hear);
    EXPECT_EQ(heard, "network: there is no network");
}

// A ZIP with one asset, as a server would have it.
static std::string PackBundle(const std::string& asset, const std::string& text) {
    const std::string file = Application::PersistentPath() + "/bundle.zip";
    zip_t* archive = zip_open(file.c_str(), ZIP_CREATE, nullptr);
    zip_file_add(archive, asset.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    zip_close(archive);
    return *ReadFile(file);
}

TEST(HttpClient, GetsABundleThatFitsItsManifest) {
    TestWorld world;
    Service<Application>().online = true;
    const std::string bundle = PackBundle("texts/party.txt", "dance");
    const auto checksum = crc32(0, reinterpret_cast<const Bytef*>(bundle.data()), static_cast<uInt>(bundle.size()));
    const struct {
        std::string manifest, bundle;
        const char* error;
        const char* log = "";
    } cases[] = {
        {fmt::format("Version: 1\nCRC: {}\nmore", checksum), bundle, ""},
        {"Version: 1", bundle, "the server answered 200 without a bundle"},
        {"CRC: 7", bundle, "the server answered 200 without a bundle", "bundle: it has another checksum\n"},
        {fmt::format("CRC: {}", crc32(0, reinterpret_cast<const Bytef*>("text"), 4)), "text",
         "the server answered 200 without a bundle", "bundle: it is no ZIP\n"},
    };
    for (const auto& each : cases) {
        Service<WebRequests>().standIn = [&](const WebRequest& request) {
            return WebAnswer{.status = 200, .body = request.url.ends_with(".manifest") ? each.manifest : each.bundle};
        };
        std::optional<WebRequestHandle> heard;
        HttpClient("https://h/").GetBundle({}, "party", [&](const WebRequestHandle& answer) { heard = answer; });
        world.Run(0.1s);
        ASSERT_TRUE(heard);
        EXPECT_EQ(heard->ErrorText(), each.error);
        EXPECT_EQ(world.Log(), each.log);
        EXPECT_EQ(heard->result != nullptr, !heard->HasError());
        if (!heard->result) continue;
        EXPECT_EQ(heard->result->LoadText("texts/party.txt"), "dance");
        EXPECT_EQ(heard->result->LoadText("texts/other.txt"), std::nullopt);
        EXPECT_EQ(heard->text, each.manifest);
    }
}
