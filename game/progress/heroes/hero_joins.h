#pragma once

#include <optional>

// The squire and the smith join by themselves, in the player's first days. After his first run one of them announces
// himself; from the next day on, one comes each day.
struct HeroJoins {
    static int GetNext();                           // who it is; 0: both are here
    static std::optional<int> DaysUntil(int hero);  // 0: today; none: he doesn't come by himself
    static bool HasNews();                          // the player has heard nothing of it today
    static bool ComesToday();                       // no: he only says that he will
    static bool Answer(int hero);                   // the player has heard; true when the hero is here now
};
