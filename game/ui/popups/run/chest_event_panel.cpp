#include "game/ui/popups/run/chest_event_panel.h"
#include "game/combat/hero/names.h"
#include "game/combat/hero/player_controller.h"
#include "game/progress/activity_calendar.h"
#include "game/progress/game_data_manager.h"
#include "game/run/game_root.h"
#include "game/save/save_store.h"
#include "game/ui/popups/run/names.h"
#include "game/ui/popups/shop/shortage.h"

static constexpr int skillPrice = 10;  // gems

static LevelDrop DrawOffer(bool isSkill) {
    const RoomEntryRow& row = LevelDropTable::GetLevelRow();
    const int hero = Hero().heroKind;
    if (!isSkill) return {{}, LevelDrop::Ability, row.DrawAbilities(hero, 1).at(0)};
    const bool isFirst = !SaveStore::Load<bool>(SaveKeys::freeSkillTaken);
    if (isFirst && !PlayerSkillSet::Has(Skills::sureCrits)) return {{}, LevelDrop::Skill, Skills::sureCrits};
    for (const int skill : row.DrawSkills(hero, SkillRow::Boon, 1)) return {{}, LevelDrop::Skill, skill};
    return {{}, LevelDrop::Ability, row.DrawAbilities(hero, 1).at(0)};  // he has all of them
}

void ChestEventPanel::Offer() {
    isSkill = LevelDropTable::GetLevelRow().event == RoomEvent::SkillTrade;
    drop = DrawOffer(isSkill);
    offer = CellOf(drop);
}

void ChestEventPanel::Refresh() {
    const bool hasCard = ActivityCalendar::HasDays(), isFirst = !SaveStore::Load<bool>(SaveKeys::freeSkillTaken);
    isFree = !isSkill || GameRoot::get_Instance().debugMode || hasCard || isFirst;
    skillText = isFirst && !hasCard ? Texts::firstSkill : Texts::skillOffer;
    price = Price::Of(ItemIds::Gems, skillPrice);
}

void ChestEventPanel::Pick() {
    if (!isFree && !GameDataManager::AddGems(-skillPrice, true)) return ShowShortage(ItemIds::Gems);
    if (isSkill) SaveStore::Save(SaveKeys::freeSkillTaken, true);
    Take({drop});
}
