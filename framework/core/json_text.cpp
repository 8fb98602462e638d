#include "framework/core/kit.h"
#include "framework/toolkit.h"

namespace Brindlekit {

Text convertNSDictionaryToJsonString(const Json& value) {
    if (!value.is_null()) return WriteJson(value, 2);
    Log("传入的字典为空");
    return {};
}

std::optional<Json> convertJsonStringToNSDictionary(const Text& text) {
    if (!text) return {};
    if (const auto parsed = ParseJson(*text); parsed && !parsed->is_primitive()) return parsed;
    LogDebug("jsonString:" + *text + " 解析失败原因:it is no JSON object or list");
    return Json{{"DataError", *text}};
}

std::string toJSONData(const Json& value) { return value.is_null() ? "" : WriteJson(value, 2); }
std::optional<Json> toArrayOrNSDictionary(const std::string& bytes) { return ParseJson(bytes); }
Text dictionaryToJson(const Json& value) { return value.is_null() ? Text() : WriteJson(value, 2); }

}
