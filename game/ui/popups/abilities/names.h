#pragma once

namespace Prefabs {
constexpr auto gainedToken = "gained token";
}

namespace Parts {
constexpr auto cards = "Cards";
}

namespace Sounds {
constexpr auto card = "card";
constexpr auto slide = "slide";
constexpr auto gain = "gain";
}

namespace Offers {  // rows of tables/video_offers.json
constexpr auto abilitiesAgain = "abilities_again";
constexpr auto pact = "skill_offer";
constexpr auto lastChest = "last_chest";
}
