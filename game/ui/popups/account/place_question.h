#pragma once

#include "engine/base/ref.h"
#include "framework/brindlekit.h"
#include "game/ui/shows.h"

struct PlaceChoice {
    std::string name;  // text key
    std::string in;    // for the {} of the name
    std::string path;
    std::string owner;
    std::string note;  // text key: somebody has been there
};

// Where shall the player's account live? It fills the screen and has a world of its own, so the game stands still while he
// thinks: see SideWorld.
class PlaceQuestion : public Screen {
public:
    std::vector<PlaceChoice> places;
    bool isLastMissing = false;  // the disk that had it

    void Ask(const std::vector<Brindlekit::Place>& found, bool lastIsMissing);
    void Choose(int place);
    void Decline() { isOver = true; }

    bool isOver = false;
    std::optional<std::string> chosen;  // none: nowhere

private:
    std::vector<std::string> paths;
};

// Asks it, and ends it. Both happen between two frames.
class PlaceAsker {
public:
    using Answered = std::function<void(const Brindlekit::Text& path)>;
    void Ask(const std::vector<Brindlekit::Place>& places, bool isLastMissing, Answered whenAnswered);
    void EndOldQuestion();

private:
    Ref<PlaceQuestion> question;
    Answered answered;
};

std::string ShortPath(const std::string& path);  // "~/.local/share/lumbrook" can be typed
