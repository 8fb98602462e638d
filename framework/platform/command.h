#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// Runs a program to its end, without a shell. Slow: to be called beside the game.
using Runner = std::function<CommandResult(const std::vector<std::string>& words)>;
Runner TheRunner();

}
