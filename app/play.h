#pragma once

#include <exception>
#include <string>

class Window;

// One game after the other, until the player has enough. False when one can't start. With `seconds`, each lasts only so
// long, as fast as it can, and nobody is asked anything.
bool PlayAll(Window& window, const std::string& scene, float seconds);

// Says on the terminal why there is no game, and returns that.
std::string Explain(const std::exception& reason);
