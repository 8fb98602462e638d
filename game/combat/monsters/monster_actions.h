#pragma once

#include "engine/base/value.h"
#include "game/run/names.h"

class Monster;
enum class EffectKind;
enum class MonsterState;

// What a monster can do, by name: in timelines (assets/timelines/monsters.txt), in the events of prefabs and clips, and
// after other actions. types.cpp says how each takes its settings: most as Turn(90, 0.5), those with many of them in one
// text, as Rotate(90_0.5). Times are seconds, speeds units per second, angles degrees, clockwise.
//
// Besides these there are those of units/clip_events.h, PlayTimeline, PlayClip, SetMoving, FireVolley, FaceHero,
// InvokeSkillEvent, StopActions and EndAction, which every timeline calls at its end.
//
// To see one at once, whoever uses it:
//     tools/stage scenes/designer.json 'monster 13' 'run 2' 'do 13 ChargeLane(9_4)' 'strip lane.png 8 0.5'

// How often something happens. Bad data is whatever would stop the game.
struct Repeats {
    int count = 0;

    operator int() const { return count; }
};
void Read(const Value& from, Repeats& to, const Place& at);

// Walking: actions_moving.cpp.
void MoveToRandomPoint(Monster& monster);
void MoveTowardHero(Monster& monster, float chance);  // else to a random point
void StartChase(Monster& monster);
void MoveForward(Monster& monster, float seconds);  // at its `forwardSpeed`
void SetForwardSpeed(Monster& monster, float speed);
void TweenForwardSpeed(Monster& monster, float speed, float seconds);
void Rise(Monster& monster, float speed, float seconds);  // below 0 it sinks
void Turn(Monster& monster, float degrees, float seconds);
void Rotate(Monster& monster, float degrees, float seconds);  // same as Turn
void TrackHero(Monster& monster, float seconds);              // keeps looking at him
void SnapToGround(Monster& monster);
void LevelPitch(Monster& monster);

// Charging: actions_charging.cpp.
void ChargeForward(Monster& monster);              // and off the walls, until it is stopped
void DashAtHero(Monster& monster, float seconds);  // as far as the hero is, but wherever it looks
void DashReflect(Monster& monster, float speed, Repeats bounces, int mask);  // along a way off the walls
void ChargeLane(Monster& monster, float speed, float seconds);               // up and down the middle of the board
void LapRun(Monster& monster, float speed, int laps);                        // along the walls, then out by a corner
void Channel(Monster& monster, float speed, float seconds, const std::string& action, const std::string& argument);
void Leap(Monster& monster, float seconds, int attack, bool anywhere);  // to the hero or anywhere, with that clip
void SetDashState(Monster& monster, bool on);  // an effect shows that no push moves it, and that it bumps into things
void Charge(Monster& monster, float seconds, float reach, float speed, bool hurts);  // after the hero: throws him off
void Strafe(Monster& monster, float seconds, float speed);                           // to one side, looking at the hero
void Shove(Monster& monster, float reach);                                           // the hero, away from itself

// Aiming and chaining: actions_aiming.cpp. The action that comes then has all its settings in one text.
struct AimTime {
    float seconds = 0;
    float width = 0.2f;     // of the lines
    std::string clip = {};  // meanwhile; none: the one that plays stands still
};
struct AimLeads {
    float delay = 0;     // seconds from the end of the aiming to the action
    float turn = 0.3f;   // seconds before the end of the aiming from which on it no longer turns
    float lines = 0.3f;  // seconds before that end at which the lines go
};
void Read(const Value& from, AimTime& to, const Place& at);  // 1.2+0.2+windup; the last parts may be missing
void Read(const Value& from, AimLeads& to, const Place& at);
// Keeps looking at the hero, with a line ahead and one at each angle. They end, or bounce, at what the mask has.
void AimAndCast(Monster& monster, const AimTime& time, const std::string& action, const std::string& argument,
                const AimLeads& leads, int mask, const std::vector<float>& angles);
// As long as it attacks; '+' in the argument stands for '_'.
void RepeatAction(Monster& monster, float interval, Repeats count, const std::string& action,
                  const std::string& argument, bool atOnce, bool ends);
void PlayStateThen(Monster& monster, const std::string& clip, float seconds, const std::string& next);

// Elsewhere at once, or after a warning on the floor: actions_warping.cpp.
void WarpToCenter(Monster& monster);
void DelayedWarp(Monster& monster, float seconds);
void Teleport(Monster& monster, float seconds, const std::string& arrivalClip, bool toEdge, bool ontoHero);
void Burrow(Monster& monster, float seconds, float speed, const std::string& clip, float awaySeconds,
            const std::string& arrivalClip);
void DestroySoon(Monster& monster);
void DestroySelf(Monster& monster);

// Others: actions_calling.cpp.
void SummonFromRow(Monster& monster);                         // those of its deathSpawn column
void SummonKin(Monster& monster, int unused, float hpShare);  // one of its rank, with that share of its own health
void BuffOthers(Monster& monster);                            // for a moment nothing hurts them, or they hit back

// As it weakens, and what it is like: actions_changing.cpp.
void QueueEvent(Monster& monster, int skill);  // comes next: a timeline's id, or the number of an attack's event
void ClearEvents(Monster& monster);
void ApplyEnrage(Monster& monster);
void ScaleStateTimesByHealth(Monster& monster, float low, float high);  // idles and walks for less and less time
void SetAiState(Monster& monster, MonsterState state);
void SetPushImmune(Monster& monster, bool immune);
void PlaySoundByName(Monster& monster, const std::string& sound);     // same as PlaySound
void SetHitStatus(Monster& monster, EffectKind kind, float seconds);  // what its hits bring, until the skill ends
void SetHitEffect(Monster& monster, EffectKind kind, float seconds);  // same as SetHitStatus
void Hide(Monster& monster);                                          // nothing hits it, and it has no bar, until Show
void HideAll(Monster& monster);                                       // as Hide, and it isn't seen either
void Show(Monster& monster);

// Bombs on the board: actions_bombing.cpp. Each leaves a mark first; the explosive is the pool's name of it.
// All over the board: at least five, besides the one at the hero.
void BombCells(Monster& monster, int count, bool atHero, const std::string& explosive);
void BombLines(Monster& monster, int lines, bool atHero, const std::string& explosive);  // columns
void BombRows(Monster& monster, int mode, int count);  // 2: from left to right; else each at once
void BombRings(Monster& monster, int count);
// One towards the hero, or eight below half health. Units in a fixed step; a bomb in every so many steps.
void BombTrails(Monster& monster, const std::string& explosive, float step, float every);

// Burning: actions_burning.cpp. It hurts whoever is there now, so a clip or a line has to tell before.
enum class Burnt { Hero = Layers::hero, Walker = Layers::walker, Flyer = Layers::flyer };
void RayFan(Monster& monster, float halfAngle, float reach);
void RayFanFrom(Monster& monster, float halfAngle, float reach, float forwards, float right);
// The first beam stands at `yaw`, the next ones 2 * spread / count further: 180 is a full circle.
void SweepLasers(Monster& monster, float yaw, float spread, Repeats count, Burnt who, float seconds, float turnRate);
// `growth` is units per second.
void Shockwave(Monster& monster, const std::string& effect, float radius, float seconds, float growth);
void SelfDestruct(Monster& monster, float fuse, float radius, const std::string& blast);  // unless it has more lives

// Shots: actions_shooting.cpp. They are of the kind that the prefab names, until SetBulletPrefab.
void SetBulletPrefab(Monster& monster, const std::string& prefab);
void SetSplitPlan(Monster& monster, Repeats count, float damageFactor, int generations, float delay);
// Factors of its speed; 0: as usual. Of the second kind, each sends two sideways.
void ScatterShot(Monster& monster, Repeats count, bool randomSpeed, float slowest, float fastest);
void ScatterSpawn(Monster& monster, Repeats count, int unused, float slowest, float fastest);
void FanShot(Monster& monster, const std::vector<float>& angles);  // one shot at each angle, all at once
void ShootAtHero(Monster& monster, Repeats count);                 // one at him, the others near it
void ShootRingPattern(Monster& monster, int directions);           // 2, 4 or 8, along the board wherever it looks
void FireVolleyCode(Monster& monster, const std::string& code);  // digits: those of Volley, in its order; may be empty
void BurstShot(Monster& monster, Repeats count, float interval, float spread, float step, bool randomSpeed, bool ends);
void SpawnProjectileAtMuzzle(Monster& monster, const std::string& prefab, float yaw);
void SpawnZoneAtMuzzle(Monster& monster, const std::string& prefab, float yaw);
void RollRepeats(Monster& monster, int least, int most);  // of the clip that attacks

// From its muzzle, or from beside it. Lobbed ones fall onto the hero or onto any cell.
void FireFromMuzzle(Monster& monster, const std::string& prefab, bool anywhere, float ahead, float right, float yaw);
void FireAtHeroAngle(Monster& monster, const std::string& prefab, float ahead, float right);  // to its right
void FireTimedVolley(Monster& monster, const std::string& prefab, bool anywhere, Repeats count, float ahead,
                     float right, float seconds, float spread);

// What its next shots are like. Most of it holds until the skill ends, or until one of the last five.
void SetBulletSpeed(Monster& monster, float speed);
void SetBounceCount(Monster& monster, int count);
void SetShotLifetime(Monster& monster, float seconds);
void SetShotHoming(Monster& monster);
void SetShotFinishA(Monster& monster, const std::string& zone);  // each shot leaves this zone where it ends
void SetShotFinishB(Monster& monster, const std::string& zone);  // each shot leaves this blast where it ends
void SetShotFinishOnExpire(Monster& monster, bool expires);      // does that count for shots whose time is over?
void ClearShotFinish(Monster& monster);
void ClearHitEffect(Monster& monster);
void ClearShotHoming(Monster& monster);
void ResetShotLifetime(Monster& monster);
void ClearSplitPlan(Monster& monster);

// Patterns of shots: shot_pattern.cpp. Their times are milliseconds, since every shot keeps to the beat of the fixed steps.
void BurstAndReturn(Monster& monster, Repeats count);  // a ring that halts and comes back
void BurstAndAim(Monster& monster, Repeats count);     // a ring that halts; then one after the other flies at the hero
void TrailEmitter(Monster& monster);                   // a shot that leaves others behind
void OrbitTurret(Monster& monster);                    // such a shot, which also circles round the monster's place
void OrbitRing(Monster& monster, Repeats count);       // a row that turns like the hand of a clock
void WeavingShot(Monster& monster, bool invert);
// A ring that grows shot by shot, then opens or closes, and comes back after the pause. With a text for `burst`, each in
// the end becomes two, sideways.
void RingWave(Monster& monster, Repeats count, int intervalMs, float radius, int turnPauseMs, bool inwardFirst,
              float startAngle, int launchDelayMs, int endMs, const std::string& burst);
// Formations, "die" (as it falls) or "wedge", that hang in the air until Run. A `turnRate` follows the hero.
void GridVolley(Monster& monster, const std::string& kind, Repeats count, float width);
void Run(Monster& monster, float speed, float turnRate, float acceleration, int lifeMs, float spin);
void RecycleAll(Monster& monster);  // formations that still wait
