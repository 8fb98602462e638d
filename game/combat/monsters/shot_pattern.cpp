/*
 * Fires bullets in rings, orbits, waves and grids, and steers them after their launch. Launch has
 * the monster shoot and hands back the bullet's carrier; what the shot does later is scheduled on
 * that carrier, so it goes on without the monster. Patterns that grow shot by shot are scheduled
 * on the monster's ShotPattern instead, and Stop ends their growth. BuildFormation hangs up shots
 * with speed factor 0 and lists the formation once its last shot is due; Run takes the whole list
 * and sets it marching, while RecycleAll takes back what still waits.
 */
#include "game/combat/monsters/shot_pattern.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/combat/monsters/monster_steps.h"
#include "game/core/geometry.h"
#include "game/run/board_builder.h"

#include <algorithm>

// Added on first use, so no monster has to be prepared for it.
ShotPattern& ShotPattern::Of(Monster& monster) {
    const Ref<ShotPattern> known = monster.gameObject.Get<ShotPattern>();
    return known ? *known : monster.gameObject.Add<ShotPattern>();
}

std::vector<Ref<BulletCarrier>> ShotPattern::Formation::Waiting() const {
    std::vector<Ref<BulletCarrier>> waiting;
    // Carriers are used again after recycling. A launch time other than the noted one means that
    // this carrier now flies for somebody else and must be left alone.
    for (const auto& [shot, launchTime] : shots)
        if (shot && shot->IsActive() && shot->bullet->launchTime == launchTime) waiting.push_back(shot);
    return waiting;
}

void ShotPattern::RecycleAll() {
    // The list is emptied before the first shot goes, so no formation can be recycled twice or
    // still be found by Run.
    for (const Formation& formation : std::exchange(formations, {}))
        for (const auto& shot : formation.Waiting()) shot->RecycleIfActive();
}

void ShotPattern::Stop() {
    // First the steps still to come, so that none of them adds to a formation afterwards.
    Clear();
    RecycleAll();
}

void RecycleAll(Monster& monster) { ShotPattern::Of(monster).RecycleAll(); }

// Null when the monster is dead.
static Ref<BulletCarrier> Launch(Monster& monster, const Monster::Aim& aim, float speedFactor = 1) {
    const auto bullet = monster.Shoot(monster.bulletPrefab, aim);
    if (!bullet) return nullptr;
    // Multiplied, not set, so a factor that the bullet brings along still counts. 0 makes it hang
    // where it is.
    bullet->speedFactor *= speedFactor;
    return BulletCarrier::Of(*bullet);
}

static Quat Turned(const Transform& from, float degrees) { return from.Rotation() * FromEuler({0, degrees, 0}); }

// Single shots that do something on their way.

// A wake of slow ones that soon fade.
static void LeaveBehind(BulletCarrier& carrier, const std::vector<float>& angles) {
    for (const auto& copy : carrier.FanByAngles(angles)) {
        copy->bullet->speedFactor *= 0.3f;
        copy->Schedule(1300, [copy] { copy->RecycleIfActive(); });
    }
}

// 135 and 225 degrees lie 45 to either side of straight back, so the wake opens like a V. The
// first pair comes after 300 ms, further ones every 300 ms.
void TrailEmitter(Monster& monster) {
    if (const auto shot = Launch(monster, AimOf(monster)))
        shot->Repeat(300, 300, [shot] { LeaveBehind(*shot, {135, 225}); });
}

// The middle is where the monster stands at the launch; the circle doesn't follow it later. The
// shot flies out for 500 ms, which gives the radius, then circles until 3500 ms. Its wake starts
// at 600 ms, when it is already on the circle, and leaves to one side, 45 degrees around 270.
void OrbitTurret(Monster& monster) {
    const auto shot = Launch(monster, AimOf(monster), 0.5f);
    if (!shot) return;
    shot->Schedule(500, [shot, middle = monster.transform.Position()] {
        shot->Freeze();
        shot->Orbit(middle, 120);
    });
    shot->Repeat(600, 300, [shot] { LeaveBehind(*shot, {225, 315}); });
    shot->Schedule(3500, [shot] { shot->RecycleIfActive(); });
}

void WeavingShot(Monster& monster, bool invert) {
    // The weave is started again every 1000 ms, the first time right at the launch.
    if (const auto shot = Launch(monster, AimOf(monster), 0.5f))
        shot->Repeat(0, 1000, [shot, invert] { shot->Weave(1000, invert, 2); });
}

void SpawnSideBurst(ProjectileBase& bullet, int index) {
    BulletCarrier& carrier = BulletCarrier::Of(bullet);
    // Index 0 splits after 200 ms, index 3 after 440 ms, so a row opens like a zip.
    carrier.Schedule(200 + 80 * index, [&carrier] { carrier.FanByAngles({90, 270}); });
}

// Rings.

// Around the monster; half a second later they halt.
static std::vector<Ref<BulletCarrier>> Burst(Monster& monster, int count) {
    std::vector<Ref<BulletCarrier>> ring;
    const Vec3 middle = GameUtil::WithY(monster.transform.Position(), 1);
    for (int i = 0; i < count; ++i) {
        // Equal angles from the monster's own facing: 8 shots stand 45 degrees apart.
        const auto shot = Launch(monster, {middle, Turned(monster.transform, i * 360.0f / count)});
        // A monster that can't shoot now won't for the rest either; the caller gets those already
        // in the air.
        if (!shot) break;
        shot->Schedule(500, [shot] { shot->Freeze(); });
        ring.push_back(shot);
    }
    return ring;
}

// Times count from the launch: out until 500 ms, hanging until 1000, then turned round and back
// until 1500. The way back takes as long as the way out, so they vanish near the middle. Burst has
// halted them, hence the speed factor has to be set again.
void BurstAndReturn(Monster& monster, Repeats count) {
    for (const auto& shot : Burst(monster, count)) {
        shot->Schedule(1000, [shot] {
            shot->transform.Rotate({0, 180, 0});
            shot->bullet->speedFactor = 1;
        });
        shot->Schedule(1500, [shot] { shot->RecycleIfActive(); });
    }
}

void BurstAndAim(Monster& monster, Repeats count) {
    int delay = 1000;
    for (const auto& shot : Burst(monster, count)) {
        // Long enough for the last in the longest ring: the 200th shot waits 1000 + 199 * 40 =
        // 8960 ms before it even starts.
        shot->bullet->lifetime = 10;
        // Each aims when its own turn comes, so the ring follows a hero who moves. If he is gone
        // by then, the shot flies on the way it already looked.
        shot->Schedule(delay, [shot, hero = monster.GetHero()] {
            if (hero) GameUtil::LookAt(shot->transform, hero->transform.Position());
            shot->bullet->speedFactor = 1;
        });
        delay += 40;
    }
}

// All leave the muzzle together in one direction, and the time of the halt makes the distance:
// four shots stop after 200, 400, 600 and 800 ms and stand in a line. From 1000 ms on each circles
// the monster's place at its own radius.
void OrbitRing(Monster& monster, Repeats count) {
    for (int i = 0; i < count; ++i) {
        const auto shot = Launch(monster, AimOf(monster), 0.5f);
        if (!shot) return;
        shot->Schedule(200 + 200 * i, [shot] { shot->Freeze(); });
        shot->Schedule(1000, [shot, middle = monster.transform.Position()] { shot->Orbit(middle, 120); });
    }
}

// Every one knows when all of them start, so the ring needs its monster only as long as it grows.
void RingWave(Monster& monster, Repeats count, int intervalMs, float radius, int turnPauseMs, bool inwardFirst,
              float startAngle, int launchDelayMs, int endMs, const std::string& burst) {
    const float way = inwardFirst ? -1 : 1;  // they look outwards
    const auto add = [=, &monster](int i) {
        const Quat rotation = Turned(monster.transform, startAngle + i * 360.0f / count);
        const Vec3 place = monster.firePoint->transform.Position() + rotation * Vec3(0, 0, radius);
        const auto shot = Launch(monster, {place, rotation}, 0);
        if (!shot) return;
        // What is left until the last shot has appeared. With 10 shots at 100 ms the first appears
        // at 0 and waits 900 ms, the last appears at 900 and waits none, so all set off at the
        // same moment.
        const int start = (count - 1 - i) * intervalMs;
        shot->Schedule(start + launchDelayMs, [=] { shot->bullet->speedFactor = way; });
        // The sign turns the flight, not the shot: it goes back along its line while it still
        // looks outwards.
        shot->Schedule(start + launchDelayMs + turnPauseMs, [=] { shot->bullet->speedFactor = -way; });
        // Here burst is only a switch. Without it the bullet keeps its usual lifetime and endMs
        // has no effect.
        if (burst.empty()) return;
        // One second beyond the split, so the bullet can't run out before it. A start of 900 and
        // an endMs of 20000 give 21.9 s, with the split at 20.9.
        shot->bullet->lifetime = (start + endMs) / 1000.0f + 1;
        shot->Schedule(start + endMs, [shot] {
            for (const auto& copy : shot->FanByAngles({90, 270})) {
                copy->Schedule(1000, [copy] { copy->Freeze(); });
                copy->Schedule(5000, [copy] { copy->RecycleIfActive(); });
            }
            shot->RecycleIfActive();
        });
    };
    // On the monster's clock, so Stop ends the growth; the shots already placed keep their own
    // times.
    for (int i = 0; i < count; ++i) ShotPattern::Of(monster).Schedule(i * intervalMs, [=] { add(i); });
}

// Formations.

namespace {
// The rows of a formation, the first one ahead. A digit tells after how many tenths of a second its shot appears.
using Grid = std::vector<std::string>;

// The way of a whole formation. Each of its shots works it out for itself, so none of them has to lead.
struct March {
    Vec3 middle;
    Quat rotation;
    float speed, turnRate, acceleration, spin;
    Ref<Unit> target;
    // Must stand after rotation, from which it is worked out.
    Vec3 heading = rotation * Vec3(0, 0, 1);

    // Changes only its own fields, and all copies begin alike and take the same steps, so the
    // shots keep their places to each other.
    void Step() {
        const float seconds = DeltaTime();
        if (turnRate != 0 && target) {
            const Vec3 way = GameUtil::WithY(target->transform.Position() - middle, 0);
            // A share of the angle still left: turnRate 180 over 0.02 s closes a hundredth of it.
            rotation = glm::slerp(rotation, GameUtil::LookRotation(way), seconds * turnRate / 360);
        }
        // A spinning formation turns about its middle but keeps its old heading; otherwise its way
        // would curl up with the spin.
        if (spin != 0) rotation = rotation * FromEuler({0, spin * seconds, 0});
        else heading = rotation * Vec3(0, 0, 1);
        middle += heading * (speed * seconds);
        speed += acceleration * seconds;
    }
};
}

static const Grid wedge = {"....0....", "...1.1...", "..2...2..", ".3.....3.", "4.......4"};

// A face is three rows of three, spread over every other cell of a 5 by 5 grid. The x at index 7
// lands in row 4, column 2, and is written as '2', so it appears after 200 ms.
static Grid ThrowDie() {
    static const char* const faces[] = {"....x....", "x.......x", "x...x...x", "x.x...x.x", "x.x.x.x.x", "x.xx.xx.x"};
    const char* face = faces[Service<Random>().Range(0, 6)];
    Grid grid(5, ".....");
    for (int i = 0; i < 9; ++i)
        if (face[i] == 'x') grid[i / 3 * 2][i % 3 * 2] = static_cast<char>('0' + i / 3);
    return grid;
}

// The board lies evenly about x = 0 and begins at z = 0. With its last cell at x 5 and z 20, a
// reach of 2 keeps the middle within -3 to 3 and 2 to 18. The clamp needs a reach of no more than
// far.x and half of far.z.
static Vec3 OnBoard(Vec3 middle, float reach) {
    const Vec3 far = BoardBuilder::CellToWorld({BoardBuilder::get_Instance().rows - 1, BoardBuilder::columns - 1});
    return {std::clamp(middle.x, reach - far.x, far.x - reach), middle.y, std::clamp(middle.z, reach, far.z - reach)};
}

// Its shots hang still, and hurt nobody before he has seen them.
static void BuildFormation(Monster& monster, const Grid& grid, Vec2 spacing, Vec3 shift) {
    const Monster::Aim muzzle = AimOf(monster);
    const Vec2 size(grid[0].size() - 1, grid.size() - 1);
    // Half of the longer side, as the formation may be turned: a die reaches 4 * 2 / 2 = 4 units,
    // a wedge 2.
    const Vec3 middle = OnBoard(muzzle.place + shift, std::max(size.x * spacing.x, size.y * spacing.y) / 2);
    // Shared by the delayed steps below, which go on filling it after this function has returned.
    const auto formation = std::make_shared<ShotPattern::Formation>(middle, muzzle.rotation);
    const auto add = [formation, &monster](Vec3 place) {
        const auto shot = Launch(monster, {place, formation->rotation}, 0);
        if (!shot) return;
        shot->bullet->StayHarmless(0.4f);
        formation->shots.emplace_back(shot, shot->bullet->launchTime);
    };
    ShotPattern& pattern = ShotPattern::Of(monster);
    int last = 0;
    for (std::size_t row = 0; row < grid.size(); ++row)
        for (std::size_t column = 0; column < grid[row].size(); ++column) {
            if (grid[row][column] == '.') continue;
            // Measured from the centre, with row 0 ahead. In the wedge the tip at row 0, column 4
            // gets (0, 2), and the shot at row 4, column 0 gets (-2, -2).
            const Vec2 offset = Vec2(column - size.x / 2, size.y / 2 - row) * spacing;
            const int delay = 100 * (grid[row][column] - '0');
            last = std::max(last, delay);
            pattern.Schedule(delay, [=] { add(middle + formation->rotation * Vec3(offset.x, 0, offset.y)); });
        }
    // Listed only when the last shot is due, and scheduled after it. A Run before that leaves the
    // formation hanging for the next one.
    pattern.Schedule(last, [formation, &pattern] { pattern.formations.push_back(*formation); });
}

static void AddDie(Monster& monster, float right) {
    const Transform& place = monster.transform;
    BuildFormation(monster, ThrowDie(), {2, 2}, GameUtil::Forward(place) + GameUtil::Right(place) * right);
}

static void AddWedge(Monster& monster, float width) {
    // May well fall outside the board; OnBoard brings it back in.
    const float ahead = Service<Random>().Range(-10.0f, 10.0f), right = Service<Random>().Range(-width, width);
    const Transform& place = monster.transform;
    BuildFormation(monster, wedge, {0.5f, 1}, GameUtil::Forward(place) * ahead + GameUtil::Right(place) * right);
}

void GridVolley(Monster& monster, const std::string& kind, Repeats count, float width) {
    for (int i = 0; i < count; ++i)
        ShotPattern::Of(monster).Schedule(200 * i, [=, &monster] {
            // Dice take turns at both sides: a width of 10 puts them 5 to the left, then 5 to the
            // right. An unknown kind builds nothing.
            if (kind == "die") AddDie(monster, i % 2 ? width / 2 : -width / 2);
            if (kind == "wedge") AddWedge(monster, width);
        });
}

void Run(Monster& monster, float speed, float turnRate, float acceleration, int lifeMs, float spin) {
    for (const auto& formation : std::exchange(ShotPattern::Of(monster).formations, {})) {
        const March start{formation.middle, formation.rotation, speed, turnRate, acceleration, spin, monster.GetHero()};
        for (const auto& shot : formation.Waiting()) {
            // The shot's place as the formation itself sees it, with the rotation taken out. Put
            // back in with the unchanged start it gives the very spot where the shot hangs, so
            // nothing jumps when the march begins.
            const Vec3 place = glm::conjugate(start.rotation) * (shot->transform.Position() - start.middle);
            // Each shot has a march of its own, since Step changes it; a shared one would advance
            // once for every shot.
            shot->onStep.Add([shot, place, march = std::make_shared<March>(start)] {
                march->Step();
                shot->transform.SetPosition(march->middle + march->rotation * place);
            });
            // Counted from Run, however long the shot has waited.
            shot->Schedule(lifeMs, [shot] { shot->RecycleIfActive(); });
        }
    }
}
