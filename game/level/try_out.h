#pragma once

#include "engine/scene/component.h"
#include "game/run/run_rows.h"

// The designers' room: a hero meets a monster, and as soon as one fight is won, the next begins. What no fight uses yet
// waits there below Oddities, until somebody makes it active.
class TryOut : public Component {
public:
    int hero = 2;                // his number in tables/heroes.json
    int monster = 1;             // its row in tables/monsters.json
    std::vector<int> abilities;  // that he has already
    std::string map = "empty";   // where they meet, a room of prefabs/rooms

    void Launch(const std::string& shot);  // by the hero, of any kind in the pool

    void Awake() override;
    void Start() override;
    void Update() override;

private:
    void Begin();

    RoomConfig room;
    float rest = 0;  // seconds since the last one won
};
