#pragma once

#include "engine/scene/component.h"

// Gives an effect its sound, whoever plays it.
class EffectSound : public Component {
public:
    std::string sound;

    void OnEnable() override;
};
