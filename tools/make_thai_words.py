#!/usr/bin/python3
"""Writes the list of Thai words by which lines are broken: tools/make_thai_words.py FILE

Debian's, what players say (tools/thai_words.txt), and the names in the tables of the game, so that nobody's name is
parted. Long names aren't words: a line of a narrow box should still hold a part of them. A word with "-" before it in
the file of players is one that hardly anybody uses, while it reads others wrongly: "ตีบ|วก" for "ตี|บวก".
"""

import json
import pathlib
import re
import subprocess
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
LONGEST_NAME = 12
LETTERS = re.compile("[\u0e01-\u0e3a\u0e40-\u0e4e]+")


def names():
    def table(name):
        return json.loads((ROOT / "data" / name).read_text())

    yield from (row[0] for row in table("items.json").values())
    yield from (row["n"] for row in table("crows.json").values())
    yield from (row.get("n", "") for row in table("skills.json").values())
    yield from (row["name"] for row in table("maps.json")["maps"])


def main():
    listed = subprocess.run(["trietool", "-p", "/usr/share/libthai", "thbrk", "list"],
                            capture_output=True, text=True, check=True).stdout
    words = {line.split("\t")[0] for line in listed.splitlines()}
    own = (ROOT / "tools/thai_words.txt").read_text().split()
    words |= {word for word in own if word[0] != "-"}
    for name in names():
        words |= {part for part in LETTERS.findall(name) if 1 < len(part) <= LONGEST_NAME}
    words -= {word[1:] for word in own if word[0] == "-"}
    pathlib.Path(sys.argv[1]).write_text("".join(word + "\n" for word in sorted(words)))


main()
