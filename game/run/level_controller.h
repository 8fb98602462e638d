#pragma once

#include "engine/base/services.h"
#include "engine/scene/transform.h"
#include "game/run/run_rows.h"
#include "game/run/run_state.h"

class DropPickup;
class GameObject;
struct EquipSpec;

enum class DropKind { Coin = 1, Health, Gem, Item, Equipment, CounterA, CounterB };

// The run, room by room. Everybody reads its state, and monsters leave it their loot; so it is declared down here,
// while what it does stands in game/level.
class LevelController : public RunState {
public:
    static LevelController& get_Instance() { return Service<LevelController>(); }
    void SetUp();  // after Physics and the tables

    const RoomConfig* currentRoom = nullptr;
    RunState lastRoom;  // as it was when the hero left it: a restart in the middle of a fight leads back there
    int roomExperience = 0;                  // for clearing this room
    int roomCoins = 0;                       // the same, before the hero's factor
    int itemDropCap = 0, equipDropCap = 0;   // in endless play, instead of the chapter's
    std::vector<Ref<DropPickup>> roomDrops;  // coins that still lie on the floor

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

    void StartLevel(int chapter);  // a new run
    void LoadProgress();           // back to where the saved one stood
    void NextRoom();
    void SpawnRoomMonsters();
    void OnRoomCleared();
    void FinishRoom();
    void GrantRoomReward(const Drops& last);

    std::vector<Ref<GameObject>> blockers;  // stand in the hero's way until something has happened;
    void ReleaseColliders();                // then they go

private:
    void ChooseRoom();
    void EnterRoom(bool newEntry);  // false: it is cleared already
    void AnnounceBosses();
};
