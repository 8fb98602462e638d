#pragma once

#include "engine/picture/color.h"
#include "engine/scene/component.h"

class Figure;

// Makes a figure blink a few times, as a unit does that is hit.
class ColorFlash : public Component {
public:
    int flashCount = 3;
    Color flashColor;
    float interval = 1.0f / 60;  // seconds of colour, and as long without
    Ref<Figure> target;          // none: the first figure from here down

    void Flash();
};
