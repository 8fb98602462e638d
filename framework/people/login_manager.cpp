#include "framework/login_manager.h"
#include "framework/core/border.h"
#include "framework/core/kit.h"
#include "framework/platform/sign_in.h"

namespace Brindlekit {

static constexpr int cancelled = 1001;  // as the first provider calls it
static constexpr auto facebookToken = "FacebookToken";

LoginManager& LoginManager::shareM() { return Shared<LoginManager>(); }

void LoginManager::loginUseAppleSign() {
    Shared<SignIn>().Ask([this](bool yes) {
        const SignedIn player = yes ? Shared<SignIn>().Player("AppleUserID") : SignedIn();
        const Json success = {{"Code", 200},
                              {"Msg", "登录成功"},
                              {"UserID", player.id},
                              {"UserName", player.name},
                              {"UserEmail", player.email},
                              {"UserAccessToken", ""},  // only the provider could sign them
                              {"UserRefreshToken", ""},
                              {"RealUserStatus", 0},
                              {"AuthFrom", "Authorization Apple ID"}};
        Tell(delegate, &LoginManagerDelegate::loginUseAppleSignDidCompleteWithDic,
             yes ? success : Json{{"Code", cancelled}, {"Msg", "登录失败"}});
    });
}

void LoginManager::loginUseFacebook() {
    if (const Text token = TheKit().defaults.GetText(facebookToken)) {
        fetchFaceBookUserinfoWithFbToken(*token);
        return;
    }
    Shared<SignIn>().Ask([this](bool yes) {
        if (yes) {
            fetchFaceBookUserinfoWithFbToken(TheKit().defaults.GetId(facebookToken));
            return;
        }
        LogDebug("facebook login isCancelled");
        Tell(delegate, &LoginManagerDelegate::loginUseFacebookDidCompleteWithDic,
             Json{{"Code", 0}, {"Msg", "Facebook login is cancelled"}});
    });
}

void LoginManager::fetchFaceBookUserinfoWithFbToken(const std::string& token) {
    const SignedIn player = Shared<SignIn>().Player("FacebookUserID");
    Tell(delegate, &LoginManagerDelegate::loginUseFacebookDidCompleteWithDic,
         Json{{"Code", 200},
              {"Msg", "登录成功"},
              {"UserID", player.id},
              {"UserName", player.name},
              {"UserEmail", player.email},
              {"PictureURL", player.picture},
              {"UserRefreshToken", token},
              {"AuthFrom", "Authorization Facebook"}});
}

void LoginManager::logOutFacebook() {
    TheKit().defaults.Set(facebookToken, Json());
    LogDebug("Facebook退出登录成功");
}

}
