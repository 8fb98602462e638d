#include "game/ui/trusted_time.h"
#include "game/data/tables/localization.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/framework/trusted_clock.h"
#include "game/ui/names.h"
#include "game/ui/panel_manager.h"

void GameUtil::RunWhenTimeSynced(Component& owner, std::function<void()> onSynced, std::function<void()> onFailed,
                                 std::function<void()> onSyncedAfterWait) {
    if (TrustedClock::IsSynced()) return onSynced();
    TrustedClock::RequestSync();
    PanelManager::ShowOverlay();
    PerFrameCallbacker::StartTask(PerFrameCallbacker::get_Instance(), "trusted time", [=, self = Ref(owner)] {
        if (TrustedClock::IsSyncing()) return true;
        PanelManager::HideOverlay();  // whoever waited may be gone
        if (!self || !self->IsActive()) return false;
        if (TrustedClock::IsSynced()) onSyncedAfterWait ? onSyncedAfterWait() : onSynced();
        else {
            if (onFailed) onFailed();
            PanelManager::Refuse(Localization::Get(Texts::offline));
        }
        return false;
    });
}
