#pragma once

#include "framework/brindlekit.h"

// Brindlekit as this game uses it: where its files lie, what it knows of the program, who draws for it.
class Library {
public:
    void SetUp(std::shared_ptr<Brindlekit::ViewController> views, bool threads);
    ~Library();

    static void Frame(float seconds);  // nothing where it doesn't run

    // May the publisher's services recognise this computer? No, until the player says yes.
    static bool MayRecognise();
    static void SetMayRecognise(bool may);
};
