#include "game/ui/popups/account/web_page.h"
#include "engine/picture/pictures.h"
#include "engine/system/application.h"
#include "game/services/native/web_view.h"

#include <cstdlib>

void WebPage::Go(const std::string& url) { _ULiteWebViewLoadUrl(url.c_str()); }
void WebPage::Post(const std::string& message) { _ULiteWebViewPost(message.c_str()); }

// "~/.local/share/lumbrook" can be typed.
static std::string Short(const std::string& folder) {
    const char* home = std::getenv("HOME");
    return home && *home && folder.starts_with(home) ? '~' + folder.substr(std::string_view(home).size()) : folder;
}

void StoredPage::OnEnable() {
    save = Short(Application::PersistentPath());
    pictures = Short(PictureCacheFolder());
}
