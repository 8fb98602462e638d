#include "game/combat/units/aggro_trail.h"
#include "engine/picture/picture.h"
#include "game/combat/units/damage_zone.h"
#include "tests/game/combat/arena.h"

TEST(AggroTrailTest, DrawsWhoeverCrossesIt) {
    Arena world;
    Monster& snail = world.Put(4, {-6, 0, 4});
    snail.gameObject.Add<Trail>().seconds = 3;
    snail.gameObject.Add<AggroTrail>();
    for (int i = 0; i < 30; ++i) {  // past the hero, at his feet
        snail.transform.SetPosition(world.middle + Vec3(i * 0.4f - 6, 0, 0));
        world.Run(0.02s);
    }
    EXPECT_EQ(world.hero.attractor.object.Get(), &snail.gameObject);
    world.hero.transform.SetPosition(world.middle + Vec3(0, 0, -8));
    world.Run(0.1s);
    EXPECT_FALSE(world.hero.attractor.object);
}

TEST(AggroTrailTest, SendsItsEventsInTheirTime) {
    Arena world;
    Monster& snail = world.Put(4, {6, 0, 4});
    AggroTrail& trail = snail.gameObject.Add<AggroTrail>();
    int often = 0, asked = 0;
    trail.events.push_back({.interval = 0.1f});
    trail.events[0].event.Add({}, [&] { ++often; });
    trail.onCall.push_back({.interval = 1});
    trail.onCall[0].event.Add({}, [&] { ++asked; });
    world.Run(1s);
    EXPECT_NEAR(often, 9, 2);
    EXPECT_EQ(asked, 0);
    for (int i = 0; i < 3; ++i) {  // the hero stands in each of them
        DamageZone::Leave("blast", {.source = snail}, world.middle)->entryEvent = 0;
        world.Run(0.2s);
    }
    EXPECT_EQ(asked, 1) << "and not again within a second";
}
