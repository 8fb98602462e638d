#pragma once

#include "game/data/player/registry.h"
#include "game/run/heroes_and_modes.h"

// A hero: tables/heroes.json, ids 1 to 5.
struct HeroRow : ConfigRow {
    static constexpr int needed = 5;

    std::string name;             // text key
    std::string figure = "pawn";  // below assets/figures, and in the size of a card below figures/pieces
    std::vector<int> price;       // coins, gems; none: not for sale
    int sortOrder = 0;

    // In a run.
    int hp = 100;
    float attack = 10;
    float attackInterval = 1;  // seconds
    float minAttackInterval = 0.1f;
    float critChance = 0;
    float moveSpeed = 10;
    float damageReduction = 0;
    float hitCooldown = 0.3f;
    int pushForce = 5000;
    std::vector<float> growth;   // what bought upgrades are worth to him, in the order of UpgradeKind
    std::vector<float> growthB;  // factors of runs without equipment: 0 attack, 1 health

    int upgradeHealth = 0, upgradeAttack = 0, upgradeDamage = 0;  // for each level of HeroUpgradeStore
    std::vector<int> introduction;                                // the rooms that teach how to play this hero

    bool ParseField(const FieldDescriptor& field) override;  // refuses numbers with which nobody could play him
};

// Has the player this hero?
struct HeroRecord : RegistryRecord<HeroRow> {
    enum State { Locked, Seen, New };  // saved as numbers
    int state = Locked;
    bool sequenceActive = true;

    bool IsTaughtFirst() const { return sequenceActive && !data->introduction.empty(); }
};

// What a level of the player gives.
enum class RecordRewardKind {
    None,
    Coins,
    Gems,
    // What these three open has the same name in Opened.
    StartAbility,
    Stranger,
    UpgradesTab,
    Ability,  // the number is that of its AbilityRow
    Hero,
    LampOil,
    Thread,
    Bead,
    Felt,
    Ticket
};

struct LevelReward {
    RecordRewardKind kind = RecordRewardKind::None;
    int value = 0;  // how much, or which
};
void Read(const Value& from, LevelReward& to, const Place& at);  // ["Gems", 16], or nothing: []

// A level of the player, and of each hero: tables/player_levels.json, ids 1 to 25.
struct PlayerLevelRow : ConfigRow {
    static constexpr int needed = 25;

    int playerExperience = 0;  // to the next level
    int heroExperience = 0;
    std::vector<int> heroUnlocks;  // what a hero opens who reaches this level, of all heroes
    LevelReward reward;
};

struct LevelRewardRecord : RegistryRecord<PlayerLevelRow> {
    enum State { Unreached, Claimed, Reached };  // saved as numbers
    int state = Unreached;
};

struct PlayerLevelState {
    int level = 1;
    int experience = 0;  // since this level
};

struct IdLevelState {
    int level = 1;
    int experience = 0;
    int shownLevel = 1;  // last level shown to the player
};
