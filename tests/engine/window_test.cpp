#include "engine/system/window.h"
#include "engine/system/input.h"
#include "tests/test_world.h"

#include <SDL.h>

static void Push(SDL_Event event) { SDL_PushEvent(&event); }

static void PushMouse(SDL_EventType type, int x, int y) {
    SDL_Event event{.type = type};
    if (type == SDL_MOUSEMOTION) event.motion.x = x, event.motion.y = y;
    else event.button.button = SDL_BUTTON_LEFT, event.button.x = x, event.button.y = y;
    Push(event);
}

static void PushWheel(float notches) {
    SDL_Event event{.type = SDL_MOUSEWHEEL};
    event.wheel.preciseY = notches;
    Push(event);
}

static void PushKey(SDL_EventType type, SDL_Keycode key) {
    SDL_Event event{.type = type};
    event.key.keysym.sym = key;
    Push(event);
}

static void PushChange(SDL_WindowEventID change) {
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = change;
    Push(event);
}

TEST(Window, TellsWhatThePlayerDoes) {
    TestWorld world;
    const std::string folder = Application::PersistentPath() + "/other";
    Window window({.visible = false, .size = {500, 640}});  // wider than the canvas, which stands in its middle
    const Game game({.application = {.dataFolder = folder}, .picture = window.Size()});
    const Input& input = Service<Input>();

    PushMouse(SDL_MOUSEBUTTONDOWN, 250, 0);
    PushMouse(SDL_MOUSEMOTION, 70, 480);
    PushKey(SDL_KEYDOWN, SDLK_ESCAPE);
    PushKey(SDL_KEYDOWN, SDLK_a);
    PushKey(SDL_KEYUP, SDLK_a);
    PushWheel(-1.5f);
    PushWheel(-1);
    window.PassEvents();
    EXPECT_EQ(input.position, Vec2(0, 320));
    EXPECT_EQ(input.wheel, Vec2(0, -2.5f));
    EXPECT_TRUE(input.touching && input.touchBegan);
    EXPECT_TRUE(Input::IsDown("Escape") && Input::WentDown("A") && !Input::IsDown("A"));

    std::string pauses;
    Service<Application>().onPause.Add({}, [&](bool paused) { pauses += paused ? "away " : "back "; });
    Service<Application>().onFocusLost.Add({}, [&] { pauses += "looks "; });
    for (const auto change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED})
        PushChange(change);
    window.mayClose = [] { return false; };
    PushChange(SDL_WINDOWEVENT_CLOSE);
    window.PassEvents();
    EXPECT_FALSE(Service<Application>().quitting) << "he is asked first";
    Push({.type = SDL_QUIT});  // by the system
    window.PassEvents();
    EXPECT_EQ(pauses, "looks away back ");
    EXPECT_TRUE(Service<Application>().IsFocused());
    EXPECT_FALSE(input.touching || Input::IsDown("Escape")) << "nobody sees a finger that is lifted meanwhile";
    EXPECT_TRUE(Service<Application>().quitting);
}
