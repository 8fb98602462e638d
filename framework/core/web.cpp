#include "framework/core/web.h"
#include "framework/core/border.h"
#include "framework/core/kit.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <thread>

namespace fs = std::filesystem;

namespace Brindlekit {

Error MakeError(WebFault fault, const std::string& description) {
    return {.domain = "NSURLErrorDomain", .code = static_cast<int>(fault), .description = description};
}

std::string Escaped(const std::string& address, std::string_view allowed) {
    std::string escaped;
    for (const char each : address) {
        const bool stays = std::isalnum(static_cast<unsigned char>(each)) || allowed.find(each) != allowed.npos;
        escaped += stays ? std::string(1, each) : fmt::format("%{:02X}", static_cast<unsigned char>(each));
    }
    return escaped;
}

std::string WithoutQuery(const std::string& address) { return address.substr(0, address.find('?')); }

struct Web::Transfer {
    WebCall call;
    Done done;
    std::function<void(double)> progress;
    std::function<void()> onUnheard = {};

    // The worker's, until `finished`.
    WebReply reply;
    std::optional<Error> error;
    bool isUnheard = false;
    std::ofstream file;  // open if the body goes there
    std::atomic<double> part = 0;
    std::atomic<bool> finished = false;

    std::string PartFile() const { return call.file + ".new"; }
    bool Receive(std::string_view data) {
        if (!call.file.empty()) return static_cast<bool>(file << data);
        if (reply.body.size() + data.size() > longestBody) return false;
        reply.body += data;
        return true;
    }
    void Finish() {
        isUnheard |= reply.status >= 500;
        if (!call.file.empty()) {
            std::error_code failed;
            file.close();
            const bool isWhole = file && !error && reply.status / 100 == 2;
            if (isWhole) fs::rename(PartFile(), call.file, failed);
            else fs::remove(PartFile(), failed);
            if (!error && (!file || (isWhole && failed)))
                error = MakeError(WebFault::Lost, "the file cannot be written");
        }
        if (error) reply.status = 0;
        finished = true;
    }
};

// Any number of transfers at the same time.
struct Web::Worker {
    Worker() : thread([this] { Run(); }) {}
    ~Worker() {
        ending = true;
        curl_multi_wakeup(multi);
        thread.join();
        curl_multi_cleanup(multi);
    }
    void Add(std::shared_ptr<Transfer> transfer) {
        const std::lock_guard lock(mutex);
        fresh.push_back(std::move(transfer));
        curl_multi_wakeup(multi);
    }
    void Wait(std::chrono::milliseconds time) {
        std::unique_lock lock(mutex);
        answered.wait_for(lock, time);
    }

private:
    struct Handle {
        std::shared_ptr<Transfer> transfer;
        CURL* curl = curl_easy_init();
        curl_slist* headers = nullptr;
        char reason[CURL_ERROR_SIZE] = "";

        explicit Handle(std::shared_ptr<Transfer> from);
        ~Handle() {
            curl_easy_cleanup(curl);
            curl_slist_free_all(headers);
        }
    };
    void Run();
    void End(Handle& handle, CURLcode result);

    CURLM* multi = curl_multi_init();
    std::mutex mutex;
    std::condition_variable answered;
    std::vector<std::shared_ptr<Transfer>> fresh;
    std::vector<std::unique_ptr<Handle>> handles;
    std::atomic<bool> ending = false;
    std::thread thread;  // last, since it uses the others
};

Web::Worker::Handle::Handle(std::shared_ptr<Transfer> from) : transfer(std::move(from)) {
    const WebCall& call = transfer->call;
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, call.address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // nobody waits for a name server that does not answer
    set(CURLOPT_TIMEOUT_MS, static_cast<long>(call.timeout * 1000));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);  // a server that says nothing for a minute has gone
    set(CURLOPT_LOW_SPEED_TIME, 60L);
    set(CURLOPT_ERRORBUFFER, reason);
    set(CURLOPT_WRITEDATA, transfer.get());
    set(
        CURLOPT_WRITEFUNCTION, +[](const char* data, std::size_t, std::size_t size, void* transfer) {
            return static_cast<Transfer*>(transfer)->Receive({data, size}) ? size : 0;
        });
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFODATA, transfer.get());
    set(
        CURLOPT_XFERINFOFUNCTION,
        +[](void* transfer, curl_off_t expected, curl_off_t received, curl_off_t, curl_off_t) {
            if (expected > 0)
                static_cast<Transfer*>(transfer)->part = static_cast<double>(received) / static_cast<double>(expected);
            return 0;
        });
    if (call.method != "GET") {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(call.body.size()));
        set(CURLOPT_POSTFIELDS, call.body.data());
        if (call.method != "POST") set(CURLOPT_CUSTOMREQUEST, call.method.c_str());
        set(CURLOPT_POSTREDIR, CURL_REDIR_POST_301 | CURL_REDIR_POST_302);  // or the new address gets no body
    }
    for (const auto& [name, value] : call.headers)
        headers = curl_slist_append(headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
    set(CURLOPT_HTTPHEADER, headers);
}

void Web::Worker::Run() {
    while (!ending) {
        {
            const std::lock_guard lock(mutex);
            for (auto& each : std::exchange(fresh, {})) {
                handles.push_back(std::make_unique<Handle>(std::move(each)));
                curl_multi_add_handle(multi, handles.back()->curl);
            }
        }
        int running = 0, left = 0;
        curl_multi_perform(multi, &running);
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            const CURLcode result = message->data.result;
            Handle* handle = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &handle);
            End(*handle, result);
        }
        curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    while (!handles.empty()) End(*handles.back(), CURLE_ABORTED_BY_CALLBACK);
}

static WebFault FaultOf(CURLcode result) {
    switch (result) {
        case CURLE_OPERATION_TIMEDOUT: return WebFault::TimedOut;
        case CURLE_COULDNT_RESOLVE_HOST: return WebFault::Offline;
        case CURLE_COULDNT_CONNECT: return WebFault::NoServer;
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_PEER_FAILED_VERIFICATION: return WebFault::NotSecure;
        default: return WebFault::Lost;
    }
}

void Web::Worker::End(Handle& handle, CURLcode result) {
    Transfer& transfer = *handle.transfer;
    long status = 0;
    const char* type = nullptr;
    curl_easy_getinfo(handle.curl, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(handle.curl, CURLINFO_CONTENT_TYPE, &type);
    transfer.reply.status = static_cast<int>(status);
    transfer.reply.contentType = type ? type : "";
    curl_off_t connected = 0;  // when the request could begin; 0: it never did
    curl_easy_getinfo(handle.curl, CURLINFO_PRETRANSFER_TIME_T, &connected);
    transfer.isUnheard = result != CURLE_OK && connected == 0;
    if (result != CURLE_OK)
        transfer.error = MakeError(FaultOf(result), *handle.reason ? handle.reason : curl_easy_strerror(result));
    transfer.Finish();
    curl_multi_remove_handle(multi, handle.curl);
    std::erase_if(handles, [&](const auto& each) { return each.get() == &handle; });
    const std::lock_guard lock(mutex);
    answered.notify_all();
}

Web::Web(const Options& options) : options(options) {}
Web::~Web() = default;

// Read by the same parser as the call itself, since "http://127.0.0.1:x@other.host/" leads elsewhere.
std::string HostOf(const std::string& address) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
    char* found = nullptr;
    if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return "";
    if (curl_url_get(url.get(), CURLUPART_HOST, &found, 0) != CURLUE_OK) return "";
    const std::unique_ptr<char, decltype(&curl_free)> host(found, curl_free);
    return host.get();
}

static bool MayBePlain(const std::string& address) {
    const std::string host = HostOf(address), log = Setting("testLogApi");
    const bool isLog = !log.empty() && address.starts_with(log) && host == HostOf(log);
    return host == "127.0.0.1" || host == "localhost" || host == "[::1]" || isLog;
}

// Why it may not be sent at all.
static std::optional<Error> Refuse(const Options& options, const std::string& address) {
    const bool isAddress = address.starts_with("https://") || address.starts_with("http://");
    if (!options.mayConnect || !isAddress) {
        LogOnce(options.mayConnect ? "Brindlekit: no address is set, so nothing is sent"
                                   : "Brindlekit: no address counts yet, so nothing is sent");
        return MakeError(WebFault::Offline, "there is no network");
    }
    if (address.starts_with("https://") || MayBePlain(address)) return {};
    return MakeError(WebFault::NotSecure, "only HTTPS leads to other machines");
}

void Web::Send(WebCall call, Done done, std::function<void(double)> progress) {
    call.address = Escaped(call.address);
    const auto transfer = std::make_shared<Transfer>(std::move(call), std::move(done), std::move(progress));
    transfer->onUnheard = onUnheard;
    transfers.push_back(transfer);
    const std::string& file = transfer->call.file;
    transfer->error = Refuse(options, transfer->call.address);
    if (!transfer->error && !file.empty()) {
        std::error_code failed;  // shows when the file does not open
        fs::create_directories(fs::path(file).parent_path(), failed);
        transfer->file.open(transfer->PartFile(), std::ios::binary);
    }
    if (transfer->error) {
        transfer->finished = true;
    } else if (options.network) {
        transfer->reply = options.network(transfer->call);
        transfer->isUnheard = transfer->reply.status == 0;
        if (transfer->isUnheard) transfer->error = MakeError(WebFault::Offline, "there is no network");
        if (!file.empty()) transfer->Receive(std::exchange(transfer->reply.body, ""));
        transfer->Finish();
    } else {
        if (!worker) worker = std::make_unique<Worker>();
        worker->Add(transfer);
    }
}

void Web::Deliver() {
    for (const auto& each : std::vector(transfers)) {  // a copy, since handlers send more, or end everything
        if (std::ranges::find(transfers, each) == transfers.end()) continue;
        if (each->progress) Border("progress", [&] { each->progress(each->finished ? 1 : each->part.load()); });
        if (!each->finished || std::erase(transfers, each) == 0) continue;
        if (each->isUnheard && each->onUnheard) each->onUnheard();
        Border("answer", [&] { each->done(each->reply, each->error); });
    }
}

void Web::FinishLast(double seconds) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    const auto last = transfers.empty() ? nullptr : transfers.back();
    const auto isWaiting = [&] { return std::ranges::find(transfers, last) != transfers.end(); };
    for (Deliver(); isWaiting() && std::chrono::steady_clock::now() < end; Deliver())
        if (worker) worker->Wait(std::chrono::milliseconds(20));
}

}
