#pragma once

// What a server says about this player, worked out once in a while.
struct CachedCondition {
    static bool Evaluate() { return false; }  // does he get his prizes without ads?
};
