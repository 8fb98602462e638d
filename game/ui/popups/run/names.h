#pragma once

namespace Sounds {
constexpr auto altar = "altar";
constexpr auto wheelTick = "wheel_tick", wheelStop = "wheel_stop";
constexpr auto tick = "tick";
constexpr auto growth = "fill";  // of a level
constexpr auto record = "record";
}

namespace Texts {
constexpr auto giveUpTitle = "pause_give_up_title", giveUpBody = "pause_give_up_body";
constexpr auto giveUp = "pause_give_up", playOn = "pause_play_on";
constexpr auto best = "results_best", bestPlace = "results_place";  // that; chapter and room
constexpr auto bestEndless = "results_best_endless";                // room
constexpr auto bought = "trade_bought";
}

namespace SaveKeys {
constexpr auto altarKnown = "altar_known";
constexpr auto skillTradeKnown = "skill_trade_known", freeSkillTaken = "free_skill_taken";
constexpr auto chestDoubled = "first_chest_doubled";  // the one that was free
constexpr auto cardsKnown = "cards_known";
constexpr auto pactKnown = "first_pact_signed";
constexpr auto extraSpins = "extra_spins";      // of the stranger's wheel, today
constexpr auto videoRevives = "video_revives";  // offered today
}

namespace Offers {
constexpr auto wheel = "wheel";
constexpr auto revive = "revive";
constexpr auto pact = "skill_offer";
constexpr auto charms = "room_choice", endlessCharms = "room_choice_endless", teapot = "room_bonus";
}

namespace Parts {
constexpr auto feltCards = "Felt/Cards";
constexpr auto wheel = "Ring", pointer = "Pointer";
constexpr auto countdown = "Countdown";
constexpr auto loot = "Loot";
}
