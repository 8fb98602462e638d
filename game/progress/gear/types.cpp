#include "engine/base/type.h"
#include "game/progress/gear/equip_data.h"

void RegisterGear(Types& types) {
    types.Add<EquipRow>()
        .Fields<&EquipRow::tierLevel, &EquipRow::slot, &EquipRow::type, &EquipRow::quality, &EquipRow::baseValue>();
    types.Add<AffixRow>()
        .Fields<&AffixRow::quality, &AffixRow::type, &AffixRow::stat, &AffixRow::valueKind>()
        .Fields<&AffixRow::minRoll, &AffixRow::maxRoll, &AffixRow::starGrowth>();
    types.Add<QualityRow>()
        .Fields<&QualityRow::affixFactor, &QualityRow::baseMaxLevel, &QualityRow::addsAffix>()
        .Fields<&QualityRow::color, &QualityRow::gems>()
        .Fields<&QualityRow::materialRange, &QualityRow::coinRange>();
    types.Add<UpgradeCostRow>().Fields<&UpgradeCostRow::materials, &UpgradeCostRow::coins>();
    types.Add<StarRow>().Fields<&StarRow::pieceCount, &StarRow::coins>();
    types.Add<ChestRow>().Fields<&ChestRow::freeRewards, &ChestRow::paidRewards, &ChestRow::prices>();
    types.Add<DropValue>().Fields<&DropValue::weight, &DropValue::value>();
    types.Add<DropRow>()
        .Fields<&DropRow::dropQualities0, &DropRow::dropQualities2, &DropRow::dropQualities3>()
        .Fields<&DropRow::dropTierLevels0, &DropRow::dropTierLevels2, &DropRow::dropTierLevels3>();
    types.Add<EquipSpec>().Saved<&EquipSpec::type, &EquipSpec::quality, &EquipSpec::level>();
    types.Add<EquipAffix>().Saved<&EquipAffix::rowId, &EquipAffix::value, &EquipAffix::ratio>();
    types.Add<EquipItem, DataObject>()
        .Saved<&EquipItem::level, &EquipItem::stars, &EquipItem::locked, &EquipItem::affixes,
               &EquipItem::unknownAffixes, &EquipItem::rerollCount>();
}
