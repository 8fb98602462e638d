#pragma once

#include "engine/base/signal.h"
#include "engine/motion/clip.h"
#include "engine/scene/component.h"

#include <array>
#include <map>

// Plays clips as states, by name. Its speed also slows what waits for the clips' events. What a clip moves goes back
// to its place when another one takes over. Switched on again, it starts anew.
class Animator : public Component {
public:
    std::string clips;  // file below assets, "clips/bat.json"
    std::string defaultState = "idle";
    float speed = 1;
    bool rests = false;     // a clip that loops waits at its end
    bool unscaled = false;  // runs on while the game is paused, as all do that stand on the screen's canvas

    void Play(const std::string& state, float fromShare = 0);  // unknown states change nothing but the log
    std::string State(int layer = 0) const;                    // empty when nothing plays there
    float StateShare(int layer = 0) const;  // of its length; above 1 when a clip that does not loop has ended
    float StateSpeed(int layer = 0) const;  // what its parameter makes of it; 1 without one

    // Parameters. A trigger plays the state of its name; what bools and floats do stands in the clips.
    void SetTrigger(const std::string& state) { trigger = state; }
    void SetBool(const std::string& parameter, bool value) { SetFloat(parameter, value); }
    void SetFloat(const std::string& parameter, float value) { parameters[parameter] = value; }
    bool GetBool(const std::string& parameter) const { return GetFloat(parameter) != 0; }
    float GetFloat(const std::string& parameter, float otherwise = 0) const;

    Signal<const Clip&> onStateEnter;
    Signal<const Clip&> onStateExit;

    // An event that is added stays with this animator, though all with the same file share its clips.
    const std::vector<Clip>& AllClips() const;
    const Clip* FindClip(const std::string& name) const;      // null when there is none
    bool AddEvent(const std::string& clip, ClipEvent event);  // false when the clip is missing or shorter

    void OnEnable() override;
    void Animate() override;

    struct Moved {  // something that a clip moves
        std::function<void(const Value& value)> set;
        Value rest;  // its value before
    };

private:
    struct Layer {
        Clips::File file;            // keeps the clip
        const Clip* clip = nullptr;  // null: nothing plays here
        float time = 0;
        int play = 0;  // counts the states it has entered
        std::size_t nextEvent = 0;
        std::vector<Moved*> moved = {};  // for each of the clip's keys
    };
    void Enter(Layer& layer, const Clip* clip, float time);
    void Show(Layer& layer);
    void Advance(Layer& layer, float seconds);
    bool SendEvents(Layer& layer, int play);  // false when one of them has started another state
    std::string NextState(const Layer& layer) const;
    Moved& Find(const std::string& key);
    Moved Bind(const std::string& key);

    mutable Clips::File file;  // of `path`, read when it is first needed
    mutable std::string path;
    std::array<Layer, 2> layers;
    std::map<std::string, float> parameters;
    std::map<std::string, Moved> moved;
    std::string trigger;
    bool isOnScreen = false;
};
