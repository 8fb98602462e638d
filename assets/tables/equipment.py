#!/usr/bin/env python3
"""Writes the tables of gear: equipment, affixes, equip_qualities, equip_levels, equip_stars, chests and drops.json. Run it
after a change.

Rules of thumb:
- A level adds a fifth of the base value, and what isn't whole is cut off. So no base is below 5, and each quality has a
  higher one than the last: else a level or a merge would cost something and add nothing.
- A tier is worth 1.6 times the one before, a quality 35 % of the first one. The guards of shields and boots, of which each
  point spares one of every hit, grow less: 1.2 times and 20 %.
- The first levels of a piece cost little. From level 20 on each costs half of what a run brings, so royal gear grows by a
  level or two a day, and by a star each week, for as long as there are stars.
- An affix of quality 1 is a hint, one of quality 5 is worth a piece of its own.
"""
from table_file import write

SLOTS = ["Lantern", "Ring", "Charm", "Coat", "Shield", "Boots"]
TYPES = ["Attack", "WalkerDamage", "FlyerDamage", "Health", "ShotGuard", "TouchGuard"]
BASE = [4, 3, 3, 24, 5, 5]
GUARDS = {"ShotGuard", "TouchGuard"}


def base_value(tier, quality, slot):
    by_tier, by_quality = (1.2, 0.2) if TYPES[slot - 1] in GUARDS else (1.6, 0.35)
    value = round(BASE[slot - 1] * by_tier ** (tier - 1) * (1 + by_quality * (quality - 1)) + 0.49)
    return max(value, 3 + tier + quality)


def piece(tier, quality, slot):
    return 100 * (tier - 1) + 10 * (quality - 1) + slot


write("equipment", {
    piece(tier, quality, slot): {
        "tierLevel": 10 * (tier - 1), "slot": SLOTS[slot - 1], "type": TYPES[slot - 1], "quality": quality,
        "baseValue": base_value(tier, quality, slot),
    }
    for tier in range(1, 6) for quality in range(1, 6) for slot in range(1, 7)
})

# Stat, slots that may have it (none: all), least and most roll at quality 1. Flat ones first; ratios in thousandths.
FLAT = [
    (1, ["Attack"], 1, 3), (2, ["FlyerDamage"], 1, 3), (3, ["WalkerDamage"], 1, 3), (14, ["Health"], 8, 16), (15, [], 1, 1),
    (16, ["ShotGuard"], 1, 1), (17, ["TouchGuard"], 1, 1), (23, ["ShotGuard", "TouchGuard"], 1, 2),
    (31, ["WalkerDamage"], 1, 2), (34, ["FlyerDamage"], 1, 1),
]
RATIO = [
    (4, [], 8, 16), (5, ["Attack"], 30, 60), (7, ["FlyerDamage"], 30, 60), (8, ["WalkerDamage"], 30, 60), (9, ["FlyerDamage"], 30, 60),
    (10, ["WalkerDamage"], 30, 60), (12, ["Attack"], 8, 16), (13, ["Attack", "WalkerDamage"], 20, 40), (18, ["TouchGuard"], 8, 14),
    (19, ["TouchGuard"], 10, 20), (20, ["FlyerDamage"], 15, 30), (21, ["WalkerDamage"], 15, 30), (22, ["ShotGuard"], 10, 25),
    (24, ["Attack"], 2, 4), (25, ["Health"], 15, 30), (26, ["Attack"], 10, 20), (27, ["Health", "ShotGuard"], 6, 12),
    (29, ["Health"], 30, 60), (30, ["TouchGuard"], 4, 8), (32, ["ShotGuard"], 20, 40), (33, ["ShotGuard"], 20, 40),
    (35, ["Health"], 60, 120),
]
# Attack for each monster beaten: some 200 in a run, which alone would win the first chapters. So it doesn't grow, and only
# royal pieces get it. What adds to healing by each gain in power, or to a shield, brings most heroes nothing, so no piece
# gets it any more. Older ones keep what they have: their rows stay, with a quality of which nothing is made.
KILL_ATTACK, BLANKS, UNMADE = 34, {29, 32, 33}, 0
affixes = {}
for quality in range(1, 6):
    for kind, stats in ((1, FLAT), (2, RATIO)):
        for stat, types, least, most in stats:
            for type in types or ["None"]:
                row = {"quality": quality, "type": type, "stat": stat, "valueKind": kind}
                growth = 1 if stat == KILL_ATTACK else 1 + 0.5 * (quality - 1)
                row["minRoll"], row["maxRoll"] = round(least * growth), round(most * growth)
                row["starGrowth"] = 0 if stat == KILL_ATTACK else 0.15
                if stat in BLANKS or (stat == KILL_ATTACK and quality < 5):
                    row["quality"] = UNMADE
                affixes[1000 * quality + len(affixes) % 1000 + 1] = row
write("affixes", affixes)

write("equip_qualities", {
    quality: {
        "affixFactor": round(0.9 + 0.1 * quality, 1), "baseMaxLevel": 5 + 5 * quality, "addsAffix": quality in (2, 3, 4),
        "materialRange": [quality, 2 * quality], "coinRange": [20 * quality * quality, 40 * quality * quality],
        "color": ["slate", "leaf", "sky", "plum", "gold"][quality - 1], "gems": [10, 25, 70, 200, 600][quality - 1],
    }
    for quality in range(1, 6)
})
write("equip_levels", {
    level: {"materials": 1 + max(level - 10, 0) // 3, "coins": 5 * min(max(9 * level, 30 * level - 250), 350)}
    for level in range(2, 101)
})
write("equip_stars", {
    star: {"pieceCount": (1, 1, 1, 1, 2, 2, 3)[star - 1], "coins": 3000 + 1000 * star} for star in range(1, 8)
})

# Chests by quality: weights of the free and the paid list. Every list has all six slots. Ten royal chests hold what ten
# single ones do, and cost as much as nine. A player gets some ten free ones a day: they must not be worth more than what
# runs bring.
CHESTS = {
    1: ({1: 90, 2: 9, 3: 1}, {1: 55, 2: 37, 3: 8}, [20, 24, 28]),
    2: ({2: 90, 3: 9, 4: 1}, {2: 58, 3: 34, 4: 8}, [60, 72, 84]),
    3: ({3: 94, 4: 5, 5: 1}, {3: 52, 4: 32, 5: 16}, [160, 190, 220]),
    4: ({3: 76, 4: 21, 5: 3}, {3: 52, 4: 32, 5: 16}, [1440, 1710, 1980]),
}


# Lanterns and coats alone raise attack and health, so chests hold four times as many: nobody waits for days until he can grow again.
LANTERN, COAT = 1, 4
# Of the chests that players pay for, one in six holds meeples, for those who have outgrown its gear: how many, by chest.
MEEPLES = {2: 5, 3: 15, 4: 15}


def chest(weights):
    often = {LANTERN: 4, COAT: 4}
    return [{"weight": weight * often.get(slot, 1), "kind": "Equipment", "id": piece(1, quality, slot), "count": 1}
            for quality, weight in weights.items() for slot in range(1, 7)]


def meeples(id):
    return [{"weight": 200, "kind": "Item", "id": "Meeple", "count": MEEPLES[id]}] if id in MEEPLES else []


write("chests", {
    id: {"freeRewards": chest(free), "paidRewards": chest(paid) + meeples(id), "prices": prices}
    for id, (free, paid, prices) in CHESTS.items()
})


def weighted(weights):
    return [{"weight": weight, "value": value} for value, weight in weights.items() if weight > 0]


# What monsters drop. The way goes through seven chapters, then again in the harder modes 2 and 3, which begin where
# chapters 4 and 7 stand. Of five finds, three have the tier of their chapter, the others that of the one before. While
# each chapter brings a new tier, nearly all finds are plain; then better qualities take over. So the player changes
# eight to ten pieces a week, for a month: tests/game/progress/loot_test.cpp plays it. Hard chapters are a tier behind, but
# the harder modes bring better qualities. From the eighth step on, finds have the last tier, so that nobody waits long for a
# star's piece.
SHARES = [6, 6, 8, 10, 17, 30, 45, 60]  # for a hundred finds of one quality, how many of the next better one

drops = {}
for chapter in range(1, 8):
    row = {}
    for harder, mode in enumerate((0, 2, 3)):
        step = chapter + 3 * harder
        share = SHARES[min(step + (mode > 0), len(SHARES)) - 1] / 100
        tier = min(step - (mode == 2), 5)
        row[f"dropQualities{mode}"] = weighted({quality: round(1000 * share ** (quality - 1)) for quality in range(1, 6)})
        row[f"dropTierLevels{mode}"] = weighted({10 * (tier - 2): 2 if 1 < step < 8 else 0, 10 * (tier - 1): 3})
    drops[chapter] = row
write("drops", drops)
