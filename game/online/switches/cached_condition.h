#pragma once

#include <optional>

// Whether this player gets his prizes without ads, as the server has it. Worked out every ten seconds of play at most, since
// everybody who shows ads asks.
class CachedCondition {
public:
    static bool Evaluate();

private:
    std::optional<double> last;  // seconds of play
    bool value = false;
};
