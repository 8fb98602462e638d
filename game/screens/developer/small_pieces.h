#pragma once

#include "game/ui/popups/rewards/reward_cells.h"
#include "game/ui/shows.h"

// For developers: scenes/pieces.json shows what designers can use and no other screen does: things that move by
// themselves, numbers that fade, sounds of any length and pitch, an afterimage, and what gear can be picked by.
class SmallPieces : public Screen {
public:
    struct Material {
        std::string picture;
    };
    struct Quality {
        std::string ground;
        int step = 0;
    };
    struct Pick : RewardCell {
        std::string by;
        bool isOwned = false;
    };

    // From the prefab.
    Ref<GameObject> shooter, drummer;

    std::vector<Material> materials;  // by slot, and that of a slot that isn't there
    std::vector<Quality> qualities;
    std::vector<Pick> picks;

    void Start() override;
    void PickGear();
    void Strike();  // a shot at the drummer
    void PlayLoopFor(const std::string& sound, float seconds);
    void PlayOneShotWithPitch(const std::string& sound, float pitch);
};
