#include "game/progress/shop/shop_products.h"
#include "game/progress/config_table_loader.h"
#include "game/progress/day_counter_keys.h"
#include "game/progress/game_data_manager.h"
#include "game/progress/gear/equip_data.h"
#include "game/progress/reward_grant.h"
#include "game/progress/shop/shop_chests.h"
#include "game/services/analytics.h"

#include <algorithm>

namespace {
struct ShopPurchases {
    SavedSet<int> products{"products_bought"};
};
}

bool ProductRow::ParseField(const FieldDescriptor& field) {
    if (field.name == "chest" && field.value.As<int>() != 0) ChestOf(field.value);
    return false;
}

static const ProductRow& RowOf(int product) { return DataTable<ProductRow>::Need(product); }

bool IsOwned(int product) {
    if (OnDemand<ShopPurchases>().products.Value().contains(product)) return true;
    const auto has = [](const RewardEntry& each) { return IsOwned(each); };
    return std::ranges::any_of(RowOf(product).contents, has) || std::ranges::any_of(RowOf(product).privileges, has);
}

bool IsSoldOut(int product) {
    const ProductRow& row = RowOf(product);
    const bool isEmpty = row.contents.empty() && row.privileges.empty() && row.gems == 0 && row.chest == 0;
    return isEmpty || (row.nextPrice == 0 && IsOwned(product));
}

bool IsGearShelfOpen() {
    return DayCounterKeys::GetTotal(Counter::GearGained) > 0 || GameDataManager::GetPlayerLevel() >= 5;
}

int GetGearBox() { return ShopProductId::GearBoxOfTier + EquipData::GetChapterTier(); }

// Secrets are for players who know the hero well.
static bool IsSecretTold(int product) {
    const int hero = DataTable<SpecialRewardRow>::Need(RowOf(product).contents.at(0).id).group;
    return GameDataManager::get_Instance().idLevels.Value()[hero].level >= 3 ||
           (ConfigTableLoader::IsModeOpen(GameMode::Hard) && GameDataManager::HasIdInList(hero));
}

bool IsOffered(int product) {
    using namespace ShopProductId;
    if (IsSoldOut(product)) return false;
    switch (product) {
        case StarterPack: return !IsOwned(StarterPack);
        case TravellersPack:
        case RoyalPack: return IsOwned(product - 1) && !IsOwned(product);
        case WorkshopBox: return IsGearShelfOpen();
        case NoAds: return !IsOwned(NoAds);
        case SquireSecret:
        case LamplighterSecret:
        case SmithSecret:
        case StargazerSecret:
        case JesterSecret: return !IsOwned(product) && IsSecretTold(product);
        default: return product > GemPack || (product == GetGearBox() && IsGearShelfOpen() && !IsOwned(product));
    }
}

Rewards GetProductContents(int product) {
    const ProductRow& row = RowOf(product);
    if (row.gems == 0) return row.contents;
    return {RewardEntry::Of(ItemIds::Gems, IsOwned(product) ? row.gems : 2 * row.gems)};
}

RewardEntry GetProductPrice(int product) {
    const ProductRow& row = RowOf(product);
    const int price = row.nextPrice > 0 && IsOwned(product) ? row.nextPrice : row.price;
    return RewardEntry::Of(row.gems > 0 ? ItemIds::Coins : ItemIds::Gems, price);
}

std::optional<Rewards> BuyShopProduct(int product) {
    const ProductRow& row = RowOf(product);
    if (row.price == 0 || IsSoldOut(product)) return {};
    Product sold = {GetProductPrice(product), GetProductContents(product)};
    std::ranges::copy(row.privileges, std::back_inserter(sold.contents));
    Rewards found;
    if (row.chest > 0) {  // is opened first, as in shop_chests.cpp
        if (GameDataManager::GetGems() < sold.price.count) return {};
        found = EquipData::OpenChest(row.chest, false);
    }
    auto given = BuyProduct(sold);
    if (!given) return {};
    if (row.chest > 0) {
        CountChests(ChestKind(row.chest), 1);
        std::ranges::copy(GrantRewards(found), std::back_inserter(*given));
    }
    auto& bought = OnDemand<ShopPurchases>().products;
    bought.Value().insert(product);
    bought.Save();
    Analytics::LogEvent("product_bought", product, sold.price.count);
    return given;
}
