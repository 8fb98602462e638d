#pragma once

#include <cstdint>
#include <string>

// Small things that the platform does for the game. Texts that come back belong to the caller, who frees them.
void StartPlatformServices();               // the report of crashes
void ReportCrash(const std::string& text);  // into a file beside the save; nothing is sent

extern "C" {
void _ShareImageAtPath(const char* path);  // nothing happens for a file that isn't there
void _EmptyTwoStringEntry(const char*, const char*);
void _PlayHaptic(int kind);  // no desktop shakes
char* _GetCountryCode();     // null when the language has none
char* _GetAdvertisingId();   // empty until the player allows it
std::int64_t _GetMillisecondsSinceBoot();
void SendPlatformMessage(const char* name, const char* arguments);  // to listeners of the event bus; null: none
}
