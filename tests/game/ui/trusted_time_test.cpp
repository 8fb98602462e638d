#include "game/ui/trusted_time.h"
#include "game/framework/event_bus.h"
#include "game/framework/trusted_clock.h"
#include "game/ui/names.h"
#include "game/ui/small_panels.h"
#include "tests/test_world.h"

namespace {
// The time service may be out of reach.
struct ClockWorld : TestWorld {
    explicit ClockWorld(const std::vector<std::string>& services) {
        game->services.Add<TrustedClock>().SetUp();
        TrustedClock::EnableSync(services);
        EventBus::Listen({}, Events::toastReplaced, [this] { told += "toast "; });
    }
    void Wait(const std::string& name, Component& owner) {
        GameUtil::RunWhenTimeSynced(
            owner, [=, this] { told += name; }, [this] { told += "failed "; }, [=, this] { told += "late " + name; });
    }
    bool IsWaiting() { return Root().GetInChildren<WaitingPanel>()->gameObject.IsActive(); }

    std::string told;
};
}

TEST(TrustedTime, WaitsVisiblyForTheServerAndThenNoMore) {
    ClockWorld world({});  // the machine's own date counts, from the next frame on
    Component& owner = world.Add<RectTransform>();
    world.Wait("replaced ", owner);
    world.Wait("first ", owner);
    EXPECT_TRUE(world.IsWaiting());
    world.Run(0.2s);
    EXPECT_FALSE(world.IsWaiting());
    world.Wait("second ", owner);
    EXPECT_EQ(world.told, "late first second ");
}

TEST(TrustedTime, SaysWhenThereIsNoAnswer) {
    ClockWorld world({"nobody"});
    world.Wait("never", world.Add<RectTransform>());
    world.Run(0.2s);
    EXPECT_EQ(world.told, "failed toast ");
    EXPECT_FALSE(world.IsWaiting());
}
