#pragma once

#include "game/data/tables/random_util.h"
#include "game/run/heroes_and_modes.h"

#include <algorithm>
#include <string>
#include <vector>

// Who or what waits in a cleared room until the hero touches it or goes on.
enum class RoomReward {
    None,
    Stranger,       // with the room's event
    TreasureChest,  // of the last boss
    Charms,         // a bonus for gems
    Teapot,         // health for gems
    Portal,         // to the room of endless play that the player has paid for
};

// What somebody in a room offers. For the wheel, the weight says how likely it is.
struct LevelDrop : WeightedEntry {
    enum Kind { Coins = 1, Ability, Skill, Gems, Item, Equipment, Room };
    Kind kind = Coins;
    int id = 0;  // of the ability, skill, EquipSlot, EquipRow or RoomConfig
    int count = 1;
    float amount = 0;  // of a charm, how much it gives
};

// How far a run has come, from room to room. Whatever stands here is saved with the run.
struct RunState {
    GameMode mode = GameMode::Adventure;
    int chapterId = 1;
    bool isIntroduction = false;  // the board teaches: the hero's own rooms come first, and then the chapter
    int level = -1;               // number of the room in the run, from 0; -1 before the first
    int roomId = 0;               // its row in tables/rooms.json
    bool roomFinished = false;    // nobody is left to fight, and the gate opens
    std::vector<int> offers;      // ids of the room modifiers in force
    int offerLevel = -1;          // the room in which they were drawn

    // What the run has drawn so far, so that it does not come again too soon.
    std::vector<int> visitedRooms, recentBosses;
    std::vector<int> chapterSequence;  // of endless play
    int difficultyTier = 1;            // 1 to 3, in the first chapter: easier rooms for whoever is nearly beaten
    int forcedNextRoom = 0;            // its id, when it shall not be drawn: behind a side door, say

    std::vector<RoomReward> waiting;    // in this room
    RoomReward met = RoomReward::None;  // whom the hero has touched, until their panel closes
    int eventId = 0;                    // what the stranger does: the row in tables/room_events.json
    std::vector<LevelDrop> goods;       // what is offered in that meeting; drawn once
    int picked = -1;                    // the wheel's sector or the card that the hero has got; -1: none yet
    bool hadCharms = false, hadTeapot = false;

    int lastFinishedLevel = 0;
    int pendingJumpLevel = 0;  // the room of endless play to which the next exit leads

    int skillChoices = 0;                       // that the hero has yet to make
    int runValue = 0;                           // what special rooms have added to the hero's health
    int itemDropCount = 0, equipDropCount = 0;  // in this run

    bool IsAtEndOfChapter() const;  // in its last room; endless play has none
    // The last room that counts. What a jump leaves out does once a room behind it is cleared.
    int FarthestRoom() const { return mode == GameMode::Endless ? lastFinishedLevel : std::max(level, 0); }

    void EndMeeting() { met = RoomReward::None, eventId = 0, goods.clear(), picked = -1; }
    std::string NameOfRoom() const;  // for reports: "Adventure_2_14" is room 14 of the second chapter
};
