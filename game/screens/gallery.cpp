#include "game/screens/gallery.h"
#include "engine/base/assets.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/reward_grant.h"
#include "game/ui/message_popup.h"
#include "game/ui/option_list_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/popups/rewards/reward_list_view.h"
#include "game/ui/popups/rewards/reward_video_offer.h"

#include <fmt/format.h>

#include <filesystem>

static std::string ExampleOf(PanelId id, int number) {
    const std::filesystem::path prefab = PanelManager::PrefabOf(id);
    const std::string name = prefab.stem().string() + (number == 1 ? "" : fmt::format("_{}", number));
    return prefab.parent_path() / "examples" / (name + ".json");
}

BasePanel& OpenExample(PanelId id, int number) {
    BasePanel& panel = PanelManager::PushPanel(id);
    const std::string example = ExampleOf(id, number);
    if (number > 1 || Service<Assets>().Has(example)) ApplyPrefab(panel.gameObject, example);
    return panel;
}

BasePanel& OpenExample(const std::string& name) {
    const std::size_t end = name.find(' ');
    return OpenExample(Value(name.substr(0, end)).As<PanelId>(),
                       end == name.npos ? 1 : Value(name.substr(end + 1)).As<int>());
}

std::vector<std::string> AllExamples() {
    std::vector<std::string> names;
    for (const auto& [name, id] : TypeOf<PanelId>().members) {
        names.emplace_back(name);
        for (int i = 2; Service<Assets>().Has(ExampleOf(PanelId(id), i)); ++i)
            names.push_back(fmt::format("{} {}", name, i));
    }
    return names;
}

static constexpr auto pageExample = "Page";  // that the web view shows

void Gallery::Start() {
    std::vector<std::string> names = AllExamples();
    names.emplace_back(pageExample);
    const auto list = gameObject.GetInChildren<OptionListPopup>();
    list->Show({0, -40}, {680, 900}, {204, 64}, names);
    list->optionChosen.Add(this, [](int, const std::string& name) {
        if (name == pageExample) PanelManager::ShowLocalPage();
        else OpenExample(name);
    });
}

void Gallery::OpenChest(int type) {
    Rewards found = EquipData::OpenChest(type, false);
    found.push_back(RewardEntry::Of(ItemIds::Coins, 500));
    found.push_back(RewardEntry::Of(ItemIds::Gems, 20));
    ShowChest(GrantRewards(found), type);
}

void Gallery::TakeOffer() {
    RewardVideoOffer::Start(this, "task_again", [] { GameDataManager::AddCoins(100, true); });
}

void Gallery::ShowMessage() {
    auto& box = PanelManager::PushPanel<MessagePopup>(PanelId::Message);
    const auto hide = [&box] {
        box.Hide();
        const auto comeBack = [&box] {
            if (PanelManager::Top().Get() == &box) box.SetVisible(true);  // else it was closed meanwhile
        };
        PerFrameCallbacker::AddTimer(box, comeBack, false, 1);
    };
    box.Show(
        hide, [&box] { box.Close(); }, "The game goes on while this is hidden.", "A message");
    box.SetButtonLabels("Hide", "Close");
}
