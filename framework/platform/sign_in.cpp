#include "framework/platform/sign_in.h"
#include "framework/core/kit.h"
#include "framework/tools_manager.h"

#include <pwd.h>
#include <unistd.h>

namespace Brindlekit {

std::string NameOfUser() {
    const passwd* user = getpwuid(getuid());
    if (!user) return "";
    const std::string full = user->pw_gecos ? user->pw_gecos : "";
    const std::string name = full.substr(0, full.find(','));
    return name.empty() ? user->pw_name : name;
}

SignedIn SignIn::Player(const std::string& idKey) const {
    return {.id = TheKit().defaults.GetId(idKey), .name = NameOfUser()};
}

void SignIn::Ask(std::function<void(bool)> answered) {
    Unitls::getRootViewController()->Ask({.title = "登录", .text = "以此玩家的身份继续？", .no = "取消", .yes = "继续"},
                                         Once(std::move(answered)));
}

}
