#pragma once

#include "app/stage.h"

// Plays as people do, with a thumb on the joystick: for tests, for measuring fights, and where nobody else can play.
// When a room is cleared it goes on to the next one.
class SimplePlayer {
public:
    enum class Habit {
        Shoots,  // and runs from where it would be hit
        Stands,  // touches nothing, and stays
        Flees,   // never stops, so it never shoots
    };
    explicit SimplePlayer(Stage& stage, Habit habit = Habit::Shoots) : stage(stage), habit(habit) {}

    void Play(std::chrono::duration<double> time);

private:
    void Decide();
    bool ShootsInVain();
    bool IsTooFar() const;
    static Vec2 WayTo(Vec3 goal);
    static Vec2 WayToMonster();
    static Vec2 WayToGate();
    Vec2 WayOut() const;
    static float SafeTime(Vec3 place);

    Stage& stage;
    const Habit habit;
    bool runs = false;
    Vec2 way{0, 0};  // where it ran last
    bool touches = false;
    int framesLeft = 0;     // until it decides anew
    int lastHealth = 0;     // of all monsters together
    int vainDecisions = 0;  // since it fell
};
