#pragma once

#include <array>

// What the hero's rules ask for by number: rows of tables/abilities.json and tables/skills.json. And what they call
// things in assets and saves.

namespace Abilities {
constexpr int rage = 7;        // more attack with less health
constexpr int deepBreath = 8;  // now and then, nothing hurts
constexpr int blastOnDodge = 19;
constexpr int touchGuard = 21, shotGuard = 22;
constexpr int spareLife = 501;
constexpr int healing = 507, hotSoup = 20005;  // at once; nothing of them stays
constexpr int shieldStun = 1001;               // value: seconds
constexpr int pushingLanding = 1002;           // pushes away whoever is ahead
constexpr int guardedLanding = 1003;           // a guard that takes one hit
constexpr int pullingLanding = 1004;
constexpr int landingBlast = 1005;  // value: factor of its damage, once for each copy
constexpr int healingBlows = 1016;
constexpr int landingOrbs = 1019;    // value: share of the damage, for each element and once more
constexpr int strongThird = 1013;    // of every three shots, one is stronger
constexpr int slowSwings = 1018;     // stronger, but 0.2 s later
constexpr int steadyFire = 2013;     // while he stands, he shoots ever faster and weaker
constexpr int firstShot = 2014;      // a special one after a walk
constexpr int standingGuard = 2016;  // value: factor of what hurts the hero while he stands
constexpr int walkingGuard = 3015;   // value: factor of what hurts the hero while he walks
constexpr int rapidFire = 2020;
constexpr int stunningSixth = 2021;
constexpr int lowHealthCrit = 3012;
constexpr int sweepingThrow = 3009;
constexpr int aimAtAll = 3013;   // after a walk, a shot for each monster
constexpr int shadow = 3017;     // throws along
constexpr int quickExit = 3027;  // value: factor of the speed, once he is hurt
constexpr int fanOfBombs = 3032;
constexpr int aimAtNearest = 4005;
constexpr int splittingShots = 4008;
constexpr int closeTarget = 4009;  // nearer than 8, whatever stands between
constexpr int comets = 4010, shields = 4015, beams = 4020, rings = 4025;
constexpr int quickElements = 4030, twinElements = 4031;
constexpr int elementDamage = 4032, elementSpeed = 4033;  // for each element
constexpr int lowHealthGuard = 5005;
constexpr int chargedAttack = 5008;
constexpr int chargingSpeed = 5011;
constexpr int guardAsAttack = 5012;
constexpr int lifeDrain = 5006;       // intValue: health, of each monster around
constexpr int elementStrikes = 5015;  // value: share of the damage
constexpr int heavyStun = 5016;
constexpr int mirrorShield = 5017;    // value: share of his health
constexpr int healingShield = 5018;   // value: share of his health
constexpr int burstingShield = 5019;  // hurts all around when it breaks; value: share of what the shield held
constexpr int shieldThorns = 5020;    // share that is reflected
constexpr int secondSpin = 5021, groundStrike = 5022;
constexpr int healingGroundStrike = 5025, strongGroundStrike = 5026;
}

namespace Skills {
constexpr int mood = 101;  // more attack above half health, less below
constexpr int survival = 103;
constexpr int critEverySixth = 118;
constexpr int blankCard = 120;  // one more choice
constexpr int stumbling = 502;
constexpr int painfulPower = 503;  // each attack also hurts the hero
constexpr int misses = 504;        // some shots miss, and the next one is stronger
constexpr int safeLanding = 1001;
constexpr int shadow = 1002;  // repeats hero 2's volleys
constexpr int followUp = 1003;
constexpr int thickSkin = 2010;
}

namespace RoomModifiers {
constexpr int critDamage = 106, noDodge = 116, slowAttacks = 117, misses = 118;
}

namespace Prefabs {
constexpr auto specialShot = "special spark";
constexpr auto followUpShot = "follow-up";
constexpr auto ringStar = "poison star";  // of the stargazer's poison
constexpr auto swing = "swing/{}_{}";     // hero and number of the attack
constexpr auto streak = "streak/{}_{}";   // hero, and one of the Streaks
constexpr auto landing = "landing", landingWave = "landing_wave";
constexpr auto pull = "pull";
constexpr auto orb = "orb/{}", elementStrike = "strike/{}";  // StatusId
constexpr auto drainedLife = "life";
constexpr auto shieldBurst = "shield_burst";
constexpr auto levelUp = "level up";
constexpr auto shadow = "shadow/{}";  // of this hero
constexpr auto orbit = "orbit/{}";    // a pair of orbs with this StatusId
constexpr auto reel = "element reel", reelPick = "element pick";
constexpr auto puddle = "puddle/{}";  // StatusId, where a bomb fell
constexpr auto pushWave = "push wave", frostWave = "frost wave";
constexpr auto landingArea = "landing area", landingSpark = "landing spark";
}

namespace Pictures {
inline constexpr std::array elements = {"figures/pieces/reel_comet", "figures/pieces/reel_shield",
                                        "figures/pieces/reel_lightning", "figures/pieces/reel_poison"};
}

namespace States {
constexpr auto reelStep = "step";
}

// What his blade draws into the air.
namespace Streaks {
constexpr auto light = "light", heavy = "heavy", shield = "shield";
}

// What lasts: its clip and its effect.
namespace Channels {
constexpr auto spin = "spin", dash = "dash";
}

namespace Parts {
constexpr auto aim = "Aim";             // lies under the target
constexpr auto aimLine = "AimLine";     // of the squire
constexpr auto specialReady = "Ready";  // seen while the special attack is
constexpr auto range = "Range";
constexpr auto orbits = "Orbits";      // turns, with all that circles round him
constexpr auto followUp = "FollowUp";  // of a bomb: seen when another one flies with it
}

namespace Sounds {
constexpr auto steps = "steps";
constexpr auto shoot = "shoot", shootHeavy = "shoot_heavy", shootMagic = "shoot_magic";
constexpr auto lightStrike = "hit", heavyStrike = "hit_critical";
constexpr auto sparkHit = "hit", starHit = "hit_magic";
constexpr auto land = "land";
constexpr auto elementReel = "stars", reelStep = "reel";
constexpr auto comet = "comet", poison = "poison", frost = "frost";
constexpr auto heroHurt = "hero_hurt";
constexpr auto heroDeath = "hero_death";
constexpr auto revive = "revive";
constexpr auto heal = "heart";
}
