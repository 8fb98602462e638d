#pragma once

#include "engine/scene/component.h"

class Line;

// What a blade draws into the air: as wide and as far as the blow reaches. Each Line below it is a streak, and the place of
// the Line's object tells at which height (y) and at which share of the reach (z).
class BladeStreak : public Component {
public:
    float reach = 8;
    float halfAngle = 30;     // degrees, and so are
    float speed = 700;        // those in a second,
    float tail = 60;          // and those behind the blade
    bool startsLeft = false;  // of whoever strikes

    void Awake() override;
    void OnEnable() override;
    void LateUpdate() override;

private:
    void Draw(Line& line, float from, float to) const;

    std::vector<Ref<Line>> lines;
    double startTime = 0;
};
