/*
 * Moves colliders, bodies and rays about and checks what physics tells and where things end up.
 * Listener writes a word for each contact event into one shared string, and Told reads and empties
 * it, so a test compares whole sequences of events. World.Run(0.02s) makes one step, and contacts
 * are told only in a step, not when code changes something. Balls and capsules keep their default
 * radius of 0.5 unless a test sets another.
 */
#include "engine/physics/physics.h"
#include "engine/base/random.h"
#include "engine/frame.h"
#include "engine/physics/between_steps.h"
#include "tests/test_world.h"

#include <glm/geometric.hpp>

// Shared by all listeners. Told hands it over and empties it, so each check sees just what has
// happened since the last one.
static std::string told;
static std::string Told() { return std::exchange(told, ""); }

namespace {
class Listener : public Component {
public:
    Vec3 point{0, 0, 0}, normal{0, 0, 0};
    std::function<void()> onEnter;

    void Start() override {}  // like most who listen
    void OnTriggerEnter(Collider&) override { Tell("enter "); }
    void OnTriggerStay(Collider&) override { told += "stay "; }
    void OnTriggerExit(Collider&) override { told += "exit "; }
    void OnCollisionEnter(const Collision& collision) override {
        point = collision.point, normal = collision.normal;
        Tell("hit ");
    }
    void OnCollisionStay(const Collision&) override { told += "press "; }
    void OnCollisionExit(const Collision&) override { told += "leave "; }

private:
    void Tell(const char* what) {
        told += what;
        // Runs after the word is written and while the step is still telling, so it may move or
        // switch off the very object that is being told.
        if (onEnter) onEnter();
    }
};
}

static void ExpectNear(Vec3 place, Vec3 expected, const std::string& what = "") {
    EXPECT_LT(glm::distance(place, expected), 0.02f) << what << ": " << place.x << ' ' << place.y << ' ' << place.z;
}

namespace {
class PhysicsTest : public testing::Test {
protected:
    // Drops what an earlier test has left behind.
    PhysicsTest() { Told(); }

    template <class T>
    T& Put(Vec3 place) {
        T& collider = world.Add<T>();
        collider.transform.localPosition = place;
        return collider;
    }
    BoxCollider& Wall(Vec3 place, Vec3 size) {
        BoxCollider& wall = Put<BoxCollider>(place);
        wall.size = size;
        return wall;
    }

    TestWorld world;
};
}

TEST_F(PhysicsTest, NoticesWhateverCodeChanges) {
    SphereCollider& ball = Put<SphereCollider>({0, 0, 0});
    SphereCollider& other = Put<SphereCollider>({5, 0, 0});
    ball.gameObject.Add<Listener>();
    // Each change builds on those before it. At 0.9 apart two radii of 0.5 touch; with 0.3 they
    // reach only 0.8, which ends it, and with a ball of radius 1 they reach 1.3 and meet again. A
    // collider that is disabled or destroyed goes without a word.
    const std::pair<std::function<void()>, const char*> changes[] = {
        {[&] { other.transform.localPosition.x = 0.9f; }, "hit "},
        {[] {}, "press "},
        {[&] { other.isTrigger = true; }, "leave enter "},
        {[&] { other.radius = 0.3f; }, "exit "},
        {[&] { ball.radius = 1; }, "enter "},
        {[&] { other.gameObject.layer = 12; }, "stay "},
        {[] { Service<Physics>().IgnoreLayers(12, 0); }, "exit "},
        {[] { Service<Physics>().IgnoreLayers(0, 12, false); }, "enter "},
        {[&] { other.SetEnabled(false); }, ""},
        {[&] { other.SetEnabled(true); }, "enter "},
        {[&] { other.gameObject.DestroyNow(); }, ""},
    };
    for (std::size_t i = 0; i < std::size(changes); ++i) {
        changes[i].first();
        EXPECT_EQ(Told(), "") << "only a step tells, change " << i;
        world.Run(0.02s);
        EXPECT_EQ(Told(), changes[i].second) << "change " << i;
    }
}

TEST_F(PhysicsTest, TellsWhereSolidsMet) {
    Wall({0, 0, 0}, {2, 2, 2});
    // The wall reaches from -1 to 1 on each axis. What counts is the side the ball came from, not
    // the nearest one: at (0.4, 0, 0.8) the front side is only 0.2 away, yet the right one, 0.6
    // away, is told.
    const struct {
        Vec3 from, to, point, normal;
    } cases[] = {
        {{3, 0, 0}, {1.4f, 0, 0}, {1, 0, 0}, {1, 0, 0}},
        {{3, 0, 0}, {0.4f, 0, 0.8f}, {1, 0, 0.8f}, {1, 0, 0}},  // deep inside, it came from the right
        {{0.5f, 0, -3}, {0.8f, 0, -0.4f}, {0.8f, 0, -1}, {0, 0, -1}},
        {{0, 3, 0}, {0.5f, 1.4f, 0}, {0.5f, 1, 0}, {0, 1, 0}},
    };
    for (const auto& [from, to, point, normal] : cases) {
        SphereCollider& ball = Put<SphereCollider>(from);
        const Listener& listener = ball.gameObject.Add<Listener>();
        // The first step makes the start known, the second sees the ball arrive from there.
        world.Run(0.02s);
        ball.transform.localPosition = to;
        world.Run(0.02s);
        ExpectNear(listener.point, point, "point");
        ExpectNear(listener.normal, normal, "normal");
        ball.gameObject.DestroyNow();
    }
}

TEST_F(PhysicsTest, TellsTheBodyAboveAColliderOnce) {
    Rigidbody& unit = world.Add<Rigidbody>();
    unit.gameObject.Add<Listener>();
    // The collider sits on a child, the listener with the body above it; the body is told, and
    // only once.
    unit.gameObject.AddChild("Hit box").Add<SphereCollider>().isTrigger = true;
    Put<SphereCollider>({0.5f, 0, 0});
    world.Run(0.02s);
    EXPECT_EQ(Told(), "enter ");
}

TEST_F(PhysicsTest, TwoTriggersMeetAsTriggers) {
    for (const float x : {0.0f, 0.5f}) {
        SphereCollider& zone = Put<SphereCollider>({x, 0, 0});
        zone.isTrigger = true;
        zone.gameObject.Add<Listener>();
    }
    world.Run(0.02s);
    EXPECT_EQ(Told(), "enter enter ");
}

TEST_F(PhysicsTest, EndsWithWhoeverIsReused) {
    SphereCollider& shot = Put<SphereCollider>({0, 0, 0});
    Listener& listener = shot.gameObject.Add<Listener>();
    listener.onEnter = [&] {
        shot.gameObject.SetActive(false);  // as the pool does when it gives the shot out again
        shot.gameObject.SetActive(true);
        shot.transform.localPosition.x = 50;
    };
    // All three touch the shot in the very step in which its first hit takes it away.
    for (int i = 0; i < 3; ++i) Put<SphereCollider>({0.1f * i, 0, 0}).gameObject.Add<Listener>();
    world.Run(0.02s);
    EXPECT_EQ(Told().find("hit "), 0u);
    // The shot is now 50 units away. In its new life it has never touched the others, so no
    // parting is told.
    world.Run(0.02s);
    EXPECT_EQ(Told().find("leave "), std::string::npos);
}

TEST_F(PhysicsTest, RaysMeetShapesFromOutside) {
    SphereCollider& ball = Put<SphereCollider>({0, 0, 10});
    CapsuleCollider& capsule = Put<CapsuleCollider>({10, 1, 0});
    BoxCollider& box = Wall({-10, 1, 0}, {2, 2, 4});
    box.transform.Rotate({0, 90, 0});
    ball.isTrigger = true;
    // A ray starting inside a shape doesn't hit it, a trigger is hit like a solid, and the length
    // of the direction doesn't matter: (0, 0, 2) still gives 9.5. The capsule stands from y = 0 to
    // 2. Turned by 90 degrees, the box covers x from -12 to -8 and z from -1 to 1.
    const struct {
        const char* name;
        Vec3 from, direction;
        const Collider* hit;
        float distance;
        Vec3 normal;
    } cases[] = {
        {"ball", {0, 0, 0}, {0, 0, 2}, &ball, 9.5f, {0, 0, -1}},
        {"ball behind", {0, 0, 20}, {0, 0, 1}, nullptr, 0, {}},
        {"from within", {0, 0, 10}, {0, 0, 1}, nullptr, 0, {}},
        {"side of a capsule", {0, 1.4f, 0}, {1, 0, 0}, &capsule, 9.5f, {-1, 0, 0}},
        {"above it", {0, 2.1f, 0}, {1, 0, 0}, nullptr, 0, {}},
        {"its cap from below", {10, -5, 0}, {0, 1, 0}, &capsule, 5, {0, -1, 0}},
        {"obstacle from below the floor", {-11.9f, -5, 0.9f}, {0, 1, 0}, &box, 5, {0, -1, 0}},
        {"beside the turned box", {-10, -5, 1.1f}, {0, 1, 0}, nullptr, 0, {}},
        {"its long side", {-11, 1, -5}, {0, 0, 1}, &box, 4, {0, 0, -1}},
    };
    for (const auto& [name, from, direction, expected, distance, normal] : cases) {
        const auto hit = Physics::Raycast(from, direction, 20);
        ASSERT_EQ(hit ? hit->collider.Get() : nullptr, expected) << name;
        if (!hit) continue;
        EXPECT_NEAR(hit->distance, distance, 0.001f) << name;
        ExpectNear(hit->normal, normal, name);
        ExpectNear(hit->point, from + glm::normalize(direction) * distance, name);
    }
}

TEST_F(PhysicsTest, ATurnedWallStretchesWithTheBoard) {
    GameObject& board = world.Add<Listener>().gameObject;
    GameObject& wall = board.AddChild("Wall");
    wall.transform.Rotate({0, 90, 0});
    BoxCollider& box = wall.Add<BoxCollider>();
    box.size = {10, 1, 2};
    ExpectNear(box.GetBounds().max, {1, 0.5f, 5});
    // The box is 10 long in its own x, which the turn lays along the board's z. So the scale makes
    // 5 * 1.17 = 5.85 there and leaves x at 1.
    board.transform.localScale.z = 1.17f;
    ExpectNear(box.GetBounds().max, {1, 0.5f, 5.85f});
    box.size.y = 3;
    ExpectNear(box.GetBounds().max, {1, 1.5f, 5.85f});
}

TEST_F(PhysicsTest, RaysHeedLengthLayersAndOrder) {
    // Put down out of order, so that the order of the hits has to come from the distance.
    for (int i : {3, 1, 2}) Put<SphereCollider>({100.0f * i, 0, 70}).gameObject.layer = i;
    Wall({500, 0, 70}, {1, 1, 200}).gameObject.layer = 4;
    const Vec3 from{0, 0, 70}, right{1, 0, 0};
    EXPECT_EQ(Physics::Raycast(from, right, 1000)->collider->gameObject.layer, 1);
    EXPECT_EQ(Physics::Raycast(from, right, 1000, LayerMask(3, 4))->collider->gameObject.layer, 3);
    EXPECT_FALSE(Physics::Raycast(from, right, 99));
    std::string order;
    for (const RayHit& each : Physics::RaycastAll(from, right, 1000, ~LayerMask(2)))
        order += std::to_string(each.collider->gameObject.layer);
    EXPECT_EQ(order, "134");

    // The ray passes 1 beside the centre of a ball of radius 0.5 and misses. A cast sphere of
    // radius 1 touches it when the centres are 1.5 apart, which is sqrt(1.5 * 1.5 - 1) =
    // sqrt(1.25) before x = 100. The wall's face is at 499.5, so there the sphere stops at 498.5.
    const Vec3 beside{0, 0, 71};
    EXPECT_FALSE(Physics::Raycast(beside, right, 200));
    EXPECT_NEAR(Physics::SphereCast(beside, 1, right, 200)->distance, 100 - std::sqrt(1.25f), 0.001f);
    EXPECT_NEAR(Physics::SphereCast(beside, 1, right, 1000, LayerMask(4))->distance, 498.5f, 0.01f);
    EXPECT_EQ(Physics::Overlap({150, 0, 70}, 50).size(), 2u);
}

TEST_F(PhysicsTest, WallsAndBodiesStopBodies) {
    Wall({5, 0, 0}, {2, 2, 20});
    const auto body = [&](Vec3 place, float mass) -> Rigidbody& {
        Rigidbody& made = Put<SphereCollider>(place).gameObject.Add<Rigidbody>();
        made.mass = mass;
        return made;
    };
    // The light and the heavy one are 0.6 apart but need 1. The missing 0.4 is shared out against
    // their masses: mass 1 gives way by 0.3, mass 3 by 0.1.
    Rigidbody &knocked = body({0, 0, 0}, 500), &light = body({0, 0, 5}, 1), &heavy = body({0.6f, 0, 5}, 3);
    Rigidbody& shot = body({3.4f, 0, -5}, 1);
    shot.isKinematic = true;
    knocked.AddImpulse({45000, 0, 0});  // 1.8 units in a step
    // A kinematic body is neither moved by its velocity nor pushed out of the wall; only the place
    // set by hand counts.
    shot.velocity = {10, 0, 0};
    shot.transform.localPosition.x = 4;
    world.Run(0.2s);
    ExpectNear(knocked.transform.localPosition, {3.5f, 0, 0}, "it does not leap over the wall");
    EXPECT_EQ(knocked.velocity, Vec3(0));
    ExpectNear(light.transform.localPosition, {-0.3f, 0, 5}, "light");
    ExpectNear(heavy.transform.localPosition, {0.7f, 0, 5}, "heavy");
    EXPECT_EQ(shot.transform.localPosition.x, 4);
}

TEST(Physics, IsTheSameInEqualWorlds) {
    const auto crowd = [](TestWorld& world) {
        for (int i = 0; i < 60; ++i) {
            GameObject& unit = world.Add<SphereCollider>().gameObject;
            unit.Add<Rigidbody>().velocity = {Service<Random>().Range(-5.0f, 5.0f), 0, 0};
            unit.transform.localPosition = {i % 8 * 0.7f, 0, i / 8 * 0.7f};
            // Each meeting draws a number, so meetings in another order would soon put the units
            // in other places.
            unit.Add<Listener>().onEnter = [&unit] {
                unit.transform.localPosition.x += Service<Random>().Range(0.0f, 0.1f);
            };
        }
    };
    TestWorld one, same;
    crowd(one), crowd(same);
    for (int step = 0; step < 50; ++step) {
        one.Run(0.02s), same.Run(0.02s);
        ASSERT_EQ(one.State(), same.State()) << "after step " << step;
    }
    Told();
}

// Some frames have no step, others two. What hangs on a body goes with it, and so does what follows it from elsewhere.
TEST(BetweenSteps, ShowsEvenMotion) {
    TestWorld world;
    Rigidbody& body = world.Add<Rigidbody>();
    const GameObject& bar = body.gameObject.AddChild("Bar");
    body.velocity = {6, 0, 0};
    world.Run(0.1s);
    float before = BetweenSteps::PlaceOf(bar).x;
    for (int frame = 0; frame < 60; ++frame) {
        // Even frames first, then 31 and 7 ms by turns, against steps of 20 ms.
        const float seconds = frame < 30 ? 1 / 60.0f : frame % 2 ? 0.007f : 0.031f;
        RunFrame(seconds);
        const float real = body.transform.localPosition.x, follower = BetweenSteps::PlaceOf(bar).x;
        {
            // While this lives, the transforms hold the places in between; its end puts the real
            // ones back.
            const BetweenSteps evenly;
            const float shown = body.transform.localPosition.x;
            EXPECT_FLOAT_EQ(follower, shown);
            EXPECT_NEAR(shown - before, 6 * seconds, 0.001f) << "frame " << frame;
            before = shown;
        }
        EXPECT_EQ(body.transform.localPosition.x, real);
    }
}
