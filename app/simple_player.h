#pragma once

#include "app/stage.h"

class BasePanel;

// Plays whole runs as people do, with a thumb on the joystick: for tests, for measuring, and in the game itself, where F11
// lets him take over. He takes the first card of every choice, meets who waits in a room, and goes on to the next one.
class SimplePlayer {
public:
    enum class Habit {
        Shoots,  // and runs from where it would be hit
        Stands,  // touches nothing, and stays
        Flees,   // never stops, so it never shoots
    };
    SimplePlayer() = default;  // in a game that somebody else runs
    explicit SimplePlayer(Stage& stage, Habit habit = Habit::Shoots) : stage(&stage), habit(habit) {}

    void Play(std::chrono::duration<double> time);  // on the stage
    void Step(float seconds);                       // what he does in the frame that comes

    bool isOn = false;  // in the game itself

protected:
    // It takes the first card, gets up again if that costs nothing, and closes whatever else asks or tells.
    virtual void Answer(BasePanel& panel);

private:
    void Decide();
    void Move();
    bool ShootsInVain(bool isEarning);
    bool IsTooFar() const;
    static bool WalkEarns();
    bool StepEarns() const;
    static Vec2 WayTo(Vec3 goal);
    static Vec2 WayToMonster();
    static Vec2 WayOn();
    Vec2 WayOut() const;
    static float SafeTime(Vec3 place);

    Stage* const stage = nullptr;
    const Habit habit = Habit::Shoots;
    bool runs = false;
    Vec2 way{0, 0};  // where it ran last
    bool touches = false;
    float secondsLeft = 0;  // until it decides anew
    int lastHealth = 0;     // of all monsters together
    int vainDecisions = 0;  // since it fell
};
