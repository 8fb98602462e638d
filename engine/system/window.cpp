#include "engine/system/window.h"

#include <SDL.h>

#include <stdexcept>

static void Check(bool good) {
    if (!good) throw std::runtime_error(SDL_GetError());
}

Window::Window(const Settings& settings) {
    if (!settings.visible) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    const unsigned flags =
        SDL_WINDOW_OPENGL | (settings.visible ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : 0u);
    window = SDL_CreateWindow("Lumbrook", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, settings.width,
                              settings.height, flags);
    Check(window);
    context = SDL_GL_CreateContext(window);
    Check(context);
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

void Window::Show() { SDL_GL_SwapWindow(window); }
