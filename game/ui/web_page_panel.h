#pragma once

#include "game/ui/shows.h"

// A page over the whole game, and the bar above it: PanelManager::ShowWebView opens it. The page itself lies in the web view,
// which leaves the margins free.
class WebPagePanel : public Screen {
public:
    static constexpr int privacy = 1, terms = 3;  // kinds with a title

    int kind = 0;                                  // of the last page
    int top = 0, bottom = 0, left = 0, right = 0;  // canvas units
    bool hasHeader = false;
    std::string title;
    bool closed = true;
    std::function<void()> whenClosed;  // called once

    void Open(const std::string& url, int kind);
    void OpenLocalPage();  // what the game stores, and where
    void OnCloseButton() { Close(); }
    void Close();

    void Update() override;
    void OnDestroy() override { EndPage(); }  // with its scene

private:
    void EndPage();
};
