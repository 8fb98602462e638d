#include "game/screens/splash_screen.h"
#include "engine/picture/pictures.h"
#include "engine/scene/scene.h"
#include "engine/ui/ui.h"
#include "game/framework/per_frame_callbacker.h"

static constexpr float duration = 3;         // seconds
static constexpr float logoWidth = 1.4238f;  // for a height of 1
static constexpr Color background{18, 18, 18};

static bool IsUpright() { return VisibleSize().x <= VisibleSize().y; }

void SplashScreen::Start() {
    logo = gameObject.Find("Logo");
    if (tintBackground) {
        gameObject.Find("Background")->Get<Graphic>()->color = background;
        logo->Get<Image>()->sprite = logoSprite;
    }
    isUpright = IsUpright();
    screenSize = static_cast<int>(isUpright ? VisibleSize().x : VisibleSize().y);
    ApplySize();
    PerFrameCallbacker::AddTimer(
        this, [this] { LoadNextScene(); }, false, duration);
}

Vec2 SplashScreen::LogoSize(int screenSize, bool isUpright) {
    const auto third = static_cast<float>(screenSize / 3), fifth = static_cast<float>(screenSize / 5);
    return isUpright ? Vec2(third, third / logoWidth) : Vec2(fifth * logoWidth, fifth);
}

void SplashScreen::ApplySize() { logo->Get<RectTransform>()->SetSize(LogoSize(screenSize, isUpright)); }

void SplashScreen::Update() {
    if (std::exchange(isUpright, IsUpright()) != isUpright) ApplySize();
}

void SplashScreen::LoadNextScene() { Service<Scene>().Load(nextScene); }
