#pragma once

#include "game/progress/shop/notice_list.h"

// A notice as the server writes it. A mistake costs only this one, and a line in the log.
std::optional<ActivityRecord> ReadNotice(const JsonField& json);

void Read(const Value& from, NumberRange& to, const Place& at);
void Read(const Value& from, SlotRanges& to, const Place& at);
