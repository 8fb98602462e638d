#include "game/combat/monsters/shot_pattern.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/combat/hero/player_controller.h"
#include "game/combat/monsters/monster.h"
#include "game/combat/monsters/monster_actions.h"
#include "game/core/geometry.h"

#include <algorithm>

ShotPattern& ShotPattern::Of(Monster& monster) {
    const Ref<ShotPattern> known = monster.gameObject.Get<ShotPattern>();
    return known ? *known : monster.gameObject.Add<ShotPattern>();
}

void ShotPattern::RecycleAll() {
    for (const Formation& formation : std::exchange(formations, {}))
        for (const auto& shot : formation.shots)
            if (shot) shot->RecycleIfActive();
}

void ShotPattern::Stop() {
    Clear();
    RecycleAll();
}

void RecycleAll(Monster& monster) { ShotPattern::Of(monster).RecycleAll(); }

// Null when the monster is dead.
static Ref<BulletCarrier> Launch(Monster& monster, const Monster::Aim& aim, float speedFactor = 1) {
    const auto bullet = monster.Shoot(monster.bulletPrefab, aim);
    if (!bullet) return nullptr;
    bullet->speedFactor *= speedFactor;
    return BulletCarrier::Of(*bullet);
}

static Monster::Aim MuzzleOf(const Monster& monster) {
    const Transform& muzzle = monster.firePoint->transform;
    return {muzzle.Position(), muzzle.Rotation()};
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

void TrailEmitter(Monster& monster) {
    if (const auto shot = Launch(monster, MuzzleOf(monster)))
        shot->Repeat(300, 300, [shot] { LeaveBehind(*shot, {135, 225}); });
}

void OrbitTurret(Monster& monster) {
    const auto shot = Launch(monster, MuzzleOf(monster), 0.5f);
    if (!shot) return;
    shot->Schedule(500, [shot, middle = monster.transform.Position()] {
        shot->Freeze();
        shot->Orbit(middle, 120);
    });
    shot->Repeat(600, 300, [shot] { LeaveBehind(*shot, {225, 315}); });
    shot->Schedule(3500, [shot] { shot->RecycleIfActive(); });
}

void WeavingShot(Monster& monster, bool invert) {
    if (const auto shot = Launch(monster, MuzzleOf(monster), 0.5f))
        shot->Repeat(0, 1000, [shot, invert] { shot->Weave(1000, invert, 2); });
}

void SpawnSideBurst(ProjectileBase& bullet, int index) {
    BulletCarrier& carrier = BulletCarrier::Of(bullet);
    carrier.Schedule(200 + 80 * index, [&carrier] { carrier.FanByAngles({90, 270}); });
}

// Rings.

// Around the monster; half a second later they halt.
static std::vector<Ref<BulletCarrier>> Burst(Monster& monster, int count) {
    std::vector<Ref<BulletCarrier>> ring;
    const Vec3 middle = GameUtil::WithY(monster.transform.Position(), 1);
    for (int i = 0; i < count; ++i) {
        const auto shot = Launch(monster, {middle, Turned(monster.transform, i * 360.0f / count)});
        if (!shot) break;
        shot->Schedule(500, [shot] { shot->Freeze(); });
        ring.push_back(shot);
    }
    return ring;
}

void BurstAndReturn(Monster& monster, int count) {
    for (const auto& shot : Burst(monster, count)) {
        shot->Schedule(1000, [shot] {
            shot->transform.Rotate({0, 180, 0});
            shot->bullet->speedFactor = 1;
        });
        shot->Schedule(1500, [shot] { shot->RecycleIfActive(); });
    }
}

void BurstAndAim(Monster& monster, int count) {
    int delay = 1000;
    for (const auto& shot : Burst(monster, count)) {
        shot->bullet->lifetime = 10;
        shot->Schedule(delay, [shot, hero = monster.GetHero()] {
            if (hero) GameUtil::LookAt(shot->transform, hero->transform.Position());
            shot->bullet->speedFactor = 1;
        });
        delay += 40;
    }
}

void OrbitRing(Monster& monster, int count) {
    for (int i = 0; i < count; ++i) {
        const auto shot = Launch(monster, MuzzleOf(monster), 0.5f);
        if (!shot) return;
        shot->Schedule(200 + 200 * i, [shot] { shot->Freeze(); });
        shot->Schedule(1000, [shot, middle = monster.transform.Position()] { shot->Orbit(middle, 120); });
    }
}

// Every one knows when all of them start, so the ring needs its monster only as long as it grows.
void RingWave(Monster& monster, int count, int intervalMs, float radius, int turnPauseMs, bool inwardFirst,
              float startAngle, int launchDelayMs, int endMs, const std::string& burst) {
    const float way = inwardFirst ? -1 : 1;  // they look outwards
    const auto add = [=, &monster](int i) {
        const Quat rotation = Turned(monster.transform, startAngle + i * 360.0f / count);
        const Vec3 place = monster.firePoint->transform.Position() + rotation * Vec3(0, 0, radius);
        const auto shot = Launch(monster, {place, rotation}, 0);
        if (!shot) return;
        const int start = (count - 1 - i) * intervalMs;
        shot->Schedule(start + launchDelayMs, [=] { shot->bullet->speedFactor = way; });
        shot->Schedule(start + launchDelayMs + turnPauseMs, [=] { shot->bullet->speedFactor = -way; });
        if (burst.empty()) return;
        shot->bullet->lifetime = (start + endMs) / 1000.0f + 1;
        shot->Schedule(start + endMs, [shot] {
            for (const auto& copy : shot->FanByAngles({90, 270})) {
                copy->Schedule(1000, [copy] { copy->Freeze(); });
                copy->Schedule(5000, [copy] { copy->RecycleIfActive(); });
            }
            shot->RecycleIfActive();
        });
    };
    for (int i = 0; i < count; ++i) ShotPattern::Of(monster).Schedule(i * intervalMs, [=] { add(i); });
}

// Formations.

namespace {
// When each shot of a formation appears, in ms, the first row ahead; below 0 none does.
using Grid = std::vector<std::vector<int>>;
constexpr int gap = -1;

// The way of a whole formation. Each of its shots works it out for itself, so none of them has to lead.
struct March {
    Vec3 middle;
    Quat rotation;
    float speed, turnRate, acceleration, spin;
    Ref<Unit> target;
    Vec3 heading = rotation * Vec3(0, 0, 1);

    void Step() {
        const float seconds = DeltaTime();
        if (turnRate != 0 && target) {
            const Vec3 way = GameUtil::WithY(target->transform.Position() - middle, 0);
            rotation = glm::slerp(rotation, GameUtil::LookRotation(way), seconds * turnRate / 360);
        }
        if (spin != 0) rotation = rotation * FromEuler({0, spin * seconds, 0});
        else heading = rotation * Vec3(0, 0, 1);
        middle += heading * (speed * seconds);
        speed += acceleration * seconds;
    }
};
}

static const Grid wedge = {
    {gap, gap, gap, gap, 0, gap, gap, gap, gap},   {gap, gap, gap, 100, gap, 100, gap, gap, gap},
    {gap, gap, 200, gap, gap, gap, 200, gap, gap}, {gap, 300, gap, gap, gap, gap, gap, 300, gap},
    {400, gap, gap, gap, gap, gap, gap, gap, 400},
};

// The pips of a die, as it falls.
static Grid ThrowDie() {
    static const char* const faces[] = {"....x....", "x.......x", "x...x...x", "x.x...x.x", "x.x.x.x.x", "x.xx.xx.x"};
    const char* face = faces[Service<Random>().Range(0, 6)];
    Grid grid(5, std::vector(5, gap));
    for (int i = 0; i < 9; ++i)
        if (face[i] == 'x') grid[i / 3 * 2][i % 3 * 2] = i / 3 * 100;
    return grid;
}

// They hang still, and hurt nobody before he has seen them.
static void BuildFormation(Monster& monster, const Grid& grid, Vec2 spacing, Vec3 shift) {
    ShotPattern& pattern = ShotPattern::Of(monster);
    const Monster::Aim muzzle = MuzzleOf(monster);
    const auto formation = std::make_shared<ShotPattern::Formation>(muzzle.place + shift, muzzle.rotation);
    const Vec2 size(grid[0].size() - 1, grid.size() - 1);
    int last = 0;
    for (std::size_t row = 0; row < grid.size(); ++row)
        for (std::size_t column = 0; column < grid[row].size(); ++column) {
            const Vec2 offset = Vec2(column - size.x / 2, size.y / 2 - row) * spacing;
            const Vec3 place = formation->middle + formation->rotation * Vec3(offset.x, 0, offset.y);
            last = std::max(last, grid[row][column]);
            pattern.Schedule(grid[row][column], [=, &monster] {
                const auto shot = Launch(monster, {place, formation->rotation}, 0);
                if (!shot) return;
                shot->bullet->StayHarmless(0.4f);
                formation->shots.push_back(shot);
            });
        }
    pattern.Schedule(last, [formation, &pattern] { pattern.formations.push_back(*formation); });
}

void GridVolley(Monster& monster, const std::string& kind, int count, float width) {
    const auto add = [&monster, width, isDie = kind == "die"](int i) {
        const Vec3 ahead = GameUtil::Forward(monster.transform), right = GameUtil::Right(monster.transform);
        Random& random = Service<Random>();
        if (isDie) return BuildFormation(monster, ThrowDie(), {2, 2}, ahead + right * (i % 2 ? width / 2 : -width / 2));
        const float far = 5 * random.Range(-2.0f, 2.0f);
        BuildFormation(monster, wedge, {0.5f, 1}, ahead * far + right * random.Range(-width, width));
    };
    if (kind != "die" && kind != "wedge") return;
    for (int i = 0; i < count; ++i) ShotPattern::Of(monster).Schedule(i * 200, [add, i] { add(i); });
}

void Run(Monster& monster, float speed, float turnRate, float acceleration, int lifeMs, float spin) {
    for (const auto& formation : std::exchange(ShotPattern::Of(monster).formations, {})) {
        const March start{formation.middle, formation.rotation, speed, turnRate, acceleration, spin, monster.GetHero()};
        for (const auto& shot : formation.shots) {
            if (!shot || !shot->IsActive()) continue;
            const Vec3 place = glm::conjugate(start.rotation) * (shot->transform.Position() - start.middle);
            shot->onStep.Add([shot, place, march = std::make_shared<March>(start)] {
                march->Step();
                shot->transform.SetPosition(march->middle + march->rotation * place);
            });
            shot->Schedule(lifeMs, [shot] { shot->RecycleIfActive(); });
        }
    }
}
