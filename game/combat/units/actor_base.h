#pragma once

#include "engine/scene/component.h"
#include "game/core/timed_value_list.h"

class Animator;

// Whoever acts by clips and planned calls. Both run on animation time: half the speed, and everything that the actor
// has begun takes twice as long. At speed 0 it stands still.
class ActorBase : public Component {
public:
    Ref<Animator> animator;   // of this object or below; may be missing
    TimedValueList schedule;  // skills plan their calls here

    virtual void SetAnimSpeed(float speed);  // of clips, planned calls and tweens of this object
    virtual void EndAction();                // drops the planned calls and returns to the usual clip

    // Stretched to a duration, in seconds; below 0, as long as it is. A looping one is repeated for that time.
    void PlayClip(const std::string& clip, float duration = -1);
    void PlayTimeline(int id);

    void Awake() override;

protected:
    void RunSchedule();  // once a frame
    void SetAttackSpeed(float factor);
};
