#pragma once

#include "engine/scene/component.h"

// A number that shrinks a little, fades, and goes to sleep. It stands on a Text.
class NumberPopup : public Component {
public:
    void Show(int value);  // also while it still fades

    void Awake() override;
    void OnEnable() override;
    void Update() override;

private:
    float fullSize = 0;
    double startTime = 0;
};

// Shows each number on the first popup below it that sleeps; if none does, the first has to start again.
class NumberPopupPool : public Component {
public:
    void Show(int value);
};
