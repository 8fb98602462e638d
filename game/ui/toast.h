#pragma once

#include "engine/ui/ui.h"

// A short message above everything. It rises, holds and goes by itself: PanelManager::ShowToast.
class Toast : public Component {
public:
    static constexpr int loud = 1;  // on a card of its own, and in large letters; the next message ends it

    Ref<Text> text;

    void Awake() override;
    void Show(const std::string& message, int newStyle);

private:
    int style = 0;
};
