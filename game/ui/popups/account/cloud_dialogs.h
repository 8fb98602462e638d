#pragma once

// What the player does with his account, each with its questions, its waiting and its end.
namespace CloudDialogs {
void KeepCopy();    // of this game; when the copy was played longer, he may go on with that
void OfferPlace();  // for a copy
void ShowLeaderboards();
}
