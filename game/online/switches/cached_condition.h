#pragma once

// Whether this player gets his prizes without ads, as the server has it. Worked out every ten seconds of play at most, since
// everybody who shows ads asks.
class CachedCondition {
public:
    static bool Evaluate();

private:
    double last = 0;  // seconds of play; 0: never
    bool value = false;
};
