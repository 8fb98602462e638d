#include "game/online/online_reply.h"

JsonField OnlineReply::ReadJson(const WebRequestHandle& handle) {
    constexpr std::size_t longest = 1 << 20;
    return handle.HasError() || handle.body.size() > longest ? JsonField() : JsonUtil::Parse(handle.body);
}

OnlineReply OnlineReply::Parse(const WebRequestHandle& handle, int successCode) {
    OnlineReply reply(successCode);
    if (handle.HasError()) {
        if (handle.status != 0) reply.code = static_cast<int>(handle.status);
        reply.message = handle.ErrorText();
        reply.networkFailed = true;
        return reply;
    }
    const JsonField answer = ReadJson(handle);
    if (answer.get_IsNull()) {
        reply.code = NoJson;
        reply.message = "this is no short JSON: " + handle.body.substr(0, 100);
        return reply;
    }
    const JsonField code = answer.Get("code");
    reply.code = code.get_IsNull() ? NoCode : code.ToInt();
    reply.message = answer.Get("message").ToStringValue();
    reply.data = answer.Get("data");
    return reply;
}

bool OnlineReply::IsRefusal() const {
    constexpr int badRequest = 400, tooLong = 413, unusable = 422;
    if (networkFailed) return code == badRequest || code == tooLong || code == unusable;
    return IsError() && code != NoJson && code != NoCode;
}
