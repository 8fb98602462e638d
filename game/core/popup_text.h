#pragma once

#include "game/core/value_bar.h"

// One floating number or word over a unit. It returns to the pool by itself.
class PopupText : public Component {
public:
    Ref<Text> label;

    HitDisplay display;
    int number = 0;

    void Show(const HitDisplay& shownDisplay, int shownNumber);
};
