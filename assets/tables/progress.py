#!/usr/bin/env python3
"""Writes the tables of levels, upgrades, tasks, achievements and gifts: player_levels, special_rewards, upgrade_steps,
hero_upgrades, daily_tasks, activity_chests, task_rerolls, sign_in, free_gifts, achievements and hero_tracks.json. Run it
after a change.

Rules of thumb:
- A day has five runs of ten minutes. A run pays 60 to 120 experience, and 300 coins at first, 1200 later.
- Every third level of the player at the latest brings something other than money.
- The player's first level-up comes with the first run, level 10 after a week, the last one after six. A hero that is
  always chosen has all levels after two weeks.
- Each level of the player allows one upgrade step. It costs a part of the first run's coins at first, two days' in the
  end.
- A daily task is done within two or three runs; four of them open the last chest of the day.
- A stage of an achievement pays 5 gems, and 3 more for each day that it takes a player who does a bit of everything.
- A hero's track of endless play is worth what a player gets in two or three days.
"""
from table_file import write


def reward(kind, id, count=1):
    return {"kind": kind, "id": id, "count": count}


def item(name, count):
    return reward("Item", name, count)


def gems(count):
    return {"kind": "Gems", "count": count}


def coins(count):
    return {"kind": "Coins", "count": count}


# What levels of the player bring beside money.
JESTER = 5
SPECIAL = {
    2: ["UpgradesTab", 1], 4: ["StartAbility", 1], 5: ["Ability", 8], 8: ["Ticket", 2], 10: ["Ability", 9],
    12: ["Ability", 20004], 15: ["Ability", 12], 18: ["Ability", 13], 20: ["Hero", JESTER], 23: ["Ticket", 5],
    25: ["Ability", 19],
}
# The abilities that wait for a level of their hero. Levels 3, 6 and 9 bring what changes how he plays. The fifth steps of the
# stargazer's signs aren't among them: they only come to who has bought "Early stars".
HERO_ABILITIES = {
    2: [1008, 2011, 3006, 3020, 4004, 4035, 5003],
    3: [1004, 2014, 3002, 4009, 5022],
    4: [1001, 1015, 2003, 3021, 3029, 4013, 4018, 4023, 5025],
    5: [1009, 2012, 3012, 3024, 4028, 4036, 5026],
    6: [1012, 2004, 3032, 4005, 5017],
    7: [1011, 1016, 2013, 2019, 3001, 3025, 4007, 5018, 5020],
    8: [1003, 2020, 3009, 3030, 4008, 4030, 5015, 5019],
    9: [1019, 2017, 3017, 4031, 5021],
    10: [1014, 2021, 3013, 3016, 3027, 4033, 5006, 5012, 5024],
}


def level_reward(level):
    if level == 1:
        return []
    if level in SPECIAL:
        return SPECIAL[level]
    return ["Gems", 10 + 2 * level] if level % 2 else ["Coins", 100 * level]


write("player_levels", {
    level: {
        "playerExperience": 10 * round(5 * level ** 1.15), "heroExperience": 10 * round(6 * level ** 1.6),
        "heroUnlocks": HERO_ABILITIES.get(level, []),
        "reward": level_reward(level),
    }
    for level in range(1, 26)
})
write("special_rewards", {1000 + hero: {"group": hero} for hero in range(1, 6)})

KINDS = [("Attack", 3), ("Health", 25), ("AttackInterval", 10), ("Attack", 3), ("LevelUpHeal", 8), ("Health", 25), ("BonusDamage", 2)]
write("upgrade_steps", {
    step: {"price": 10 * round(8 * step ** 1.7), "kind": KINDS[step % len(KINDS)][0], "value": KINDS[step % len(KINDS)][1]}
    for step in range(1, 26)
})
write("hero_upgrades", {level: {"cost": 2 + level // 4} for level in range(1, 101)})

# Daily tasks: id, counter, target, weight. Which of them can be done today, and so be drawn, stands in task_draw.cpp. They
# pay gems and coins by turns, so a new one comes last, or all behind it pay something else.
DAILY = [
    (10000, "LevelStartsMode0", 3, 20), (10001, "LevelStartsMode2", 2, 25), (10002, "LevelStartsMode3", 2, 25),
    (10100, "LevelEntriesMarked", 1, 10), (10200, "LevelStartsMode1", 1, 12),
    *[(10300 + i, "LevelsCleared", (10, 20, 40, 60)[i], 12) for i in range(4)],
    *[(10403 + 100 * i, f"Mode1StartsHero{hero}", 1, 3) for i, hero in enumerate((3, 1, 2, 4, 5))],
    *[(10900 + i, "MonstersKilled", (50, 120, 250)[i], 14) for i in range(3)],
    (11000, "BossRoomsCleared", 1, 12), (11001, "BossRoomsCleared", 3, 8),
    (20000, "SlotsSent", 2, 10), *[(20001 + i, "ChestsOpened", (1, 2, 3)[i], 8) for i in range(3)],
    (30000, "CoinUpgrades", 2, 14), (30001, "ItemUpgrades", 1, 6), (30002, "GemDraws", 1, 4), (30003, "Merges", 1, 8),
    (40000, "ChapterAdvances", 1, 12), (40001, "HeroUpgrades", 1, 10), (40002, "HeroLevelUps", 1, 6),
    (50100, "GemsSpent", 50, 8), (50200, "CoinsSpent", 1000, 12), (50300, "GemsEarned", 20, 8),
    (50400, "CoinsEarned", 800, 12), *[(50500 + i, "AdsWatched", i + 1, 3) for i in range(5)],
    (50600, "BoxesKind1", 1, 8), (50700, "BoxesKind2", 1, 6),
    *[(50800 + i, "BoxesOpened", (1, 2, 5)[i], 6) for i in range(3)],
    (50900, "FreeRewardClaims", 1, 8), (51000, "FreeRewardGrants", 1, 8),
]
LATE = ("LevelStartsMode2", "LevelStartsMode3")  # whoever gets that far needs more


def pay(number, counter):
    more = 4 if counter in LATE else 1
    return [coins(300 * more)] if number % 2 else [gems(8 * more)]


write("daily_tasks", {
    id: {"name": f"task_{counter}", "points": 30, "weight": weight, "counter": counter, "target": target,
         "rewards": pay(i, counter)}
    for i, (id, counter, target, weight) in enumerate(DAILY)
})
write("activity_chests", {
    chest: {"points": 30 * chest, "rewards": [coins(200 * chest), gems(5 * chest), item("AnyMaterial", 2 * chest)]}
    for chest in range(1, 5)
})
write("task_rerolls", {1: {"gems": 0}, 2: {"gems": 10}, 3: {"gems": 20}})

# The gifts of the days: a first week, and then the same one again and again.
def gift(*rewards, **picture):
    return {"rewards": list(rewards), **picture}


PLUM, ROYAL = reward("Chest", 2), reward("Chest", 3)


write("sign_in", dict(enumerate([
    gift(coins(1000)), gift(PLUM), gift(item("Wick", 2)), gift(gems(100)), gift(PLUM),
    gift(gems(200), picture="figures/pieces/gems"), gift(ROYAL),
    gift(PLUM), gift(gems(50)), gift(item("Ticket", 1)), gift(gems(100)), gift(PLUM), gift(item("Ticket", 3)), gift(ROYAL),
], 1)))
write("free_gifts", {
    100: gift(coins(1000), gems(50), item("Energy", 20)),
    101: gift(PLUM, item("Energy", 40)),
    102: gift(item("Die", 10), *[item(each, 5) for each in ("LampOil", "Thread", "Bead", "Felt", "Plank", "Lace")]),
    103: gift(ROYAL),
    104: gift(item("Die", 50)),
})

# Achievements: first id, category, how it is measured, what a day brings, the targets of its stages. Ids of a group
# follow each other.
HEROES = (3, 1, 2, 4, 5)
LEVELS = (5, 10, 20, 30, 45, 60, 80, 100)
COUNTS = [
    (10000, "growth", {"measure": "PlayerLevel"}, 0.6, (5, 10, 18, 25)),
    (10100, "growth", {"measure": "HeroesUnlocked"}, 0.1, (2, 3, 4, 5)),
    *[(10400 + 100 * i, "growth", {"measure": "HeroUpgrades", "argument": hero}, 1, LEVELS) for i, hero in enumerate(HEROES)],
    (10900, "growth", {"measure": "UpgradeSteps"}, 0.6, (3, 8, 15, 25)),
    (20000, "fights", {"counter": "MonstersKilled"}, 600, (100, 500, 2000, 5000, 10000, 25000, 60000, 150000)),
    (20100, "fights", {"counter": "BossRoomsCleared"}, 10, (3, 10, 30, 100, 300, 1000)),
    (20200, "fights", {"counter": "LevelStartsMode1"}, 2, (1, 5, 20, 60, 150, 400)),
    (20300, "fights", {"measure": "ChaptersDone"}, 0.2, (2, 5, 10, 18)),
    (20400, "fights", {"counter": "ChestsOpened"}, 5, (3, 10, 30, 80, 200, 500, 1000)),
    (30100, "gear", {"counter": "StarUps"}, 0.2, (1, 3, 7, 15, 35)),
    (30200, "gear", {"counter": "Merges"}, 4, (1, 5, 20, 60, 150, 400)),
    (30300, "gear", {"counter": "GemDraws"}, 0.5, (1, 10, 50)),
    (30400, "gear", {"counter": "CoinUpgrades"}, 10, (5, 20, 60, 150, 300, 600, 1000, 2000)),
    (30500, "gear", {"counter": "Rerolls"}, 3, (1, 5, 15, 40, 100, 200, 400, 800)),
    (30600, "gear", {"counter": "Salvages"}, 8, (5, 20, 60, 150, 400, 1000, 2500)),
    (40000, "money", {"counter": "GemsSpent"}, 120, (100, 500, 2000, 5000, 10000, 25000, 60000)),
    (40100, "money", {"counter": "CoinsSpent"}, 6000, (2000, 10000, 50000, 200000, 800000, 2500000, 8000000)),
    (40200, "money", {"counter": "GemsEarned"}, 120, (100, 500, 2000, 5000, 10000, 25000, 60000)),
    (40300, "money", {"counter": "CoinsEarned"}, 6000, (2000, 10000, 50000, 200000, 800000, 2500000, 8000000)),
    (40400, "money", {"counter": "AdsWatched"}, 4, (1, 5, 20, 50, 100)),  # as many as free extras count for
    (40500, "money", {"counter": "BoxesOpened"}, 3, (1, 10, 50, 150, 400, 1000, 2000, 5000)),
]


def by_effort(days):
    return [gems(5 * round(1 + 0.6 * days))]


# Where the task of an achievement is worded in another way.
DESCRIPTIONS = {"HeroUpgrades": "task_HeroTraining"}

achievements = {}
for first, category, source, a_day, targets in COUNTS:
    name = source.get("counter", source.get("measure"))
    for i, target in enumerate(targets):
        achievements[first + i] = {
            "category": category, "name": f"achievement_{name}", "description": DESCRIPTIONS.get(name, f"task_{name}"), **source,
            "target": target,
            "rewards": by_effort((target - (targets[i - 1] if i else 0)) / a_day), "group": first // 100, "stage": i + 1,
        }
# Those that are reached or not, with the days that they take.
FLAGS = [
    *[(10200 + i, "growth", {"measure": "HeroLevel5", "argument": hero}, 4) for i, hero in enumerate(HEROES)],
    *[(10300 + i, "growth", {"measure": "SpecialReward", "argument": 1000 + hero}, 10) for i, hero in enumerate(HEROES)],
    *[(30000 + i, "gear", {"measure": "WornQuality", "argument": 2 + i}, (3, 10, 30, 90)[i]) for i in range(4)],
    *[(30004 + i, "gear", {"measure": "WornQualityTopTier", "argument": 2 + i}, (5, 10, 30, 90)[i]) for i in range(4)],
]
for id, category, source, days in FLAGS:
    name = source["measure"]
    achievements[id] = {"category": category, "name": f"achievement_{name}", "description": f"task_{name}", **source,
                        "rewards": by_effort(days), "group": id if category == "growth" else 300,
                        "stage": 1 if category == "growth" else id - 29999}
achievements[10000]["rewards"] = [reward("Privilege", 115)]  # the month card, so that everybody gets to know it
write("achievements", dict(sorted(achievements.items())))

# The tracks of endless play: three pages of four steps. The last one of each page is something great.
ROYAL_GEAR = 435  # of the third tier
TRACK = [
    (5, coins(300)), (10, item("AnyMaterial", 10)), (15, gems(20)), (20, PLUM),
    (30, coins(800)), (40, item("Ticket", 2)), (50, gems(30)), (60, ROYAL),
    (70, coins(5000)), (80, item("AnyMaterial", 30)), (90, gems(50)), (100, reward("Privilege", ROYAL_GEAR)),
]
write("hero_tracks", {
    tier: {"threshold": room, "rewards": [prize] * 5} for tier, (room, prize) in enumerate(TRACK, 1)
})
