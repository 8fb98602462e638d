#pragma once

class PlayerController;

// The hero is made of parts: each has one subject with its own data, and reaches the others through `hero`.
class HeroPart {
public:
    explicit HeroPart(PlayerController& hero) : hero(hero) {}

protected:
    PlayerController& hero;
};
