#pragma once

#include "engine/scene/component.h"

class SphereCollider;

// What a hero's landing can leave for a moment: a wave that throws back whoever is in it, or a blast whose sparks fly to
// all sides. It comes from the object pool and returns by itself.
class AreaDamage : public Component {
public:
    enum class Mode { Push, Blast };

    float lifetime = 0.3f;  // seconds
    float radius = 4;

    static void Leave(Mode mode, Vec3 place);

    void OnTriggerEnter(Collider& other) override;
    void OnDisable() override;

private:
    void Begin();
    void FireSparks();

    Mode mode = Mode::Push;
};
