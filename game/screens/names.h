#pragma once

// What the screens call things in assets.

constexpr auto brightTheme = "playroom";  // of the rooms on whose floor cream is hard to read

namespace Prefabs {
constexpr auto buffIcon = "buff icon";
constexpr auto boxLid = "prefabs/ui/home/box_lid.json";
}

namespace Pictures {
constexpr auto hardBoss = "icons/daemon-skull", heroicBoss = "icons/burning-skull";
}

namespace Texts {
constexpr auto room = "battle_room";                                        // number
constexpr auto power = "battle_power", fullPower = "battle_highest_power";  // the level in a run

// Of the start.
constexpr auto tip = "launch_tip_{}";  // from 1
constexpr auto tooOldTitle = "launch_too_old_title", tooOld = "launch_too_old", quit = "launch_quit";
constexpr auto offerTitle = "launch_offer_title", offer = "launch_offer", offerYes = "launch_offer_yes";
constexpr auto updateTitle = "launch_update_title", updateYes = "launch_update_yes", updateNo = "launch_update_no";
constexpr auto downloadDone = "launch_download_done";

// Before the player leaves.
constexpr auto quitTitle = "home_quit_title", quitBody = "home_quit";
constexpr auto quitYes = "home_quit_yes", quitNo = "home_quit_no";
constexpr auto diskIsFull = "saving_fails", diskFails = "saving_fails_disk", quitUnsaved = "home_quit_unsaved";

// The battle page. Texts of a series have the number of its GameMode.
constexpr auto seriesTip = "series_tip_{}", seriesLocked = "series_locked_{}";
constexpr auto chapterText = "chapter_text_{}";
constexpr auto chapterComing = "chapter_coming", chapterComingName = "chapter_coming_name";
constexpr auto chapterLocked = "chapter_locked", finishInOtherSeries = "chapter_other_series";
constexpr auto chapterGoal = "chapter_goal", goalsReached = "chapter_goals_reached";  // chapter and room
constexpr auto bestRoom = "chapter_best_room", finishedBy = "chapter_finished_by";
constexpr auto replay = "replay", replayTerms = "replay_terms";  // "_meeples" at their end: for as long as some wait
constexpr auto endlessText = "endless_text", endlessBest = "endless_best";
constexpr auto endlessFree = "endless_free", endlessTickets = "endless_tickets", endlessBack = "endless_back";
}

namespace Sounds {
constexpr auto chapterOpens = "chapter_opens";
constexpr auto lid = "lid";  // of the game's box
}
