#pragma once

#include <functional>
#include <string>

// What server calls have to know and only higher rooms can tell, and the way up for what they report. It is filled in when
// the game starts; what nobody has filled in is unknown.
struct HandedDown {
    struct GameKeys {
        std::string id, secret;  // the secret signs requests, and stands in no log line
        std::string vector;      // of encrypted answers, the initialisation vector: 16 hexadecimal digits
    };
    std::function<GameKeys()> gameKeys;

    struct User {
        std::string id, name, token;  // of the session
    };
    std::function<User()> user;           // an empty id: nobody is logged in
    std::function<void()> onSessionLost;  // the server no longer knows the session

    struct Days {
        int played = 0, sinceFirst = 0;  // today counts
    };
    std::function<Days()> days;

    std::function<void(const std::string& event, const std::string& value)> logEvent;  // goes to Analytics
};
