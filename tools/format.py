#!/usr/bin/env python3
"""Formats the code and indents the content files.

  tools/format.py [FILE...]            formats these files, or all
  tools/format.py --check [FILE...]    only lists the files that need it, and fails if there are any

Each clang-format breaks some lines in its own way, so only the version that the code was formatted with touches it.
"""
import pathlib
import re
import subprocess
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
FOLDERS = ["src", "tests", "bench", "tools", "content"]
CLANG_FORMAT = "14"
BATCH = 100
TEXT = re.compile(r'"(?:\\.|[^"\\])*"')


def indented(json):
    """Keeps the line breaks, and indents each line one step deeper than the line that opened its bracket."""
    lines, opened = [], []
    for line in map(str.strip, json.splitlines()):
        depth = opened[-1] + (line[:1] not in ("}", "]")) if opened else 0
        lines.append("  " * depth + line if line else "")
        for character in TEXT.sub("", line):
            if character in "{[":
                opened.append(depth)
            elif character in "}]" and opened:
                depth = opened.pop()
    return "\n".join(lines) + "\n"


def code_is_right(files, only_check):
    """Gives clang-format many files at a time, as starting it takes longer than formatting a file."""
    version = re.search(r"version (\d+)", subprocess.check_output(["clang-format", "--version"], text=True))[1]
    if version != CLANG_FORMAT:
        print(f"The code's format is left to clang-format {CLANG_FORMAT}; here is {version}.", file=sys.stderr)
        return True
    command = ["clang-format", *(["--dry-run", "-Werror"] if only_check else ["-i"])]
    runs = [subprocess.Popen(command + files[i:i + BATCH]) for i in range(0, len(files), BATCH)]
    return not any([run.wait() for run in runs])


def content_is_right(files, only_check):
    off = [file for file in files if indented(file.read_text()) != file.read_text()]
    for file in off:
        if only_check:
            print(f"{file} is not indented", file=sys.stderr)
        else:
            file.write_text(indented(file.read_text()))
    return not (off and only_check)


def main(words):
    if {"-h", "--help"} & set(words):
        return print(__doc__)
    only_check = "--check" in words
    files = [pathlib.Path(word) for word in words if word != "--check"]
    files = files or [file for folder in FOLDERS for file in sorted((ROOT / folder).rglob("*"))]
    code = code_is_right([file for file in files if file.suffix in (".h", ".cpp")], only_check)
    content = content_is_right([file for file in files if file.suffix == ".json"], only_check)
    return None if code and content else "tools/format.py mends these."


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
