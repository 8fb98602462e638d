#include "game/screens/launch_screen.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/picture/pictures.h"
#include "engine/scene/scene.h"
#include "engine/system/application.h"
#include "game/data/program/resource_version.h"
#include "game/data/tables/localization.h"
#include "game/framework/app_bootstrap.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"
#include "game/online/consent.h"
#include "game/online/switches/config_switches.h"
#include "game/progress/run_start.h"
#include "game/screens/names.h"
#include "game/services/ads/remote_config.h"
#include "game/services/analytics.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

static constexpr float moment = 0.1f;  // seconds in which the player sees what is there already
static constexpr int patience = 10;    // seconds, after which the check can be skipped and no server is waited for

static std::string DrawTip() {
    std::vector<std::string> all;
    for (int i = 1; !Localization::Get(fmt::format(Texts::tip, i)).empty(); ++i)
        all.push_back(fmt::format(Texts::tip, i));
    if (all.empty()) return "";
    return Random(static_cast<std::uint64_t>(Service<Clock>().date)).Pick(all);  // leaves the game's chance alone
}

// The look for new data comes first: it has to mend whatever older ones have broken.
void LaunchScreen::Start() {
    PerFrameCallbacker::AddTimer(
        this, [this] { BeginResourceCheck(); }, false, moment);
    startTime = Service<Clock>().sinceBoot;
    Service<Scene>().Load(nextScene, true);
    tip = DrawTip();
}

void LaunchScreen::BeginResourceCheck() {
    halted = !AppBootstrap::CheckVersionCode();
    if (halted) {
        PanelManager::PushPanel<MessagePopup>(PanelId::Message)
            .Show(Localization::Get(Texts::tooOld), Texts::tooOldTitle, {Texts::quit, Application::Quit}, {});
        return;
    }
    const Ref<LaunchScreen> self(this);  // an answer may come when nobody waits any more
    ResourceVersion::CheckForUpdate(
        [self](int code) {
            if (self) self->OnCheckResult(code);
        },
        [self](float value) {
            if (self) self->OnCheckProgress(value);
        });
}

void LaunchScreen::OnCheckProgress(float value) {
    if (phase == Phase::Starting) ShowBoard();  // a download may take a while
    phase = Phase::Checking;
    checkTarget = value;
}

void LaunchScreen::ShowBoard() {
    PerFrameCallbacker::AddTimer(
        this, [this] { isBoardSeen = true; }, false, moment);
}

void LaunchScreen::OnCheckResult(int code) {
    hasNewFiles = code == ResourceVersion::Updated;
    if (hasNewFiles) checkTarget = 1;  // the bar runs to its end first
    else FinishCheck();
}

void LaunchScreen::OnSkipPressed() {
    ResourceVersion::Cancel();
    skipped = true;
    canSkip = false;
}

void LaunchScreen::Update() {
    if (halted || finished) return;
    const float delta = Service<Clock>().delta;
    if (phase == Phase::Loading) RunLoading(delta * fillSpeed / 100);
    if (phase == Phase::Starting || phase == Phase::Checking) RunCheck(delta);
}

void LaunchScreen::RunCheck(float delta) {
    waitTime += delta;
    canSkip = !skipped && waitTime >= patience;
    progress = std::max(progress, std::min(progress + delta * fillSpeed / 100, checkTarget));
    if (hasNewFiles && (progress >= 1 || skipped)) FinishCheck();  // a full bar alone may still be unpacking
}

void LaunchScreen::FinishCheck() {
    if (phase == Phase::Loading) return;
    if (hasNewFiles) return AppBootstrap::LoadAll();  // all services have read the old ones
    phase = Phase::Loading;
    progress = 0;
    canSkip = false;
    ShowBoard();
    if (!skipped) LookForNewProgram();
}

// Nobody waits for the answer: one that comes too late counts at the next start.
void LaunchScreen::LookForNewProgram() {
    const auto offer = [self = Ref<LaunchScreen>(this)](bool isOffered, const std::string&, const std::string& text) {
        if (!isOffered || !self || self->finished) return;
        const std::string translated = Localization::Get(text);
        self->versionRecord.message = translated.empty() ? text : translated;
        self->ShowUpdatePrompt();
    };
    RemoteConfig::CheckForUpdate(offer, patience);
}

void LaunchScreen::RunLoading(float step) {
    const float ready = isBoardSeen ? PreparePictures() : 1;
    progress = std::max(progress, std::min(progress + step, ready));
    if (progress >= 1) ContinueToGame();
}

void LaunchScreen::ContinueToGame() {
    finished = true;
    const auto seconds = static_cast<int>(Service<Clock>().sinceBoot - startTime);
    Analytics::LogEvent("launch_time", seconds % 60);
    const auto goOn = [isOver = std::make_shared<bool>()] {
        if (std::exchange(*isOver, true)) return;
        Analytics::LogSceneEvent("launch");
        if (HasEverPlayed()) Service<Scene>().Activate();
        else StartFirstLevel();  // home would only flash up
    };
    PerFrameCallbacker::AddTimer(this, goOn, false, static_cast<float>(std::max(patience - seconds, 0)));
    TrustedClock::RunWhenSynced([=] { ConfigSwitches::EnsureFetched(goOn, false); }, false);
}

void LaunchScreen::StartDownload() {
    phase = Phase::Downloading;
    progress = received = whole = 0;
    const Ref<LaunchScreen> self(this);
    ResourceVersion::Download(
        versionRecord.version, versionRecord.address,
        [self](int status) {
            if (self) self->OnDownloadDone(status);
        },
        [self](const ProgressInfo& info) {
            if (!self) return;
            self->received = info.DownloadedMegabytes();
            self->whole = static_cast<float>(info.totalBytes) / (1 << 20);
            self->progress = info.progress;
        });
}

void LaunchScreen::OnDownloadDone(int status) {
    phase = status == ResourceVersion::Kept ? Phase::Starting : Phase::Failed;
    if (phase == Phase::Failed) return;
    PanelManager::ShowToast(Localization::Get(Texts::downloadDone));
    ShowUpdatePrompt();
}

void LaunchScreen::ShowUpdatePrompt() {
    halted = true;
    const auto update = [] {  // and it stays open
        Analytics::LogEvent("update_prompt", 1);
        if (const std::string site = Consent::Address(&AppSettingsRow::websiteUrl); !site.empty())
            Application::OpenUrl(site);
    };
    const auto later = [this] {
        Analytics::LogEvent("update_prompt", 0);
        PanelManager::PopPanel();
        halted = false;
        FinishCheck();
    };
    const auto message = versionRecord.message.empty() ? std::nullopt : std::optional(versionRecord.message);
    PanelManager::PushPanel<MessagePopup>(PanelId::UpdatePrompt)
        .Show(message, Texts::updateTitle, {Texts::updateYes, update}, {Texts::updateNo, later});
}

void LaunchScreen::ShowDownloadOffer() {
    halted = true;
    const auto fetch = [this] {
        PanelManager::PopPanel();
        StartDownload();
    };
    PanelManager::PushPanel<MessagePopup>(PanelId::Message)
        .Show(Localization::Get(Texts::offer), Texts::offerTitle, {Texts::offerYes, fetch},
              {Texts::quit, Application::Quit});
}
