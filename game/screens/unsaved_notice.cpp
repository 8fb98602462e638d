#include "game/screens/unsaved_notice.h"
#include "engine/scene/scene.h"
#include "engine/side_world.h"
#include "engine/system/application.h"
#include "game/data/tables/localization.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/level/names.h"
#include "game/progress/names.h"
#include "game/save/save_store.h"
#include "game/screens/names.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

std::string UnsavedNotice::Why() {
    switch (SaveStore::GetTrouble()) {
        case SaveStore::Trouble::DiskIsFull: return Localization::Get(Texts::diskIsFull);
        case SaveStore::Trouble::DiskFails: return Localization::Get(Texts::diskFails);
        default: return "";
    }
}

// The launch screen is gone in a moment, and home has a box of its own.
static void TellInARun() {
    const auto tell = [] {
        const std::string why = UnsavedNotice::Why();
        if (!why.empty() && Service<Scene>().current == Scenes::run) PanelManager::ShowToast(why);
    };
    PerFrameCallbacker::AddTimer({}, tell, false, 1);
}

void UnsavedNotice::SetUp() {
    Service<SaveStore>().onFailure.Add({}, TellInARun);
    Service<Scene>().loaded.Add({}, TellInARun);
}

void UnsavedNotice::AskToQuit() {
    const bool isLost = SaveStore::GetTrouble() == SaveStore::Trouble::FolderIsGone;
    std::string body = Localization::Get(isLost ? Texts::saveIsGone : Texts::quitBody);
    if (const std::string why = Why(); !why.empty()) body = why + '\n' + Localization::Get(Texts::quitUnsaved);
    auto& box = PanelManager::PushPanel<MessagePopup>(PanelId::Message);
    box.Show(body, Texts::quitTitle, {Texts::quitYes, Application::Quit}, {Texts::quitNo, BasePanel::CloseTop});
    UnsavedNotice& self = Service<UnsavedNotice>();
    self.question = box;
    box.whenClosed = [&self] { self.question = nullptr; };
}

// Who closes the window once more while he is asked has answered.
bool UnsavedNotice::MayClose() {
    SaveStore::FlushIndex();  // he may have made some room while the window was minimised
    UnsavedNotice& self = Service<UnsavedNotice>();
    if (Why().empty() || self.question || self.isDue) return true;
    if (!SideWorld::IsOpen()) return !Guard(nullptr, "question", &AskToQuit);
    self.isDue = true;
    const auto ask = [&self] {
        self.isDue = false;
        AskToQuit();
    };
    PerFrameCallbacker::AddTimer({}, ask, false, 0);  // when the show is over
    return false;
}
