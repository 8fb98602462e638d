#pragma once

#include "game/progress/gear/equip_item.h"
#include "game/progress/gear/equip_spec.h"
#include "game/run/heroes_and_modes.h"

#include <array>
#include <map>

// The player's gear: how it is made, owned, worn, raised, merged and taken apart, and what chests and monsters give.
// Nothing here charges a price: equip_purchases.h does.
class EquipData {
public:
    using Items = std::vector<Ref<EquipItem>>;
    using Changes = std::map<EquipType, int>;  // of the summed main values

    void SetUp();  // after GameDataManager

    // Making and owning. A new piece belongs to nobody until it is gained. tierLevel -1: the player's. Null when
    // there is no such gear.
    static std::unique_ptr<EquipItem> CreateItem(EquipType type, int quality, bool skipAffixes, int tierLevel);
    static std::optional<EquipAffix> CreateAffix(EquipType type, int quality);
    static EquipItem& OnItemGained(std::unique_ptr<EquipItem> item, bool notify);
    static Items AddItemsFromSpecs(const std::vector<EquipSpec>& specs);
    static void RemoveItems(const Items& items);
    static EquipItem* GetItem(int id) { return Registry<EquipItem>::Get(id); }  // null when unknown
    static int FindItemIdByRowId(int rowId);   // of the player's first piece of this row; -1: he has none
    static bool AreThere(const Items& items);  // none is gone, and none is in the list twice

    // Wearing.
    static Changes Equip(EquipItem& item, bool notify);
    static Changes Unequip(EquipItem& item);
    static Changes EquipBest();
    static bool HasBetterItem() { return !GetBetterItems().empty(); }
    static EquipItem* GetWorn(EquipSlot slot);                      // null when the slot is empty
    static std::map<EquipType, StatBonus> GetMainTotals();          // of every type
    static std::array<StatBonus, affixStatCount> GetAffixTotals();  // by AffixStat
    static std::string DescribeEquipped();                          // for analytics

    // Raising. A mistake of the caller changes nothing and is logged; then the answer is false or null.
    static int GetMaxLevelFor(int quality, int stars);
    static const UpgradeCostRow* GetUpgradeCost(int level);  // of the next one; null beyond the last
    static UpgradeCostRow GetCumulativeCost(int level);      // of all up to it
    static const StarRow* GetStarRow(int stars);             // the next star; null beyond the last
    static bool LevelUp(EquipItem& item);
    static bool StarUp(EquipItem& item, const Items& consumed);  // and takes the place of a worn one
    static void RerollAffix(EquipItem& item, std::size_t index);
    static const EquipRow* GetNextTier(const EquipRow& row);  // of such a piece a tier higher; null at the top
    static bool RaiseTier(EquipItem& item);                   // it stays the same piece; only its main value grows
    static void SetLocked(EquipItem& item, bool locked);
    static bool CanMerge(const Items& three);                    // of one type and quality, which is not the highest
    static EquipItem* Merge(const Items& three);                 // into the first; tells nobody, as more may follow
    static Rewards Salvage(const Items& items, bool withBonus);  // what they give; whoever takes them pays it
    static Rewards GetLeastSalvage(const Items& items);          // with the smallest bonus

    static int MaterialItem(EquipSlot slot);                 // what raises its gear; none for a slot that isn't there
    static std::string GetMaterialIconPath(EquipSlot slot);  // its picture
    static void GrantMaterial(EquipSlot slot, int count, bool showEffect);
    static int GetMaterialCount(EquipSlot slot);
    static Rewards GrantLevelRewards(const std::vector<int>& found);  // in a run: the slot of each unit

    // Lists. Worn pieces come first.
    struct Filter {
        std::optional<EquipSlot> slot = {};
        std::optional<int> tierLevel = {};
        std::optional<int> quality = {};
        bool excludeLocked = false;

        bool Fits(const EquipRow& row) const;
    };
    static Items ListItems(const Filter& filter);            // by type, or within a slot by quality
    static Items ListMergeItems(const Filter& filter);       // without what cannot merge any more
    static int CountMatching(const EquipRow& row);           // unlocked pieces of this row
    static std::map<const EquipRow*, int> GetMergeCounts();  // unlocked pieces of each row that can merge
    static std::vector<Items> GetMergeGroups();              // the best live on, each in front of two of the least
    static bool HasMergeableSet() { return !GetMergeGroups().empty(); }

    // Rolls. They only choose; reward_grant.h gives.
    static Rewards OpenChest(int type, bool useFreeList);
    static Rewards ExpandReward(const RewardEntry& reward);  // a bundle into what is in it
    static Rewards ExpandRewards(const Rewards& rewards);
    static int GetChapterTier();  // 1 to 5 by the player's level
    static int RollTierLevel();
    static int RollTierLevelSteep();
    struct Pieces {
        int count = 1;
        int tier = 0;                 // 0: the player's
        int slot = 0;                 // 0: any
        int quality = 0;              // 0: drawn
        int lowest = 0, highest = 0;  // what may be drawn, the higher the rarer; 0: mostly 1, some 2
    };
    static Rewards MakeEquipPieces(const Pieces& pieces);
    static int RollQuality(int lowest, int highest);  // the higher the rarer
    static int LookupStep(int quality);               // how far it stands out: 0 to 2; -1: not at all
    static Rewards ListEquip(const Rewards& list, const Filter& filter);      // what fits in it
    static RewardEntry PickEquip(const Rewards& list, const Filter& filter);  // any of that; throws without one
    static Rewards SetChestTier(int tier, int type);  // what a bought chest may hold, all of it from that tier
    static std::optional<Pieces> BundleOf(const RewardEntry& reward);  // none: it isn't a bundle of gear
    enum class TierRule { Any, Player, Rolled, RolledSteep };
    static int PickRandomEquipId(int quality, TierRule rule);
    static EquipSpec RollEquipDrop(int chapterId, GameMode mode);

private:
    static Items AllItems();
    static Items GetBetterItems();  // the best of each slot, where it beats the worn one
    static void SetWorn(EquipSlot slot, EquipItem* item);
    static void Discard(const Items& items);
    static void Tell(EquipItem* item = nullptr);

    SavedValue<std::vector<int>> equippedIds{"equip_worn"};  // registry ids by slot; 0: empty
};
