#pragma once

#include "engine/scene/component.h"

namespace GameUtil {
// For whatever counts days: calls onSynced when the trusted time is known. That may be at once; else the player sees that
// he has to wait, and when there is no answer, a message says so. Anything but onSynced may be missing.
// onSyncedAfterWait takes the place of onSynced after a wait. A second wait of the same owner replaces the first.
void RunWhenTimeSynced(Component& owner, std::function<void()> onSynced, std::function<void()> onFailed = nullptr,
                       std::function<void()> onSyncedAfterWait = nullptr);
}
