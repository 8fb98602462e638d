#include "game/level/level_exit_trigger.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "engine/picture/room.h"
#include "engine/scene/scene.h"
#include "game/combat/hero/hero_driver.h"
#include "game/combat/hero/player_controller.h"
#include "game/core/effects/camera_shake.h"
#include "game/core/effects/pooled_effect_group.h"
#include "game/level/drop_pickup.h"
#include "game/level/run_end.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"
#include "game/run/level_controller.h"
#include "game/run/names.h"

// The last monster's loot may still be on its way to a hero who stands at the gate.
static void CollectLoot() {
    for (const auto& each : PooledEffectGroup::get_Instance().effectHolder->GetAllInChildren<DropPickup>(false))
        each->Collect();
}

// A blow may throw him there before it is open.
void LevelExitTrigger::OnTriggerStay(Collider& other) {
    const bool isOpen = BoardBuilder::get_Instance().gameObject.Get<Room>()->gateOpen > 0;
    if (isOpen && other.gameObject.tag == Tags::hero) LeaveRoom();
}

static void ContinueToNextRoom() {
    LevelController& run = LevelController::get_Instance();
    run.isLeaving = false;
    if (run.pendingJumpLevel != 0) run.SetLevelAndRoll(run.pendingJumpLevel);
    run.NextRoom();
    run.pendingJumpLevel = 0;  // whoever is led back finds what belongs to the jump as it was
    for (const auto& each : Service<Scene>().root.GetAllInChildren<Trail>()) each->Clear();
}

void LevelExitTrigger::LeaveRoom() {
    LevelController& run = LevelController::get_Instance();
    if (std::exchange(run.isLeaving, true)) return;
    const Ref<HeroDriver> driver = Hero().driver;
    Guard(nullptr, "LeaveRoom", [&] {  // a mistake holds nobody in the gate
        driver->Hold(HeroDriver::Holder::Exit);
        driver->SetMode(HeroDriver::Mode::Stand);
        Hero().EndAction();
        Hero().RemoveStatus(EffectKind::Haste);
        CollectLoot();
        PooledEffectGroup::get_Instance().ClearLevelObjects();
    });
    if (run.IsLastRoom())
        return run.isIntroduction ? RunEnd::FinishIntroduction() : GameRoot::get_Instance().OpenPanelDelayed();
    run.LookAhead();  // his health may lead him elsewhere now
    GameRoot::get_Instance().camera->FadeOverlay(
        [driver] {
            driver->Release(HeroDriver::Holder::Exit);
            ContinueToNextRoom();
        },
        {});
}
