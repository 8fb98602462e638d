#include "engine/base/type.h"
#include "game/ui/popups/account/web_page.h"

void RegisterAccountPanels(Types& types) {
    types.Add<WebPage, Screen>().Methods<&WebPage::Go, &WebPage::Post>();
    types.Add<StoredPage, WebPage>()
        .Fields<&StoredPage::save, &StoredPage::pictures, &StoredPage::copy, &StoredPage::answer>()
        .Methods<&StoredPage::Answer>();
}
