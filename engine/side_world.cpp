#include "engine/side_world.h"
#include "engine/base/clock.h"
#include "engine/motion/tweens.h"
#include "engine/physics/physics.h"
#include "engine/scene/messages.h"
#include "engine/scene/prefab.h"
#include "engine/scene/scene.h"
#include "engine/system/input.h"
#include "engine/system/web_request.h"
#include "engine/ui/controls.h"
#include "engine/ui/interface.h"

GameObject& SideWorld::Open(const std::string& prefab) {
    Service<Messages>().held = true;
    Clock clock = Service<Clock>();
    clock.isPaused = false, clock.slowMotion = 1;
    const Pointer::Click lastClick = Service<Pointer>().lastClick;
    Service<Input>().EndFrame();  // a tap that opened it isn't one within it
    Services& world = Services::PutInFront();
    world.Add<Clock>(clock);
    world.Add<WebRequests>();
    world.Add<Interface>();
    world.Add<Pointer>().lastClick = lastClick;
    world.Add<Scene>();
    world.Add<Tweens>();
    world.Add<Physics>();
    return Spawn(prefab);
}

bool SideWorld::IsOpen() { return Services::IsFront(); }

void SideWorld::Close() {
    if (!IsOpen()) return;
    const Clock passed = Service<Clock>();
    const Pointer::Click lastClick = Service<Pointer>().lastClick;
    Service<Scene>().Clear(true);
    Services::LeaveFront();
    Service<Pointer>().lastClick = lastClick;
    Service<Clock>().sinceBoot = passed.sinceBoot;  // the day has gone on meanwhile
    Service<Clock>().date = passed.date;
    Service<Messages>().held = false;
    Service<Input>().EndFrame();
}
