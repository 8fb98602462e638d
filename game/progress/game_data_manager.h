#pragma once

#include "game/data/player/regen_resource.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/hero_records.h"
#include "game/progress/upgrades.h"

// What a reward is called and looks like.
struct RewardInfo {
    std::string name, description;
    std::string icon;  // path of the picture
};

struct ItemRow : ConfigRow {  // its texts are item_ID and item_text_ID
    std::string icon;
};

struct SpecialRewardRow : ConfigRow {  // ids 1001 to 1005
    int group = 0;                     // hero
};

// The player's wealth: money, items, heroes, levels and how far the runs went. Every change is saved at once and told
// on the event bus. What cannot be paid is refused and changes nothing.
class GameDataManager : public Object {
public:
    static GameDataManager& get_Instance() { return Service<GameDataManager>(); }
    void SetUp();  // after ConfigTableLoader

    // Money and items.
    std::int64_t GetCoins() const { return coins; }
    std::int64_t GetGems() const { return gems; }
    bool AddCoins(std::int64_t amount, bool showEffect);  // negative: pays
    bool AddGems(std::int64_t amount, bool showEffect);   // and says so when there are not enough
    bool AddItem(int id, int count, bool showEffect);     // negative: takes away
    bool ConsumeItem(int id, int count) { return AddItem(id, -count, false); }
    int GetItemCount(int id);
    static RewardInfo GetRewardInfo(int id);
    static RegenResource& GetEnergy();  // what runs cost
    static void AddRegenResource(int amount, bool showEffect);

    // Heroes.
    static bool UnlockRecord(int hero);   // false when the player has it already
    static int MarkRecordSeen(int hero);  // returns how many others are new
    static int CountNewRecords(bool silent);
    static std::vector<int> GetUnlockedRecordIds();
    static std::vector<int> GetLockedRecordIds();
    static bool HasIdInList(int hero);    // is it unlocked
    static int GetRecordPrice(int hero);  // gems; 0: not for sale
    bool BuyRecord(int hero);
    void OpenRecordPanel(int hero, std::function<void()> bought);  // asks, and buys
    void SelectItem(int hero);
    void EnsureSelection();  // back to the hero before, if the chosen one is locked

    // Levels of the player and of each hero.
    void AddExperience(int amount);
    void AddIdExperience(int hero, int amount);
    int GetExperienceNeeded() const;  // for the player's next level
    int GetIdExperienceNeeded(int hero);
    static std::vector<int> GetIdUnlocksBetween(int hero, int fromLevel, int toLevel);
    static int CountPendingLevelRewards();
    static std::vector<LevelRewardRecord*> GetLevelRewardRecords();
    static LevelRewardRecord* FindPendingLevelReward();  // null when there is none
    void ClaimKind(int specialReward);
    bool HasClaimedInGroup(int group);
    bool AdvanceChapter();  // buys the next upgrade step; each level of the player allows one

    // How far the runs went.
    bool RecordLevelProgress(int level, int stage, Mode mode);    // false when it was farther before
    bool RaiseRecord(int hero, int value);                        // in endless play
    std::pair<int, int> GetBestKind();                            // hero and value; zeros when nobody has any
    int LevelCoinReward(int chapter, int room, Mode mode) const;  // experience, for the player and the hero

    void SetFlag(int tab);  // a tab of the home screen is open for good

    static constexpr int maxPlayerLevel = 25, maxIdLevel = 10;

    bool firstSession = false;  // this launch created the player's data
    SavedValue<int> selection{"selected_hero", 1};
    SavedValue<int> previousSelection{"previous_hero", 1};
    SavedValue<PlayerLevelState> playerLevel{"player_level"};
    SavedDictionary<int, IdLevelState> idLevels{"hero_levels"};
    SavedList<int> claimedIds{"special_rewards"};
    SavedValue<UpgradeTrack> chapterData{"upgrade_track"};
    SavedDictionary<int, int> bestValues{"best_values"};  // by hero
    SavedSet<int> openTabs{"open_tabs"};
    SavedValue<bool> levelRewardsOff{"rewards_off"};  // a free replay: no equipment, no upgrades, no reward
    SavedValue<int> savedIntA{"last_chapter", 1};
    SavedValue<int> savedEnumA{"menu_mode"};
    SavedDictionary<int, int> startsByHero{"starts_by_hero"};
    SavedDictionary<int, int> levelUpsBySlot{"gear_levels_by_slot"};
    SavedDictionary<int, int> mergesByQuality{"merges_by_quality"};

    static int Count(SavedDictionary<int, int>& counts, int id);  // one more; returns the new count

private:
    void UnlockLevelRewards();
    void RefreshUnlocks();
    void UpdateSegment();

    SavedValue<std::int64_t> coins{"coins"};
    SavedValue<std::int64_t> gems{"gems"};
    SavedDictionary<int, int> items{"items"};
    SavedValue<int> segment{"player_segment"};
};
