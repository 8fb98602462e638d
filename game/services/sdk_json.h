#pragma once

#include "engine/base/value.h"

// The JSON that crosses to the publisher's services and back. It takes what is not quite JSON, as they have always done:
// commas too many or too few, unknown words as null, and whatever stands behind the first value.
class SdkJson {
public:
    static Value Deserialize(const std::string& text);  // throws when the text ends too early, or is too deep
    static std::string Serialize(const Value& value);   // without blanks; whatever isn't ASCII is escaped
};
