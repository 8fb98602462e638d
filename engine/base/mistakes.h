#pragma once

#include <functional>
#include <string>

extern std::function<void(const std::string& line)> mistakeListener;  // hears what the borders catch: see Guard
