#pragma once

#include "engine/scene/transform.h"
#include "game/run/heroes_and_modes.h"

#include <optional>
#include <string>

class GameObject;
class Monster;

// The developers' window, with debugMode in assets/config.json; F10 hides it, and Space gives the player
// experience. It shows how fast the game runs, gives orders to monsters, makes the hero strong, leads to any room, and
// hides parts of the screen. With edit mode, the finger moves monsters and obstacles instead of the hero.
class DebugPanel {
public:
    void Draw();  // as a part of a DeveloperLayer

    // What its buttons do.
    static Monster& Spawn(int monster);
    static void SpawnTarget(int monster);
    static void SpawnGroup();
    static void StandStill(bool still);  // all monsters of this room, also those who have yet to come
    static void SetHealth(int health);
    static void Order(int attack);  // its number, from 1
    static void KillAll();
    static void MakeStrong();
    static void FireTestShot();
    static void ShowShadows(bool on);
    static void GoToRoom(int room);
    static void Restart();             // the run
    static void OpenLevelFromTable();  // a run through the first chapter, for nothing
    static void ShowWithTarget();      // the home screen, whatever hid it
    void Edit();                       // part of a frame in edit mode

private:
    void CountFrame();
    void DrawRun();
    void DrawHero();
    void DrawMonsters();
    void DrawLabels() const;
    void DrawHome();
    void DrawScreen();
    void DrawStart();
    void HearOrders();
    void MarkPlace();

    bool isHidden = false;
    bool editMode = false, keysEnabled = false, showsIds = false;
    bool showsMonsters = false, showsAbilities = false;
    int monster = 1, health = 100, ability = 1, skill = 1, room = 1;
    std::string pooled = "coin";
    std::string found;  // what the lists are searched for

    double sampleStart = 0;
    int frameCount = 0;
    float fps = 0;
    Ref<GameObject> picked;
    std::optional<Vec3> marked;  // where the hero stood
};
