#!/usr/bin/env python3
"""Writes monsters.json and level_stats.json. Run it after a change.

Each kind has a row for each of 17 steps of strength: its id at the first step, 1000 more at each further one. An elite
has 200 more than its kind, a captain 300 more. Rooms choose the step, and put anybody anywhere.

Rules of thumb, at the first step:
- A hero's shot takes 24 and comes every 0.7 s. A monster takes 3 to 6 shots, and fewer if it stands still or keeps away
  than if it comes close.
- A hero has 360 health. A touch or shot hurts by 20 to 55: whoever only stands there is dead after ten.
- bench/runs.cpp plays whole runs: a fight takes 10 to 15 seconds, a new hero falls in rooms 5 to 20, and one who comes
  to a further chapter in rooms 20 to 40, mostly to a captain.
- A player who moves must lose least. bench/players.cpp lets three kinds of players meet three monsters of each kind:
  whoever only stands there loses up to 80 % of his health, whoever shoots and runs at most half of that.
- A hero runs 10 units a second; monsters that chase make 3 to 4, so they catch only those who stand and shoot.
- Whoever is in reach attacks every 2 to 4 s. The warning before it (the clip in timelines/monsters.txt) is as long as
  the attack is strong: 0.5 s for a sting, 1 s for a charge.
- Luck must not decide who wins a chapter. Where one kind cost twice the health that its company did, it ended up to half
  of all lost runs there: cactus, match, mole, pin, owl. Such kinds hit less.
- An elite is the same monster, larger: 2.5 times the health and 1.3 times the attack.
- A captain waits in a boss room: 1.7 times as large, with one more skill.
- Captains and bosses are met by heroes who have grown all the way. A captain takes 65 to 105 shots: two usual fights, at
  most three. A last boss takes 145 to 180: 40 to 90 seconds for whoever wins his chapter for the first time. The more
  often one strikes, the less each hit hurts: whoever shoots and runs mostly wins.
"""
from table_file import write

SHOT = 19  # a little less than it takes, so that the last one fells in any case
# Health and attack at each step. The first five are those of chapter 1, where a new hero falls soon, and comes back with
# better gear. Each later chapter ends one step further: that must take the hero two or three days (bench/life.cpp).
STEPS = [1, 2.1, 3.4, 5.3, 8.6, 14.5, 24, 37, 55, 79, 104, 106, 108, 110, 114, 120, 128]
BLOWS = [1.9, 2.9, 4.4, 6.5, 9.6, 14.7, 21.2, 28.8, 37.8, 47.8, 57, 61, 63, 66, 70, 75, 80]

# Endless play: chapters come in any order there, so the number of a room alone says how strong everybody is. Health and
# blows in the first room, as above, and how steeply they grow.
ENDLESS_HEALTH, ENDLESS_BLOWS = (4, 5.4), (2.9, 8)
TRAP = 20  # what traps hurt there, against a blow of 1
# No chapter may be a wall: those of the marsh and some bosses hurt heroes most, so their blows are weaker there. Other
# captains and bosses strike seldom, so theirs are stronger.
MARSH, FIERCE_BOSSES = {15, 19, 20, 215, 219, 220}, {101, 103, 104, 105, 107, 304, 315, 332}


def endless_share(id):
    if id in MARSH | FIERCE_BOSSES:
        return 0.7
    return 1.4 if id % 200 > 100 else 1


def endless(room):
    health, blows = (first * (1 + (room - 1) / 120) ** growth for first, growth in (ENDLESS_HEALTH, ENDLESS_BLOWS))
    return {"attack": round(TRAP * blows), "health": round(1000 * health)}


# The small dice come only where their king waits for the last time, in each of the three modes.
SMALL_DIE, LAST_KING, SUMMON_TIERS = 33, 107, {10: 1, 13: 2, 16: 3}

rows = {}  # of the first step


def strength(id, row, step):
    """The cells that differ from step to step."""
    cells = {"hp": round(STEPS[step] * row["hp"]), "attack": round(BLOWS[step] * row["attack"])}
    if "deathSpawn" in row:
        mode, child, count = row["deathSpawn"]
        cells["deathSpawn"] = [mode, child + 1000 * step, count]
    if step in SUMMON_TIERS and id in (SMALL_DIE, LAST_KING):
        tier = SUMMON_TIERS[step]
        cells["summonTiers"] = [tier, 0] if id == SMALL_DIE else [0, tier]
    return cells


def add(id, shots, hurts, **cells):
    if id in rows:
        raise SystemExit(f"monsters.py: there are two monsters {id}")
    hp = SHOT * shots
    rows[id] = cells | {"hp": hp, "attack": hurts, "hpPerLevel": round(hp / 1000, 4),
                        "attackPerLevel": round(hurts * endless_share(id) / TRAP, 4)}


def skill_cells(skills):
    timelines = sorted({step for steps, _, _ in skills for step in steps if step > 9})
    code = lambda steps: int("".join(str(timelines.index(step) + 1 if timelines else step) for step in steps))
    cells = {"skillWeights": [weight for _, weight, _ in skills], "skillCodes": [code(steps) for steps, _, _ in skills],
             "cooldowns": [round(1000 * pause) for _, _, pause in skills], "attackFactors": [1000 for _ in skills]}
    if timelines:
        cells |= {"timelineIds": timelines, "rangeTimelines": [steps[0] for steps, _, _ in skills]}
    return cells


def monster(id, shots, hurts, speed, times, skills=(), **more):
    """times: seconds of idling, moving and attacking at most; chances to attack after moving, to move after idling.
    skills: (steps: timelines or attack numbers, weight, seconds between two uses)."""
    skills_of[id] = list(skills)
    add(id, shots, hurts, modelId=id, moveSpeed=speed, aiParameters=[round(1000 * each) for each in times],
        **skill_cells(skills), **more)


def captain(id, shots, hurts, skill):
    add(300 + id, shots, hurts,
        **{"from": id, "size": 1.7}, **BOSS, groupId=300 + id, **skill_cells(skills_of[id] + [skill]))


def boss(id, *row, **more):
    monster(id, *row, **BOSS, groupId=id, **more)


skills_of = {}
FLYER = {"monsterClass": 2}
BOSS = {"rank": 3, "hitReaction": 1}

# Meadow: toadstool, snail, ghost, cactus, beetle, jelly and its small ones.
monster(1, 4, 20, 3.2, (0, 0.8, 5, 0.9, 1), [([11], 1, 3)], hitFxId="Cloth")
monster(2, 5, 25, 2, (0.6, 2, 5, 1, 0.8), [([21], 1, 3)], hitFxId="Shell")
monster(3, 3, 20, 3.6, (0.3, 1.6, 5, 0.7, 1), [([31], 1, 3)], hitFxId="Cloth", **FLYER)
monster(4, 4, 11.5, 0, (1.2, 0, 5, 1, 1), [([41], 2, 1), ([42], 1, 4)], hitFxId="Wood")
monster(5, 5, 30, 2.8, (0.5, 1.4, 6, 1, 0.9), [([51], 1, 3)], hitFxId="Shell", hitReaction=1)
monster(6, 4, 18, 2.8, (0, 0.8, 5, 0.9, 1), [([61], 1, 2)], deathSpawn=[1, 7, 3])
monster(7, 0.9, 12, 3.6, (0, 0.6, 5, 0.7, 1), [([61], 1, 2)])
# Playroom: owl, bat, hedgehog, wasp, pin.
monster(9, 4, 9.3, 4, (0.4, 1.8, 5, 1, 1), [([91], 1, 3)], hitFxId="Cloth", **FLYER)
monster(11, 3, 16, 7, (0.1, 1, 5, 0.6, 1), [([111], 1, 2)], hitFxId="Cloth", **FLYER)
monster(16, 5, 15, 10, (0.8, 3, 1, 0, 1), hitFxId="Blade")
monster(18, 3, 11, 5.5, (0.2, 1.4, 5, 0.8, 1), [([181], 1, 2)], hitFxId="Shell", **FLYER)
monster(22, 4, 11.5, 3, (0.6, 1.6, 5, 1, 1), [([221], 1, 2)], hitFxId="Metal")
# Marsh: frog, crab, spider, mole, snapper.
monster(12, 4, 16, 0, (0.7, 0, 5, 1, 1), [([121], 2, 0.5), ([121, 121], 1, 4)])
monster(15, 5, 6.5, 4.4, (0.3, 2, 5, 1, 1), [([151], 1, 2)], hitFxId="Shell", hitReaction=1)
monster(17, 4, 19, 3.6, (0.3, 1.6, 5, 1, 1), [([171], 1, 3), ([61], 1, 2)], hitFxId="Shell")
monster(20, 5, 9, 0, (0.8, 0, 8, 1, 1), [([201], 1, 1)], hitFxId="Cloth")
monster(19, 5, 12, 0, (1, 0, 3, 1, 1), [([1], 1, 2)], attackSpeeds=[800], hitFxId="Wood")
# Ruins: skull, knight, rook, bishop, drummer, mouse.
monster(8, 5, 28, 3.6, (0, 0.8, 5, 1, 1), [([81], 1, 1)], hitFxId="Blade", hitReaction=1)
monster(10, 7, 20, 2.8, (0.6, 1.5, 8, 1, 1), [([101], 1, 3)], hitFxId="Metal", hitReaction=1)
monster(13, 7, 17, 2.4, (0.5, 2, 5, 1, 1), [([131], 1, 2)], hitFxId="Wood", hitReaction=1)
monster(14, 4, 13.5, 3, (0.5, 1.5, 6, 1, 1), [([141], 1, 2), ([142, 141], 1, 4)], hitFxId="Wood")
monster(23, 6, 20, 3.4, (0.4, 1.6, 5, 1, 1), [([231], 1, 5), ([232], 2, 2)], hitFxId="Wood", hitReaction=1)
monster(24, 5, 20, 3.5, (0.5, 1.5, 60, 0.5, 1), [([241, 242], 1, 0)], hitFxId="Cloth")
# Ember: candle, match, moth.
monster(21, 5, 20, 3.5, (0.3, 2, 4, 1, 1), [([211], 1, 2)], hitFxId="Cloth")
monster(25, 3, 6, 6, (0, 1, 5, 1, 1), [([251], 1, 1)], hitFxId="Wood", beamFactor=2500)
monster(26, 4, 15, 6, (0.2, 1.4, 5, 1, 1), [([261], 1, 1)], hitFxId="Cloth", **FLYER)
# Frost: paper boat, crane, inkpot.
monster(27, 5, 17, 3, (0.6, 1.4, 6, 1, 1), [([271], 1, 3)], hitFxId="Cloth", hitReaction=1)
monster(28, 4, 17, 4, (0.4, 1.6, 5, 1, 1), [([281], 1, 3)], hitFxId="Cloth", **FLYER)
monster(29, 4, 5.3, 2.4, (0.6, 1.6, 5, 1, 1), [([291], 2, 2), ([292], 1, 8)], hitFxId="Shell", hitReaction=1)
# Night: domino, top, joker.
monster(30, 5, 17.5, 2.6, (0.6, 1.6, 5, 1, 1), [([301], 1, 3)], hitFxId="Wood", hitReaction=1)
monster(31, 5, 10.5, 3.4, (0.8, 0.8, 8, 1, 1), [([311], 1, 2)], hitFxId="Wood", hitReaction=1)
monster(32, 4, 10.3, 3, (0.5, 1.6, 6, 1, 1), [([321], 1, 2)], hitFxId="Cloth")

for id, kind in list(rows.items()):
    offspring = {"deathSpawn": kind["deathSpawn"]} if "deathSpawn" in kind else {}
    add(200 + id, 2.5 * kind["hp"] / SHOT, 1.3 * kind["attack"], **{"from": id, "size": 1.3, "rank": 4}, **offspring)

captain(3, 65, 22, ([3031], 2, 4))
captain(4, 80, 20, ([3041], 2, 4))
captain(9, 65, 11, ([3091], 2, 4))
captain(22, 65, 10, ([3221], 2, 4))
captain(15, 95, 10, ([3151], 2, 4))
captain(20, 80, 32, ([3201], 2, 6))
captain(10, 95, 7.5, ([3101], 1, 7))
captain(13, 105, 14, ([3131], 2, 5))
captain(21, 100, 9, ([3211], 2, 4))
captain(26, 105, 26, ([3261], 2, 4))
captain(27, 90, 5, ([3271], 2, 4))
captain(28, 90, 6.5, ([3281], 2, 4))
captain(31, 95, 7, ([3311], 2, 4))
captain(32, 90, 14, ([3321], 2, 5))

# What comes only below half their health stands in their prefabs. Dice king, pincushion, toad queen, nutcracker,
# candelabra, octopus; the dice king with all he has, and his small dice.
boss(101, 145, 5.2, 3.4, (0.6, 1.5, 8, 1, 1), [([1011], 2, 3), ([1012], 1, 4), ([1013, 1011], 1, 6)], hitFxId="Wood")
boss(105, 145, 5.5, 2.4, (0.6, 1.4, 8, 1, 1), [([1051], 2, 2), ([1052], 3, 3)], hitFxId="Cloth")
boss(104, 150, 5, 0, (0.7, 0, 8, 1, 1), [([1041, 1041], 2, 1), ([1042], 1, 7)], deathSpawn=[2, 12, 2])
boss(102, 180, 5, 2.8, (0.6, 1.4, 8, 1, 1), [([1021], 2, 3), ([1022], 3, 2), ([1023], 1, 3)], hitFxId="Wood")
boss(106, 150, 4.8, 2.2, (0.6, 1.4, 8, 1, 1), [([1061], 2, 5), ([1062], 2, 3)], hitFxId="Metal")
boss(103, 150, 4.9, 2.6, (0.6, 1.2, 8, 1, 1), [([1031], 2, 2), ([1032], 1, 3)])
boss(107, 170, 5.5, 3.4, (0.6, 1.4, 8, 1, 1),
     [([1011], 1, 3), ([1012], 1, 5), ([1013], 1, 6), ([1071], 1, 6), ([1072], 1, 8), ([1073], 1, 6)], hitFxId="Wood",
     summonTiers=[0, 1])
boss(33, 6, 16, 3.2, (0.4, 0.8, 5, 0.9, 1), [([331], 1, 1)], hitFxId="Wood", showBossBar=1)

table = {id: row | strength(id, row, 0) for id, row in rows.items()}
for step in range(1, len(STEPS)):
    table |= {1000 * step + id: {"from": id} | strength(id, row, step) for id, row in rows.items()}
write("monsters", table)
write("level_stats", {room: endless(room) for room in range(1, 501)})
