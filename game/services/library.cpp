#include "game/services/library.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/picture/pictures.h"
#include "framework/unitls_manager.h"
#include "game/data/program/app.h"
#include "game/framework/app_bootstrap.h"
#include "game/online/consent.h"
#include "game/services/sdk_settings.h"

static SavedValue<bool> Recognise() { return SavedValue<bool>("may_recognise"); }

static void FitToWindow() {
    const auto size = VisibleSize() / Library::unitsPerPoint;
    Brindlekit::Resize(size.x, size.y, VisibleScale() * Library::unitsPerPoint);
}

static void OpenStore() {
    const SdkSettings* settings = SdkSettingsAsset::Load();
    Brindlekit::UnitlsManager::shareM().gotoAppStoreWriteReviewWithAppId(settings ? settings->appleAppId : "");
}

void Library::SetUp(std::shared_ptr<Brindlekit::ViewController> views, bool threads, const std::string& settingsFile) {
    const Application::Settings& own = Service<Application>().settings;
    Brindlekit::Start({.folder = own.dataFolder + "/services",
                       .home = own.home,
                       .settings = settingsFile,
                       .name = own.productName,
                       .identifier = own.identifier,
                       .version = App::GetAppVersion(),
                       .build = fmt::to_string(AppBootstrap::GetVersionCode()),
                       .language = Application::LanguageCode(),
                       .country = App::GetCountryCode(),
                       .clock = [] { return Service<Clock>().date; },
                       .log = LogNote,
                       .mayTrack = MayRecognise,
                       .viewController = std::move(views),
                       .mayConnect = Consent::IsGiven(),
                       .goesOn = own.goesOn,
                       .threads = threads});
    FitToWindow();
    Service<Consent>().onAgreed.Add({}, [] { Brindlekit::LetConnect(true); });
    Service<App>().onReviewRequested.Add({}, OpenStore);
    Service<Application>().onPause.Add({}, [wasPaused = !own.goesOn](bool paused) mutable {
        if (std::exchange(wasPaused, paused) == paused) return;
        Brindlekit::Tell(paused ? Brindlekit::Moment::EnteredBackground : Brindlekit::Moment::BecameActive);
    });
}

bool Library::HasStore() { return Brindlekit::IsRunning() && Brindlekit::UnitlsManager::shareM().hasStore(); }

Library::~Library() { Brindlekit::End(); }

void Library::Frame(float seconds) {
    FitToWindow();
    Brindlekit::Frame(seconds);
}

bool Library::HasServers() {
    return Consent::HasAddresses() || (Brindlekit::IsRunning() && Brindlekit::HasAddresses());
}

bool Library::MayRecognise() { return Recognise(); }
void Library::SetMayRecognise(bool may) { Recognise() = may; }
