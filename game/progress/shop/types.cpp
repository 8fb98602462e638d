#include "engine/base/type.h"
#include "game/progress/shop/gem_exchange.h"
#include "game/progress/shop/notice_reader.h"
#include "game/progress/shop/price.h"
#include "game/progress/shop/shop_chests.h"
#include "game/progress/shop/shop_products.h"

// The conditions of a notice, by the names that the server uses.
static void RegisterNotices(Types& types) {
    using Notice = ActivityRecord;
    types.Add<Notice>()
        .Fields<&Notice::priority, &Notice::minVersion, &Notice::hidden, &Notice::tag>()
        .Fields<&Notice::activeDaysRange, &Notice::installDaysRange, &Notice::dayGapRange>()
        .Fields<&Notice::progressRange, &Notice::floatRange, &Notice::gemRange, &Notice::coinRange>()
        .Fields<&Notice::unlockState1, &Notice::unlockState2, &Notice::unlockState4, &Notice::unlockState5>()
        .Fields<&Notice::listIndex1, &Notice::listIndex2, &Notice::listIndex3, &Notice::listIndex4>()
        .Fields<&Notice::listIndex5, &Notice::slotRangesA, &Notice::slotRangesB>();
}

void RegisterShop(Types& types) {
    types.Add<FreeChestRow>().Fields<&FreeChestRow::wait, &FreeChestRow::firstWait, &FreeChestRow::perDay>();
    types.Add<ProductRow>()
        .Fields<&ProductRow::price, &ProductRow::formerPrice, &ProductRow::nextPrice, &ProductRow::gems>()
        .Fields<&ProductRow::chest, &ProductRow::contents, &ProductRow::privileges, &ProductRow::picture>();
    types.Add<ExchangeRow>()
        .Fields<&ExchangeRow::item, &ExchangeRow::amount, &ExchangeRow::gems, &ExchangeRow::picture>();
    types.Add<RefillRow>()
        .Fields<&RefillRow::energy, &RefillRow::gems, &RefillRow::moreGems, &RefillRow::perDay>()
        .Fields<&RefillRow::videoOffer>();
    types.Add<Price>().Fields<&Price::icon, &Price::count, &Price::isDear, &Price::owned>();
    RegisterNotices(types);
}

void StartShop(Services& services) {
    DataTable<FreeChestRow>::Load("free_chests");
    DataTable<ProductRow>::Load("products");
    DataTable<ExchangeRow>::Load("exchange_offers");
    DataTable<RefillRow>::Load("refills");
    services.Start(&NoticeList::SetUp);
}
