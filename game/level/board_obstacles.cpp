#include "game/core/effect_player.h"
#include "game/run/board_builder.h"

void BoardBuilder::FreeCellAt(GameObject& obstacle) {
    EffectPlayer::SpawnAndPlay("point/obstacle", obstacle.transform.Position());
    obstacle.Destroy();
}
