#pragma once

#include "game/progress/gear/equip_item.h"

struct RewardStat {
    std::string name, value;
};

// What every screen shows of a reward, an ability or a skill. prefabs/ui/rewards/reward_cell.json draws it.
struct RewardCell {
    std::string name = {}, about = {};
    std::string label = {};  // on its tile: how many there are, or the quality
    int quality = 0;         // of gear, from 1
    std::string tier = {};   // of gear, in dots
    std::vector<RewardStat> stats = {};

    std::string picture = {};  // a toy on a tile, or an icon on a token
    std::string ground = {};   // "tile_4", "token_plum"
    bool isToken = false;
    std::string color = {};  // of its light

    int item = 0, count = 0;  // what flies to a counter: see ItemIds
};

std::vector<RewardCell> CellsOf(const Rewards& rewards);
RewardCell ItemCell(int item, int count);                                               // of anything in ItemIds
RewardCell GearCell(const EquipRow& row, int count, const EquipItem* piece = nullptr);  // without a piece: a new one's
RewardCell GearPicture(const EquipRow& row);  // the tile of such a piece, without any words
// The main value comes first.
std::vector<RewardStat> GearLines(const EquipItem& piece, bool withGain = false, int moreStars = 0);
const char* GearIcon(EquipSlot slot);          // of an empty slot
RewardCell TokenCell(const std::string& key);  // what tables/tokens.json has under the key of its name
RewardCell AbilityCell(int id);
RewardCell SkillCell(int id);       // as it is offered
RewardCell OwnedSkillCell(int id);  // with the rooms that are left
RewardCell ModifierCell(int id);    // of rooms
std::string HeroName(int hero);
std::string HeroPicture(int hero);
std::vector<RewardCell> GainedCells(const std::vector<int>& abilities, const std::vector<int>& skills);  // in a run

// The disc of an ability or skill, by the key of its name: tables/tokens.json.
struct TokenRow : ConfigRow {
    std::string icon, color;
};
