#!/usr/bin/env python3
"""Fails when a header declares what nobody uses and docs/KEPT.md doesn't list, or when that list is out of date.

It compares names, not meanings: what shares its name with something that is used elsewhere passes.
"""
import collections
import functools
import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parent.parent
KEPT = root / "docs/KEPT.md"
SOURCES = sorted((root / "src").rglob("*.cpp"))
NO_CODE = re.compile(r'"(?:\\.|[^"\\\n])*"|//[^\n]*|/\*.*?\*/|\bFIELDS_OF\w*\([^)]*\)', re.S)
MACRO = re.compile(r"^#(?:[^\n]*\\\n)*[^\n]*", re.M)
WORD = re.compile(r"[A-Za-z_]\w*")
FUNCTION = re.compile(r"(\w+)[\s*&>\]]+(?<!\w)(\w+)\(")
DEFINITION = re.compile(r"^\w[^\n(]*?(\w+)\(", re.M)
FIELD = re.compile(r"^ +(?!using|return|friend|goto)[\w:<>,*& ]*[\w>*&] [*&]?(\w+)(?: = [^;()]*|\{[^;()]*\})?;", re.M)
NO_TYPE = {"return", "else", "new", "throw", "case", "and", "or", "not", "co_return", "const", "sizeof", "in"}


@functools.cache
def words(*folders):
    """How often each name stands in the code of these folders."""
    counted = collections.Counter()
    for folder in folders:
        for path in (root / folder).rglob("*"):
            if path.suffix in (".h", ".cpp"): counted.update(WORD.findall(NO_CODE.sub(" ", path.read_text())))
    return counted


@functools.cache
def defined_in(source):
    return set(DEFINITION.findall(NO_CODE.sub(" ", source.read_text())))


@functools.cache
def defined_for(header):
    """The functions that the header's folder defines, and sources of other folders that are named after it."""
    return set().union(*(defined_in(source) for source in SOURCES
                         if source.parent == header.parent or source.stem.startswith(header.stem)))


def declared(header):
    """The functions and fields of a header, each with the number of places that declare or define it."""
    code = MACRO.sub("", NO_CODE.sub(" ", header.read_text()))
    functions = {name for before, name in FUNCTION.findall(code) if before not in NO_TYPE}
    for name in functions:
        yield name, 1 + (name in defined_for(header))
    for name in set(FIELD.findall(code)) - functions:
        yield name, 1


def unused():
    """Yields each name that src/ declares but never uses, with its folder and whether a test uses it."""
    used, tested = words("src", "bench"), words("tests")
    for header in sorted((root / "src").rglob("*.h")):
        folder = header.parent.relative_to(root / "src").as_posix()
        for name, places in declared(header):
            if used[name] <= places:
                yield folder, name, name in tested


def listed(pattern):
    """The names in docs/KEPT.md that match the pattern, each with its folder."""
    return {(folder, name)
            for folder, names in re.findall(r"^- \*\*(.+?)\*\*: (.+)$", KEPT.read_text(), re.M)
            for name in re.findall(f"`{pattern}`", names)} if KEPT.exists() else set()


kept = listed(r"(\w+)")
found = {(folder, name): is_tested for folder, name, is_tested in unused()}
faults = [f"src/{folder}: nobody uses {name}. Delete it, or say in docs/KEPT.md that it is kept"
          for (folder, name), is_tested in sorted(found.items()) if not is_tested and (folder, name) not in kept]
faults += [f"docs/KEPT.md: {name} of {folder} is gone or in use. Take it off the list"
           for folder, name in sorted(kept - found.keys())]
# A name with its class is shared with something in use, so it is only checked that it still exists.
faults += [f"docs/KEPT.md: {name} of {folder} is gone. Take it off the list"
           for folder, name in sorted(listed(r"\w+::(\w+)"))
           if not words(f"src/{folder}")[name]]
print("\n".join(faults), end="\n" if faults else "")
sys.exit(1 if faults else 0)
