#!/usr/bin/env python3
"""Checks that code includes only files of its own floor or of lower ones (see docs/ARCHITECTURE.md).

Up to the physics engine that holds for every file, above it only for headers: there the game's managers call each other
upwards from their sources. These includes are counted, so that they become fewer and never more.
"""
import pathlib
import re
import sys

# From the lowest to the highest. A subfolder that is listed can stand on another floor than the folder around it.
FLOORS = [
    ["engine"],
    ["foundation", "records", "physics/math"],
    ["physics"],
    ["bridge", "input", "level", "view",
     "sim/checkpoints", "sim/events", "sim/hydraulics", "sim/vehicles", "sim/water"],
    ["saves"],
    ["progress", "online"],
    ["game", "sim", "streaming"],
    ["ui", "dev"],
    ["app"],
]
HIGHEST_STRICT_FLOOR = 3
# How many #includes in source files above that floor lead to a higher one.
UPWARD_INCLUDES = 347
FLOOR_OF = {folder: number for number, folders in enumerate(FLOORS, 1) for folder in folders}


def floor(path):
    """The floor of the nearest listed folder around a file."""
    folders = (folder.as_posix() for folder in pathlib.PurePosixPath(path).parents)
    return next((FLOOR_OF[folder] for folder in folders if folder in FLOOR_OF), None)


source = pathlib.Path(__file__).resolve().parent.parent / "src"
faults = 0
upward = 0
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
            upward += 1
        else:
            print(f"src/{name}:{number} includes {included[1]}, which stands on a higher floor")
            faults += 1
if upward > UPWARD_INCLUDES:
    print(f"{upward} includes lead to a higher floor; there were {UPWARD_INCLUDES}. Look for your new #include: "
          "if the code\nonly needs a fact, move the fact to its own floor, or let the higher code call down. Where that "
          "would be\nworse, raise UPWARD_INCLUDES in tools/check_floors.py and say why in the commit.")
    faults += 1
elif upward < UPWARD_INCLUDES:
    print(f"Fewer includes than before lead to a higher floor. Please set UPWARD_INCLUDES in tools/check_floors.py to "
          f"{upward}, so that it stays so.")
sys.exit(1 if faults else 0)
