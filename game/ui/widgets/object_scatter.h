#pragma once

#include "game/ui/shows.h"

class Camera;

// Is the object in view?
class VisibilityFlag : public Component {
public:
    bool IsVisible() const;

    void Start() override;

private:
    Ref<Camera> camera;
};

// Scatters things over a wide field, and tells how many of them are in view.
class ObjectScatter : public Screen {
public:
    std::vector<std::string> prefabs;  // take turns
    int count = 200;
    int inView = 0;

    const std::vector<Ref<GameObject>>& GetSpawned() const { return spawned; }

    void Start() override;
    void Refresh() override;

private:
    std::vector<Ref<GameObject>> spawned;
};
