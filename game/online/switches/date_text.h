#pragma once

#include <cstdint>
#include <optional>
#include <string>

// Dates as whoever runs the game writes them: "2027-01-31T18:00", or "2027-01-31" for its first moment. Seconds since 1970.
std::optional<std::int64_t> ParseDate(const std::string& text);  // on the player's clock; none when it is no date
std::string DateText(std::int64_t seconds);                      // in UTC
