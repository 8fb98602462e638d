#include "game/screens/developer/small_pieces.h"
#include "engine/physics/physics.h"
#include "game/combat/shots/projectile_base.h"
#include "game/core/effects/color_flash.h"
#include "game/core/effects/effects.h"
#include "game/core/geometry.h"
#include "game/core/sound_manager.h"
#include "game/progress/gear/equip_data.h"

void SmallPieces::Start() {
    for (int slot = 1; slot <= slotCount + 1; ++slot)
        materials.push_back({EquipData::GetMaterialIconPath(static_cast<EquipSlot>(slot))});
    for (int quality = 1; quality <= bestQuality; ++quality)
        qualities.push_back({fmt::format("tile_{}", quality), EquipData::LookupStep(quality)});
    PickGear();
}

void SmallPieces::PickGear() {
    constexpr int chest = 1, thirdTier = 3;
    const Rewards mixed = DataTable<ChestRow>::Need(chest).paidRewards;
    const struct {
        const char* by;
        Rewards from;
        EquipData::Filter filter;
    } ways[] = {
        {"Quality 2 to 3", mixed, {.quality = EquipData::RollQuality(2, 3)}},
        {"A coat", mixed, {.slot = EquipSlot::Coat, .quality = EquipData::RollQuality(1, 3)}},
        {"Third tier", EquipData::SetChestTier(thirdTier, chest), {.tierLevel = 10 * (thirdTier - 1)}},
    };
    picks.clear();
    for (const auto& each : ways) {
        const int row = EquipData::PickEquip(each.from, each.filter).id;
        picks.push_back({GearPicture(DataTable<EquipRow>::Need(row)), each.by, EquipData::FindItemIdByRowId(row) > 0});
    }
}

void SmallPieces::Strike() {
    const Vec3 from = shooter->transform.Position(), way = drummer->transform.Position() - from;
    const auto shot = Fire("orb", {.place = from, .rotation = GameUtil::LookRotation(way), .speed = 16});
    Collider& body = *drummer->Get<Collider>();
    shot->onEnd.Add([&body] {
        ProjectileBase::PlayStrikeSound({body, body, {}, {}});
        body.gameObject.Get<ColorFlash>()->Flash();
        GameUtil::PulseScale(body.gameObject);
    });
}

void SmallPieces::PlayLoopFor(const std::string& sound, float seconds) { SoundManager::PlayLoopFor(sound, seconds); }

void SmallPieces::PlayOneShotWithPitch(const std::string& sound, float pitch) {
    SoundManager::PlayOneShotWithPitch(sound, pitch);
}
