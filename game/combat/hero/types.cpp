#include "game/combat/hero/hero_rows.h"
#include "game/combat/hero/player_controller.h"

void RegisterHero(Types& types) {
    types.Add<PlayerController, Unit>().Fields<&PlayerController::heroKind>();
    types.Add<LevelUpRow>().Fields<&LevelUpRow::expNeeded>();
}
