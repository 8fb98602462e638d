#include "game/services/native/web_view.h"
#include "engine/base/assets.h"
#include "engine/scene/messages.h"
#include "engine/scene/prefab.h"
#include "engine/scene/scene.h"
#include "engine/system/application.h"
#include "engine/ui/ui.h"

#include <fmt/format.h>

#include <memory>

static constexpr auto pageFolder = "pages/";
static constexpr auto inBrowser = "pages/in_browser.json", refused = "pages/refused.json";
static constexpr int overTheGame = 50;  // among canvases

// For the log: what stands behind a question mark may be secret.
static std::string Short(const std::string& url) { return url.substr(0, url.find('?')); }

// The game's canvas, which the view fills but for its margins.
static Vec2 PixelsPerUnit() {
    const Ref<GameObject> canvas = Service<Scene>().root.Find("Canvas");
    return canvas ? Vec2(canvas->transform.localScale) : Vec2(1);
}

void ULiteWebView::createWebView() {
    if (webView) return;
    GameObject& canvas = Service<Scene>().root.AddChild("Web view");
    canvas.SetActive(false);
    canvas.Add<Canvas>().order = overTheGame;
    canvas.AddChild("Frame").Add<RectTransform>();
    webView = canvas;
}

void ULiteWebView::disposeWebView() {
    if (webView) webView->Destroy();
    webView = nullptr;
}

void ULiteWebView::show(int top, int bottom, int left, int right) {
    createWebView();
    webView->SetActive(true);
    const auto frame = webView->Find("Frame")->Get<RectTransform>();
    const Vec2 scale = PixelsPerUnit();
    frame->anchorMin = {0, 0}, frame->anchorMax = {1, 1};
    frame->sizeDelta = -Vec2(left + right, top + bottom) / scale;
    frame->SetAnchoredPosition(Vec2(left - right, bottom - top) / scale / 2.0f);
}

std::string ULiteWebView::PageFor(const std::string& url) {
    if (url.starts_with("https://") || url.starts_with("http://")) {
        Application::OpenUrl(url);
        return inBrowser;
    }
    const std::string page = url.starts_with(scheme) ? url.substr(scheme.size()) : "";
    const bool isOurs = page.starts_with(pageFolder) && page.find("..") == page.npos && Service<Assets>().Has(page);
    return isOurs ? page : refused;
}

void ULiteWebView::loadUrl(const std::string& url) {
    createWebView();
    LogNote("发送跳转请求：" + Short(url));
    LogNote("页面开始加载: " + Short(url));
    Messages::Post(gameObjectName, "OnLoadingUrl", url);
    const std::string page = PageFor(url);
    LogNote(page == refused ? "页面加载失败" : "当前跳转地址：" + Short(url));

    const Ref<GameObject> frame = webView->Find("Frame");
    for (const auto& old : frame->Children()) old->Destroy();
    LogNote("页面内容开始加载");
    Spawn(page, frame);
    LogNote("页面内容加载完成");
}

void ULiteWebView::close() { disposeWebView(); }

void ULiteWebView::callJS(const std::string& method, const std::string& message) {
    if (!webView) return;
    LogNote(fmt::format("调用JS：{}(\"{}\")", method, message));
    const auto& pages = webView->Find("Frame")->Children();
    if (pages.empty()) return;
    for (const auto& each : pages.back()->Components())
        if (const Type::Method* found = each->type.FindMethod(method)) return found->Call(*each, {message});
}

void ULiteWebView::didReceiveScriptMessage(const std::string& body) {
    LogNote("方法名:ULiteWebView");
    LogNote("参数:" + body);
    Messages::Post(gameObjectName, "OnJsCall", body);
}

namespace {
struct Wrapper {
    std::unique_ptr<ULiteWebView> view;  // from the first init to the end of the game
};
}

static std::unique_ptr<ULiteWebView>& View() { return OnDemand<Wrapper>().view; }

void _ULiteWebViewInit(const char* gameObjectName) {
    if (View()) return;
    View() = std::make_unique<ULiteWebView>();
    View()->init(gameObjectName);
}
void _ULiteWebViewShow(int top, int bottom, int left, int right) {
    if (View()) View()->show(top, bottom, left, right);
}
void _ULiteWebViewLoadUrl(const char* url) {
    if (View()) View()->loadUrl(url);
}
void _ULiteWebViewClose() {
    if (View()) View()->close();
}
void _ULiteWebViewCallJS(const char* function, const char* message) {
    if (View()) View()->callJS(function, message);
}
void _ULiteWebViewPost(const char* body) {
    if (View()) View()->didReceiveScriptMessage(body);
}
