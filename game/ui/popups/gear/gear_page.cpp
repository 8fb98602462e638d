#include "game/ui/popups/gear/gear_page.h"
#include "engine/scene/scene.h"
#include "game/progress/equip_data.h"
#include "game/progress/names.h"
#include "game/ui/popups/gear/gear_actions.h"

void GearPage::Awake() {
    Watch({Events::equipmentChanged}, [this] {
        hasBetter = EquipData::HasBetterItem();
        mergeSets = static_cast<int>(EquipData::GetMergeGroups().size());
    });
}

void GearPage::WearBest() { ::WearBest(); }

void GearPage::Open(const std::string& view) { Scene::Find("GearViews")->Find(view)->SetActive(true); }
