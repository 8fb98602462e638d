#include "engine/base/type.h"
#include "game/ui/popups/account/account_panels.h"
#include "game/ui/popups/account/place_question.h"
#include "game/ui/popups/account/web_page.h"

void RegisterAccountPanels(Types& types) {
    types.Add<WebPage, Screen>().Methods<&WebPage::Go, &WebPage::Post>();
    types.Add<StoredPage, WebPage>()
        .Fields<&StoredPage::save, &StoredPage::pictures, &StoredPage::copy, &StoredPage::kept, &StoredPage::answer>()
        .Methods<&StoredPage::Answer>();
    types.Add<AccountSyncPanel, BasePanel>()
        .Fields<&AccountSyncPanel::mode, &AccountSyncPanel::canSignIn, &AccountSyncPanel::isWaiting>()
        .Fields<&AccountSyncPanel::canCancel, &AccountSyncPanel::isRestored>()
        .Methods<&AccountSyncPanel::Confirm, &AccountSyncPanel::LoginWith, &AccountSyncPanel::UseLocal>()
        .Methods<&AccountSyncPanel::Quit>();
    types.Add<RatingPanel, BasePanel>().Methods<&RatingPanel::Rate>();
    types.Add<CloudUploadPanel, BasePanel>();
    types.Add<PlaceChoice>()
        .Fields<&PlaceChoice::name, &PlaceChoice::in, &PlaceChoice::path, &PlaceChoice::owner, &PlaceChoice::note>();
    types.Add<PlaceQuestion>()
        .Fields<&PlaceQuestion::places, &PlaceQuestion::isLastMissing>()
        .Methods<&PlaceQuestion::Choose, &PlaceQuestion::Decline>();
}
