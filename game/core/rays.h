#pragma once

#include "engine/picture/picture.h"

class Collider;

// Whom rays meet on the board, and lines that show where they go.
namespace GameUtil {

struct Fan {
    Vec3 origin;
    Quat rotation{1, 0, 0, 0};  // its middle looks ahead
    float halfAngle = 180;      // degrees
    int count = 30;             // of gaps between rays
    float length = 10;
    unsigned mask = 0;
};
std::vector<Ref<Collider>> RaycastFan(const Fan& fan);  // all that its rays cross, each once

std::vector<Ref<Collider>> LineHits(const Line& line, unsigned mask);  // whoever stands on a drawn line first

// A red line from an object to whatever stands ahead; empty when nothing does.
Ref<Line> CreateAimLine(GameObject& owner, unsigned mask, float tilt, float width);

// Draws where a shot would fly that bounces off what the mask has. `yaw` is seen from where the owner looks.
void DrawBounceLine(const GameObject& owner, Line& line, int bounces, unsigned mask, float yaw = 0);

}
