/*
 * Holds the names by which the ability panels find their prefabs, parts, sounds and video offers.
 */
#pragma once

namespace Prefabs {
constexpr auto gainedToken = "gained token";
}

namespace Parts {
constexpr auto cards = "Cards";
}

namespace Sounds {
constexpr auto slide = "slide";
constexpr auto gain = "gain";
}

namespace Offers {  // rows of tables/video_offers.json
constexpr auto abilitiesAgain = "abilities_again";
}
