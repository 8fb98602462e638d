"""What the scripts beside it write their tables with. A row has a line, so changes are easy to compare."""
import json
import pathlib


def write(name, rows):
    lines = [f"  {json.dumps(str(key))}: {json.dumps(row)}" for key, row in rows.items()]
    pathlib.Path(__file__).with_name(name + ".json").write_text("{\n" + ",\n".join(lines) + "\n}\n")
