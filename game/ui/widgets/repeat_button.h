#pragma once

#include "engine/ui/ui.h"

// Goes on while a finger holds the Button beside it, and while the game stands still, too. The first time is that of
// the button itself.
class RepeatButton : public Component {
public:
    float repeatInterval = 0.1f;  // seconds
    bool once = false;            // for each time that it is held
    WiredEvent onRepeat;

    void Start() override;
    void Update() override;

private:
    Ref<Button> button;
    float held = 0;  // seconds that have not led to a repetition yet
    bool fired = false;
};
