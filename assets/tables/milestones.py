#!/usr/bin/env python3
"""Writes milestones.json: in every chapter the rooms 5, 10 and then every tenth."""
import json
import pathlib

folder = pathlib.Path(__file__).parent
levels = json.loads((folder / "levels.json").read_text())
points = [(int(level), stage) for level in levels for stage in (5, 10, 20, 30, 40, 50)]
rows = [f'  "{id}": {{ "level": {level}, "stage": {stage} }}' for id, (level, stage) in enumerate(points, 1)]
(folder / "milestones.json").write_text("{\n" + ",\n".join(rows) + "\n}\n")
