#pragma once

#include "engine/scene/component.h"

// A movement as data. Clips stand in files below assets/clips, several in one:
//     { "walk": { "length": 0.4, "loop": true, "keys": { "Body": { "lift": [[0, 0], [0.2, 0.2], [0.4, 0]] } } },
//       "attack1": { "length": 0.5, "events": [[0.25, "OnAttackEvent", 1]] } }
struct ClipEvent {
    float time = 0;
    std::string method;  // called on the components beside the animator, then on those above
    Value argument;
};

struct Clip {
    std::string name;
    float length = 0;
    bool loop = false;
    std::vector<ClipEvent> events;
};

// Plays clips as states, by name. Its speed also slows what waits for the clips' events.
class Animator : public Component {
public:
    std::string clips;  // file below assets, "clips/bat.json"
    std::string defaultState = "idle";
    float speed = 1;
    bool unscaled = false;  // runs on while the game is paused

    void Play(const std::string& state, float fromShare = 0);  // unknown states change nothing but the log
    const std::string& State() const;
    float StateShare() const;  // of its length; above 1 after a clip that does not loop has ended

    // Parameters: the file's "transitions" react to them.
    void SetBool(const std::string& parameter, bool value);
    void SetFloat(const std::string& parameter, float value);
    void SetTrigger(const std::string& parameter);
    bool GetBool(const std::string& parameter) const;
    float GetFloat(const std::string& parameter) const;

    // Every animator has its own copies of the clips, so an event that is added stays with it.
    const std::vector<Clip>& Clips() const;
    const Clip* FindClip(const std::string& name) const;      // null when there is none
    bool AddEvent(const std::string& clip, ClipEvent event);  // false when the clip is missing or shorter
};
