#pragma once

#include "framework/login_manager.h"
#include "framework/web_view_vc.h"

namespace Brindlekit {

// Hears {"state": number, "msg": text}.
class BRINDLEKIT UnitlsManagerDelegate {
public:
    virtual ~UnitlsManagerDelegate() = default;
    virtual void webviewDidOpen() {}
    virtual void webviewDidClose() {}
    virtual void facebookShareComplete(const Json&) {}
    virtual void facebookShareUploadComplete(const Json&) {}
    virtual void facebookPlayerFinderComplete(const Json&) {}
    virtual void showViewComplete(const Json&) {}
};

// The publisher's web pages, and sharing.
class BRINDLEKIT UnitlsManager : public WebViewDelegate,
                                 public LoginManagerDelegate,
                                 public std::enable_shared_from_this<UnitlsManager> {
public:
    static UnitlsManager& shareM();

    void loadShareWebViewVC();  // games that the publisher recommends
    void loadForumWebViewVCWithGameId(const std::string& gameId, const std::string& userId, const std::string& email);
    void loadFeedbackViewController();
    void loadFeedbackViewControllerWithData(const std::string& data);  // which follows after the page
    void showOneWebViewWithUrlStr(const std::string& address);

    bool hasStore() const;  // is its address set?
    void gotoAppStoreWriteReviewWithAppId(const std::string& appId);
    void showSysReview();
    void gotoFacebookFollowGroup() {}  // there is no such group

    void shareToFacebookWithUrl(const std::string& address);
    void shareToFacebookWithUrl(const std::string& address, const std::string& imagePath);
    void shareImageToFacebookGamingWithImagePath(const std::string& imagePath, const std::string& caption);
    void shareVideoToFacebookGamingWithVideoPath(const std::string& videoPath, const std::string& caption);
    void launchFacebookPlayerFinderDialog();

    std::weak_ptr<UnitlsManagerDelegate> delegate;
    bool fbAppIsUseGaming = false;

private:
    void webviewDidOpen() override;
    void webviewDidClose() override;
    void loginUseFacebookDidCompleteWithDic(const Json& result) override;
    bool Show(const std::string& address, const std::string& title = "");
    void ShowDialog(const ShareContent& content);

    std::optional<ShareContent> dialog;  // waits for a sign-in
};

}
