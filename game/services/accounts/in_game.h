#pragma once

#include "game/framework/per_frame_callbacker.h"

// An answer of the publisher's library may come while a show is in front of the game. Then it waits for the game's next
// frame: Account().SubmitScore(board, 5, InGame([](bool success) { … }));
template <class Call>
auto InGame(Call call) {
    return [call](const auto&... values) { PerFrameCallbacker::Post([=] { call(values...); }); };
}
