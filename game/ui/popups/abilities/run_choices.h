#pragma once

#include "engine/scene/component.h"

// Opens what the hero has to choose, and shows what he has found.
class RunChoices : public Component {
public:
    void Awake() override;
};
