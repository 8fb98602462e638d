#include "game/ui/popups/heroes/hero_card.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/abilities.h"
#include "game/progress/heroes/hero_guests.h"

#include <algorithm>

HeroCard HeroCard::Of(int hero) {
    const HeroRecord& record = *TableRegistry<HeroRecord>::Get(hero);
    const IdLevelState state = GameDataManager::get_Instance().idLevels.Value()[hero];
    HeroCard card = {.heroId = hero,
                     .picture = HeroPicture(hero),
                     .level = state.level,
                     .exp = state.experience,
                     .expNeeded = GameDataManager::GetIdExperienceNeeded(hero),
                     .isHighest = state.level >= GameDataManager::maxIdLevel,
                     .isLocked = record.state == HeroRecord::Locked,
                     .isGuest = HeroGuests::IsInvited(hero)};
    if (card.isHighest) card.exp = card.expNeeded;
    if (card.isLocked) card.price = GameDataManager::GetRecordPrice(hero);
    else card.isNew = record.state == HeroRecord::New || GameDataManager::HasUnseenUnlock(hero);
    return card;
}

std::vector<UnlockCell> UnlocksOf(int hero) {
    std::vector<UnlockCell> cells;
    const bool isHere = GameDataManager::HasIdInList(hero);
    for (int level = 1; level <= GameDataManager::maxIdLevel; ++level)
        for (const int id : GameDataManager::GetIdUnlocksBetween(hero, level - 1, level)) {
            const AbilityRecord& record = *TableRegistry<AbilityRecord>::Get(id);
            cells.push_back(
                {AbilityCell(id), level, isHere && !record.unlocked, isHere && record.unlocked && !record.seen});
        }
    return cells;
}

std::vector<int> HeroesInOrder() {
    std::vector<const HeroRow*> rows;
    for (const auto& [id, row] : DataTable<HeroRow>::get_Rows()) rows.push_back(&row);
    std::ranges::sort(rows, {}, &HeroRow::sortOrder);
    std::vector<int> heroes;
    for (const HeroRow* each : rows) heroes.push_back(each->id);
    return heroes;
}
