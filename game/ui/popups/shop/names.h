#pragma once

namespace Texts {
constexpr auto gemPack = "shop_gem_pack";  // {}: gems
constexpr auto buyTitle = "buy_title";
constexpr auto buyForGems = "buy_question", buyForCoins = "buy_question_coins";  // {}: what, price
constexpr auto buy = "buy_yes";
constexpr auto allYours = "reward_list_title", thanks = "shop_bought";
constexpr auto chestTitle = "chest_question_title";
constexpr auto chestQuestion = "chest_question";  // {}: gems
constexpr auto freeLeft = "chest_free_left";      // {}: times today
constexpr auto chestOpen = "chest_open";
constexpr auto swapForCoins = "exchange_coins", swapForDice = "exchange_dice";  // {}: what, gems
constexpr auto offerHero = "offer_hero";                                        // {}: his name
constexpr auto offerHeroText = "offer_hero_text";
constexpr auto monthCardStarted = "month_card_started";
}

namespace Offers {
constexpr auto shopChest = "shop_chest";  // of tables/video_offers.json
}
