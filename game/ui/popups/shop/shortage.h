#pragma once

#include <cstdint>

// Tells the player that he has too little of something in ItemIds, and opens the panel that sells it, if there is one: for
// coins, gems, dice and energy.
void ShowShortage(int item);

// Takes coins or gems, if he has that many; if not, it does the same.
bool TakePayment(int item, std::int64_t count);
