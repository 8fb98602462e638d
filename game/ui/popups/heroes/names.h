#pragma once

// What the heroes' screens call things in assets.

namespace Parts {
constexpr auto heroProfile = "Page/Profile", heroBoard = "Page/Board";  // the two contents of a hero's page
constexpr auto figure = "Page/Board/Hero", mark = "Page/Board/Mark";
constexpr auto card = "Card", shade = "Shade";
constexpr auto detail = "Grid/Cards/{}/Detail";  // the back of a card
}

namespace Sounds {
constexpr auto heroChosen = "hero_chosen";
constexpr auto train = "train";
}

namespace Texts {
constexpr auto heroInOffer = "hero_in_offer";                            // gems
constexpr auto heroComesAnyway = "hero_comes_anyway_{}";                 // days; {}: his name
constexpr auto heroTried = "hero_tried", trialOver = "hero_trial_over";  // {}: his name
constexpr auto fullyTrained = "training_highest_text";
constexpr auto tracks = "track_title";
}

namespace Offers {
constexpr auto heroTrial = "hero_trial";
}
