#pragma once

// What the panels of the home screen call things in assets.

namespace Events {
constexpr auto closeNotices = "close_notices";  // whoever leads the player elsewhere closes panel 62 with it
}

namespace Texts {
constexpr auto noNews = "news_none";
}
