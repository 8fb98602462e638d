#pragma once

#include "engine/base/random.h"
#include "engine/ui/controls.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"

// Each does one small thing for the object that it stands on.

class BlackTint : public Component {
public:
    void Start() override { gameObject.Get<Graphic>()->color = {0, 0, 0}; }
};

// Gives way to a finger that pulls it up, less and less willingly, and springs back when let go.
class PullStretch : public Component, public TouchHandler {
public:
    float maxPull = 30;
    std::vector<Ref<GameObject>> movedObjects;

    void OnTouchDown(const Touch& touch) override;
    void OnTouchDrag(const Touch& touch) override;
    void OnTouchUp(const Touch& touch) override;

private:
    float pulled = 0;
    std::vector<Vec3> savedPositions;
};

// Sways to its right and left as in a light wind, never twice in the same way.
class RandomSway : public Component {
public:
    float amplitude = 1;

    void Update() override;

private:
    float velocity = 0, way = 0;  // units a step; from its place
    float due = 0;                // seconds
    Random wind{1};               // leaves the game's chance alone
};

// Drifts to its left and back for ever: each step is a little more to one side than the one before.
class Oscillator : public Component {
public:
    float amplitude = 0.3f;  // units, of the longest step
    float speed = 1;         // units a second, by which the steps change
    float offset = 0;        // the present step, to the right
    bool backward = true;    // they turn to the left

    void Reset() { offset = -amplitude, backward = false; }  // from here on, it drifts to both sides of where it is

    void FixedUpdate() override;
};

// Two of them, one above the other, pass by for ever: the one that leaves at one end comes back at the other.
class BackgroundScroller : public Component {
public:
    static constexpr float height = 1560;  // canvas units, of each

    float speed = 50;  // canvas units a second, downwards

    void Update() override;
};

// Makes an object from a prefab and keeps it: a figure on its stand. Another one takes its place.
class PrefabHolder : public Component {
public:
    Ref<GameObject> attachedInstance, canvasInstance;

    GameObject& SpawnUnderSelf(const std::string& prefab);
    GameObject& SpawnUnderCanvas(const std::string& prefab);  // behind everything there
    void SetActive(bool on);
    void DestroyAttached();
};

// Lets any button open a panel without further code.
class PanelOpener : public Component {
public:
    PanelId panel = PanelId::Plain;

    void Open() { PanelManager::PushPanel(panel); }
};

// Moves a Slider by whole steps.
class SliderStep : public Component {
public:
    Ref<Slider> slider;

    void Add(int amount, int parts);  // adds amount / parts
};

// Keeps a number and its percent sign on one line of the Text beside it.
class TextReplaceFilter : public Component {
public:
    void LateUpdate() override;
};

// For developers: A tilts the object, R starts the scene again.
class RotationTestKey : public Component {
public:
    void Update() override;
};
class SceneReloadKey : public Component {
public:
    std::string key = "R";

    void Update() override;
};
