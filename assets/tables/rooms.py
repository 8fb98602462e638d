#!/usr/bin/env python3
"""Writes rooms.json. Run it after a change.

- A chapter has 50 rooms: a boss in every tenth, a stranger in rooms 5, 15 and so on, fights in between. Each of the ten
  stretches between them has at least six fights, so that none comes twice in a run.
- Waves grow from three monsters to eight, of two or three kinds. A new kind first comes with easy company. One fight of
  five has an elite. The first chapter has four kinds from the start, and each further one keeps few whom one knows.
- After the first boss, one fight of six has the chapter's trap. The last chapter has all of them, and twice as often.
- Monsters get a step stronger (see monsters.py) after each boss.
- Odd digits of a map are for those who stand or shoot, even ones for those who come. Layout n has n + 2 monsters. In the
  first chapter, each lower tier means one monster less.
"""
import itertools
import random

from table_file import write

MAPS = {  # how hard they are, from 1 to 5
    "clearing": 1, "avenue": 1, "orchard": 2, "bridge_to_hold": 2, "ring_road": 2, "half_moon": 2, "three_ponds": 2,
    "pier": 2, "river_bend": 3, "two_islands": 3, "windmill": 3, "peninsula": 3, "crossroads": 3, "three_lanes": 3,
    "long_canal": 3, "stockyard": 3, "barricades": 3, "island_camp": 4, "little_fort": 4, "hourglass": 4,
    "garden_maze": 4, "crooked_corridor": 4, "delta": 4, "snail_shell": 5}
MOST = {"stockyard": 5, "garden_maze": 5, "crooked_corridor": 5, "snail_shell": 4, "last_mile": 5}  # monsters; with more a fight gets long
TRAP_MAPS = {  # of each chapter
    2: {"needle_beds": 3, "needle_gate": 3}, 3: {"log_slide": 3, "log_causeway": 4},
    4: {"train_crossing": 3, "train_yard": 4}, 5: {"wax_puddles": 3, "wax_cake": 4},
    6: {"pits_in_the_ice": 3, "pit_ridge": 4}, 7: {"night_fair": 4, "last_mile": 4}}
# Whoever joins later takes turns with an old one who is as hard, so all other rooms stay what they are. This gives every
# second fight in the orchard to my_map, and every second group of beetles to monster 34; with a chapter and a room, only
# there, and from that room on:
# JOINED = {"orchard": ["my_map"], 5: [34], (5, 2, 26): [34]}
JOINED = {(2, 1, 21): [17]}  # the first chapter would bring nobody new after room 11
BOSS_MAPS = ["boss_glade", "boss_stones", "boss_pools"]
# Maps of the last bosses, by chapter. Stones stop the dice king's rings of shots until he rolls over them, needles come
# back off dice, the nutcracker bursts through crates, beams turn where there is room, and the octopus dives among holes.
LAST_MAPS = ["boss_stones", "boss_pegs", "boss_pools", "boss_stores", "boss_glade", "boss_ice_holes", "boss_court"]
STANDING = {2, 3, 4, 9, 12, 13, 14, 17, 18, 19, 21, 22, 23, 28, 29}
ELITE, STEP = 200, 1000
CACTUS = 4
MOUSE = 24
# A mouse runs along the walls until it gets away. Where something stands there, its fights have another map.
MOUSE_MAPS = {"crooked_corridor": "avenue", "orchard": "avenue", "bridge_to_hold": "half_moon",
              "three_lanes": "half_moon", "ring_road": "avenue", "clearing": "half_moon", "train_crossing": "train_yard",
              "island_camp": "hourglass"}
COUNTS = [3, 3, 4, 4, 5, 5, 6, 6, 7, 8]  # of monsters, by stretch


def events(decade):
    """What a stranger may offer, by weight: see room_events.json. One in six costs gems."""
    first = "5|3;5|1;5|6;2|9;1|10"
    return first if decade == 0 else first + ";5|4;5|5;5|7;5|2;4|10"


rooms = {}
turns = {key: itertools.cycle([key[0] if isinstance(key, tuple) else key] + new) for key, new in JOINED.items()}
met = set()


def whose_turn(old, chapter, room):
    for key, turn in turns.items():
        who, where, since = key if isinstance(key, tuple) else (key, chapter, 0)
        if (who, where) == (old, chapter) and room >= since:
            met.add(key)
            return next(turn)
    return old


def add(chapter, **cells):
    rooms[1000 * chapter + len([id for id in rooms if id // 1000 == chapter])] = {"chapter": chapter} | cells


def make_wave(draw, kinds, newest, count, step, has_elite):
    company = draw.sample([kind for kind in kinds if kind != newest], min(len(kinds) - 1, draw.choice([1, 2])))
    chosen = [newest] + company
    standing = [kind for kind in chosen if kind in STANDING] or chosen
    coming = [kind for kind in chosen if kind not in STANDING] or chosen
    wave = [draw.choice(coming if digit % 2 == 0 else standing) for digit in range(1, count + 1)]
    wave[0] = newest
    if has_elite:
        wave[1] += ELITE
    return [id + STEP * step for id in wave]


def add_fights(chapter, kinds_by_stretch, first_step, has_tiers, stretches=range(len(COUNTS)), seed=0):
    draw = random.Random(chapter + seed)
    maps = MAPS | TRAP_MAPS.get(chapter, {})
    places = [(map, mirrored) for map in maps for mirrored in (False, True)]
    draw.shuffle(places)
    if chapter == 7:  # those of all others, too
        for traps in TRAP_MAPS.values():
            places += [(map, False) for map in traps if map not in maps]
            maps |= traps
    lately = []  # the last maps, and who was met in them
    for stretch in stretches:
        count = COUNTS[stretch]
        start = 10 * (stretch // 2) + (1 if stretch % 2 == 0 else 6)
        kinds = kinds_by_stretch[stretch]
        hardest = min(5, 2 + stretch // 2)
        # In the first two chapters the last kind leads while it is new, later on always.
        leads = chapter > 2 or (stretch > 0 and kinds != kinds_by_stretch[stretch - 1])
        for number in range(6):
            fits = [each for each in places if maps[each[0]] <= hardest and MOST.get(each[0], 8) >= count]
            if number == 2 or (number == 5 and chapter == 7):  # the chapter's trap, as soon as it has come at all
                fits.sort(key=lambda place: place[0] in MAPS)
            map, mirrored = place = next(each for each in fits if each[0] not in [map for map, _ in lately[-6:]])
            places.remove(place)
            places.append(place)  # it comes again when all others have been there
            for _ in range(20):  # others than in the last rooms, if there are enough kinds
                newest = kinds[-1] if leads and number % 2 == 0 else draw.choice(kinds)
                wave = make_wave(draw, kinds, newest, count, first_step + stretch // 2, number % 5 == 4)
                if set(wave) not in [wave for _, wave in lately[-5:]]:
                    break
            lately.append((map, set(wave)))
            board = whose_turn(map, chapter, start)
            chosen = {kind: whose_turn(kind, chapter, start) for kind in dict.fromkeys(id % ELITE for id in wave)}
            wave = [id - id % ELITE + chosen[id % ELITE] for id in wave]
            if MOUSE in chosen.values():
                board = MOUSE_MAPS.get(board, board)
            for tier in (1, 2, 3) if has_tiers and stretch > 1 else (0,):
                size = max(3, count - (3 - tier if tier else 0))
                cells = {"levelRange": [start, start + 3], "endlessRanges": [[1, 20]] if stretch < 6 else [[21, 99999]],
                         "map": board, "mirrored": mirrored, "tier": tier, "layout": size - 2,
                         "bossGroups": [wave[:some] for some in range(3, size + 1)]}
                add(chapter, **{name: cell for name, cell in cells.items() if cell or name == "endlessRanges"})


def add_bosses(chapter, captains, last, first_step):
    for decade in range(5):
        for place, boss in enumerate(captains if decade < 4 else [last]):
            isFirst = chapter == 1 and decade == 0  # whoever meets him has few abilities yet
            map = BOSS_MAPS[(place + decade) % 3] if decade < 4 else LAST_MAPS[chapter - 1]
            add(chapter, kind="Boss", levelRange=[10 * decade + 10] * 2, endlessRanges=[[1, 99999]],
                map=whose_turn(map, chapter, 10 * decade + 10), bossGroups=[[boss + STEP * (first_step + decade)]],
                entries=events(decade), **{"health": 0.85} if isFirst else {})


def add_chapter(chapter, kinds_by_stretch, captains, last):
    first_step = chapter - 1
    add(chapter, kind="Start", levelRange=[0, 0], map="doorstep", entries=events(0))
    for decade in range(5):
        add(chapter, kind="Special", levelRange=[10 * decade + 5] * 2, map="boss_glade",
            entries=events(decade))
    add_fights(chapter, kinds_by_stretch, first_step, has_tiers=chapter == 1)
    add_bosses(chapter, captains, last, first_step)
    # Behind the side doors, from room 15 on.
    draw = random.Random(chapter)
    for decade in range(1, 5):
        count = COUNTS[2 * decade] + 1
        wave = make_wave(draw, kinds_by_stretch[-1], draw.choice(kinds_by_stretch[-1]), count, first_step + decade, True)
        add(chapter, kind="Reward", levelRange=[10 * decade + 1, 10 * decade + 10], map="hourglass", layout=count - 2,
            bossGroups=[wave[:some] for some in range(3, count + 1)])


def meet(known, new):
    """One new kind after the other, and at last all of them."""
    return [known + new[:1 + stretch * len(new) // 7] for stretch in range(len(COUNTS))]


# The numbers of monsters are those of monsters.py. Two captains of the chapter lead its boss rooms, and two of the one
# before.
FIRST_KINDS = [[1, 5, 2, 4, 6, 3][:4 + stretch] for stretch in range(len(COUNTS))]
add_chapter(1, FIRST_KINDS, captains=[303, 304, 309, 322], last=101)
# Everybody comes through its first rooms again and again, so there are twice as many. New rows stand behind all others:
# saved runs know rooms by their numbers.
add_fights(1, FIRST_KINDS, first_step=0, has_tiers=True, stretches=[0, 1], seed=100)
add_chapter(2, meet([5, 11, 9], [22, 18, 16]), captains=[309, 322, 303, 304], last=105)
add_chapter(3, meet([11, 18, 2], [15, 12, 19, 17, 20]), captains=[315, 320, 309, 322], last=104)
add_chapter(4, meet([15, 9, 17], [8, 13, 23, 14, 24, 10]), captains=[310, 313, 315, 320], last=102)
add_chapter(5, meet([8, 17, 14, 6], [26, 21, 25]), captains=[321, 326, 310, 313], last=106)
add_chapter(6, meet([15, 18, 9, 26], [27, 28, 29]), captains=[327, 328, 321, 326], last=103)
add_chapter(7, meet([21, 10, 22, 26], [31, 30, 32]), captains=[331, 332, 327, 328], last=107)

# Each hero's own first rooms: see heroes.json. Their words are the texts intro_ and the number.
SMALL = 7
LESSONS = {
    10102: ("duck_pond", []), 10105: ("ford", [1, 5, 2]), 10100: ("ford", [1, 5, 2]),
    10103: ("four_stumps", [CACTUS, 0, CACTUS]), 10104: ("target_range", [1, 1, 0]),
    10106: ("target_range", [SMALL, 1, SMALL]), 10107: ("four_stumps", [1, 5, 1]),
    10157: ("target_range", [SMALL, 1, SMALL]), 10158: ("stone_wall", [CACTUS, 0, CACTUS]),
    10159: ("sheepfold", [SMALL] * 6), 10189: ("target_range", [1, SMALL, 1]),
    10190: ("target_range", [1, SMALL, 0]), 10191: ("sheepfold", [SMALL] * 6)}
for id, (map, wave) in LESSONS.items():
    rooms[id] = {"chapter": 0, "map": map, "showFloorDecor": False}
    if wave:
        rooms[id] |= {"layout": len(wave) - 2, "bossGroups": [wave[:some] for some in range(3, len(wave) + 1)]}
    else:
        rooms[id]["kind"] = "Start"
rooms[10103]["withholdsLeap"] = True
rooms[10104]["showsAimLine"] = rooms[10105]["showsAimLine"] = True

if unknown := set(JOINED) - met:
    raise SystemExit(f"rooms.py: JOINED: nobody meets {unknown}, so nobody can take turns with it")
write("rooms", rooms)
