#include "game/services/analytics.h"
#include "game/data/program/settings_values.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/save/saved_value.h"

static SavedSet<std::string> LoggedOnce() { return SavedSet<std::string>("events_logged_once"); }

bool Analytics::HasLoggedOnce(const std::string& name) { return LoggedOnce().Value().contains(name); }

void Analytics::NoteOnce(const std::string& name) {
    SavedSet<std::string> logged = LoggedOnce();
    if (logged.Value().insert(name).second) logged.Save();
}

float Analytics::GetPlayMinutes() { return static_cast<float>(PerFrameCallbacker::get_PlayTimeSeconds() / 60); }

int Analytics::GetSessionCount() { return Service<SettingsValues>().launchCount; }
