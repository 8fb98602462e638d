#include "engine/ui/rect.h"

// Gives way to the interface's own as soon as that is there.
__attribute__((weak)) void Read(const Value& from, Vec2& to, const Place& at) {
    std::vector<float> parts;
    Read(from, parts, at);
    if (parts.size() != 2) ThrowBadData("expected [x, y]");
    to = {parts[0], parts[1]};
}
