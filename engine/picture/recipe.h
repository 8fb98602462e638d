#pragma once

#include "engine/picture/color.h"
#include "engine/picture/mesh.h"

#include <map>
#include <set>

namespace Workshop {

// A figure as its recipe below assets/figures describes it. A recipe is a text; each line adds a shape:
//
//     stand foe .64                 a painted base of that radius: friend, foe; none; scenery has no outline either
//     scale 1.2                     of the whole figure
//     turn cream : .36,0 .44,.12    a profile (radius,height) turned on the lathe; / after a point makes it sharp, a
//                                   paint there begins a band
//     ball, box, ring, eyes, dots   dots lie on the shape before them
//     part arm                      the shapes from here on can move together
//     pose throw arm rot -60,0,0 about .4,.6,0
//     like knight                   begins with all lines of another recipe,
//     swap navy berry               in other paints
//
// The front is -z. Shapes take: at, rot, size, scale, r, bevel, gap, arc, y; `twin` mirrors one to the other side,
// `around 7` repeats it in a circle.
struct Model {
    Mesh mesh;
    std::size_t baseVertices = 0;  // the first ones; the others lean back
    float foot = 0;                // the height where they begin
    bool hasOutline = true;
    std::string pose;  // none when the recipe lacks the one that was asked for
};

struct PaintRow {  // of assets/look/paints.json
    Color color;
    Finish finish = Finish::Matte;
};

// "knight:attack@6": the recipe, then pose and heading, which may be missing. 0 faces the viewer, 6 looks to the left, 26
// to the right.
struct FigureName {
    std::string recipe, pose;
    int heading = 0;
};
FigureName SplitFigure(const std::string& figure);

class Recipes {
public:
    Recipes();  // reads the paints

    // What is wrong in a recipe is logged once; a missing one gives a plain pawn.
    Model Build(const std::string& figure, const std::string& pose) const;
    static std::set<std::string> PosesOf(const std::string& figure);
    Paint FindPaint(const std::string& name) const;  // throws when there is none

private:
    std::map<std::string, Paint> paints;
};

}
