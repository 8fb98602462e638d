#pragma once

#include "engine/picture/color.h"
#include "engine/scene/component.h"

// On an effect that a unit has for a while: the whole figure gets a coat of its colour, and a mark hangs over its bar,
// where no number covers it.
class StatusLook : public Component {
public:
    Color glaze;  // its alpha tells how thick
    Ref<GameObject> mark;

    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    void PlaceMark(const GameObject& unit) const;
};
