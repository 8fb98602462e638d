#pragma once

#include "engine/base/signal.h"
#include "engine/scene/component.h"

#include <map>
#include <memory>
#include <optional>

// The web view of some platform.
class WebViewBase {
public:
    virtual ~WebViewBase() = default;
    virtual void Show(int top, int bottom, int left, int right) = 0;  // what it leaves free on each side, in pixels
    virtual void LoadUrl(const std::string& url) = 0;
    virtual void Close() = 0;
    virtual void CallJS(const std::string& function, const std::string& message) = 0;
};

// Ours: see native/web_view.h.
class IosWebView : public WebViewBase {
public:
    explicit IosWebView(const std::string& objectName);  // that object hears of it
    void Show(int top, int bottom, int left, int right) override;
    void LoadUrl(const std::string& url) override;
    void Close() override;
    void CallJS(const std::string& function, const std::string& message) override;
};

// Through it, panels show a page and talk with it. A page posts the name of a handler, and perhaps an argument:
// "read", or "vote:3".
class PlatformServiceHost : public Component {
public:
    using Handler = std::function<void(const std::optional<std::string>& argument)>;

    static PlatformServiceHost& get_Instance();  // lives from its first use to the end of the game, or until Release
    static void Release();

    void Show(int top, int bottom, int left, int right);
    void OpenUrl(const std::string& url);
    void OpenStreamingAsset(const std::string& file);  // a page of the game: "stored.json"
    void Close();
    void CallJS(const std::string& function, const std::string& message);
    void RegisterJsHandler(const std::string& message, Handler handler);  // in the place of an earlier one
    void UnregisterJsHandler(const std::string& message);

    Signal<const std::string&> UrlLoading;  // the page goes there

    // The web view tells these.
    void OnJsCall(const std::string& message);
    void OnLoadingUrl(const std::string& url);
    void OnDestroy() override;

    std::unique_ptr<WebViewBase> webView;  // null: the system's browser shows what there is

private:
    void EnsureImplementation();

    std::map<std::string, Handler> jsHandlers;
};
