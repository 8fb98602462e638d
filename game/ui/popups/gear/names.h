#pragma once

namespace Sounds {
constexpr auto equip = "equip";
constexpr auto raise = "raise";  // of a level or tier
constexpr auto die = "die";
constexpr auto merge = "merge";
constexpr auto star = "star";
constexpr auto takeApart = "take_apart";
}

namespace Texts {
constexpr auto takeOff = "gear_take_off", replace = "gear_replace", wear = "gear_wear", putIn = "gear_put_in";
constexpr auto levelled = "gear_levelled", levelReached = "gear_level_reached", rerolled = "gear_rerolled";
constexpr auto locked = "gear_locked", unlocked = "gear_unlocked";
constexpr auto worn = "gear_worn", nothingBetter = "gear_nothing_better";
constexpr auto gain = "gear_gain", loss = "gear_loss";     // value, change
constexpr auto valueChange = "gear_change";                // name of the value, change
constexpr auto qualityAndTier = "gear_quality_and_level";  // quality, level from which it drops

constexpr auto merged = "merge_done";
constexpr auto mergeTitle = "merge_button", mergeQuestion = "merge_question";
constexpr auto mergeLosesBetter = "merge_loses_better", mergeLosesDice = "merge_loses_dice";
constexpr auto starTitle = "star_title", starQuestion = "star_question";
constexpr auto starAdded = "star_done", allStars = "star_highest";
constexpr auto refunds = "salvage_done", noRoom = "salvage_no_room";
constexpr auto takeApart = "salvage_title", preciousQuestion = "salvage_question";  // {}: quality
constexpr auto raisedQuestion = "salvage_raised_question";
constexpr auto tierTitle = "tier_title", tierQuestion = "tier_question";  // {}: gems
constexpr auto tierButton = "tier_button", tierRaised = "tier_done";
constexpr auto noRoyalGear = "tier_none", allAtTopTier = "tier_all";
constexpr auto valueAndNext = "gear_value_then";  // now, then
}

namespace Parts {
constexpr auto mergeAll = "MergeAll";
}
