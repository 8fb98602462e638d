#pragma once

#include "engine/base/services.h"
#include "engine/base/signal.h"

#include <functional>
#include <optional>

// What the program knows of itself and of its machine, and what it asks of it.
class Application {
public:
    struct Settings {
        std::string dataFolder = {};     // the player's files; empty: below XDG_DATA_HOME
        std::string pictureFolder = {};  // where he keeps his pictures; empty: as his desktop has it
        std::string home = {};           // his own folder, where a copy of his game can lie; empty: HOME
        std::string locale = {};         // "de_DE"; empty: that of the environment
        std::string version = "1.0.0";
        std::string identifier = "lumbrook";
        std::string productName = "Lumbrook";
        bool goesOn = false;  // the game before this one began anew by itself, so it is the same session
    };
    explicit Application(Settings settings);

    const Settings settings;                               // complete: nothing in it is empty any more
    std::optional<bool> online;                            // for tests and tools; empty: as the machine is
    std::function<void(const std::string& address)> open;  // for tests and tools; none: with the desktop

    Signal<bool> onPause;  // true when minimised, false when back. Losing the focus is no pause
    Signal<> onFocusLost;  // the player turns to another window; minimised, he does as well
    Signal<> onQuit;       // the last chance to save
    bool quitting = false;
    bool restarting = false;

    void SetPaused(bool on);
    bool IsPaused() const { return paused; }
    void SetFocused(bool on);
    bool IsFocused() const { return focused; }

    static const std::string& PersistentPath() { return Service<Application>().settings.dataFolder; }
    static const std::string& Version() { return Service<Application>().settings.version; }
    static std::string Language();      // by name: "English", "ChineseSimplified"; "Unknown" when it has none here
    static std::string LanguageCode();  // "en"
    static std::string Country();       // two capital letters, or empty
    static bool IsOnline();
    static void OpenUrl(const std::string& address);   // in the system's browser; only http and https
    static void KeepPicture(const std::string& file);  // a copy among the player's pictures, and shows them
    static bool CopyText(const std::string& text);     // onto the clipboard; false where there is none
    static void Quit();                                // after this frame
    static void Restart();                             // after this frame the next game begins

    // The device.
    static std::string DeviceId();    // the same on every start, tells nothing else
    static std::string DeviceName();  // as its owner calls it
    static std::string DeviceModel();
    static std::string SystemText();
    static int MemoryMegabytes();
    static int ProcessorMegahertz();  // 0: it doesn't tell

private:
    bool paused = false, focused = true;
};
