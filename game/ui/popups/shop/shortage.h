#pragma once

// Tells the player that he has too little of something in ItemIds, and opens the panel where he can get more.
void ShowShortage(int item);
