#include "game/level/level_exit_trigger.h"
#include "engine/physics/physics.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/effects/camera_shake.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/level/drop_pickup.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

// The last monster's loot may still be on its way to a hero who stands at the gate.
static void CollectLoot() {
    for (const auto& each : PooledEffectGroup::get_Instance().effectHolder->GetAllInChildren<DropPickup>(false))
        each->Collect();
}

void LevelExitTrigger::OnTriggerEnter(Collider& other) {
    if (other.gameObject.tag != Tags::hero || std::exchange(used, true)) return;
    const Ref<HeroDriver> driver = Hero().driver;
    driver->Hold(HeroDriver::Holder::Exit);
    driver->SetMode(HeroDriver::Mode::Stand);
    Hero().EndAction();
    CollectLoot();
    PooledEffectGroup::get_Instance().ClearLevelObjects();
    GameRoot::get_Instance().camera->FadeOverlay(
        [driver] {
            LevelController::get_Instance().NextRoom();
            driver->Release(HeroDriver::Holder::Exit);
        },
        {});
}
