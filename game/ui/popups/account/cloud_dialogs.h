#pragma once

// What the player does with his account, each with its questions, its waiting and its end.
namespace CloudDialogs {
void KeepCopy();    // of this game; when the copy was played longer, he may go on with that
void OfferPlace();  // for a copy
void ShowLeaderboards();

// When the answer comes so late that he plays already, that question waits until he is at home.
int FindLateQuestion();  // its number; 0: there is none
void AskWhichGame();
}
