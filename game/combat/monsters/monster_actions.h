#pragma once

#include <string>
#include <vector>

class Monster;

// What a monster can do, by name: in timelines (assets/timelines/monsters.txt), in the events of prefabs and clips, and
// after other actions. types.cpp says how each takes its settings: most as Turn(90, 0.5), those with many of them in one
// text, as Rotate(90_0.5). Times are seconds, speeds units per second, angles degrees, clockwise.
//
// Besides these there are those of units/clip_events.h, PlayTimeline, PlayClip, SetMoving, FireVolley, FaceHero,
// InvokeSkillEvent, StopActions and EndAction, which every timeline calls at its end.

// Walking: actions_moving.cpp.
void MoveToRandomPoint(Monster& monster);
void MoveTowardHero(Monster& monster, float chance);  // else to a random point
void StartChase(Monster& monster);
void MoveForward(Monster& monster, float seconds);  // at this speed:
void SetForwardSpeed(Monster& monster, float speed);
void Rise(Monster& monster, float speed, float seconds);  // below 0 it sinks
void Turn(Monster& monster, float degrees, float seconds);
void Rotate(Monster& monster, float degrees, float seconds);  // the same
void TrackHero(Monster& monster, float seconds);              // keeps looking there
void SnapToGround(Monster& monster);
void LevelPitch(Monster& monster);

// Charging: actions_charging.cpp.
void ChargeForward(Monster& monster);                                    // and off the walls, until it is stopped
void DashAtHero(Monster& monster, float seconds);                        // as far as the hero is, but wherever it looks
void DashReflect(Monster& monster, float speed, int bounces, int mask);  // along a way off the walls
void ChargeLane(Monster& monster, float speed, float seconds);           // up and down the middle of the board
void LapRun(Monster& monster, float speed, int laps);                    // along the walls, then out by a corner
void Channel(Monster& monster, float speed, float seconds, const std::string& action, const std::string& argument);
void Leap(Monster& monster, float seconds, int attack, bool anywhere);  // to the hero or anywhere, with that clip

// Elsewhere at once, or after a warning on the floor: actions_warping.cpp.
void WarpToCenter(Monster& monster);
void DelayedWarp(Monster& monster, float seconds);
void Teleport(Monster& monster, float seconds, const std::string& arrivalClip, bool toEdge, bool ontoHero);
void Burrow(Monster& monster, float seconds, float speed, const std::string& clip, float awaySeconds,
            const std::string& arrivalClip);
void SummonFromRow(Monster& monster);  // those of its deathSpawn column
void DestroySoon(Monster& monster);

// Shots: actions_shooting.cpp. They are of the kind that the prefab names, until SetBulletPrefab.
void SetBulletPrefab(Monster& monster, const std::string& prefab);
void SetSplitPlan(Monster& monster, int count, float damageFactor, int generations, float delay);
void ScatterShot(Monster& monster, int count, bool randomSpeed, float slowest, float fastest);  // factors; 0: as usual
void ScatterSpawn(Monster& monster, int count, int unused, float slowest, float fastest);  // each sends two sideways
void FanShot(Monster& monster, const std::vector<float>& angles);                          // one at each, all at once
void ShootAtHero(Monster& monster, int count);                                             // the others near itself
void ShootRingPattern(Monster& monster, int directions);         // 2, 4 or 8, along the board wherever it looks
void FireVolleyCode(Monster& monster, const std::string& code);  // digits: those of Volley, in its order; may be empty
void BurstShot(Monster& monster, int count, float interval, float spread, float step, bool randomSpeed, bool ends);
void SpawnProjectileAtMuzzle(Monster& monster, const std::string& prefab, float yaw);
void SpawnZoneAtMuzzle(Monster& monster, const std::string& prefab, float yaw);
void RollRepeats(Monster& monster, int least, int most);  // of the clip that attacks
