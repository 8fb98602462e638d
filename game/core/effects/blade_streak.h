#pragma once

#include "engine/scene/component.h"

class Line;

// What a blade draws into the air: as wide and as far as the blow reaches. Each Line below it is a streak, and the place of
// the Line's object tells at which height (y) and at which share of the reach (z).
class BladeStreak : public Component {
public:
    float reach = 8;
    float halfAngle = 30;     // degrees
    float speed = 700;        // degrees per second
    float tail = 60;          // degrees behind the blade
    bool startsLeft = false;  // of whoever strikes
    Ref<GameObject> owner;    // it goes with him

    void Awake() override;
    void OnEnable() override;
    void LateUpdate() override;

private:
    void Draw(Line& line, Vec3 place, float from, float to) const;

    struct Streak {
        Ref<Line> body, tip;
    };
    std::vector<Streak> streaks;
    double startTime = 0;
};
