#include "game/screens/gallery.h"
#include "engine/base/assets.h"
#include "game/progress/equip_data.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/reward_grant.h"
#include "game/ui/option_list_popup.h"
#include "game/ui/popups/rewards/reward_list_view.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

#include <filesystem>

BasePanel& OpenExample(PanelId id) {
    BasePanel& panel = PanelManager::PushPanel(id);
    const std::filesystem::path prefab = PanelManager::PrefabOf(id);
    const std::string example = prefab.parent_path() / "examples" / prefab.filename();
    if (Service<Assets>().Has(example)) ApplyPrefab(panel.gameObject, example);
    return panel;
}

void Gallery::Start() {
    std::vector<std::string> names;
    for (const auto& [name, id] : TypeOf<PanelId>().members)
        if (PanelManager::Has(PanelId(id))) names.emplace_back(name);
    const auto list = gameObject.GetInChildren<OptionListPopup>();
    list->Show({0, -40}, {680, 900}, {204, 64}, names);
    list->optionChosen.Add(this, [](int, const std::string& name) { OpenExample(Value(name).As<PanelId>()); });
}

void Gallery::OpenChest(int type) {
    Rewards found = EquipData::OpenChest(type, false);
    found.push_back({{}, RewardKind::Coins, 0, 500});
    found.push_back({{}, RewardKind::Gems, 0, 20});
    const Rewards given = GrantRewards(found);
    PanelManager::PushPanel<RewardListView>(PanelId::RewardReveal).Build(given, type - 1);
}

void Gallery::TakeOffer() {
    RewardVideoOffer::Start(this, "task_again", [] { GameDataManager::AddCoins(100, true); });
}
