#pragma once

namespace Sounds {
constexpr auto altar = "altar";
constexpr auto card = "card";
constexpr auto wheelTick = "wheel_tick", wheelStop = "wheel_stop";
}

namespace SaveKeys {
constexpr auto altarKnown = "altar_known";
constexpr auto freeSkillTaken = "free_skill_taken";
constexpr auto cardsKnown = "cards_known";
constexpr auto extraSpins = "extra_spins";  // of the stranger's wheel, today
}

namespace Offers {
constexpr auto wheel = "wheel";
constexpr auto charms = "room_choice", endlessCharms = "room_choice_endless", teapot = "room_bonus";
}

namespace Parts {
constexpr auto cards = "Felt/Cards";
constexpr auto wheel = "Ring", pointer = "Pointer";
}
