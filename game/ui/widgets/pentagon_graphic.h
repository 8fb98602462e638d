#pragma once

#include "engine/ui/ui.h"

// Shows five values at once: each moves a corner away from the middle. The corners are objects of their own, for
// instance the handles of five sliders.
class PentagonGraphic : public Graphic {
public:
    std::vector<Ref<GameObject>> corners;  // one after the other, all round
    float border = 0;
    Color borderColor;

    void Paint(CanvasPainter& painter, const Placed& at) const override;
};
