#pragma once

#include "game/ui/shows.h"

#include <optional>

enum class PanelId : int;

// What is behind a card now.
struct BehindCard {
    std::optional<PanelId> panel = {};  // none: nothing, unless there is something else to open
    void (*open)() = nullptr;
    int badge = 0;           // how many things can be taken now
    bool isNew = false;      // there is something to see
    bool shakes = false;     // so that nobody forgets it today
    int number = 0;          // on its label: days; 0: it has its name
    std::string left = {};   // time for which it will still be there; empty: nobody counts
    bool needsTime = false;  // the panel counts days
};

// A card on the table beside the board. It opens a panel, and stays away while there is nothing behind it.
class SideCard : public Screen, public BehindCard {
public:
    enum class Kind { Tasks, DayGift, FreeGifts, Festival, Gatherers, NewHero, MonthCard, News, TierUp, Offer, Scores };

    Kind kind = Kind::Tasks;
    bool isShown = false;

    void Open();

    void ShowFacts() override;  // also while it is away

private:
    void Look();

    double nextLook = 0;
};
