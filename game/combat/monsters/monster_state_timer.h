#pragma once

#include "engine/scene/component.h"

#include <array>

class Monster;

enum class MonsterState { Idle, Moving, Attacking };

// What a monster is at: it idles, moves and attacks in turn, each for a while. What it does then is the monster's own
// affair; this keeps the time, and draws what comes next.
class MonsterStateTimer : public Component {
public:
    static constexpr float usualTime = -1;

    std::array<float, 3> durations{};  // seconds, by state; 0 skips it
    float attackAfterMoving = 1;       // chances; else it moves once more,
    float moveAfterIdling = 1;         // or idles

    MonsterState state = MonsterState::Idle;
    MonsterState next = MonsterState::Idle;

    void EnterState(MonsterState newState, float seconds = usualTime);  // unless it is dead or under control
    void AdvanceState() { EnterState(next); }

    void Awake() override;
    void Start() override;
    void Update() override;

private:
    MonsterState DrawNext() const;

    Ref<Monster> monster;
    double endTime = 0;
};
