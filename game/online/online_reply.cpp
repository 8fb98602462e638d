#include "game/online/online_reply.h"

OnlineReply OnlineReply::Parse(const WebRequestHandle& handle, int successCode) {
    OnlineReply reply(successCode);
    if (handle.HasError()) {
        if (handle.status != 0) reply.code = static_cast<int>(handle.status);
        reply.message = handle.ErrorText();
        reply.networkFailed = true;
        return reply;
    }
    const JsonField answer = JsonUtil::Parse(handle.body);
    if (answer.get_IsNull()) {
        reply.code = NoJson;
        reply.message = "this is no JSON: " + handle.body;
        return reply;
    }
    const JsonField code = answer.Get("code");
    reply.code = code.get_IsNull() ? NoCode : code.ToInt();
    reply.message = answer.Get("message").ToStringValue();
    reply.data = answer.Get("data");
    return reply;
}
