#!/usr/bin/env python3
"""Fails when a file includes one from a higher floor of the house (docs/ARCHITECTURE.md).

Above the physics engine, where the game's managers call each other in circles, only headers are held to that.
How many sources there do it is counted, so that they become fewer and never more.
"""
import pathlib
import re
import sys

FLOORS = [
    ["engine"],
    ["foundation", "records", "physics/math"],
    ["physics"],
    ["level", "bridge", "view"],
    ["saves", "sim"],
    ["progress", "online"],
    ["game", "streaming"],
    ["ui", "dev"],
    ["app"],
]
HIGHEST_STRICT_FLOOR = 3
# The sources on the floors above that include a file from a floor higher than their own.
REACHING_UP = 158
FLOOR_OF = {folder: number for number, folders in enumerate(FLOORS, 1) for folder in folders}


def floor(path):
    """The floor of the longest listed folder that holds the path."""
    parts = path.split("/")[:-1]
    while parts:
        if "/".join(parts) in FLOOR_OF:
            return FLOOR_OF["/".join(parts)]
        parts.pop()
    return None


source = pathlib.Path(__file__).resolve().parent.parent / "src"
faults = 0
reaching_up = set()
for file in sorted([*source.rglob("*.h"), *source.rglob("*.cpp")]):
    name = file.relative_to(source).as_posix()
    if floor(name) is None:
        print(f"src/{name} stands on no floor")
        faults += 1
        continue
    is_free = file.suffix == ".cpp" and floor(name) > HIGHEST_STRICT_FLOOR
    for number, line in enumerate(file.read_text().splitlines(), 1):
        included = re.match(r'\s*#\s*include\s+"([^"]+)"', line)
        if not included or (floor(included[1]) or 0) <= floor(name):
            continue
        if is_free:
            reaching_up.add(name)
        else:
            print(f"src/{name}:{number} includes {included[1]}, which stands on a higher floor")
            faults += 1
if len(reaching_up) > REACHING_UP:
    print(f"{len(reaching_up)} sources include a file from a higher floor; there were {REACHING_UP}. Look for your new "
          "#include:\nwhat stands above can call down or set a listener instead. Where that would be worse, raise "
          "REACHING_UP\nin tools/check_floors.py and say why in the commit.")
    faults += 1
elif len(reaching_up) < REACHING_UP:
    print(f"Fewer sources than before include a file from a higher floor. Please set REACHING_UP in "
          f"tools/check_floors.py to {len(reaching_up)}, so that it stays so.")
sys.exit(1 if faults else 0)
