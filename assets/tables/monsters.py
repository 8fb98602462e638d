#!/usr/bin/env python3
"""Writes monsters.json. Run it here after a change.

Rules of thumb:
- A hero's shot takes 25 and comes every 0.7 s. A monster of chapter 1 stands 3 to 6 shots, one that stands still or
  keeps away stands fewer than one that comes close. A boss stands 80 and more.
- A hero has 400 health. A touch or shot hurts by 20 to 40: whoever only stands there is dead after a dozen.
- Who moves must lose least. bench/players.cpp lets three kinds of players meet three monsters of each kind: whoever only
  stands there loses up to 80 % of his health, who shoots and runs at most half of that.
- Each chapter makes them stronger by a third, as statuses grow in levels.json.
- A hero runs 10 units a second; monsters that chase make 3 to 4, so they catch only those who stand and shoot.
- Whoever is in reach attacks every 2 to 4 s. The warning before it (the clip in timelines/monsters.txt) is as long as
  the attack is strong: 0.5 s for a sting, 1 s for a charge.
- An elite is the same monster, larger: 2.5 times the health and 1.3 times the attack.
"""
import json

SHOT = 25
GROWTH = 1.35


def monster(id, chapter, shots, hurts, speed, times, skills=(), **more):
    """times: seconds of idling, moving and attacking at most; chances to attack after moving, to move after idling.
    skills: (steps: timelines or attack numbers, weight, seconds between two uses)."""
    growth = GROWTH ** (chapter - 1)
    hp, attack = round(SHOT * shots * growth), round(hurts * growth)
    row = {"modelId": id, "baseId": id, "hp": hp, "attack": attack, "moveSpeed": speed}
    row["hpPerLevel"], row["attackPerLevel"] = round(hp / 100, 2), round(attack / 100, 2)
    row["aiParameters"] = [round(1000 * each) for each in times]
    timelines = sorted({step for steps, _, _ in skills for step in steps if step > 9})
    code = lambda steps: int("".join(str(timelines.index(step) + 1 if timelines else step) for step in steps))
    row["skillWeights"] = [weight for _, weight, _ in skills]
    row["skillCodes"] = [code(steps) for steps, _, _ in skills]
    row["cooldowns"] = [round(1000 * pause) for _, _, pause in skills]
    row["attackFactors"] = [1000 for _ in skills]
    if timelines:
        row["timelineIds"] = timelines
        row["rangeTimelines"] = [steps[0] for steps, _, _ in skills]
    return id, row | more


FLYER = {"monsterClass": 2}
ROWS = dict([
    # Chapter 1. Toadstool, snail, ghost, cactus, beetle, jelly and its small ones.
    monster(1, 1, 4, 20, 3.2, (0, 0.8, 5, 0.9, 1), [([11], 1, 3)], hitFxId="Cloth"),
    monster(2, 1, 5, 25, 2, (0.6, 2, 5, 1, 0.8), [([21], 1, 3)], hitFxId="Shell"),
    monster(3, 1, 3, 20, 3.6, (0.3, 1.6, 5, 0.7, 1), [([31], 1, 3)], hitFxId="Cloth", **FLYER),
    monster(4, 1, 4, 20, 0, (1.2, 0, 5, 1, 1), [([41], 2, 1), ([42], 1, 4)], hitFxId="Wood"),
    monster(5, 1, 5, 26, 2.8, (0.5, 1.4, 6, 1, 0.9), [([51], 1, 3)], hitFxId="Shell", hitReaction=1),
    monster(6, 1, 4, 18, 2.8, (0, 0.8, 5, 0.9, 1), [([61], 1, 2)], deathSpawn=[1, 7, 3]),
    monster(7, 1, 0.9, 12, 3.6, (0, 0.6, 5, 0.7, 1), [([61], 1, 2)]),
    # Chapter 2. Skull, owl, knight, bat, frog.
    monster(8, 2, 5, 30, 3.6, (0, 0.8, 5, 1, 1), [([81], 1, 1)], hitFxId="Blade", hitReaction=1),
    monster(9, 2, 4, 25, 4, (0.4, 1.8, 5, 1, 1), [([91], 1, 3)], hitFxId="Cloth", **FLYER),
    monster(10, 2, 7, 28, 2.8, (0.6, 1.5, 8, 1, 1), [([101], 1, 3)], hitFxId="Metal", hitReaction=1),
    monster(11, 2, 3, 20, 7, (0.1, 1, 5, 0.6, 1), [([111], 1, 2)], hitFxId="Cloth", **FLYER),
    monster(12, 2, 4, 25, 0, (0.7, 0, 5, 1, 1), [([121], 2, 0.5), ([121, 121], 1, 4)]),
    # Chapter 3. Rook, bishop, crab, hedgehog.
    monster(13, 3, 7, 25, 2.4, (0.5, 2, 5, 1, 1), [([131], 1, 2)], hitFxId="Wood", hitReaction=1),
    monster(14, 3, 4, 25, 3, (0.5, 1.5, 6, 1, 1), [([141], 1, 2), ([142, 141], 1, 4)], hitFxId="Wood"),
    monster(15, 3, 5, 25, 4.4, (0.3, 2, 5, 1, 1), [([151], 1, 2)], hitFxId="Shell", hitReaction=1),
    monster(16, 3, 5, 30, 10, (0.8, 3, 1, 0, 1), hitFxId="Blade"),
    # Chapter 4. Spider, wasp, snapper, mole, candle.
    monster(17, 4, 4, 25, 3.6, (0.3, 1.6, 5, 1, 1), [([171], 1, 3), ([61], 1, 2)], hitFxId="Shell"),
    monster(18, 4, 3, 20, 5.5, (0.2, 1.4, 5, 0.8, 1), [([181], 1, 2)], hitFxId="Shell", **FLYER),
    monster(19, 4, 5, 26, 0, (1, 0, 3, 1, 1), [([1], 1, 2)], attackSpeeds=[800], hitFxId="Wood"),
    monster(20, 4, 5, 30, 0, (0.8, 0, 8, 1, 1), [([201], 1, 1)], hitFxId="Cloth"),
    monster(21, 4, 5, 25, 3.5, (0.3, 2, 4, 1, 1), [([211], 1, 2)], hitFxId="Cloth"),
])
ROWS |= {200 + id: row | {"baseId": 200 + id, "rank": 4, "size": 1.3, "hp": round(2.5 * row["hp"]),
                          "attack": round(1.3 * row["attack"]), "hpPerLevel": round(2.5 * row["hpPerLevel"], 2)}
         for id, row in ROWS.items()}

BOSS = {"rank": 3, "hitReaction": 1}
ROWS |= dict([
    monster(101, 1, 80, 28, 3.4, (0.6, 1.5, 8, 1, 1), [([1011], 2, 2), ([1012], 1, 4), ([1013, 1011], 1, 6)],
            hitFxId="Wood", **BOSS),
    monster(102, 2, 90, 40, 2.8, (0.6, 1.5, 8, 1, 1), [([1021], 2, 2), ([1022], 1, 4)], hitFxId="Wood", **BOSS),
    monster(103, 3, 100, 35, 2.6, (0.6, 1.2, 8, 1, 1), [([1031], 2, 2), ([1032], 1, 3)], **BOSS),
    monster(104, 4, 60, 40, 0, (0.7, 0, 8, 1, 1), [([1041, 1041], 2, 1), ([1042], 1, 8)], deathSpawn=[2, 12, 2], **BOSS),
])

with open("monsters.json", "w") as file:
    file.write("{\n" + ",\n".join(f'  "{id}": {json.dumps(row)}' for id, row in ROWS.items()) + "\n}\n")
