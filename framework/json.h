#pragma once

#include "framework/brindlekit.h"

#include <nlohmann/json.hpp>

namespace Brindlekit {

struct Error {
    std::string domain = {};
    int code = 0;
    std::string description = {};
    Json info = Json::object();
};

}
