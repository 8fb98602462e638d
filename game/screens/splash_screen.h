#pragma once

#include "engine/scene/component.h"

// The logo, for three seconds. The game begins without it; scenes/splash.json shows it.
class SplashScreen : public Component {
public:
    bool tintBackground = true;
    Ref<GameObject> logo;
    std::string logoSprite;
    std::string nextScene;

    void Start() override;
    void Update() override;

    static Vec2 LogoSize(int screenSize, bool isUpright);

private:
    void ApplySize();
    void LoadNextScene();

    bool isUpright = true;  // the window, when it was last looked at
    int screenSize = 0;     // canvas units: its shorter side at the start
};
