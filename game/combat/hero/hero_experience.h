#pragma once

#include "game/combat/hero/hero_part.h"
#include "game/data/tables/data_table.h"

#include <cstdint>

// A level inside a run: tables/run_levels.json, ids 1 to 11.
struct LevelUpRow : ConfigRow {
    int expNeeded = 500;  // to the next one
};

// What a fight adds before it is won. Whoever has to begin it again has none of that twice.
struct FightGains {
    int killCount = 0, monsterDeaths = 0, roomsCleared = 0;
    int kind6Drops = 0, kind7Drops = 0;
};

// What the hero gains on the way: levels, coins, and the counts that drops and results look at. It is saved with the run.
struct HeroGains : FightGains {
    int runLevel = 1;
    int shownLevel = 1;      // what the screen has told so far
    int pickedLevel = 1;     // the hero has chosen an ability for each level up to this one
    std::vector<int> cards;  // ids on offer in the choice that is open; saved, so a restart shows the same ones
    int levelCap = 10;
    float exp = 0, expNeeded = 0;
    float totalExp = 0;
    int runCoins = 0;
    bool levelUpPending = false;  // an ability waits to be chosen
    std::int64_t aliveSeconds = 0;

    enum class VideoOffer { NotDrawn, No, Yes };
    VideoOffer reviveVideo = VideoOffer::NotDrawn;  // gets him up, now that he has fallen
};

class HeroExperience : public HeroPart, public HeroGains {
public:
    using HeroPart::HeroPart;

    FightGains beforeRoom;  // as they were when he entered it
    int healthAtStart = 0;  // of this fight: with which he entered the room, or got up in it

    void AddExperience(int coins, float amount);
    void PlayLevelUp();          // shows it, then lets the hero choose an ability
    void ResumeAbilityChoice();  // one that was open when the game was closed
    void ResetRoomCounters();    // at the start of each room

private:
    void CheckLevelUp();
    void OpenAbilityChoice();
};
