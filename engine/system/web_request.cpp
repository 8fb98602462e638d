#include "engine/system/web_request.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"

#include <curl/curl.h>
#include <strings.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <thread>

namespace fs = std::filesystem;

std::string WebAnswer::Header(std::string_view name) const {
    for (const auto& [key, value] : headers)
        if (key.size() == name.size() && strncasecmp(key.data(), name.data(), key.size()) == 0) return value;
    return "";
}

std::string FormText(const std::vector<std::pair<std::string, std::string>>& fields) {
    std::string text;
    for (const auto& [key, value] : fields)
        for (const std::string* part : {&key, &value}) {
            if (part == &value) text += '=';
            else if (!text.empty()) text += '&';
            char* escaped = curl_easy_escape(nullptr, part->data(), static_cast<int>(part->size()));
            text += escaped;
            curl_free(escaped);
        }
    return text;
}

std::string HostOf(const std::string& address) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
    char* host = nullptr;
    if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return "";
    if (curl_url_get(url.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK) return "";
    const std::string name = host;
    curl_free(host);
    return name;
}

bool IsOnThisMachine(const std::string& address) {
    const std::string host = HostOf(address);
    return host == "127.0.0.1" || host == "localhost" || host == "[::1]";
}

struct WebRequests::Call {
    int id;
    Ref<Object> owner;
    WebRequest request;
    std::function<void(const WebAnswer&)> done;  // the main thread's, to its end

    void Forget() { aborted = true, done = {}; }

    // The worker's, until `finished`.
    WebAnswer answer;
    std::size_t length = 0;  // of the body so far
    std::ofstream file;      // open if the body goes there
    void Open();
    bool Receive(std::string_view part);  // false: the rest is of no use
    void Finish();
    std::atomic<std::int64_t> received = 0, expected = 0;
    std::atomic<bool> aborted = false;
    std::atomic<bool> finished = false;

    // Where nobody works on it: the answer is known, but takes its time.
    float seconds = 0, passed = 0;
    void StandIn(float delta);
};

// The body gathers in a file beside the one that was asked for, and takes its place at the end.
static fs::path PartOf(const std::string& file) { return file + ".new"; }

void WebRequests::Call::Open() {
    if (request.file.empty()) return;
    std::error_code failed;  // shows when the file does not open
    fs::create_directories(fs::path(request.file).parent_path(), failed);
    file.open(PartOf(request.file), std::ios::binary);
}

bool WebRequests::Call::Receive(std::string_view part) {
    length += part.size();
    if (length > WebAnswer::longestBody) answer.error = "the answer is too long";
    else if (request.file.empty()) answer.body += part;
    else file << part;
    return answer.error.empty() && (request.file.empty() || file);
}

void WebRequests::Call::Finish() {
    if (!request.file.empty()) {
        file.close();
        std::error_code failed;
        if (file && answer.IsOk()) fs::rename(PartOf(request.file), request.file, failed);
        if (!file || failed) answer.error = request.file + " cannot be written";
        if (!answer.IsOk()) fs::remove(PartOf(request.file), failed);
    }
    if (!answer.error.empty()) answer.status = 0;
    finished = true;
}

void WebRequests::Call::StandIn(float delta) {
    if (finished) return;
    passed += delta;
    if (request.timeoutSeconds > 0 && passed >= static_cast<float>(request.timeoutSeconds) && passed < seconds) {
        answer = {.error = "it took too long"};
    } else if (passed < seconds) {
        expected = static_cast<std::int64_t>(answer.body.size());
        received = static_cast<std::int64_t>(static_cast<float>(expected) * passed / seconds);
        return;
    }
    Open();
    Receive(std::exchange(answer.body, ""));
    Finish();
}

// The thread that talks to the network: any number of calls at the same time.
struct WebRequests::Worker {
    Worker() : thread([this] { Run(); }) {}
    ~Worker() {
        ending = true;
        curl_multi_wakeup(multi);
        thread.join();
        curl_multi_cleanup(multi);
    }
    void Add(std::shared_ptr<Call> call) {
        const std::lock_guard lock(mutex);
        fresh.push_back(std::move(call));
        curl_multi_wakeup(multi);
    }

private:
    struct Transfer {
        std::shared_ptr<Call> call;
        CURL* handle = curl_easy_init();
        curl_slist* headers = nullptr;
        char error[CURL_ERROR_SIZE] = "";

        explicit Transfer(std::shared_ptr<Call> call);
        ~Transfer() {
            curl_easy_cleanup(handle);
            curl_slist_free_all(headers);
        }
    };
    void Run();
    void Begin();
    void End(const Transfer& transfer, CURLcode result);

    CURLM* multi = curl_multi_init();
    std::mutex mutex;
    std::vector<std::shared_ptr<Call>> fresh;
    std::vector<std::unique_ptr<Transfer>> transfers;
    std::atomic<bool> ending = false;
    std::thread thread;  // last, since it uses the others
};

static std::size_t ReceiveHeader(char* data, std::size_t, std::size_t size, void* target) {
    auto& headers = static_cast<WebAnswer*>(target)->headers;
    const std::string_view line(data, size);
    if (line.starts_with("HTTP/")) headers.clear();  // those before it came with a redirection
    const std::size_t colon = line.find(':'), end = line.find_last_not_of(" \r\n");
    if (colon == line.npos) return size;
    const std::size_t start = std::min(line.find_first_not_of(' ', colon + 1), end + 1);
    headers.emplace_back(line.substr(0, colon), line.substr(start, end + 1 - start));
    return size;
}

// Before anything is sent. A server on this machine may lead to another one.
static int CheckAddress(void* handle, char*, char*, int, int) {
    const char* url = "";
    curl_easy_getinfo(static_cast<CURL*>(handle), CURLINFO_EFFECTIVE_URL, &url);
    const bool isSafe = strncasecmp(url, "https:", 6) == 0 || IsOnThisMachine(url);
    return isSafe ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
}

WebRequests::Worker::Transfer::Transfer(std::shared_ptr<Call> from) : call(std::move(from)) {
    const WebRequest& request = call->request;
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, request.url.c_str());
    const char* protocols = request.url.starts_with("http:") && IsOnThisMachine(request.url) ? "http,https" : "https";
    set(CURLOPT_PROTOCOLS_STR, protocols);
    set(CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_PREREQDATA, handle);
    set(CURLOPT_PREREQFUNCTION, CheckAddress);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // nobody waits for a name server that does not answer
    set(CURLOPT_TIMEOUT, static_cast<long>(request.timeoutSeconds));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);  // a server that says nothing for a minute has gone
    set(CURLOPT_LOW_SPEED_TIME, 60L);
    set(CURLOPT_ERRORBUFFER, error);
    call->Open();
    set(CURLOPT_WRITEDATA, call.get());
    set(
        CURLOPT_WRITEFUNCTION, +[](const char* data, std::size_t, std::size_t size, void* call) {
            return static_cast<Call*>(call)->Receive({data, size}) ? size : 0;
        });
    set(CURLOPT_HEADERFUNCTION, ReceiveHeader);
    set(CURLOPT_HEADERDATA, &call->answer);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFODATA, call.get());
    set(
        CURLOPT_XFERINFOFUNCTION, +[](void* call, curl_off_t expected, curl_off_t received, curl_off_t, curl_off_t) {
            static_cast<Call*>(call)->expected = expected;
            static_cast<Call*>(call)->received = received;
            return static_cast<Call*>(call)->aborted ? 1 : 0;
        });
    if (request.method == "HEAD") set(CURLOPT_NOBODY, 1L);
    else if (request.method != "GET" || !request.body.empty()) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        set(CURLOPT_POSTFIELDS, request.body.data());
        if (request.method != "POST") set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        set(CURLOPT_POSTREDIR, CURL_REDIR_POST_301 | CURL_REDIR_POST_302);  // or the new address gets no body
    }
    for (const auto& [name, value] : request.headers)
        headers = curl_slist_append(headers, (name + (value.empty() ? ";" : ": " + value)).c_str());
    set(CURLOPT_HTTPHEADER, headers);
}

void WebRequests::Worker::Run() {
    while (!ending) {
        Begin();
        int running = 0;
        curl_multi_perform(multi, &running);
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            const CURLcode result = message->data.result;
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            End(*transfer, result);
        }
        curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    while (!transfers.empty()) End(*transfers.back(), CURLE_ABORTED_BY_CALLBACK);
}

void WebRequests::Worker::Begin() {
    const std::lock_guard lock(mutex);
    for (auto& call : std::exchange(fresh, {})) {
        transfers.push_back(std::make_unique<Transfer>(std::move(call)));
        curl_multi_add_handle(multi, transfers.back()->handle);
    }
}

void WebRequests::Worker::End(const Transfer& transfer, CURLcode result) {
    Call& call = *transfer.call;
    curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &call.answer.status);
    if (result != CURLE_OK && call.answer.error.empty())
        call.answer.error = *transfer.error ? transfer.error : curl_easy_strerror(result);
    call.Finish();
    curl_multi_remove_handle(multi, transfer.handle);
    std::erase_if(transfers, [&](const auto& each) { return each.get() == &transfer; });
}

WebRequests::WebRequests() = default;
WebRequests::~WebRequests() = default;

int WebRequests::Send(Ref<Object> owner, WebRequest request, std::function<void(const WebAnswer&)> done) {
    WebRequests& all = Service<WebRequests>();
    auto call = std::make_shared<Call>(++all.lastId, owner, std::move(request), std::move(done));
    all.calls.push_back(call);
    if (all.standIn) {
        call->answer = all.standIn(call->request);
        call->seconds = all.standInSeconds;
        call->StandIn(0);
    } else {
        if (!all.worker) all.worker = std::make_unique<Worker>();
        all.worker->Add(call);
    }
    return call->id;
}

WebRequests::Call* WebRequests::Find(int id) {
    for (const auto& each : calls)
        if (each->id == id) return each.get();
    return nullptr;
}

float WebRequests::Progress(int id) {
    const Call* call = Service<WebRequests>().Find(id);
    if (!call || call->finished) return 1;
    return call->expected > 0 ? static_cast<float>(call->received) / static_cast<float>(call->expected) : 0;
}

std::int64_t WebRequests::ReceivedBytes(int id) {
    const Call* call = Service<WebRequests>().Find(id);
    return call ? call->received.load() : 0;
}

std::int64_t WebRequests::ExpectedBytes(int id) {
    const Call* call = Service<WebRequests>().Find(id);
    return call ? call->expected.load() : 0;
}

void WebRequests::Abort(int id) {
    WebRequests& all = Service<WebRequests>();
    if (Call* call = all.Find(id)) call->Forget();
    std::erase_if(all.calls, [&](const auto& each) { return each->id == id; });
}

void WebRequests::Deliver() {
    for (const auto& each : std::vector(calls)) {  // a copy, since handlers may send and abort
        if (each->owner.IsGone()) each->Forget();
        if (standIn) each->StandIn(Service<Clock>().unscaledDelta);
        if (!each->finished && !each->aborted) continue;
        std::erase(calls, each);
        if (const auto done = std::exchange(each->done, {}))
            Guard(each->owner.Get(), "web request", [&] { done(each->answer); });
    }
}
