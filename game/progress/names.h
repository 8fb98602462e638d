#pragma once

// What the player's wealth is called in assets, and the messages that tell of its changes.

namespace Events {
constexpr auto coinsChanged = "coins_changed";  // balance
constexpr auto gemsChanged = "gems_changed";    // balance
constexpr auto itemsChanged = "items_changed";
constexpr auto materialsChanged = "materials_changed";  // ItemIds::materials
constexpr auto ticketsChanged = "tickets_changed";      // balance of coins
constexpr auto playerLevelUp = "player_level_up";       // level
constexpr auto playerExperience = "player_experience";
constexpr auto heroExperienceLevelUp = "hero_experience_level_up";  // player level
constexpr auto heroUnlocked = "hero_unlocked";                      // hero id
constexpr auto newHeroCount = "new_hero_count";                     // heroes won but not yet looked at
constexpr auto selectionChanged = "selection_changed";
constexpr auto equipmentChanged = "equipment_changed";   // the piece, or nothing after several
constexpr auto rewardsChanged = "rewards_changed";       // some were given; perhaps others wait
constexpr auto specialGained = "special_gained";         // its id, of GameDataManager::claimedIds
constexpr auto giftMonthStarted = "gift_month_started";  // days
constexpr auto noticesChanged = "notices_changed";       // those that concern this player
}

namespace Counters {  // of CounterStore
constexpr auto signIn = "sign_in";
constexpr auto freeGifts = "free_gifts";  // days on which the player has looked at them
}

namespace Awards {
constexpr auto thirdHero = "heroes_1";
}

namespace Sounds {
constexpr auto coin = "coin", gem = "gem", item = "item";
constexpr auto chest = "chest";
constexpr auto reward = "reward";
constexpr auto levelUp = "level_up";
}

namespace Texts {
constexpr auto notEnoughCoins = "not_enough_coins", notEnoughGems = "not_enough_gems";
constexpr auto saveIsGone = "save_is_gone", closeGame = "account_quit";
constexpr auto runsAlready = "runs_already", cannotStart = "cannot_start";
constexpr auto saveHasGaps = "save_has_gaps", goOnWithout = "go_on_without";  // {0} of {1} files
constexpr auto heroJoined = "hero_joined";                                    // {}: his name
constexpr auto buyHeroTitle = "buy_hero_title";
constexpr auto buyHeroBody = "buy_hero_body";  // {}: price
constexpr auto series = "series_{}";           // GameMode
constexpr auto chapter = "chapter";            // {}: number
constexpr auto chapterName = "chapter_name_{}";
}
