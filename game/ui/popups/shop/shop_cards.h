#pragma once

#include "game/progress/shop/price.h"
#include "game/ui/popups/rewards/reward_cells.h"
#include "game/ui/shows.h"

// Something that can be bought, on any shelf. prefabs/ui/shop/product_card.json and amount_card.json draw it.
struct ShopCard {
    int product = -1;       // a ShopProductId; below 0: it is an exchange
    int exchange = 0;       // a row of tables/exchange_offers.json
    std::string name = {};  // text key
    int amount = 0;         // of gems, coins or dice
    std::string picture = {};
    RewardCell thing = {};               // what it is, where one tile says it all
    std::vector<RewardCell> cells = {};  // all that is in it
    Price price = {};
    int formerPrice = 0;
    bool isDouble = false;  // the first time, he gets twice the amount
};

RewardCell ChestCell(int chest);  // of tables/chests.json
ShopCard ProductCard(int product);
std::vector<ShopCard> GemPackCards();
std::vector<ShopCard> ExchangeCards(int item);  // that gems become

// What the button of such a card does: it asks first.
class ShopCardView : public Component {
public:
    void Buy();
};
void ShowBought(const Rewards& given);  // whatever came out of no chest
