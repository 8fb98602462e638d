#include "game/ui/popups/account/web_page.h"
#include "engine/picture/pictures.h"
#include "engine/system/application.h"
#include "framework/player_account.h"
#include "game/save/kept_saves.h"
#include "game/save/save_store.h"
#include "game/services/native/web_view.h"
#include "game/ui/popups/account/place_question.h"

void WebPage::Go(const std::string& url) { _ULiteWebViewLoadUrl(url.c_str()); }
void WebPage::Post(const std::string& message) { _ULiteWebViewPost(message.c_str()); }

void StoredPage::OnEnable() {
    save = ShortPath(Application::PersistentPath());
    pictures = ShortPath(PictureCacheFolder());
    if (!SaveStore::Kept().GetNames().empty()) kept = ShortPath(SaveStore::Kept().folder);
    if (Brindlekit::IsRunning()) copy = ShortPath(Brindlekit::PlayerAccount::Instance().Place());
}
