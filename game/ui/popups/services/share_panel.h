#pragma once

#include "framework/brindlekit.h"
#include "game/ui/base_panel.h"

// Panel 68: what the player gives away. A picture goes among his own, a text or link onto the clipboard.
class SharePanel : public BasePanel {
public:
    bool hasPicture = false;
    std::string text;

    using Done = std::function<void(Brindlekit::ShareResult)>;
    void Show(const Brindlekit::ShareContent& what, Done whenDone);

    void KeepPicture();
    void CopyText();
    void OnExit() override;

private:
    void End(bool success, const char* message);

    std::string file;
    Done done;
    Brindlekit::ShareResult result = Brindlekit::ShareResult::Cancelled;
};
