#pragma once

// What the server can switch, and the file where it counts. A version is a number here: 1.2.3 is 123.
namespace Switches {
// These hold as long as the game runs.
constexpr auto festivalVersion = "festival_version";  // this version has a festival: side_card.cpp
constexpr auto seasonVersion = "season_version";      // the season begins with this one; no effect yet
constexpr auto countries = "countries";               // "DE|AT"; no effect yet

// These hold until the server says something else: it marks them with `keep`.
constexpr auto newsVersion = "news_version";       // the last one with notices and the website's link: side_card.cpp
constexpr auto linksVersion = "links_version";     // the last one with other links: settings_page.cpp
constexpr auto adFreeWhen = "ad_free_when";        // a condition: who gets prizes without ads: ad_service.cpp
constexpr auto monthCardSale = "month_card_sale";  // 1: it costs less: activity_calendar.cpp
constexpr auto tierPrice = "tier_price";           // "400|300": gems, usually and now: equip_purchases.cpp
constexpr auto tierEvent = "tier_event";  // "2027-02-01T08:00|2027-02-08": when gear can rise a tier; the same file
constexpr auto withoutJester = "without_jester";  // 1: he isn't among the offers: timed_offer.cpp
constexpr auto playerGroup = "player_group";      // a name, which only the developers' window shows
constexpr auto playerNumber = "player_number";    // what the server has counted for this player: install_identity.cpp
constexpr auto keep = "keep";
}
