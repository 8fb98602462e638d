#pragma once

namespace Texts {
constexpr auto signInNeeded = "account_needed";
constexpr auto syncFinished = "account_finished", syncFailed = "account_failed", signInOffline = "account_offline";
constexpr auto loginFailed = "account_login_failed", noArchive = "account_no_archive";

constexpr auto cloudTitle = "cloud_title", cloudName = "cloud_name";
constexpr auto copying = "cloud_copying", copied = "cloud_copied", copyFailed = "cloud_copy_failed";
constexpr auto conflict = "cloud_conflict";  // {}: how long the copy was played, and this game
constexpr auto newerCopy = "cloud_newer";    // {}: the same
constexpr auto takeCopy = "cloud_take", stayHere = "cloud_stay";
constexpr auto copyTaken = "cloud_taken", copyNotTaken = "cloud_take_failed";
constexpr auto cloudPrompt = "cloud_prompt", cloudPromptFailed = "cloud_prompt_failed";  // {}: name
constexpr auto closeLabel = "common_close";
constexpr auto choosePlace = "cloud_prompt_yes", chooseLater = "cloud_prompt_later";

constexpr auto placeHome = "place_home", placeFolder = "place_folder", placeDisk = "place_disk";  // {}: in which
constexpr auto placeFound = "place_found";                                                        // {}: path
constexpr auto placeOwned = "place_owned";  // {}: path, whose it is
constexpr auto placeMissing = "place_missing", placeNeeded = "place_needed";
}
