#include "game/services/native/utilities.h"
#include "engine/base/clock.h"
#include "engine/scene/messages.h"
#include "engine/system/files.h"
#include "framework/tools_manager.h"
#include "game/data/program/app.h"
#include "game/framework/per_frame_callbacker.h"
#include "game/services/native/plug_in.h"

#include <filesystem>

static bool isStarted = false;

void StartPlatformServices() { isStarted = true; }

void ReportCrash(const std::string& text) {
    if (!isStarted) return;
    const std::string file = Application::PersistentPath() + "/crashes.txt";
    std::string all = ReadFile(file).value_or("") + text + '\n';
    static constexpr std::size_t longest = 100'000;
    if (all.size() > longest) all.erase(0, all.size() - longest);
    WriteInFolder(file, all, DiskWrite::Later);
}

void _ShareImageAtPath(const char* path) {
    if (isStarted && path && std::filesystem::is_regular_file(path)) App::ShareImage(path);
}
void _EmptyTwoStringEntry(const char*, const char*) {}
void _PlayHaptic(int) {}

char* _GetCountryCode() {
    const std::string country = Application::Country();
    return country.empty() ? nullptr : CopyCString(country.c_str());
}
char* _GetAdvertisingId() { return CopyCString(Brindlekit::Unitls::getDeviceIDFA().value_or("").c_str()); }

std::int64_t _GetMillisecondsSinceBoot() { return static_cast<std::int64_t>(Service<Clock>().sinceBoot * 1000); }

void SendPlatformMessage(const char* name, const char* arguments) {
    std::string message = name;
    if (arguments) message.append(RunnerObject::separator).append(arguments);
    Messages::Post(RunnerObject::name, "OnPlatformMessage", message);
}
