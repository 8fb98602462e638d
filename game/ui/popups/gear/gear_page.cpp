#include "game/ui/popups/gear/gear_page.h"
#include "engine/scene/scene.h"
#include "engine/ui/ui.h"
#include "game/framework/event_bus.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/names.h"
#include "game/ui/names.h"
#include "game/ui/popups/gear/gear_actions.h"

#include <ranges>

void GearPage::Awake() {
    Watch({Events::equipmentChanged}, [this] {
        hasBetter = EquipData::HasBetterItem();
        canMerge = EquipData::HasMergeableSet();
    });
}

void GearPage::AutoEquip() { ::AutoEquip(); }

static constexpr auto views = "GearViews";

void GearPage::Open(const std::string& view) {
    EventBus::Send(Events::covered);
    Scene::Find(views)->Find(view)->SetActive(true);
}

bool GearPage::CloseView() {
    const Ref<GameObject> all = Scene::Find(views);
    if (!all) return false;
    for (const auto& each : all->Children() | std::views::reverse) {
        if (!each->IsActive()) continue;
        Button& close = *each->FindBelow("Close")->Get<Button>();
        close.Press();  // does nothing while the view shows what has happened
        close.Release();
        return true;
    }
    return false;
}
