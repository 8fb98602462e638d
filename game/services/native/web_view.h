#pragma once

#include "engine/scene/game_object.h"

// One page over the game. Those of the game are prefabs in assets/pages: "asset:pages/stored.json" opens one. Web addresses
// open in the system's browser, and the view says so; it refuses all others. What a page posts, and where it goes, is told
// to the scene object that asked first.
class ULiteWebView {
public:
    static constexpr std::string_view scheme = "asset:";

    void init(const std::string& name) { gameObjectName = name; }
    void createWebView();  // hidden, unless there is one
    void disposeWebView();
    void show(int top, int bottom, int left, int right);  // what it leaves free on each side, in pixels
    void loadUrl(const std::string& url);
    void close();
    void callJS(const std::string& method, const std::string& message);  // of the page

    void didReceiveScriptMessage(const std::string& body);

private:
    static std::string PageFor(const std::string& url);

    Ref<GameObject> webView;
    std::string gameObjectName;
};

extern "C" {
void _ULiteWebViewInit(const char* gameObjectName);  // comes first: without it the others do nothing
void _ULiteWebViewShow(int top, int bottom, int left, int right);
void _ULiteWebViewLoadUrl(const char* url);
void _ULiteWebViewClose();
void _ULiteWebViewCallJS(const char* function, const char* message);
void _ULiteWebViewPost(const char* body);  // for pages: to the game
}
