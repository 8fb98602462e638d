#pragma once

#include "game/progress/rewards.h"

#include <optional>

enum class PanelId : int;

// Every two hours the player is offered something else, for one hour: products 200 to 206, one after the other, without
// what he has. Two days after the last one it begins again.
class TimedOffer {
public:
    static std::optional<int> Current();  // a ShopProductId; none between two offers
    static std::optional<int> AtHome();   // the same, but not while heroes still join for nothing
    static int SecondsLeft(int product);  // until it ends; 0: it has
    static PanelId PanelOf(int product);  // that shows it
    static int HeroIn(int product);       // who joins with it; 0: nobody

    static bool IsNew();  // the player has not looked at it
    static void MarkSeen();

    static std::optional<Rewards> Buy(int product);  // ends it, too
};
