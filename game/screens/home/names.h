#pragma once

// What the home screen calls things in assets and saves.

namespace Sounds {
constexpr auto tab = "tab";  // another page
}

namespace Texts {
constexpr auto quitTitle = "home_quit_title", quit = "home_quit";
constexpr auto quitYes = "home_quit_yes", quitNo = "home_quit_no";
constexpr auto gift = "home_gift";
constexpr auto locked = "chapter_locked";  // {}: the chapter that comes first
constexpr auto firstChapter = "chapter_name_1";
}

namespace Hints {  // steps of the spotlight
constexpr auto skills = "skills";
}

namespace SaveKeys {
constexpr auto languageShown = "language_shown";  // that it can be changed
constexpr auto ratingOffered = "rating_offered", copyOffered = "copy_offered";
}
