#pragma once

#include "game/ui/base_panel.h"

// What the player hears while his game can't be saved: a box at home, a short message in a run, and a question before he
// closes the window.
class UnsavedNotice {
public:
    void SetUp();
    static std::string Why();  // empty when all is saved, or the save's folder is gone
    static void AskToQuit();   // says what would be lost
    static bool MayClose();    // the player closes the window; false: he is asked first

private:
    Ref<BasePanel> question;  // that is open
    bool isDue = false;       // the question
};
