#pragma once

#include "engine/base/ordered_map.h"
#include "engine/scene/component.h"

class AudioSource;

// Sounds that last as long as a clip of the Animator beside it: steps, a whirl, a fuse, a beam. They are silent while
// the game stands still.
class StateLoopSound : public Component {
public:
    OrderedMap<std::string, std::string> sounds;  // by clip

    void Awake() override;
    void Update() override;
    void OnDisable() override { Stop(); }

private:
    void Stop();

    std::string clip;  // whose sound it is
    Ref<AudioSource> source;
    bool mutedByPause = false;
};
