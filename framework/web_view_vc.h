#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

class BRINDLEKIT WebViewDelegate {
public:
    virtual ~WebViewDelegate() = default;
    virtual void webviewDidOpen() {}
    virtual void webviewDidClose() {}
};

// A web page over the whole game, below a white bar with its title and a button that closes it. The view controller
// shows it: it calls viewDidLoad, asks for every address that it gets to know, and takes the page away on `dismiss`.
class BRINDLEKIT WebViewVC : public std::enable_shared_from_this<WebViewVC> {
public:
    // Shows it, or refuses an address that isn't one of the web.
    static bool Present(const std::string& loadUrlStr, const std::string& title,
                        std::weak_ptr<WebViewDelegate> delegate, const std::string& returnUrlStr = "");

    std::string loadUrlStr, returnUrlStr, title;
    std::weak_ptr<WebViewDelegate> delegate;
    std::string titleLab;           // what the bar says
    std::function<void()> dismiss;  // the view controller's

    static constexpr auto closeBtn = "关闭";
    struct Layout {
        double barHeight, buttonTop, buttonWidth, bottomMargin;  // points
    };
    Layout setupAllView() const;

    void viewDidLoad();
    bool decidePolicyForNavigationAction(const std::string& address);  // false: don't go there
    void didFinishNavigation(const Text& pageTitle);
    void didFailProvisionalNavigation(const std::string& reason);
    void closeBtnAc();

private:
    bool isClosed = false;
};

}
