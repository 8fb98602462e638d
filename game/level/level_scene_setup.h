#pragma once

#include "engine/scene/component.h"
#include "game/run/heroes_and_modes.h"

// Where a run begins: goes on with the saved one, or starts the one that the player has chosen. From then on it keeps the
// run saved.
class LevelSceneSetup : public Component {
public:
    Ref<GameObject> hero;  // becomes the hero; unless there is one in the scene already

    // For whoever starts the scene by itself.
    int heroKind = 0;  // 0: whom the player has selected
    int chapter = 1;
    GameMode mode = GameMode::Adventure;
    int debugLevel = 10;  // with the developers' keys, J leads there

    void Awake() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;

private:
    void Begin();
};
