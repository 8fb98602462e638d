#pragma once

#include "app/start_up.h"
#include "engine/scene/scene.h"
#include "engine/system/files.h"

#include <chrono>

struct Pixels;
class Window;

// A whole game for tests and developers: without display, sound, network and the player's files. Its time passes only
// in Run. Several can live side by side; the one whose verb was called last is the current game.
class Stage {
public:
    struct Settings {
        std::string asset = {};  // a scene, or a prefab, which stands on an empty board; none: nothing
        std::uint64_t seed = 1;
        glm::ivec2 picture{0, 0};  // its size in pixels; none: nothing can be drawn
        bool withLibrary = false;  // of the publisher's services
    };
    explicit Stage(const Settings& settings);
    ~Stage();

    void Run(std::chrono::duration<double> time);  // in frames of 0.02 s

    // Ends the game as a crash would, and starts it anew with the same player's files.
    void Restart(bool sameSession = false);

    void Play(const std::string& script);  // see app/stage_script.cpp

    // What can be seen and heard.
    Pixels Picture();
    std::string State(const std::string& object = "");  // each active object: place, components, text
    std::string Sounds();                               // since the last call: "coin close "
    std::string Log();                                  // lines since the last call, of all stages

    GameObject& Root();  // and makes this the current game

private:
    const Settings settings;
    const TemporaryFolder folder;  // the player's
    std::unique_ptr<Window> window;
    std::string sounds;

protected:
    void End();  // and logs what was changed but not saved

    std::unique_ptr<Game> game;
};
