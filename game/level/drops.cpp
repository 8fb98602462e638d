#include "engine/base/random.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/core/sound_manager.h"
#include "game/level/drop_pickup.h"
#include "game/level/names.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/names.h"
#include "game/run/board_builder.h"

// Loot leaps out of whoever leaves it, one piece after the other.

constexpr int itemKinds = static_cast<int>(EquipSlot::Boots);  // each is what raises gear of that slot

static EquipSpec DrawEquipment(const LevelController& run) {
    constexpr int highestTier = 40;  // its EquipSpec::level
    EquipSpec spec = EquipData::RollEquipDrop(run.chapterId, run.mode);
    if (run.mode == GameMode::Endless)
        spec.level = std::min(GameDataManager::GetBestKind().second / 10 * 10, highestTier);
    return spec;
}

// What counts against the run's caps is counted when it drops.
static void Note(LevelController& controller, DropPickup& pickup) {
    HeroExperience& counts = Hero().experience;
    switch (pickup.kind) {
        case DropKind::Coin: controller.roomDrops.push_back(pickup); break;
        case DropKind::Item: ++controller.itemDropCount; break;
        case DropKind::Equipment:
            ++controller.equipDropCount;
            if (!pickup.waitForMagnet) Hero().equipmentPickups.push_back(pickup.equipment);
            break;
        case DropKind::Die: ++counts.kind6Drops; break;
        case DropKind::Meeple: ++counts.kind7Drops; break;
        default: break;
    }
}

void LevelController::SpawnDrops(const GameObject& origin, const Drops& drops) {
    static const std::map<DropKind, const char*> sounds = {
        {DropKind::Gem, Sounds::gem}, {DropKind::Item, Sounds::item},  {DropKind::Equipment, Sounds::reward},
        {DropKind::Die, Sounds::gem}, {DropKind::Meeple, Sounds::gem},
    };
    for (int i = 0; i < drops.count; ++i) {
        const auto object = PooledEffectGroup::Spawn(fmt::format(Prefabs::drop, MemberName(drops.kind)));
        if (!object) break;
        DropPickup& pickup = *object->Get<DropPickup>();
        pickup.value = drops.value;
        pickup.waitForMagnet = drops.waitForMagnet;
        if (drops.kind == DropKind::Item) pickup.itemId = Service<Random>().Range(1, itemKinds + 1);
        if (drops.kind == DropKind::Equipment)
            pickup.equipment = drops.equipment ? *drops.equipment : DrawEquipment(*this);
        pickup.Show();
        pickup.transform.SetPosition(origin.transform.Position());
        pickup.LeapTo(RandomDropPoint(origin), i * 0.05f);
        Note(*this, pickup);
        if (const auto sound = sounds.find(drops.kind); sound != sounds.end()) SoundManager::PlaySound(sound->second);
    }
}

Vec3 LevelController::RandomDropPoint(const GameObject& origin) {
    const BoardBuilder& board = BoardBuilder::get_Instance();
    Random& random = Service<Random>();
    Vec3 point{0, 0, 0};
    for (int i = 0; i < 100; ++i) {
        point = origin.transform.Position() + Vec3(random.Range(-2.5f, 3.5f), 0, random.Range(-2.5f, 3.5f));
        const auto cell = board.CellAt(point);
        if (cell && !BoardBuilder::IsBlockedAt(*cell)) return point;
    }
    return point;
}
