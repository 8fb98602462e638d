#include "game/data/program/app.h"
#include "engine/base/assets.h"
#include "engine/picture/drawing.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/save/keyed_value.h"

static const std::string defaultCountry = "US";
static const std::string region = "CN";
static const std::string servers = "app_settings.servers.json";

void App::SetUp() {
    DataTable<AppSettingsRow>::Load("app_settings", true);
    const AppSettingsRow* row = DataTable<AppSettingsRow>::Get("lumbrook");
    if (row && !row->identifier.empty()) {
        settings = *row;
    } else {
        Log("tables/app_settings.json: lumbrook has no identifier, so the built-in settings count");
        const Application::Settings& own = Service<Application>().settings;
        settings.name = own.productName;
        settings.identifier = own.identifier;
    }
    if (Assets& assets = Service<Assets>(); assets.Has(servers)) assets.LoadInto(settings, servers);
    if (settings.version.empty()) settings.version = Application::Version();
    if (deviceId.Value().empty()) deviceId = Application::DeviceId();
}

std::string App::GetSettingsName() {
    const std::string& name = GetSdkSettings().name;
    return name + (name.ends_with('.') ? "" : ".") + "desktop";
}

std::string App::GetCountryCode() {
    const std::string country = Application::Country();
    return country.empty() ? defaultCountry : country;
}

bool App::IsInRegion() { return GetCountryCode() == region; }

// "Debian 12.5" has 12.5.
static std::string FirstNumber(const std::string& text) {
    const std::size_t start = std::min(text.find_first_of("0123456789"), text.size());
    std::string number = text.substr(start, text.find_first_not_of("0123456789.", start) - start);
    return number.substr(0, number.find('.', number.find('.') + 1));
}

float App::GetOsVersionNumber() { return Shortcuts::Parse<float>(FirstNumber(Application::SystemText())); }
int App::GetDeviceModelNumber() { return Shortcuts::Parse<int>(FirstNumber(Application::DeviceModel())); }

std::string App::GetUserId() {
    App& app = Service<App>();
    if (app.userId.Value().empty()) app.userId = Application::DeviceId();
    return app.userId;
}

void App::Haptic(int kind) {
    if (IsHapticsOn()) Service<App>().onHaptic.Send(kind);
}

void App::RequestReview() {
    App& app = Service<App>();
    if (!app.reviewAsked) app.reviewAsked = true;
    app.onReviewRequested.Send();
}

void App::ShareScreenshot() {
    PerFrameCallbacker::Post([] {
        const std::string file = Application::PersistentPath() + "/screenshot.png";
        Service<Drawing>().Save(file);
        ShareImage(file);
    });
}

void App::FlushSaveIndex() {
    const bool wasOn = SaveStore::SetSavingEnabled(true);
    if (!wasOn) SaveStore::LoadIndex();
    Service<App>().savedFlag = false;
    SaveStore::FlushIndex();
    SaveStore::SetSavingEnabled(wasOn);
}
