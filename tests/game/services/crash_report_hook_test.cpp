/*
 * Checks that an exception from a guarded callback reaches crashes.txt as "lamp: it went out" just
 * once, though it is thrown twice, and that an ordinary log line stays out.
 */
#include "game/services/crash_report_hook.h"
#include "engine/system/files.h"
#include "game/services/native/utilities.h"
#include "tests/test_world.h"

TEST(CrashReportHook, KeepsWhatTheBordersCatch) {
    TestWorld world;
    StartPlatformServices();
    CrashReportHook::EnableOnce();
    const auto fail = [] { Guard(nullptr, "lamp", [] { throw std::runtime_error("it went out"); }); };
    fail();
    fail();  // in the next frame
    Log("no mistake of a callback");
    world.Log();
    EXPECT_EQ(ReadFile(Application::PersistentPath() + "/crashes.txt"), "lamp: it went out\n");
}
