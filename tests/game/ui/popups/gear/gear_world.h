#pragma once

#include "game/progress/game_data_manager.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/gear/equip_panel.h"
#include "tests/test_world.h"

// The player at home with his gear.
class GearWorld : public testing::Test {
protected:
    static EquipItem& Find(EquipSlot slot, int quality, int tierLevel = 0) {
        return *EquipData::AddItemsFromSpecs({{static_cast<int>(slot), quality, tierLevel}})[0];
    }
    EquipPanel& Detail() { return world.The<EquipPanel>(); }
    GameObject& Open(const std::string& view) {
        Tap(*world.Root().FindBelow("Buttons"), view);
        return *world.Root().FindBelow("GearViews")->Find(view);
    }
    void Tap(Button& button) {
        world.Click(button);
        world.Run(0.5s);
    }
    void Tap(GameObject& above, const std::string& path) { Tap(*above.Find(path)->Get<Button>()); }
    void Tap(GameObject& above, const std::string& list, std::ptrdiff_t cell) {
        Tap(above, fmt::format("{}/{}", list, cell));
    }
    void TapTwice(GameObject& above, const std::string& path) {
        Button& button = *above.Find(path)->Get<Button>();
        world.Click(button);
        world.Click(button);
    }
    std::string Toasts() {
        std::string texts;
        for (const auto& each : PanelManager::NoticeLayer().GetAllInChildren<Text>(false)) texts += each->text + "; ";
        return texts;
    }

    TestWorld world{"scenes/gear.json"};
};
