#include "game/services/analytics.h"
#include "game/data/program/settings_values.h"
#include "game/framework/per_frame_callbacker.h"

float Analytics::GetPlayMinutes() { return static_cast<float>(PerFrameCallbacker::get_PlayTimeSeconds() / 60); }

int Analytics::GetSessionCount() { return Service<SettingsValues>().launchCount; }
