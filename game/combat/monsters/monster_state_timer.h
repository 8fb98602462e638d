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
    float attackAfterMoving = 1;       // chance; else it moves once more
    float moveAfterIdling = 1;         // chance; else it goes on idling

    MonsterState state = MonsterState::Idle;
    MonsterState next = MonsterState::Idle;

    virtual void EnterState(MonsterState newState, float seconds = usualTime);  // unless it is dead or under control
    void AdvanceState() { EnterState(next); }

    void Awake() override;
    void Start() override;
    void Update() override;

protected:
    double endTime = 0;

private:
    float SecondsToBegin() const;
    MonsterState DrawNext() const;
    void LeaveObstacle();

    Ref<Monster> monster;
};

// Only notes what it is asked for: its monster acts on its own.
class PassiveStateTimer : public MonsterStateTimer {
public:
    void EnterState(MonsterState newState, float seconds = usualTime) override {
        next = newState;
        endTime = seconds;
    }
    void Start() override {}
};
