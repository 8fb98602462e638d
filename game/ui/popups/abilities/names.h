#pragma once

namespace Prefabs {
constexpr auto gainedToken = "gained token";
}

namespace Parts {
constexpr auto cards = "Cards";
}

namespace Texts {
constexpr auto doubledFree = "last_chest_free", doubledByCard = "last_chest_card";
}

namespace Sounds {
constexpr auto slide = "slide";
constexpr auto gain = "gain";
}

namespace SaveKeys {
constexpr auto chestDoubled = "first_chest_doubled";
}

namespace Offers {  // rows of tables/video_offers.json
constexpr auto abilitiesAgain = "abilities_again";
constexpr auto lastChest = "last_chest";
}
