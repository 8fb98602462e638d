#include "game/ui/popups/heroes/unlock_confirmation.h"
#include "game/data/tables/localization.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/heroes/hero_joins.h"
#include "game/progress/names.h"
#include "game/progress/shop/price.h"
#include "game/progress/shop/shop_products.h"
#include "game/progress/shop/timed_offer.h"
#include "game/services/analytics.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/heroes/hero_card.h"
#include "game/ui/popups/heroes/names.h"
#include "game/ui/popups/shop/shortage.h"
#include "game/ui/toast.h"

static std::string QuestionAbout(int hero, int price) {
    std::string question = Localization::Fill(Texts::buyHeroBody, price);
    if (const auto days = HeroJoins::DaysUntil(hero))
        question += ' ' + Localization::Fill(fmt::format(Texts::heroComesAnyway, *days), HeroName(hero));
    if (const auto offer = TimedOffer::AtHome(); offer && TimedOffer::HeroIn(*offer) == hero)
        question += ' ' + Localization::Fill(Texts::heroInOffer, GetProductPrice(*offer).count);
    return question;
}

// Stands here, since too few gems lead to the shop's panels.
void GameDataManager::OpenRecordPanel(int hero, std::function<void()> bought) {
    const int price = GetRecordPrice(hero);
    if (price <= 0) return;
    auto& box = PanelManager::PushPanel<MessagePopup>(PanelId::Message);
    const UnlockConfirmation question{box, price, hero, std::move(bought)};
    box.Show([=] { question.Confirm(); }, [=] { question.Cancel(); }, QuestionAbout(hero, price),
             Localization::Get(Texts::buyHeroTitle));
}

void UnlockConfirmation::Confirm() const {
    popup->Close();
    if (Price::Of(ItemIds::Gems, price).isDear) return ShowShortage(ItemIds::Gems);
    if (!GameDataManager::BuyRecord(recordId)) return;
    PanelManager::ShowToast(Localization::Fill(Texts::heroJoined, HeroName(recordId)), Toast::Loud, Toast::aboveCard);
    Analytics::LogEvent("hero_bought", recordId);
    if (onUnlocked) onUnlocked();
}

void UnlockConfirmation::Cancel() const { BasePanel::CloseTop(); }
