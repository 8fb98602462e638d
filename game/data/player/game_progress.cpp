#include "game/data/player/game_progress.h"

void GameProgress::ClearCounter() {
    counter = 0;
    counterValue = 0;
}
