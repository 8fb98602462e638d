#pragma once

#include "engine/picture/sitter.h"

namespace Workshop {

struct Photo {
    Pixels figure, shadow;        // the board is multiplied by the shadow
    View figureView, shadowView;  // what they show, in units from the figure's foot
};

// All that a photograph needs but the graphics card, so any thread can make it.
struct Negative {
    Negative(const Sitter& sitter, int heading);

    Mesh mesh;  // as the camera sees it
    View view;
    bool hasOutline;
    View shadowView;
    Pixels shadow;
};

// Takes photographs of figures.
class Studio {
public:
    Photo Print(const Negative& negative);

private:
    Program surface = MakeSurfaceProgram();
    Program print = MakePrintProgram();
    Rectangles paper{1};

    static Program MakePrintProgram();
};

}
