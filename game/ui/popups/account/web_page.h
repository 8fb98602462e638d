#pragma once

#include "game/ui/shows.h"

// A page of the game, as the web view shows it: a prefab in assets/pages. Its links call Go, with an address; its other
// buttons Post a message.
class WebPage : public Screen {
public:
    void Go(const std::string& url);
    void Post(const std::string& message);
};

// What the game stores on this computer, and where.
class StoredPage : public WebPage {
public:
    std::string save, pictures, copy, kept;  // folders; the last two may not be there
    std::string answer;                      // text key: to whoever has read it all

    void OnEnable() override;
    void Answer(const std::string& key) { answer = key; }
};
