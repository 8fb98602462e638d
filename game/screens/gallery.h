#pragma once

#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

// Opens a panel as players see it: filled with the example that stands beside its prefab, if there is one. Others have a
// number: that of "AccountSync 2" is examples/account_sync_2.json.
BasePanel& OpenExample(PanelId id, int number = 1);
BasePanel& OpenExample(const std::string& name);
std::vector<std::string> AllExamples();

// For developers: scenes/gallery.json shows whatever there is to open.
class Gallery : public Screen {
public:
    int page = 0;

    void Start() override;
    void OpenChest(int type);  // with some money, so that there is something to fly
    void TakeOffer();
    void ShowMessage();  // that hides for a moment, while the game goes on
};
