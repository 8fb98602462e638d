#include "framework/core/kit.h"
#include "framework/core/border.h"
#include "framework/core/careful_views.h"
#include "framework/core/files.h"
#include "framework/local_data_m.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>
#include <stdexcept>

namespace Brindlekit {

static std::shared_ptr<Kit> running;
static std::vector<std::shared_ptr<Kit>> ended;  // from within one of their calls: they live until it returns
static int life = 0;

static Json ReadSettings(const Options& options) {
    Json settings = Json::object();
    const std::string& file = options.settings;
    for (const std::string& each : {file, file.substr(0, file.rfind(".json")) + ".local.json"}) {
        const auto text = file.empty() ? std::nullopt : ReadWhole(each);
        if (!text) continue;
        if (const auto layer = ParseJson(*text); layer && layer->is_object()) settings.merge_patch(*layer);
        else if (options.log) options.log("Brindlekit: " + each + " is no JSON object");
    }
    return settings;
}

Kit::Kit(Options given)
    : options(std::move(given)),
      settings(ReadSettings(options)),
      beside(options.threads),
      writing(options.threads),
      defaults(options.folder + "/brindlekit.json", writing),
      web(options) {
    if (!options.viewController) options.viewController = std::make_shared<ViewController>();
    const auto views = std::make_shared<CarefulViews>(options.viewController);
    options.viewController = views;
    timers.Every(0.1, [views] { views->ShowWaiting(); });
    timers.Every(1, [this] { defaults.Write(); });
}

void Kit::Stop() {
    timers.Clear();
    web.Clear();
    defaults.Write();
    writing.Finish();
    beside.Finish();
}

Kit& TheKit() {
    if (!running) throw std::logic_error("Brindlekit has not been started");
    return *running;
}

int Life() { return life; }

void Start(Options options) {
    End();
    running = std::make_shared<Kit>(std::move(options));
}

void End() {
    if (Crossing::count == 0) ended.clear();
    if (!running) return;
    ++life;
    const auto last = std::exchange(running, nullptr);
    last->Stop();
    if (Crossing::count > 0) ended.push_back(last);
}

bool IsRunning() { return running != nullptr; }

void Frame(double seconds) {
    const auto kit = running;  // somebody may end it within
    if (!kit) return;
    kit->timers.Pass(seconds);
    kit->web.Deliver();
    kit->beside.Deliver();
    kit->writing.Deliver();
}

static void Forget(const std::string& name) {
    std::erase_if(TheKit().waiting, [&](const auto& each) { return each.first == name; });
}

static void Wait(const std::string& name, const std::function<void()>& call) {
    Forget(name);
    TheKit().waiting.emplace_back(name, call);
}

static void CallWaiting();

// One timer serves all that wait, or servers in trouble would be asked ever more often.
static void TryAgainLater() {
    constexpr double calm = 180;  // seconds without a failure
    Kit& kit = TheKit();
    kit.timers.Cancel(kit.endOfTrouble);
    kit.endOfTrouble = kit.timers.After(calm, [] { TheKit().tryAgainAfter = Kit::firstPause; });
    if (std::exchange(kit.willTryAgain, true)) return;
    kit.timers.After(kit.tryAgainAfter, [] {
        TheKit().willTryAgain = false;
        CallWaiting();
    });
    kit.tryAgainAfter = std::min(2 * kit.tryAgainAfter, 60.0);
}

// A call that reaches nobody waits again.
static void CallNow(Kit& kit, const std::string& name, const std::function<void()>& call) {
    kit.web.onUnheard = [name, call] {
        Wait(name, call);
        TryAgainLater();
    };
    call();
    kit.web.onUnheard = nullptr;
}

static void CallWaiting() {
    const auto kit = running;  // a call may end it
    if (!kit->options.mayConnect) return;
    for (const auto& [name, call] : std::exchange(kit->waiting, {})) CallNow(*kit, name, call);
}

void LetConnect(bool on) {
    TheKit().options.mayConnect = on;
    CallWaiting();
}

void WhenAllowed(const std::string& name, std::function<void()> call) {
    const auto kit = running;
    const std::function<void()> careful = Outlive(std::move(call));
    if (!kit->options.mayConnect) return Wait(name, careful);
    Forget(name);
    CallNow(*kit, name, careful);
}

bool HasAddresses() {
    for (const char* each : {"gameApi", "testGameApi", "logApi", "testLogApi", "overseasApi", "checkParameter"})
        if (!Setting(each).empty()) return true;
    return false;
}

void Resize(double width, double height, double scale) {
    Options& options = TheKit().options;
    if (std::tie(options.width, options.height, options.scale) == std::tie(width, height, scale)) return;
    options.width = width, options.height = height, options.scale = scale;
    Tell(Moment::Resized);
}

void Tell(Moment moment) {
    const auto kit = running;
    if (!kit) return;
    for (const auto& each : std::vector(kit->moments)) Border("moment", [&] { each(moment); });
}

void Caught(const char* where, const char* mistake) {
    const auto kit = running;
    if (!kit) return;
    Log(fmt::format("Brindlekit: mistake in a {}: {}", where, mistake));
    if (const auto report = std::exchange(kit->crashGuard, {})) {  // not for a mistake within the report
        report({{"callStackSymbols", where}, {"exception", mistake}});
        kit->crashGuard = report;
    }
}

std::string Setting(const char* name) {
    const auto found = TheKit().settings.find(name);
    return found != TheKit().settings.end() && found->is_string() ? found->get<std::string>() : "";
}

void Log(const std::string& line) {
    if (running && running->options.log) running->options.log(line);
}

void LogOnce(const std::string& line) {
    if (TheKit().loggedOnce.insert(line).second) Log(line);
}

void LogFailure(const std::string& line, const Error& error) {
    if (error.code != static_cast<int>(WebFault::Offline)) Log(line + error.description);
}

void LogDebug(const std::string& line) {
    if (running && LocalDataM::sharedM().needDebugLog) Log(line);
}

static bool IsTooDeep(const std::string& text) {
    int depth = 0;
    bool inText = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char each = text[i];
        if (inText && each == '\\') ++i;
        else if (each == '"') inText = !inText;
        else if (!inText && (each == '{' || each == '[') && ++depth > 100) return true;
        else if (!inText && (each == '}' || each == ']')) --depth;
    }
    return false;
}

std::optional<Json> ParseJson(const std::string& text) {
    if (IsTooDeep(text)) return {};
    Json parsed = Json::parse(text, nullptr, false);
    return parsed.is_discarded() ? std::nullopt : std::optional(std::move(parsed));
}

std::string WriteJson(const Json& value, int indent) {
    return value.dump(indent, ' ', false, Json::error_handler_t::replace);
}

std::string MakeId() {
    std::random_device random;
    const auto part = [&](int digits) { return fmt::format("{:0{}x}", random() >> (32 - 4 * digits), digits); };
    return fmt::format("{}-{}-4{}-a{}-{}{}", part(8), part(4), part(3), part(3), part(8), part(4));
}

}
