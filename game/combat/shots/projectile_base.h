#pragma once

#include "engine/picture/color.h"
#include "game/combat/units/unit.h"

#include <optional>

class DamageZone;

// What a shot can do besides flying straight. All of it may change in flight.
struct HomingSetting {
    bool enabled = false;
    Ref<GameObject> target;
};
struct ReturnSetting {  // out and back
    bool enabled = false;
    float outTime = 0;   // seconds until it halts
    float holdTime = 0;  // seconds that it stands still before it turns back
};
struct SplitSetting {  // into a ring of others
    bool enabled = false;
    int count = 0;
    float damageFactor = 1;  // of the children
    int generations = 1;     // how many times it splits in all
    float delay = -1;        // seconds after the launch; below 0 whenever it hits something
    float childSpeed = 0;    // 0: the parent's
};

// What a shot looks like while the hero owns a skill or an ability.
struct ShotSkin {
    int skill = 0;  // 0: it belongs to an ability
    int item = 0;   // the ability
    std::string picture;
    Color trailStart, trailEnd;
};

// What a shot starts with. Whatever is left out is as its prefab has it; all that does not stand here may still change in
// flight.
struct ShotStart {
    Vec3 place{0, 0, 0};  // in the world
    Quat rotation{1, 0, 0, 0};
    DamageInfo damage = {};           // its source is the shooter
    std::optional<float> speed = {};  // units per second
    std::optional<Vec3> target = {};  // where lobbed shots come down
    std::vector<StatusId> statusIds = {};
    bool randomSpeed = false;  // of lobbed shots
};

// A shot from the object pool, which returns there at its end. Fire sends it on its way:
//     Fire("arrow", {.place = muzzle, .rotation = ahead, .damage = CreateDamage(), .speed = 20});
// This one hits the hero; what stands in its way ends it. Who meets whom follows from the layers.
class ProjectileBase : public Component {
public:
    float speed = 20;  // units per second, forwards
    float speedFactor = 1;
    float acceleration = 0;
    float lifetime = 10;  // seconds
    DamageInfo damage;    // its source is the shooter
    std::vector<StatusId> statusIds;
    Vec3 targetPoint{0, 0, 0};  // where lobbed shots aim
    int maxBounces = 0;
    float penetration = 0;     // 0: the first unit ends it; else the share of the damage that each next one takes
    bool endOnExpire = false;  // onEnd also runs when its time is over
    bool randomSpeed = false;  // of lobbed shots
    HomingSetting homing;
    ReturnSetting returnFlight;
    SplitSetting split;
    Calls onStep;  // every fixed step
    Calls onEnd;   // at its end and at every bounce

    // From the prefab.
    std::string splitPrefabName;  // what it splits into; empty: more of its kind
    std::string hitSound;         // of every hit; may be empty
    std::vector<ShotSkin> skins;  // those of skills first

    double launchTime = 0;
    int bounceCount = 0;

    virtual void Launch();
    void Halt() { speedFactor = 0; }
    void ReturnToSource();
    void StayHarmless(float seconds);                         // it touches nobody until then
    static void PlayStrikeSound(const Collision& collision);  // of a unit that has one of its own: see Parts::drum

    // These leave a damage zone of that name in the pool, with the shot's damage.
    void SpawnGroundEffect(const std::string& zone);
    void SpawnBlast(const std::string& zone);
    virtual void Split(const SplitSetting& how);

    void OnEnable() override;
    void FixedUpdate() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnDisable() override;

protected:
    virtual bool StaysOnBoard() const;  // else it may fly off
    virtual void HitObstacle(const Collision& collision);
    bool Bounce(const Collision& collision);  // false when it has no more bounces
    bool IsHeroes() const { return damage.source && !damage.source.isMonster; }
    void End();
    void PlayHitEffect(Vec3 point);
    Ref<DamageZone> LeaveZone(const std::string& zone, DamageInfo hit) const;  // here
    // One of those that it splits into, with its share of the damage. At first it is harmless, or it would meet the others
    // at once. Null when the pool has none.
    Ref<ProjectileBase> FireChild(const SplitSetting& how, ShotStart start, float harmlessSeconds);
    float Age() const;

private:
    void ChooseSkin();
    void Steer();

    bool isReturning = false;
};

Ref<ProjectileBase> Fire(const std::string& prefab, const ShotStart& start);  // null when the pool has none

// The start of one that falls onto a place on the floor. Its angle: 0 is from the right, 90 from straight above.
ShotStart FromTheSky(Vec3 ground, const DamageInfo& damage, float angle = 75);
constexpr float skyHeight = 45;  // beyond everything that can be seen
