#pragma once

#include "game/progress/level_records.h"
#include "game/ui/base_panel.h"

#include <optional>

// Panel 58: a hero has finished a chapter without gear and upgrades, and brings meeples home.
class LevelCellView : public BasePanel {
public:
    std::string picture, heroName, chapterName;
    int amount = 0;

    void OnEnter() override;
    void Claim();

private:
    std::optional<ConfigRegistryEntry> finish;
};
