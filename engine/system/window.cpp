#include "engine/system/window.h"
#include "engine/picture/drawing.h"
#include "engine/system/application.h"
#include "engine/system/input.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <png.h>
#include <pthread.h>
#include <sys/prctl.h>

#include <csignal>
#include <stdexcept>
#include <string_view>
#include <vector>

static void Check(bool good) {
    if (!good) throw std::runtime_error(std::string("it needs a graphics driver with OpenGL 3.3. ") + SDL_GetError());
}

// SDL ends the game when it is told to by the system or from the terminal, but not when the terminal is closed.
static void HearTerminalClose() {
    const auto before = std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    if (before == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // nohup wants it to go on
}

static glm::ivec2 LargestSize() {  // a portrait that leaves some room around it
    SDL_Rect screen{0, 0, 720, 1280};
    SDL_GetDisplayUsableBounds(0, &screen);
    const int height = std::min(screen.h * 9 / 10, screen.w * 16 / 9);
    return {height * 9 / 16, height};
}

static void SetIcon(SDL_Window* window, const std::string& file) {
    png_image picture{};
    picture.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&picture, file.c_str())) return Log(file + ": " + picture.message);
    picture.format = PNG_FORMAT_RGBA;
    std::vector<png_byte> pixels(PNG_IMAGE_SIZE(picture));
    png_image_finish_read(&picture, nullptr, pixels.data(), 0, nullptr);
    const int width = static_cast<int>(picture.width), height = static_cast<int>(picture.height);
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

Window::Window(const Settings& settings) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, settings.visible ? "x11,wayland" : "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, settings.visible ? "0" : "1");  // tools never ask what has happened
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error("there is no display");
    SDL_SetHint("SDL_QUIT_ON_LAST_WINDOW_CLOSE", "0");  // SDL_QUIT comes from the system only, which nobody can answer
    if (settings.visible) HearTerminalClose();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    const unsigned flags =
        SDL_WINDOW_OPENGL | (settings.visible ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : 0u);
    const glm::ivec2 size = settings.size.x > 0 ? settings.size : LargestSize();
    window = SDL_CreateWindow("Lumbrook", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, flags);
    Check(window);
    if (!settings.icon.empty()) SetIcon(window, settings.icon);
    context = SDL_GL_CreateContext(window);
    Check(context);
    SDL_GL_SetSwapInterval(1);
}

Window::~Window() {
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

glm::ivec2 Window::Size() const {
    glm::ivec2 size;
    SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    return size;
}

double Window::FrameSeconds() const {
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window)), &mode);
    return 1.0 / (mode.refresh_rate > 0 ? mode.refresh_rate : 60);
}

void Window::Show() { SDL_GL_SwapWindow(window); }
void Window::Hide() { SDL_HideWindow(window); }

void Window::ShowMistake(const std::string& text) {
    // The box would not hear any of these, and it is a process of its own, which has to end with ours.
    for (const int each : {SIGINT, SIGTERM, SIGHUP}) std::signal(each, SIG_DFL);
    pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Lumbrook", text.c_str(), nullptr);
}

// Graphics cards have several frames, and show one while the next is drawn. A software renderer has one, which it copies.
// Wayland may give several to either.
bool Window::KeepsFrame() const {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return renderer.starts_with("llvmpipe") && SDL_GetCurrentVideoDriver() != std::string_view("wayland");
}

static void PassChange(int change) {
    Application& application = Service<Application>();
    switch (change) {
        case SDL_WINDOWEVENT_EXPOSED: Service<Drawing>().Forget(); break;
        case SDL_WINDOWEVENT_HIDDEN:
        case SDL_WINDOWEVENT_MINIMIZED: application.SetPaused(true); [[fallthrough]];
        case SDL_WINDOWEVENT_FOCUS_LOST:
            Service<Input>().LetGo();
            application.SetFocused(false);
            break;
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_RESTORED: application.SetPaused(false); [[fallthrough]];
        case SDL_WINDOWEVENT_FOCUS_GAINED: application.SetFocused(true); break;
    }
}

void Window::Close() {
    if (!mayClose || mayClose()) return Application::Quit();
    SDL_RestoreWindow(window);  // the question is in it
    SDL_RaiseWindow(window);
}

void Window::PassEvent(const SDL_Event& event, glm::vec2 windowSize) {
    Input& input = Service<Input>();
    const auto touch = [&](int x, int y, bool down) {
        const glm::vec4 toClip = Service<Drawing>().CanvasToClip();
        const glm::vec2 clip = (glm::vec2(x, y) / windowSize * 2.0f - 1.0f) * glm::vec2(1, -1);
        input.Touch((clip - glm::vec2(toClip.z, toClip.w)) / glm::vec2(toClip), down);
    };
    switch (event.type) {
        case SDL_QUIT: Application::Quit(); break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: input.Key(SDL_GetKeyName(event.key.keysym.sym), event.type == SDL_KEYDOWN); break;
        case SDL_MOUSEMOTION: touch(event.motion.x, event.motion.y, input.touching); break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                touch(event.button.x, event.button.y, event.type == SDL_MOUSEBUTTONDOWN);
            break;
        case SDL_MOUSEWHEEL: input.wheel += Vec2(event.wheel.preciseX, event.wheel.preciseY); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_CLOSE) Close();
            else PassChange(event.window.event);
    }
}

void Window::PassEvents() {
    glm::ivec2 size;
    SDL_GetWindowSize(window, &size.x, &size.y);  // in the units of the events
    const Application& application = Service<Application>();
    for (SDL_Event event; SDL_PollEvent(&event) || (application.IsPaused() && SDL_WaitEvent(&event));) {
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
            resizedAt = SDL_GetTicks64();
        if (!takes || !takes(event)) PassEvent(event, size);
        if (application.quitting) break;
    }
    // For a while after that, the desktop may still give the window an empty frame.
    constexpr std::uint64_t settles = 2000;
    if (resizedAt > 0 && SDL_GetTicks64() - resizedAt < settles) Service<Drawing>().Forget();
}
