#pragma once

// What the server can switch. A version is a number here: 1.2.3 is 123. What each of them does shows in game/run/switches.cpp.
namespace Switches {
// These hold as long as the game runs.
constexpr auto festivalVersion = "festival_version";  // it is festival in this version
constexpr auto seasonVersion = "season_version";      // the season begins with this one
constexpr auto countries = "countries";               // "DE|AT"

// These hold until the server says something else: it marks them with `keep`.
constexpr auto newsVersion = "news_version";       // up to this version there are notices, and a link to the website
constexpr auto linksVersion = "links_version";     // up to this version there are links to community and support
constexpr auto adFreeWhen = "ad_free_when";        // a condition: who gets his prizes without ads. "off": nobody
constexpr auto monthCardSale = "month_card_sale";  // 1: it costs less
constexpr auto tierPrice = "tier_price";           // "400|300": gems, usually and now
constexpr auto tierEvent = "tier_event";           // "2027-02-01T08:00|2027-02-08": when gear can rise a tier
constexpr auto withoutJester = "without_jester";   // 1: he isn't among the offers
constexpr auto playerGroup = "player_group";       // a name, to compare what players of several groups do
constexpr auto playerNumber = "player_number";     // what the server has counted for this player
constexpr auto keep = "keep";
}
