#pragma once

#include "framework/brindlekit.h"
#include "game/ui/base_panel.h"

// Panel 68: what the player gives away. A picture or film goes among his own, a text or link onto the clipboard.
class SharePanel : public BasePanel {
public:
    std::string kept;  // "picture" or "film"; empty when there is neither
    std::string text;

    using Done = std::function<void(Brindlekit::ShareResult)>;
    void Show(const Brindlekit::ShareContent& what, Done whenDone);

    void KeepPicture();
    void CopyText();

    void Update() override;
    void OnExit() override;

private:
    void End(bool success, const char* message);

    std::string file;
    Done done;
    Brindlekit::ShareResult result = Brindlekit::ShareResult::Cancelled;
};
