#include "game/services/crash_report_hook.h"
#include "engine/base/mistakes.h"
#include "game/services/native/utilities.h"

#include <mutex>
#include <set>
#include <utility>

void CrashReportHook::EnableOnce() {
    static bool isEnabled = false;
    if (std::exchange(isEnabled, true)) return;
    mistakeListener = [told = std::set<std::string>()](const std::string& line) mutable {
        static std::mutex one;  // archives are unpacked beside the game
        const std::scoped_lock lock(one);
        if (!told.insert(line).second) return;  // the same one may come in every frame
        try {
            ReportCrash(line);
        } catch (const std::exception&) {  // the disk is full; the log has it
        }
    };
}
