#pragma once

#include "engine/base/services.h"
#include "engine/scene/transform.h"
#include "game/run/heroes_and_modes.h"
#include "game/run/run_rows.h"

class DropPickup;
class GameObject;
struct EquipSpec;

enum class DropKind { Coin = 1, Health, Gem, Item, Equipment, CounterA, CounterB };

// The run, room by room. Everybody reads its state, and monsters leave it their loot; so it is declared down here,
// while what it does stands in game/level.
class LevelController {
public:
    static LevelController& get_Instance() { return Service<LevelController>(); }
    void SetUp();  // after Physics and the tables

    Mode mode = Mode::Adventure;
    int chapterId = 1;
    int level = -1;  // number of the room in the run, from 0; -1 before the first
    const RoomConfig* currentRoom = nullptr;
    std::vector<int> offers;  // ids of the room modifiers in force

    bool roomFinished = false;
    bool roomCleared = false;  // and left through its exit

    // What the run has drawn so far, so that it does not come again too soon.
    std::vector<int> visitedRooms, recentBosses;
    std::vector<int> chapterSequence;  // of endless play,
    int roomsPerChapter = 0;           // which changes the chapter after so many rooms

    int roomExperience = 0;                     // for clearing this room
    int roomCoins = 0;                          // the same, before the hero's factor
    int runValue = 0;                           // what special rooms have added to the hero's health
    int itemDropCount = 0, equipDropCount = 0;  // in this run
    int itemDropCap = 0, equipDropCap = 0;      // in endless play, instead of the chapter's
    std::vector<Ref<DropPickup>> roomDrops;     // coins that still lie on the floor

    int GetLevel() const { return level; }
    bool IsBossRoom() const { return currentRoom && currentRoom->kind == RoomKind::Boss; }
    const ModifierRow* FindModifier(int id) const;  // null when it is not in force

    struct Drops {
        DropKind kind = DropKind::Coin;
        int count = 1;
        int value = 0;  // health: how much it heals
        bool waitForMagnet = true;
        const EquipSpec* equipment = nullptr;  // null: drawn for the chapter
    };
    void SpawnDrops(const GameObject& origin, const Drops& drops);  // and, with the last monster, clears the room
    static Vec3 RandomDropPoint(const GameObject& origin);          // a free place beside it

    void StartLevel(int chapter);
    void NextRoom();
    void SpawnRoomMonsters();
    void OnRoomCleared();
    void FinishRoom();
    void GrantRoomReward(const Drops& last);

    std::vector<Ref<GameObject>> blockers;  // stand in the hero's way until something has happened;
    void ReleaseColliders();                // then they go

private:
    void ChooseRoom();
    void AnnounceBosses();
};
