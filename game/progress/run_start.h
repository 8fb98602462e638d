#pragma once

#include "game/progress/rewards.h"
#include "game/run/heroes_and_modes.h"

// How a run starts, whole: check, pay, count, and note what is played. Whoever is refused has paid nothing. Then the game
// goes there: GameRoot::SwitchStage.

struct RunChoice {
    GameMode mode = GameMode::Adventure;
    int chapter = 1;        // of endless play, too, which does not care
    bool isReplay = false;  // the player wants it for nothing; counts only where he can have it so
};

struct RunPrice {
    int item = 0;   // of ItemIds
    int count = 0;  // 0: free
};

bool CanPlay(GameMode mode, int chapter);
constexpr int opensReplays = 2;                  // a chapter: by then the player knows what a run is worth
bool CanFreeReplay(GameMode mode, int chapter);  // for nothing: it costs no energy and pays nothing
RunPrice GetRunPrice(const RunChoice& choice);

enum class RunAnswer {
    Started,
    Locked,
    TooDear,
    NoTime,  // what is free once a day waits for the trusted clock
};
RunAnswer BuyRun(const RunChoice& choice);
// When a run ends: whoever has seen none of its rooms gets back what it cost, and whoever has only seen the hero's
// introduction the price of an endless one. In both cases a guest may come again. Returns what the player gets back.
Rewards ReturnPrice(int hero, std::optional<GameMode> unseen = {});  // unseen: the mode, if he has seen no room
void ForgetPrice();                                                  // nothing comes back any more

// A new player sees a room before all else.
bool HasEverPlayed();
void StartFirstLevel();

void NoteRun(const RunChoice& choice);     // all but the payment, for whoever need not pay
void CountStart(int hero, GameMode mode);  // the part of NoteRun that counts
// Tasks and the day's free run count an endless one only behind the hero's introduction, if he began that today.
void CountAfterIntroduction(int hero);
