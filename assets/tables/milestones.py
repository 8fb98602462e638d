#!/usr/bin/env python3
"""Writes milestones.json: in every chapter the rooms 5, 10 and then every tenth. Run it after a change.

The hard chapters pay half as much again, the heroic ones double.
"""
import json
import pathlib

from progress import coins, gems, item
from table_file import write


def rewards(chapter, room, factor):
    money = 300 + 100 * (chapter - 1)
    return {
        5: [coins(int(money * factor))],
        10: [item("AnyMaterial", int(6 * factor))],
        20: [coins(int(money * factor))],
        30: [gems(int(20 * factor))],
        40: [item("Die", int(4 * factor)) if chapter % 2 else item("Ticket", int(2 * factor))],
        50: [gems(int(50 * factor))],
    }[room]


levels = json.loads((pathlib.Path(__file__).parent / "levels.json").read_text())
points = [(int(level), room) for level in levels for room in (5, 10, 20, 30, 40, 50)]
write("milestones", {
    id: {"level": chapter, "stage": room,
         **{f"rewardsMode{mode}": rewards(chapter, room, factor) for mode, factor in ((0, 1), (2, 1.5), (3, 2))}}
    for id, (chapter, room) in enumerate(points, 1)
})
