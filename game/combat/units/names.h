#pragma once

// What combat calls things in assets, and the messages that it sends on the event bus.

namespace Events {
constexpr auto skillChanged = "skill_changed";      // skill id
constexpr auto itemChanged = "item_changed";        // ability id
constexpr auto abilityGained = "ability_gained";    // its id
constexpr auto skillGained = "skill_gained";        // its id
constexpr auto chargesChanged = "charges_changed";  // skill id: block or sureCrits
constexpr auto heroProgress = "hero_progress";      // level, experience or coins are not what they were
constexpr auto choiceDue = "choice_due";            // the hero may choose an ability or a skill
constexpr auto heroDied = "hero_died";              // he lies on the floor
constexpr auto bossHealth = "boss_health";
constexpr auto bombExploded = "bomb_exploded";  // the id of its object
}

// The animators' states, each the clip of that name: assets/clips/unit.json.
namespace States {
constexpr auto idle = "idle";
constexpr auto attack = "attack{}";  // number, from 1; has an event at the moment when it hits
constexpr auto hit = "hit";          // plays on top of the others
constexpr auto shaken = "shaken";    // plays on top of the others
constexpr auto stunned = "stunned";
constexpr auto appear = "appear";
constexpr auto arrive = "arrive";  // of a boss: comes down from above and shows himself
constexpr auto hop = "hop";        // of monsters, away from the hero
constexpr auto death = "death";
constexpr auto bossDeath = "boss_death";  // he staggers, and the floor shakes when he falls
constexpr auto fuse = "fuse";             // burns: one that loops runs after the hero, any other swells and bursts
constexpr auto lit = "lit";               // plays on top while the fuse burns
constexpr auto burst = "burst";           // plays on top when the fuse has burnt down
constexpr auto revive = "revive";
constexpr auto leap = "leap";  // of the squire
}

// The moment when an attack hits calls this.
constexpr auto strikeCall = "OnAttackEvent";

// What the clips heed.
namespace Parameters {
constexpr auto moving = "moving";            // walks instead of idling
constexpr auto charging = "charging";        // runs somebody down
constexpr auto attackSpeed = "attackSpeed";  // factor, of the attacks
}

// The objects that a unit's prefab has below itself.
namespace Parts {
constexpr auto body = "Body";            // the figure with the animator
constexpr auto firePoint = "FirePoint";  // where shots start
constexpr auto beamStart = "Start", beamEnd = "End";
constexpr auto moveIndicator = "Moving";  // shown meanwhile; may be missing
constexpr auto drum = "drum";             // whoever has one sounds like it when a shot strikes: it is a sound, too
}

// Names in the object pool.
namespace Prefabs {
constexpr auto heroBar = "hero bar";
constexpr auto monsterBar = "monster bar";
constexpr auto monster = "prefabs/monsters/{}.json";  // number of its model
constexpr auto charge = "charge aura";
constexpr auto bossCharge = "boss charge aura";
constexpr auto rush = "rush aura";  // of a charge that runs the hero down
constexpr auto lightning = "lightning";
constexpr auto firePuddle = "fire puddle";  // also what a reacting zone becomes
constexpr auto killBlast = "kill blast";
constexpr auto killCloud = "kill cloud";
constexpr auto killShot = "kill shot";
constexpr auto dodgeBlast = "dodge blast";  // of ability 19
constexpr auto comet = "comet{}";           // size: 1 to 3
constexpr auto beam = "beam";
constexpr auto hotBeam = "hot beam";  // of monsters
constexpr auto ringBomb = "ring bomb";
constexpr auto rowBomb = "row bomb";
constexpr auto shield = "shield";
constexpr auto mirrorShield = "mirror shield";  // that of ability 5017
}

namespace Sounds {
constexpr auto hit = "hit_{}";            // HitEffectKind
constexpr auto monsterShot = "shoot_{}";  // what it shoots
constexpr auto bump = "bump";             // a charge ends or turns at a wall
constexpr auto landing = "thump";
constexpr auto bossLanding = "quake";
constexpr auto lightning = "lightning";
constexpr auto blast = "explosion";  // of zones
constexpr auto puddle = "puddle";
constexpr auto shieldUp = "shield_up";
constexpr auto shieldBreak = "shield_break";
}

// Abilities that combat asks for: rows of tables/abilities.json.
namespace Abilities {
constexpr int healingKills = 10;  // value: share of the monster's health
constexpr int killBlast = 11;     // value: share of the hero's damage
constexpr int killShots = 12;     // value: share of the hero's damage
constexpr int killCloud = 13;
constexpr int overObstacles = 502, overWater = 503;  // whoever has them walks there
constexpr int slowMonsters = 505;
constexpr int slowShots = 506;
constexpr int pushingArmour = 1014;
constexpr int pushingShield = 3016;
constexpr int bouncingShots = 2001;  // value: share of the damage after each bounce
constexpr int jumpingShots = 2002;   // value: share of the damage after each jump to another monster
constexpr int strongPush = 2017;
constexpr int extraHit = 2019;
}

// The same of skills: rows of tables/skills.json.
namespace Skills {
constexpr int block = 104;
constexpr int curseBreaker = 115;  // cancels the next pact
constexpr int sureCrits = 116;     // of the first shots of a room
constexpr int brokenJar = 510;     // costs an ability
constexpr int encore = 1005;       // hero 5's charge lasts longer, he walks anywhere, and a dash guards him
constexpr int earlyStars = 1004;   // hero 4 begins each element one step further
constexpr int overObstacles = 2001, overWater = 2002;  // as the abilities
constexpr int slowMonsters = 2004;
constexpr int slowShots = 2005;
constexpr int weakMonsters = 2006;  // less health
constexpr int tameMonsters = 2007;  // less attack
constexpr int bossHunter = 2011;
}

namespace SaveKeys {
constexpr auto firstBossGear = "first_boss_gear";  // has dropped
}
