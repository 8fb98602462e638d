#include "game/ui/popups/rewards/gift_popup.h"
#include "game/ui/popups/rewards/purse.h"

void RegisterRewardPanels(Types& types) {
    types.Add<GiftPopup, BasePanel>()
        .Fields<&GiftPopup::title, &GiftPopup::gift, &GiftPopup::cells>()
        .Methods<&GiftPopup::Claim>();
    types.Add<Purse>()
        .Fields<&Purse::coins, &Purse::gems, &Purse::energy, &Purse::mostEnergy, &Purse::energySeconds>()
        .Fields<&Purse::meeples, &Purse::level, &Purse::experience, &Purse::neededExperience>();
}
