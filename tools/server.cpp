#define CPPHTTPLIB_FORM_URL_ENCODED_PAYLOAD_MAX_LENGTH (1 << 24)  // saves and reports are long

#include "game/data/program/resource_version.h"
#include "tools/local_server/local_server.h"
#include "tools/local_server/publish.h"

#include <fmt/format.h>
#include <httplib.h>

#include <filesystem>
#include <fstream>
#include <mutex>
#include <sstream>

namespace fs = std::filesystem;

// All servers that the game talks to, on this machine:
//
//     tools/server [--port=8080] [--folder=build/server]
//     ./play --server=http://127.0.0.1:8080
//
// The server says what comes in, and keeps it in heard.txt of its folder. What it tells lies beside that; at first these
// are copies of tools/local_server/content.
//
//     tools/server publish tools/local_server/new_data 1.1
//
// The tables, texts and timelines of such a folder, which is laid out like assets/, are new data for the game, if they
// differ.

// httplib has taken a form with files apart.
static std::string WholeBody(const httplib::Request& asked) {
    if (!asked.is_multipart_form_data()) return asked.body;
    const std::string type = asked.get_header_value("Content-Type");
    const std::string mark = "--" + type.substr(std::min(type.find("boundary=") + 9, type.size()));
    std::string body;
    for (const auto& [name, part] : asked.files) {
        body += fmt::format("{}\r\nContent-Disposition: form-data; name=\"{}\"", mark, name);
        if (!part.filename.empty()) body += fmt::format("; filename=\"{}\"", part.filename);
        body += "\r\n\r\n" + part.content + "\r\n";
    }
    return body + mark + "--\r\n";
}

static void Note(const std::string& folder, const LocalServer::Request& request, const LocalServer::Reply& reply) {
    const std::string query = request.query.empty() ? "" : "?" + request.query;
    const std::string problem = reply.status == 500 ? ": " + reply.body : "";
    const std::string line = fmt::format("{} {} {}{}{}", reply.status, request.method, request.path, query, problem);
    fmt::print("{}\n", line);
    std::fflush(stdout);
    std::ofstream(folder + "/heard.txt", std::ios::app) << line << '\n' << request.body << "\n\n";
}

static void Serve(const std::string& folder, int port) {
    fs::create_directories(folder);
    fs::copy("tools/local_server/content", folder, fs::copy_options::recursive | fs::copy_options::skip_existing);
    LocalServer server(folder);
    std::mutex mutex;
    const auto answer = [&](const httplib::Request& asked, httplib::Response& reply) {
        const std::size_t mark = std::min(asked.target.find('?'), asked.target.size() - 1);
        const LocalServer::Request request = {.method = asked.method,
                                              .path = asked.path,
                                              .query = asked.target.substr(mark + 1),
                                              .body = WholeBody(asked),
                                              .contentType = asked.get_header_value("Content-Type")};
        const std::scoped_lock lock(mutex);
        const LocalServer::Reply found = server.Answer(request);
        reply.status = found.status;
        reply.set_content(found.body, found.contentType);
        Note(folder, request, found);
    };
    httplib::Server web;
    web.set_keep_alive_max_count(1);  // idle ones would take all threads, and the next call would wait for seconds
    web.Get(".*", answer).Post(".*", answer);
    if (!web.bind_to_port("127.0.0.1", port)) throw std::runtime_error(fmt::format("port {} is taken", port));
    fmt::print("http://127.0.0.1:{} answers; its files lie in {}\n", port, folder);
    std::fflush(stdout);
    web.listen_after_bind();
}

// Whoever has a version never fetches it again, nor an older one.
static void CheckIsNewer(const std::string& version, const std::string& list) {
    VersionInfo next, known = VersionInfo::Of("assets");
    if (!known.MayBecome(version)) return;  // Publish tells why
    next.Parse(version);
    std::istringstream lines(list);
    for (std::string line; lines >> line;)
        if (line.starts_with(fmt::format("data{}:", next.major))) known.Parse(line.substr(line.find(':') + 1));
    if (next <= known) throw std::runtime_error(fmt::format("{} is out already: the next one is higher", known.text));
}

static void PublishFolder(const std::string& folder, const std::vector<std::string>& words) {
    if (words.size() != 3 || words[0] != "publish") throw std::runtime_error("expected: publish FOLDER VERSION");
    CheckIsNewer(words[2], LocalServer::ReadFile(folder + "/update/versions.txt").value_or(""));
    const auto client = nlohmann::json::parse(*LocalServer::ReadFile("tools/local_server/client.json"));
    const auto changed = Publish(folder, words[1], words[2], client["game"]["updatePassword"]);
    fmt::print("Version {} has {}. Games whose data are older fetch it when they start.\n", words[2],
               fmt::join(changed, ", "));
}

int main(int count, char** arguments) {
    std::string folder = "build/server";
    int port = 8080;
    std::vector<std::string> words;
    for (const std::string& each : std::vector<std::string>(arguments + 1, arguments + count)) {
        if (each.starts_with("--folder=")) folder = each.substr(9);
        else if (each.starts_with("--port=")) port = std::atoi(each.c_str() + 7);
        else words.push_back(each);
    }
    try {
        if (words.empty()) Serve(folder, port);
        else PublishFolder(folder, words);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
