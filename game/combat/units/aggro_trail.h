#pragma once

#include "engine/scene/wired_event.h"
#include "game/combat/units/unit.h"

class Trail;

// A unit whose trail draws whoever of the other side crosses it, as long as he stands there. Events of its prefab come
// with it: some again and again, others when somebody asks for them.
class AggroTrail : public Component {
public:
    struct TimedEvent {
        float interval = 1;  // seconds at least between two times
        WiredEvent event = {};
        double lastTime = 0;

        void Fire();  // unless it is too soon
    };
    std::vector<TimedEvent> events;  // come by themselves
    std::vector<TimedEvent> onCall;  // come with FireTimedEvent

    bool sweeps = true;  // no: it only has events
    float width = 1;     // of what the trail covers
    float weight = 5;    // of its pull, times the speed of whom it draws

    void FireTimedEvent(int index) { onCall.at(index).Fire(); }

    void Awake() override;
    void Update() override;

private:
    void Sweep();
    void Offer(Vec3 from, Vec3 to);

    Ref<Unit> unit;
    Ref<Trail> trail;
    Ref<Unit> drawn;  // the last one
};
