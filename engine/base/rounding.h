#pragma once

#include <cmath>

// To the nearest whole number; halves go to the even one. A cast cuts off towards zero: the rules use both.
inline int RoundToInt(double value) { return static_cast<int>(std::lrint(value)); }
