#include "framework/web/wire.h"
#include "framework/core/kit.h"

#include <algorithm>
#include <charconv>

namespace Brindlekit {

namespace {
struct Nonce {
    std::int64_t last = 0;
};
}

std::string NextNonce() {
    const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(now().time_since_epoch()).count();
    Nonce& nonce = Shared<Nonce>();
    nonce.last = std::max<std::int64_t>(nonce.last + 1, time);
    return std::to_string(nonce.last);
}

Vector InitialisationVector() {
    Vector vector{};
    const auto bytes = jm_hexStringConvertToBytesData(Setting("initialisationVector"));
    if (bytes && bytes->size() == vector.size()) std::ranges::copy(*bytes, vector.begin());
    else LogOnce("Brindlekit: initialisationVector: expected 16 hexadecimal digits");
    return vector;
}

std::optional<Json> Decrypt(const std::string& text, const std::string& key) {
    const Text plain = jm_decryptUseDesByKey(text, key, InitialisationVector());
    return plain ? convertJsonStringToNSDictionary(plain) : std::nullopt;
}

std::string TextOf(const Json& value) {
    if (value.is_string()) return value;
    if (value.is_null()) return "";
    if (value.is_boolean()) return value ? "1" : "0";
    return WriteJson(value);
}

std::string TextIn(const Json& object, const char* key) {
    return object.is_object() ? TextOf(object.value(key, Json())) : "";
}

int NumberIn(const Json& object, const char* key) {
    const std::string text = TextIn(object, key);
    int number = text == "true";
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}
