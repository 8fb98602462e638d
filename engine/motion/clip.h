#pragma once

#include "engine/base/type.h"
#include "engine/motion/tween.h"

// A movement as data. Clips stand in files below assets/clips, several in one, which may start "from" another file:
//     {
//       "idle": { "length": 1.6, "loop": true, "keys": { "Figure.lift": [[0, 0], [0.8, 0.03], [1.6, 0]] } },
//       "walk": { "length": 0.4, "loop": true, "during": "moving", "keys": { "Hat/rotation": [[0, [0, 0, 6]]] } },
//       "attack1": { "length": 0.5, "speedBy": "attackSpeed", "then": "idle", "events": [[0.25, "OnAttackEvent", 1]] }
//     }
struct ClipEvent {
    float time = 0;
    std::string method;  // called on a component beside the animator, or on the nearest one above that has it
    Value argument;
};
void Read(const Value& from, ClipEvent& to, const Place& at);  // [0.25, "OnAttackEvent", 1]

// Numbers, also those of places and colours ([255, 255, 255, 0]), change smoothly between the keys, all else jumps.
struct ClipKey {
    float time = 0;
    Value value;
    Ease ease = Ease::InOutSine;  // on the way here
};
void Read(const Value& from, ClipKey& to, const Place& at);  // [0.2, 1.5] or [0.2, 1.5, "OutQuad"]

struct Clip {
    std::string name;  // also that of the state that plays it
    float length = 0;
    bool loop = false;
    int layer = 0;             // 1: plays on top of the others, and leaves when it has ended
    std::string then = {};     // the state that follows; empty: it stays at its end
    std::string during = {};   // plays instead of the default state while this bool parameter is true
    std::string speedBy = {};  // float parameter that multiplies its speed, once it is set
    std::vector<ClipEvent> events = {};
    // What moves: "position", "rotation", "scale" and "active" of an object and fields of its components. Those of a
    // part stand behind its path: "Hat/rotation".
    OrderedMap<std::string, std::vector<ClipKey>> keys = {};

    float TimeOf(const std::string& method) const;  // at which it is first called; 0 when it never is
};

Value Sample(const std::vector<ClipKey>& track, float time);

// The clips of every file, read once.
class Clips {
public:
    using File = std::shared_ptr<const std::vector<Clip>>;
    File Load(const std::string& path);

private:
    OrderedMap<std::string, File> files;
};
