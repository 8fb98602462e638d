#pragma once

#include "framework/json.h"

namespace Brindlekit {

class Beside;

// Everything that outlives the program: one file, written as a whole, at most once a second and at the end.
class UserDefaults {
public:
    UserDefaults(std::string file, Beside& beside);

    const Json& Get(const std::string& key) const;        // null when there is none
    Text GetText(const std::string& key) const;           // none, too, when it is something else
    void Set(const std::string& key, const Json& value);  // null removes it

    // The same random id on every start.
    std::string GetId(const std::string& key);

    void Write();  // what has changed since the last time

private:
    const std::string file;
    Beside& beside;
    Json values = Json::object();
    bool changed = false;
};

}
