#pragma once

#include "game/ui/popups/shop/shop_cards.h"

struct ShopChest {
    enum class State { Free, Video, Paid, Waits };

    int chest = 0;  // of tables/chests.json
    std::string picture = {};
    State state = State::Free;
    int wait = 0;         // seconds until it is free
    bool isBest = false;  // of those that are free
    Price price = {};
    int formerPrice = 0;
};

// The shop: a page of the home screen, and panel 24 in a run.
class ShopPanel : public Screen {
public:
    int shopVariant = 1;           // 2: at home, where it has the better chests, too
    bool levelOfferShown = false;  // the player knows gear, so there is some
    std::vector<ShopChest> chests, tenChests;
    std::vector<ShopCard> packs, gear, secrets, gems, coins, dice;
    bool hasDouble = false;  // among the gems

    void Awake() override;
    void Refresh() override;
    void Open(int index);  // a chest; when it isn't free, it asks for gems
    void OnTenChestClick();
    void ShowInfo(int index);
    void ShowShelf(const std::string& shelf);      // by its name in shelves.json
    static void OpenAt(const std::string& shelf);  // as panel 24

private:
    void RefreshOffers();
};
