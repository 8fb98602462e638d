#pragma once

// What the home screen calls things in assets and saves.

namespace Sounds {
constexpr auto tab = "tab";  // another page
}

namespace Texts {
constexpr auto quitTitle = "home_quit_title", quitBody = "home_quit";
constexpr auto quitYes = "home_quit_yes", quitNo = "home_quit_no";
constexpr auto gift = "home_gift";
}

namespace Hints {                                                                 // steps of the spotlight
constexpr auto heroes = "first_gear", tasks = "first_task", upgrades = "skills";  // as they are saved
}

namespace SaveKeys {
constexpr auto languageShown = "language_shown";  // that it can be changed
constexpr auto ratingOffered = "rating_offered", copyOffered = "copy_offered";
}
