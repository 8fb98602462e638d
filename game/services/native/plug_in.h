#pragma once

#include <cstdint>
#include <string>

// The C entries of the publisher's services: what the game's part binds to. Texts that are passed in are only borrowed;
// those that come back belong to the caller, who frees them.
template <class Result>
struct CResult {
    using Type = Result;
};
template <>
struct CResult<std::string> {
    using Type = char*;
};

namespace PlugIn {
using Text = const char*;
extern "C" {
#define ENTRY(result, facade, entry, parameters, arguments, ask) BOUND(result, entry, parameters, arguments, ask)
#define BOUND(result, entry, parameters, arguments, ask) CResult<result>::Type entry parameters;
#include "game/services/native/entries.h"
}
}

char* CopyCString(const char* text);  // for the caller to free; null stays null
