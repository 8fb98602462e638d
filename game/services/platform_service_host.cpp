#include "game/services/platform_service_host.h"
#include "engine/scene/scene.h"
#include "engine/system/application.h"
#include "game/services/native/web_view.h"

static constexpr auto pages = "asset:pages/";
static constexpr char endOfName = ':';  // of a message, before its argument

IosWebView::IosWebView(const std::string& objectName) { _ULiteWebViewInit(objectName.c_str()); }
void IosWebView::Show(int top, int bottom, int left, int right) { _ULiteWebViewShow(top, bottom, left, right); }
void IosWebView::LoadUrl(const std::string& url) { _ULiteWebViewLoadUrl(url.c_str()); }
void IosWebView::Close() { _ULiteWebViewClose(); }
void IosWebView::CallJS(const std::string& function, const std::string& message) {
    _ULiteWebViewCallJS(function.c_str(), message.c_str());
}

PlatformServiceHost& PlatformServiceHost::get_Instance() {
    Ref<PlatformServiceHost> host = Scene::Find<PlatformServiceHost>();
    if (!host) {
        GameObject& object = Service<Scene>().root.AddChild("PlatformServiceHost");
        object.survivesSceneLoad = true;
        host = object.Add<PlatformServiceHost>();
    }
    host->EnsureImplementation();
    return *host;
}

void PlatformServiceHost::Release() {
    if (const auto host = Scene::Find<PlatformServiceHost>()) host->gameObject.DestroyNow();
}

void PlatformServiceHost::EnsureImplementation() {
    if (webView) return;
    LogNote(gameObject.Describe() + " gets a web view");
    webView = std::make_unique<IosWebView>(gameObject.Describe());
}

void PlatformServiceHost::OnDestroy() {
    Close();
    webView = nullptr;
}

void PlatformServiceHost::Show(int top, int bottom, int left, int right) {
    if (webView) webView->Show(top, bottom, left, right);
}

void PlatformServiceHost::OpenUrl(const std::string& url) {
    if (webView) webView->LoadUrl(url);
    else Application::OpenUrl(url);
}

void PlatformServiceHost::OpenStreamingAsset(const std::string& file) { OpenUrl(pages + file); }

void PlatformServiceHost::Close() {
    if (webView) webView->Close();
}

void PlatformServiceHost::CallJS(const std::string& function, const std::string& message) {
    if (webView) webView->CallJS(function, message);
}

void PlatformServiceHost::RegisterJsHandler(const std::string& message, Handler handler) {
    jsHandlers[message] = std::move(handler);
}

void PlatformServiceHost::UnregisterJsHandler(const std::string& message) { jsHandlers.erase(message); }

void PlatformServiceHost::OnJsCall(const std::string& message) {
    LogNote("the page says " + message);
    const std::size_t end = message.find(endOfName);
    const auto found = jsHandlers.find(message.substr(0, end));
    if (found == jsHandlers.end()) return;
    const Handler handler = found->second;  // it may take itself away
    const auto argument = end == message.npos ? std::nullopt : std::optional(message.substr(end + 1));
    Guard(this, message, [&] { handler(argument); });
}

void PlatformServiceHost::OnLoadingUrl(const std::string& url) {
    LogNote("the page goes to " + url.substr(0, url.find('?')));
    UrlLoading.Send(url);
}
