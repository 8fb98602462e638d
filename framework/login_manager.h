#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// Hears {"Code": 200, "Msg", "UserID", "UserName", ...}, or {"Code", "Msg"} when it failed.
class BRINDLEKIT LoginManagerDelegate {
public:
    virtual ~LoginManagerDelegate() = default;
    virtual void loginUseAppleSignDidCompleteWithDic(const Json&) {}
    virtual void loginUseFacebookDidCompleteWithDic(const Json&) {}
};

// Two ways to sign in. Each asks the player whether he goes on as himself; the second only once.
class BRINDLEKIT LoginManager {
public:
    static LoginManager& shareM();

    void loginUseAppleSign();
    void loginUseFacebook();
    void logOutFacebook();

    void didFinishLaunchingWithOptions() {}
    bool openURL(const std::string& /*address*/) { return false; }  // nobody signs in by an address here

    std::weak_ptr<LoginManagerDelegate> delegate;

private:
    void fetchFaceBookUserinfoWithFbToken(const std::string& token);
};

}
