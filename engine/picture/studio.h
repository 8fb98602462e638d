#pragma once

#include "engine/picture/sitter.h"

namespace Workshop {

struct Photo {
    Pixels figure, shadow;        // the board is multiplied by the shadow
    View figureView, shadowView;  // what they show, in units from the figure's foot
};

// Takes photographs of figures.
class Studio {
public:
    Photo Take(const Sitter& sitter, int heading);

private:
    Program surface = MakeSurfaceProgram();
    Program print = MakePrintProgram();
    Rectangles paper{1};

    static Program MakePrintProgram();
};

}
