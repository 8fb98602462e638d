#include "game/progress/one_time_gifts.h"
#include "game/data/player/saved_data_manager.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/reward_grant.h"

static constexpr auto gearNotice = "gear_gift";
static constexpr int epic = 4;

void OneTimeGifts::SetUp() {
    if (!GameDataManager::get_Instance().firstSession) return;
    hadThanks = true;  // whoever begins today has missed nothing
    hadUpdate = true;
}

// From the third tier on, and only for those who have yet to find it all themselves.
static bool IsGearDue() {
    const int tier = EquipData::GetChapterTier();
    if (tier < 3 || !SavedDataManager::IsNew(gearNotice)) return false;
    std::set<EquipType> owned;
    for (const auto& each : EquipData::ListItems({.tierLevel = tier * 10 - 10, .quality = epic}))
        owned.insert(each->data->type);
    return owned.size() < slotCount;
}

static Rewards GearOf(int tier) {
    Rewards gear;
    for (int slot = 1; slot <= slotCount; ++slot)
        gear.push_back(EquipData::MakeEquipPieces({.tier = tier, .slot = slot, .quality = epic})[0]);
    return gear;
}

OneTimeGifts::Gift OneTimeGifts::Find() {
    const OneTimeGifts& gifts = Service<OneTimeGifts>();
    if (gifts.isSorryDue) return Sorry;
    if (!gifts.hadThanks) return Thanks;
    if (!gifts.hadUpdate) return Update;
    return IsGearDue() ? Gear : None;
}

Rewards OneTimeGifts::Take(Gift gift) {
    if (gift == None || gift != Find()) return {};
    OneTimeGifts& gifts = Service<OneTimeGifts>();
    switch (gift) {
        case Sorry: gifts.isSorryDue = false; return GrantRewards({RewardEntry::Of(ItemIds::Die, 100)});
        case Thanks: gifts.hadThanks = true; return GrantRewards({RewardEntry::Of(ItemIds::Gems, 500)});
        case Update: gifts.hadUpdate = true; return GrantRewards({RewardEntry::Of(ItemIds::Gems, 100)});
        default: SavedDataManager::MarkSeen(gearNotice); return GrantRewards(GearOf(EquipData::GetChapterTier()));
    }
}

void OneTimeGifts::OrderCompensation() { Service<OneTimeGifts>().isSorryDue = true; }
