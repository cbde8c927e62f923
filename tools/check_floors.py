#!/usr/bin/env python3
"""Fails when a file includes one from a higher floor of the house (docs/ARCHITECTURE.md).

Above the physics engine, where the game's managers call each other in circles, only headers are held to that.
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
FLOOR_OF = {folder: number for number, folders in enumerate(FLOORS, 1) for folder in folders}


def floor(path):
    """The floor of the longest listed folder that holds the path."""
    parts = path.split("/")[:-1]
    while parts:
        if "/".join(parts) in FLOOR_OF:
            return FLOOR_OF["/".join(parts)]
        parts.pop()
    return None


source = pathlib.Path(__file__).parent.parent / "src"
faults = 0
for file in sorted([*source.rglob("*.h"), *source.rglob("*.cpp")]):
    name = file.relative_to(source).as_posix()
    if floor(name) is None:
        print(f"src/{name} stands on no floor")
        faults += 1
        continue
    if file.suffix == ".cpp" and floor(name) > HIGHEST_STRICT_FLOOR:
        continue
    for number, line in enumerate(file.read_text().splitlines(), 1):
        included = re.match(r'\s*#\s*include\s+"([^"]+)"', line)
        if included and (floor(included[1]) or 0) > floor(name):
            print(f"src/{name}:{number} includes {included[1]}, which stands on a higher floor")
            faults += 1
sys.exit(1 if faults else 0)
