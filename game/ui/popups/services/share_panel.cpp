#include "game/ui/popups/services/share_panel.h"
#include "engine/system/application.h"
#include "engine/system/input.h"
#include "game/data/tables/localization.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/services/names.h"

#include <filesystem>

using Brindlekit::ShareResult;

void SharePanel::Show(const Brindlekit::ShareContent& what, Done whenDone) {
    file = what.image.empty() ? what.video : what.image;
    text = what.text + (what.text.empty() || what.address.empty() ? "" : "\n") + what.address;
    kept = file.empty() ? "" : what.image.empty() ? "film" : "picture";
    done = std::move(whenDone);
    result = ShareResult::Cancelled;
}

void SharePanel::KeepPicture() {
    const bool isThere = std::filesystem::is_regular_file(file);
    if (isThere) Application::KeepPicture(file);
    End(isThere, Texts::pictureKept);
}

void SharePanel::CopyText() { End(Application::CopyText(text), Texts::textCopied); }

void SharePanel::Update() {
    if (Input::WentDown("Escape") && PanelManager::Top<SharePanel>()) CloseTop();
}

void SharePanel::End(bool success, const char* message) {
    result = success ? ShareResult::Completed : ShareResult::Failed;
    PanelManager::ShowToast(Localization::Get(success ? message : Texts::shareFailed));
    CloseTop();
}

void SharePanel::OnExit() {
    BasePanel::OnExit();
    if (const Done call = std::exchange(done, {})) call(result);
}
