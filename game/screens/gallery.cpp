#include "game/screens/gallery.h"
#include "engine/base/assets.h"
#include "game/ui/option_list_popup.h"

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
