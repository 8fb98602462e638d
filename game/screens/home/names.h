#pragma once

// What the home screen calls things in assets and saves.

namespace Sounds {
constexpr auto tab = "tab";  // another page
}

namespace Texts {
constexpr auto gift = "home_gift";
}

namespace Hints {                                                                 // steps of the spotlight
constexpr auto heroes = "first_gear", tasks = "first_task", upgrades = "skills";  // as they are saved
}

namespace SaveKeys {
constexpr auto languageShown = "language_shown";  // that it can be changed
constexpr auto ratingOffered = "rating_offered", copyOffered = "copy_offered";
}
