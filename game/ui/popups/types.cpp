#include "game/ui/popups/gift_popup.h"
#include "game/ui/popups/refill_popup.h"
#include "game/ui/popups/sign_in_popup.h"

void RegisterPopups(Types& types) {
    types.Add<GiftPopup, BasePanel>().Fields<&GiftPopup::title, &GiftPopup::cells>().Methods<&GiftPopup::Claim>();
    types.Add<RefillOffer>()
        .Fields<&RefillOffer::amount, &RefillOffer::byVideo, &RefillOffer::price, &RefillOffer::videos>();
    types.Add<RefillPopup, BasePanel>().Fields<&RefillPopup::offers>().Methods<&RefillPopup::Take>();
    types.Add<SignInDay>()
        .Fields<&SignInDay::day, &SignInDay::rewards, &SignInDay::icon, &SignInDay::count, &SignInDay::isClaimed,
                &SignInDay::isToday>();
    types.Add<SignInPopup, BasePanel>()
        .Fields<&SignInPopup::days, &SignInPopup::canClaim>()
        .Methods<&SignInPopup::Claim>();
}
