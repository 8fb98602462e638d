#pragma once

#include "game/progress/gear/equip_rows.h"

#include <optional>

// What the shop has, as tables/products.json numbers it.
namespace ShopProductId {
enum : int {
    // The three packs come one after the other.
    StarterPack,
    TravellersPack,
    RoyalPack,
    GearBox,  // there is one for each tier
    WorkshopBox,
    SquireSecret,
    LamplighterSecret,
    SmithSecret,
    NoAds,
    StargazerSecret,
    JesterSecret,
    // Offers of an hour, one after the other: see timed_offer.h.
    NoAdsOffer = 200,
    LamplighterOffer,
    StargazerOffer,
    RoadGearOffer,
    EpicOffer,
    RoyalOffer,
    JesterOffer,
    GearBoxOfTier = 300,  // + tier
    GemPack = 400         // + 1 to 6
};
}

struct ProductRow : ConfigRow {
    int price = 0;        // gems; of a gem pack, coins
    int formerPrice = 0;  // crossed out
    int nextPrice = 0;    // of all after the first; 0: there is only one
    int gems = 0;         // of a gem pack; the first one has twice as many
    int chest = 0;        // a ChestRow that is opened; 0: none
    Rewards contents;
    Rewards privileges;  // heroes and the like, which no box holds
    std::string picture;

    bool ParseField(const FieldDescriptor& field) override;
};

bool IsOwned(int product);    // it was bought, or the player has its best part from elsewhere
bool IsSoldOut(int product);  // it is owned, and there is no second one; or newer data have emptied it
bool IsOffered(int product);  // has it a place in the shop today
bool IsGearShelfOpen();       // to players who know what gear is
int GetGearBox();             // that of the player's tier

Rewards GetProductContents(int product);
RewardEntry GetProductPrice(int product);
std::optional<Rewards> BuyShopProduct(int product);
