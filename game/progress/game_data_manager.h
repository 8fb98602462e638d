#pragma once

#include "engine/base/services.h"
#include "game/data/player/regen_resource.h"
#include "game/progress/heroes/hero_records.h"
#include "game/progress/heroes/upgrades.h"
#include "game/progress/settings_record.h"

// What a reward is called and looks like.
struct RewardInfo {
    std::string name, description;
    std::string icon;     // in one colour, for small places
    std::string picture;  // for large ones
    std::string color;
};

// How anything in ItemIds looks on all screens, and the privileges 111 to 116. The texts of an item are item_ID and
// item_text_ID.
struct ItemRow : ConfigRow {
    std::string icon, picture, color;
    int gems = 3;  // what a stranger asks for one
};

struct SpecialRewardRow : ConfigRow {  // the special skills of the heroes, 1001 to 1005
    int group = 0;                     // hero
};

// What opens once in the player's life and stays open.
enum class Opened { StartAbility = 1, Stranger, UpgradesTab };

// The player's wealth: money, items, heroes, levels and how far the runs went. Every change is saved at once and told
// on the event bus. What cannot be paid is refused and changes nothing. In these names, a record is a hero, and an id
// his number. Heroes and levels are written in game/progress/heroes, the panel that sells a hero in game/ui/popups/heroes.
class GameDataManager : public Object {
public:
    void SetUp();  // after ConfigTableLoader

    // Money and items.
    static std::int64_t GetCoins() { return get_Instance().coins; }
    static std::int64_t GetGems() { return get_Instance().gems; }
    static bool AddCoins(std::int64_t amount, bool showEffect);  // negative: pays
    static bool AddGems(std::int64_t amount, bool showEffect);  // negative: pays, and says so when there are not enough
    static bool AddItem(int id, int count, bool showEffect);    // negative: takes away
    static bool ConsumeItem(int id, int count) { return AddItem(id, -count, false); }
    static int GetItemCount(int id);
    static std::vector<int> GetOwnedItems();  // ids, in the order in which he first got them
    static RewardInfo GetRewardInfo(int id);
    static RegenResource& GetEnergy();  // what runs cost
    static void AddRegenResource(int amount, bool showEffect);
    static constexpr std::int64_t mostMoney = 1'000'000'000'000'000;
    static constexpr int mostItems = 1'000'000'000;  // of a kind

    // Heroes.
    static bool UnlockRecord(int hero);   // false when the player has him already
    static int MarkRecordSeen(int hero);  // returns how many others are new
    static int CountNewRecords(bool silent);
    static std::vector<int> GetUnlockedRecordIds();
    static std::vector<int> GetLockedRecordIds();
    static bool HasIdInList(int hero);    // is he unlocked
    static int GetRecordPrice(int hero);  // gems; 0: not for sale
    static bool BuyRecord(int hero);
    static void OpenRecordPanel(int hero, std::function<void()> bought);  // asks, and buys
    static void SelectItem(int hero);                                     // who plays next
    static void EnsureSelection();  // back to the hero before, if the chosen one is locked

    // Levels of the player and of each hero.
    static int GetPlayerLevel() { return get_Instance().playerLevel.Value().level; }
    static void AddExperience(int amount);
    static void AddIdExperience(int hero, int amount);
    static int GetExperienceNeeded();  // for the player's next level
    static int GetIdExperienceNeeded(int hero);
    static std::vector<int> GetIdUnlocksBetween(int hero, int fromLevel, int toLevel);  // abilities
    static void UnlockItem(int ability);                                                // for good
    static bool HasUnseenUnlock(int hero = 0);  // a new ability that the player has not looked at; 0: of anybody
    static int CountPendingLevelRewards();
    static std::vector<LevelRewardRecord*> GetLevelRewardRecords();
    static LevelRewardRecord* FindPendingLevelReward();  // null when there is none
    static void ClaimKind(int special);                  // gives a hero's special skill, 1001 to 1005
    static bool HasClaimedInGroup(int hero);             // has he his
    static bool CanAdvanceChapter();  // is there an upgrade step to buy; each level of the player allows one
    static const UpgradeStepRow* AdvanceChapter();  // buys it; null: he can't

    // How far the runs went.
    static bool RecordLevelProgress(int chapter, int room, GameMode mode);  // false when he has been farther
    static bool RaiseRecord(int hero, int room);  // in endless play; false when he has ever been farther
    static bool RaiseBest(int hero, int room);  // the same for a run on another computer: this season it doesn't count
    static constexpr int farthestRoom = 1000;   // nobody gets there; a save or an account that says more is damaged
    static std::pair<int, int> GetBestKind();   // hero and room; zeros when nobody has any
    static int LevelCoinReward(int chapter, int room, GameMode mode);  // experience, for the player and the hero

    static void SetFlag(Opened what);
    static bool HasFlag(Opened what);

    static constexpr int maxPlayerLevel = 25, maxIdLevel = 10;

    // What is saved beside that. Whoever changes a collection or a record saves it.
    static GameDataManager& get_Instance() { return Service<GameDataManager>(); }
    bool firstSession = false;  // this launch created the player's data
    SavedValue<SettingsRecord> audioSettings{"settings"};
    SavedValue<int> selection{"selected_hero", HeroId::Squire};
    SavedValue<int> previousSelection{"previous_hero", HeroId::Squire};
    SavedValue<PlayerLevelState> playerLevel{"player_level"};
    SavedDictionary<int, IdLevelState> idLevels{"hero_levels"};
    SavedList<int> claimedIds{"special_rewards"};                    // specials that heroes have
    SavedValue<UpgradeTrack> chapterData{"upgrade_track"};           // upgrade steps that the player has bought
    SavedDictionary<int, int> bestValues{"best_values"};             // farthest room of endless play, by hero
    SavedDictionary<int, int> heroTrackPoints{"hero_track_points"};  // the same, but of this season only
    SavedSet<Opened> opened{"open_tabs"};
    SavedValue<bool> levelRewardsOff{"rewards_off"};  // a free replay: no equipment, no upgrades, no reward
    SavedValue<int> savedIntA{"last_chapter", 1};     // started last
    SavedValue<GameMode> savedEnumA{"menu_mode"};     // shown in the menu
    SavedDictionary<int, int> startsByHero{"starts_by_hero"};
    SavedDictionary<int, int> levelUpsBySlot{"gear_levels_by_slot"};
    SavedDictionary<int, int> mergesByQuality{"merges_by_quality"};

    static int Count(SavedDictionary<int, int>& counts, int id);  // one more; returns the new count
    static int CountStarts();                                     // of runs, with all heroes

private:
    void MendDamage();
    static void UnlockLevelRewards();
    static void RefreshUnlocks();
    static void UpdateSegment();

    SavedValue<std::int64_t> coins{"coins"};
    SavedValue<std::int64_t> gems{"gems"};
    SavedDictionary<int, int> items{"items"};
    enum class Segment { New, Quick = 2, Returned, Regular };  // for offers
    SavedValue<Segment> segment{"player_segment"};
};
