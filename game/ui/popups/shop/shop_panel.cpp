#include "game/ui/popups/shop/shop_panel.h"
#include "engine/base/log.h"
#include "engine/motion/tweens.h"
#include "engine/ui/controls.h"
#include "game/data/tables/localization.h"
#include "game/progress/names.h"
#include "game/progress/shop/shop_chests.h"
#include "game/progress/shop/shop_products.h"
#include "game/ui/message_popup.h"
#include "game/ui/panel_id.h"
#include "game/ui/panel_manager.h"
#include "game/ui/popups/rewards/item_tip.h"
#include "game/ui/popups/rewards/reward_list_view.h"
#include "game/ui/popups/rewards/reward_video_offer.h"
#include "game/ui/popups/shop/names.h"
#include "game/ui/popups/shop/shortage.h"

#include <algorithm>

void ShopPanel::Awake() {
    Watch({Events::coinsChanged, Events::gemsChanged, Events::playerLevelUp, Events::equipmentChanged,
           Events::heroUnlocked, Events::heroExperienceLevelUp},
          [this] { RefreshOffers(); });
}

void ShopPanel::RefreshOffers() {
    using namespace ShopProductId;
    const auto offered = [](const std::vector<int>& products) {
        std::vector<ShopCard> cards;
        for (const int each : products)  // one that makes no sense, as newer data may have, costs only itself
            Guard(nullptr, fmt::format("tables/products.json: {}", each), [&] {
                if (IsOffered(each)) cards.push_back(ProductCard(each));
            });
        return cards;
    };
    packs = offered({StarterPack, TravellersPack, RoyalPack});
    gear = offered({GetGearBox(), WorkshopBox});
    secrets = offered({SquireSecret, LamplighterSecret, SmithSecret, StargazerSecret, JesterSecret, NoAds});
    gems = GemPackCards();
    hasDouble = std::ranges::any_of(gems, &ShopCard::isDouble);
    coins = ExchangeCards(ItemIds::Coins);
    dice = ExchangeCards(ItemIds::Die);
}

static ShopChest::State StateOf(ChestKind kind) {
    using enum ShopChest::State;
    if (GetChestWait(kind) > 0) return kind == ChestKind::Oak ? Waits : Paid;
    const auto pay = RewardVideoOffer::HowToPay(Offers::shopChest);
    return pay == RewardVideoOffer::Pay::Free ? Free : pay == RewardVideoOffer::Pay::Video ? Video : Paid;
}

static ShopChest CardOf(ChestKind kind) {
    const int chest = static_cast<int>(kind), wait = GetChestWait(kind);
    return {.chest = chest,
            .picture = ChestCell(chest).picture,
            .state = StateOf(kind),
            .wait = wait,
            .price = Price::Of(ItemIds::Gems,
                               wait == 0 ? RewardVideoOffer::GetCost(Offers::shopChest) : GetChestPrice(kind))};
}

void ShopPanel::Refresh() {
    levelOfferShown = shopVariant == 2 && IsGearShelfOpen();
    chests = {CardOf(ChestKind::Oak)};
    tenChests.clear();
    if (levelOfferShown) {
        BeginChestTimers();
        chests.push_back(CardOf(ChestKind::Plum));
        chests.push_back(CardOf(ChestKind::Royal));
        tenChests = {CardOf(ChestKind::TenRoyal)};
        tenChests[0].formerPrice = 10 * GetChestPrice(ChestKind::Royal);
    }
    const auto best =
        std::find_if(chests.rbegin(), chests.rend(), [](const ShopChest& each) { return each.wait == 0; });
    if (best != chests.rend()) best->isBest = true;
}

static void OpenFree(ChestKind kind) { ShowChest(GrantFreeOpen(kind), static_cast<int>(kind)); }

static void ConfirmGemChest(ChestKind kind) {
    const Price price = Price::Of(ItemIds::Gems, GetChestPrice(kind));
    if (price.isDear) return ShowShortage(ItemIds::Gems);
    const auto open = [kind] {
        if (GetChestWait(kind) == 0) return OpenFree(kind);  // since he was asked
        if (const auto found = OpenChest(kind)) ShowChest(*found, static_cast<int>(kind));
    };
    MessagePopup::Ask(Localization::Fill(Texts::chestQuestion, price.count), Texts::chestTitle, open, Texts::chestOpen);
}

void ShopPanel::Open(int index) {
    const auto kind = ChestKind(index + 1);
    if (GetChestWait(kind) > 0) return ConfirmGemChest(kind);
    RewardVideoOffer::Start(
        this, Offers::shopChest, [kind] { OpenFree(kind); }, {}, fmt::format("chest {}", index + 1));
}

void ShopPanel::OnTenChestClick() { ConfirmGemChest(ChestKind::TenRoyal); }

void ShopPanel::ShowInfo(int index) {
    const auto kind = ChestKind(index + 1);
    RewardCell cell = ChestCell(index + 1);
    if (kind == ChestKind::Oak) cell.about += ' ' + Localization::Fill(Texts::freeLeft, FreeOpensLeft(kind));
    PanelManager::PushPanel<ItemTip>(PanelId::ItemTip).Show(cell);
}

void ShopPanel::OpenAt(const std::string& shelf) {
    PanelManager::PushPanel(PanelId::Shop).gameObject.GetInChildren<ShopPanel>()->ShowShelf(shelf);
}

void ShopPanel::ShowShelf(const std::string& shelf) {
    constexpr float untilFilled = 0.1f;  // only then the shelves have their places
    Tweens::Start(this).Unscaled().Interval(untilFilled).Callback([this, shelf] {
        ScrollView& view = *gameObject.GetInChildren<ScrollView>();
        const RectTransform& wanted = *view.content->gameObject.Find(shelf)->Get<RectTransform>();
        view.GlideTo({0, -wanted.transform.localPosition.y - wanted.Box().max.y});
    });
}
