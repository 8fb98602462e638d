#include "framework/web_view_vc.h"
#include "framework/core/border.h"
#include "framework/core/kit.h"
#include "framework/tools_manager.h"

namespace Brindlekit {

bool WebViewVC::Present(const std::string& loadUrlStr, const std::string& title,
                        std::weak_ptr<WebViewDelegate> delegate, const std::string& returnUrlStr) {
    if (!loadUrlStr.starts_with("https://") && !loadUrlStr.starts_with("http://")) {
        Log("Brindlekit: no web address: " + WithoutQuery(loadUrlStr));
        return false;
    }
    const auto page = std::make_shared<WebViewVC>();
    page->loadUrlStr = loadUrlStr;
    page->returnUrlStr = returnUrlStr;
    page->title = page->titleLab = title;
    page->delegate = std::move(delegate);
    Unitls::getRootViewController()->ShowPage(page);
    return !page->isClosed;
}

WebViewVC::Layout WebViewVC::setupAllView() const {
    if (IsNotched()) return {.barHeight = 88, .buttonTop = 44, .buttonWidth = 60, .bottomMargin = 10};
    return {.barHeight = 64, .buttonTop = 20, .buttonWidth = 60, .bottomMargin = 0};
}

void WebViewVC::viewDidLoad() { Tell(delegate, &WebViewDelegate::webviewDidOpen); }

bool WebViewVC::decidePolicyForNavigationAction(const std::string& address) {
    LogDebug("发送跳转请求：" + WithoutQuery(address));
    if (!returnUrlStr.empty()) {
        const bool isReturn = address.starts_with(returnUrlStr);
        if (isReturn) closeBtnAc();
        return !isReturn;
    }
    for (const Json& host : TheKit().settings.value("storeHosts", Json::array())) {
        if (host != HostOf(address)) continue;
        Unitls::getRootViewController()->OpenAddress(address);
        return false;
    }
    return true;
}

void WebViewVC::didFinishNavigation(const Text& pageTitle) {
    LogDebug("KorvaneLog- 网页加载成功");
    titleLab = pageTitle && !pageTitle->empty() ? *pageTitle : title;
}

void WebViewVC::didFailProvisionalNavigation(const std::string& reason) {
    Log("KorvaneLog- 网页加载失败，原因：" + reason);
}

void WebViewVC::closeBtnAc() {
    if (std::exchange(isClosed, true)) return;
    const auto self = shared_from_this();
    Tell(delegate, &WebViewDelegate::webviewDidClose);
    if (const auto end = std::exchange(dismiss, {})) Border("page", end);
}

}
