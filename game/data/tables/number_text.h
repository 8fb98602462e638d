#pragma once

#include <cstdint>
#include <string>

// How numbers are written, on every screen and in every text, in the player's language.
std::string NumberText(double number);       // 12,480 and 4.5
std::string PercentText(double share);       // 0.08 is 8 %
std::string BonusText(std::string written);  // +62
std::string TimeText(std::int64_t seconds);  // 5:12, 23:30:55 and 2d 23h 59m
