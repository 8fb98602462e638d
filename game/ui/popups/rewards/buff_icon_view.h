#pragma once

#include "engine/picture/color.h"
#include "engine/scene/component.h"

// The icon of an ability or skill that is at work in a run. It swells when that helps, turns grey while it is used up, and
// returns to the pool when it has gone.
class BuffIconView : public Component {
public:
    enum class Kind { Item = 1, Skill };

    std::vector<Color> tintColors;  // usual, used up
    Kind iconKind = Kind::Skill;
    int itemId = 0, skillId = 0;  // one of them

    void Show(Kind kind, int id);  // each time it comes from the pool
    void Start() override;
    void Refresh();

private:
    void Pulse();
};
