#pragma once

#include "game/save/save_store.h"

// All that is saved and deleted while one of these lives is written at its end, as one: when the game is killed, the
// player has paid and got what he bought, or neither. Every frame is such a step, so the rules need not think of it.
class SaveStep {
public:
    SaveStep() { ++open; }
    ~SaveStep() {
        if (--open == 0) Guard(nullptr, "save", SaveStore::FlushIndex);
    }
    SaveStep(const SaveStep&) = delete;

    static bool IsOpen() { return open > 0; }

private:
    static inline int open = 0;
};
