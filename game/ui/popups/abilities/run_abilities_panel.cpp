/*
 * Turns the run's offers into badges and sets the room count by mode, both before the base panel
 * enters.
 */
#include "game/ui/popups/abilities/run_abilities_panel.h"
#include "game/run/level_controller.h"

void RunAbilitiesPanel::OnEnter() {
    const LevelController& run = LevelController::get_Instance();
    badges.clear();
    for (const int each : run.offers) badges.push_back(ModifierCell(each));
    rooms = run.mode == GameMode::Endless ? 20 : 50;
    BasePanel::OnEnter();
}
