#pragma once

#include "engine/base/services.h"

#include <mutex>
#include <string>
#include <vector>

// Calls by name from outside the game: platform services say the object (name or path), the method and one text.
// Post may be called from any thread. The calls happen in order, on the main thread, in a later frame; while a
// full-screen ad holds the game they wait. One that nobody answers is dropped with a log line.
class Messages {
public:
    static void Post(std::string object, std::string method, std::string text);

    bool held = false;  // while a full-screen ad is shown
    void Deliver();     // part of a frame

private:
    struct Message {
        std::string object, method, text;
    };
    std::mutex mutex;
    std::vector<Message> waiting;
};
