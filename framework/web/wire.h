#pragma once

#include "framework/toolkit.h"

namespace Brindlekit {

// What the publisher's servers agree on.
constexpr auto sdkVersion = "2.6.1";
constexpr auto noGameId =
    "gameID为空，请调用 [AdManager initServicesGameID: gameSecret: baseUrl:] 传入正确游戏ID和密钥";

std::string NextNonce();  // the time in milliseconds, and never the same twice

// A text within JSON, encrypted. An unreadable one, or a key that is too short: none.
std::optional<Json> Decrypt(const std::string& text, const std::string& key);
Vector InitialisationVector();

// What a server sent, whatever type it took for it.
std::string TextOf(const Json& value);                    // a number in decimals, a text as it is
std::string TextIn(const Json& object, const char* key);  // empty when there is none
int NumberIn(const Json& object, const char* key);        // 0 when there is none; a bool is 0 or 1

}
