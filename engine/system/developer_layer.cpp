#include "engine/system/developer_layer.h"
#include "engine/system/window.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <imgui/backends/imgui_impl_opengl3.h>
#if __has_include(<imgui/backends/imgui_impl_sdl2.h>)
#include <imgui/backends/imgui_impl_sdl2.h>
#else
#include <imgui/backends/imgui_impl_sdl.h>  // as Debian 12 has it
#endif
#include <imgui/imgui.h>

static bool Takes(const SDL_Event& event) {
    ImGui_ImplSDL2_ProcessEvent(&event);
    const ImGuiIO& io = ImGui::GetIO();
    switch (event.type) {
        case SDL_MOUSEMOTION:
        case SDL_MOUSEWHEEL:
        case SDL_MOUSEBUTTONDOWN: return io.WantCaptureMouse;  // the game hears in any case that a finger is gone
        case SDL_KEYDOWN: return io.WantTextInput;
        default: return false;
    }
}

DeveloperLayer::DeveloperLayer(Window& window) : window(window) {
    ImGui::CreateContext();
    ImGui::GetIO().IniFilename = nullptr;
    ImGui_ImplSDL2_InitForOpenGL(window.window, window.context);
    ImGui_ImplOpenGL3_Init();
    window.takes = Takes;
}

DeveloperLayer::~DeveloperLayer() {
    window.takes = nullptr;
    ImGui_ImplOpenGL3_Shutdown();
    ImGui_ImplSDL2_Shutdown();
    ImGui::DestroyContext();
}

void DeveloperLayer::Draw(const std::function<void()>& windows) {
    ImGui_ImplOpenGL3_NewFrame();
    ImGui_ImplSDL2_NewFrame();
    ImGui::NewFrame();
    windows();
    ImGui::Render();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    ImGui_ImplOpenGL3_RenderDrawData(ImGui::GetDrawData());
}
