#include "game/ui/popups/rewards/item_tip.h"
#include "game/core/sound_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/ui/names.h"

void ItemTip::Show(const RewardCell& shown) {
    SoundManager::PlaySound(Sounds::click);
    cell = shown;
}

static RewardCell CellOf(int id, ItemTip::Kind kind) {
    using enum ItemTip::Kind;
    if (kind == Ability) return AbilityCell(id);
    if (kind == Skill) return SkillCell(id);
    if (kind == Material) return ItemCell(id, 0);
    return GearCell(DataTable<EquipRow>::Need(100 * (EquipData::GetChapterTier() - 1) + id), 1);
}

void ItemTip::ShowInfo(int id, Kind kind) { Show(CellOf(id, kind)); }
