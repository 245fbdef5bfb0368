#!/usr/bin/env python3
"""Includes point down. This finds those that don't, and circles between the subjects of src/play.

What is below what stands in cmake/subsystems.cmake for the folders of src, and in cmake/rooms.cmake for the engine.
"""
import collections
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent


def order_of_folders():
    text = (ROOT / "cmake/subsystems.cmake").read_text()
    return re.search(r"set\(FROM_THE_GROUND_UP\s+([^)]*)\)", text)[1].split()


def rooms_below():
    below = {}
    for line in (ROOT / "cmake/rooms.cmake").read_text().splitlines():
        found = re.match(r"room\((\w+)(?: +ROOMS ([a-z ]+))?", line)
        if found:
            direct = (found[2] or "").split()
            below[found[1]] = {found[1], *direct}.union(*(below[room] for room in direct))
    return below


def includes():
    for path in sorted((ROOT / "src").rglob("*")):
        if path.suffix in (".h", ".cpp"):
            for line in path.read_text().splitlines():
                found = re.match(r'#include "([\w/]+\.h)"', line)
                if found and (ROOT / "src" / found[1]).is_file():
                    yield path.relative_to(ROOT / "src"), pathlib.Path(found[1])


def circles(arrows):
    """What is left when those go who include nobody that is left, one after the other."""
    left = dict(arrows)
    while free := [subject for subject, others in left.items() if not others & left.keys() - {subject}]:
        for subject in free:
            del left[subject]
    return left


def main():
    order, rooms = order_of_folders(), rooms_below()
    wrong = []
    subjects = collections.defaultdict(set)
    for path, other in includes():
        above, below = path.parts[0], other.parts[0]
        if above not in order:
            sys.exit(f"cmake/subsystems.cmake doesn't say where src/{above} stands.")
        if order.index(above) < order.index(below):
            wrong.append(f"{path} includes {other}, which stands above it")
        elif above == below == "engine" and other.parts[1] not in rooms[path.parts[1]]:
            wrong.append(f"{path} includes {other}, but engine/{path.parts[1]} isn't built on engine/{other.parts[1]}")
        elif above == below == "play":
            subjects[path.parts[1]].add(other.parts[1])
    if left := circles(subjects):
        wrong.append("Each of these subjects of src/play includes another of them: " + ", ".join(sorted(left)))
    print("\n".join(wrong) or "All includes point down.")
    return 1 if wrong else 0


if __name__ == "__main__":
    sys.exit(main())
