#pragma once

#include "engine/base/random.h"
#include "engine/scene/prefab.h"
#include "game/run/run_rows.h"
#include "game/run/run_state.h"

class DropPickup;
class GameObject;
struct EquipSpec;

enum class DropKind { Coin = 1, Health, Gem, Item, Equipment, Die, Meeple };

// What stands in a room besides its map, and where: { "from": "prefabs/rooms/lamp_post.json", "position": [8, 0, 12] }.
using LevelDataEntry = PrefabField;

// The run, room by room. Everybody reads its state, and monsters leave it their loot; so it is declared down here,
// while what it does stands in game/level.
class LevelController : public RunState {
public:
    static LevelController& get_Instance() { return Service<LevelController>(); }
    void SetUp();  // after Physics and the tables

    const RoomConfig* currentRoom = nullptr;
    RunState lastRoom;  // as it was when the hero left it: a restart in the middle of a fight leads back there
    OrderedMap<std::string, std::vector<LevelDataEntry>> levelData;  // by map: tables/level_data.json

    std::vector<Ref<DropPickup>> roomDrops;  // coins that still lie on the floor
    bool grantSkippedExperience = false;     // in the next room, for those that were jumped over
    bool isLeaving = false;                  // the hero is on his way out of the room
    std::optional<Random> luck;              // decides which room comes next; none: nobody has asked yet

    GameMode MonsterMode() const { return isIntroduction ? GameMode::Adventure : mode; }  // as monsters see it
    int HazardDamage() const;  // of what burns, poisons and pricks in this room: it is as strong as its monsters
    bool IsFight() const { return level >= 0 && currentRoom && currentRoom->HasFight(); }  // or was one, and is won
    bool IsBossRoom() const { return currentRoom && currentRoom->kind == RoomKind::Boss; }
    bool IsLastRoom() const;                                              // its gate ends the run
    bool IsRunWon() const { return roomFinished && IsAtEndOfChapter(); }  // even if he has fallen with the last boss
    bool IsGateHeld() const;                        // something comes first, though nobody is left to fight
    const ModifierRow* FindModifier(int id) const;  // null when it is not in force

    struct Drops {
        DropKind kind = DropKind::Coin;
        int count = 1;
        int value = 0;  // health: how much it heals
        bool waitForMagnet = true;
        const EquipSpec* equipment = nullptr;  // null: drawn for the chapter
    };
    void SpawnDrops(const GameObject& origin, const Drops& drops);
    static Vec3 RandomDropPoint(const GameObject& origin);  // a free place beside it

    // From room to room.
    void StartLevel(int chapter);  // a new run
    void LoadProgress();           // back to where the saved one stood
    void NextRoom();
    void LookAhead();                   // photographs what is behind the gate while this room is still on the screen
    void ResetRoomObjects();            // for developers: no monsters, and the hero stands at the gate
    void SetLevelAndRoll(int room);     // in endless play, the next room is this one
    static int StageOfLevel(int room);  // stages of endless play have 20, 25, 30 … rooms
    static constexpr int bossInterval = 10, roomsPerChapter = 20;  // of endless play

    // In a room.
    void EnterRoom(bool newEntry);  // currentRoom; false: it is cleared already
    void SpawnRoomMonsters();
    void OnRoomCleared();                     // does nothing while somebody is left: the board calls it in every frame
    void SpawnRoomReward(RoomReward reward);  // somebody or something comes, and waits for the hero
    void Meet(RoomReward reward);             // the hero has touched it
    std::vector<Ref<GameObject>> blockers;    // those who wait
    void ReleaseColliders();                  // all who wait leave; what was paid stays

private:
    bool ChooseRoom();  // false: there is none, and this one comes again
    void AdjustTier();
    void ExtendChapterSequence(const RoomConfig* forced, Random& chance);
    void DrawOffers();
    void BringRewards();
    void FinishRoom();
    void GrantRoomReward();
    void PlaceReward(RoomReward reward, bool isNew);
    void OfferSkill();
};
