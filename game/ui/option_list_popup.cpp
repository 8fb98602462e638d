/*
 * Refills one popup for each use: Show places it and rebuilds its options, and Choose sends out
 * the picked one. An option outside the list throws.
 */
#include "game/ui/option_list_popup.h"
#include "engine/ui/controls.h"

void OptionListPopup::Show(Vec2 position, Vec2 size, Vec2 cellSize, const std::vector<std::string>& texts) {
    const auto rect = gameObject.Get<RectTransform>();
    rect->SetSize(size);
    rect->SetAnchoredPosition(position);
    gameObject.GetInChildren<Layout>()->cell = cellSize;
    options.clear();
    for (const std::string& each : texts) AddOption(each);
}

void OptionListPopup::Choose(int option) { optionChosen.Send(option, options.at(option).text); }
