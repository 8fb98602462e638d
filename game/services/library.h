#pragma once

#include "framework/brindlekit.h"

// Brindlekit as this game uses it: where its files lie, what it knows of the program, who draws for it.
class Library {
public:
    void SetUp(std::shared_ptr<Brindlekit::ViewController> views, bool threads, const std::string& settingsFile);
    ~Library();

    static void Frame(float seconds);
    static constexpr float unitsPerPoint = 2;  // canvas units, for one of the points in which it reckons

    // Does any server hear from this game? Else the player has nothing to decide.
    static bool HasServers();
    static bool HasStore();  // where players can rate the game

    // May the publisher's services recognise this computer? No, until the player says yes.
    static bool MayRecognise();
    static void SetMayRecognise(bool may);
};
