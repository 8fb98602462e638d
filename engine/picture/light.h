#pragma once

#include "engine/picture/mesh.h"

namespace Workshop {

// The light of all photographs: one warm lamp to the upper left, and a soft sky, warmer on the lamp's side.

// The build gives this another value whenever the code that takes photographs has changed: then all that the cache keeps is
// made anew.
unsigned LightVersion();

inline const glm::vec3 lampWay = glm::normalize(glm::vec3(-0.62f, 1, -0.1f));  // from the board to the lamp
inline const glm::vec3 lampColor{1, 0.87f, 0.68f};

// The sky's light from several directions at once, of which only the sum and the number matter.
glm::vec3 SkyLight(glm::vec3 sumOfWays, float number);
const glm::vec3& OpenFloor();  // the light on a floor with nothing around
float Exposure();              // with which the open floor looks as it is painted

// One of `count` ways that share the half-sphere above the board evenly.
glm::vec3 SkyWay(int index, int count);

// What can be seen from one direction: a depth map, drawn without the graphics card.
class ShadowMap {
public:
    struct Scope {  // a ball that holds all there is
        glm::vec3 center;
        float radius;
    };
    ShadowMap() = default;
    ShadowMap(glm::vec3 way, int size, const Scope& scope, const Mesh& mesh);

    glm::vec3 way{0};
    float Texel() const { return 2 * scope.radius / static_cast<float>(size); }  // its width in the world
    float Seen(glm::vec3 point, float tolerance) const;                          // 0 to 1

private:
    glm::vec3 Project(glm::vec3 point) const;  // texels, and the height along the way
    void Fill(const glm::vec3 (&corners)[3]);

    int size = 0;
    Scope scope{};
    glm::vec3 right{0}, up{0};
    std::vector<float> heights;
};

}
