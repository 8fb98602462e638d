#pragma once

#include "game/data/tables/json_field.h"
#include "game/online/http_client.h"

// What one of our servers says: { "code": 0, "message": "", "data": { } }. Which code means success depends on the server.
struct OnlineReply {
    enum Failure { NoAnswer = -2, NoJson = -3, NoCode = -4 };  // codes that no server gives

    explicit OnlineReply(int successCode) : successCode(successCode) {}
    static OnlineReply Parse(const WebRequestHandle& handle, int successCode);
    static JsonField ReadJson(const WebRequestHandle& handle);  // null also when it is too long for the save

    int successCode;
    int code = NoAnswer;
    bool networkFailed = false;  // or the server answered with an HTTP error, which is `code` then
    std::string message;
    JsonField data;

    bool IsError() const { return code != successCode; }
    bool IsRefusal() const;  // the server has understood the call, and doesn't take it
};
