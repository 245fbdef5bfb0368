#!/usr/bin/env python3
"""docs/protocol.md has a line for each message and command. This finds those that it lacks, and those that are gone."""
import collections
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
PAGE = "docs/protocol.md"
CLIENT, SERVER = "client", "server"

NOT_THE_GAME = {"engine", "harness", "launcher", "module", "showroom"}  # folders of src/
ROW = re.compile(r"^\| (client|server) \| `([\w/]+)", re.M)
FAMILY = re.compile(r"x4\d$")  # names that say nothing without their second word

# A name is the first text that is given to one of these:
#     game.dispatcher.on(_life, "money", ...);    on_club(world, "x43/dis", ...);    hero.say(club_news("log", ...));
CALL = r"\b(?:%s)\((?:[\w.]+, *)*\s*\"([\w/]*\w)\""
LISTENS = {CLIENT: CALL % r"on|on_\w+|watch|hear|heard|info|say_answers|tell",
           SERVER: CALL % "on|on_club|on_match|at_stage"}
SAYS = {CLIENT: CALL % "send_x43", SERVER: CALL % "club_news|feed_back"}
# for (const char* type : {"myputon", "vehicleFb"}) { events.on(life, type, ...
LOOP = re.compile(r"for \([^:;]*: \{([^}]*)\}\) \{\s*(?:[\w.]+\.)?(?:on|on_\w+|watch)\(")
# {"petFail", PET_STAYS}, in a file that goes through such a table: on(_life, service.type, ...
TABLE = re.compile(r"\bon\((?:_life, |\"\w+/\" \+ std::string\()\w+\.\w+")
TABLE_ROW = re.compile(r"(?:^ +|\{)\w*\{\"(\w+)\",(?: \"\w+\",)? [A-Z]\w+[,}]", re.M)
# {"c", "x45"}, {"op", "junk"}
WORD = r"(?:\}?,\s*(?:\{\"(?:op|k|kind)\", )?\"(\w+)\")?"
RECORD = {CLIENT: re.compile(r"\{\"c\", \"(\w+)\"" + WORD),
          SERVER: re.compile(r"(?:\{\"t\", |\bfamily_news\()\"(\w+)\"" + WORD)}
PACKET = re.compile(r"(?<!\"name\", )\"(NET_MSG_\w*[^\W_])\"")


def names_listened_to(side, code):
    yield from re.findall(LISTENS[side], code)
    for names in LOOP.findall(code):
        yield from re.findall(r"\"(\w+)\"", names)
    if TABLE.search(code):
        yield from TABLE_ROW.findall(code)


def names_sent(side, code):
    yield from re.findall(SAYS[side], code)
    for name, word in RECORD[side].findall(code):
        if word or not FAMILY.match(name):
            yield f"{name}/{word}" if word else name


def names_in_code():
    """The files that use each (who sends it, name)."""
    found = collections.defaultdict(set)
    for folder, side, other in ("src", CLIENT, SERVER), ("tools/gateway", SERVER, CLIENT):
        for file in sorted((ROOT / folder).rglob("*.*")):
            if file.suffix not in (".h", ".cpp") or file.relative_to(ROOT / folder).parts[0] in NOT_THE_GAME:
                continue
            code = re.sub(r"//.*", "", file.read_text())
            names = [(other, name) for name in names_listened_to(side, code)]
            names += [(side, name) for name in names_sent(side, code)]
            names += [(SERVER, name) for name in PACKET.findall(code)]
            for name in names:
                found[name].add(str(file.relative_to(ROOT)))
    return found


def short_names(name):
    """Code may leave out how a name begins: "log" of "x43/log", "READY_AC" of "NET_MSG_CTF_READY_AC"."""
    return {name} | {name[at.end():] for at in re.finditer("_" if name.startswith("NET_") else "/", name)}


def main():
    code = names_in_code()
    rows = ROW.findall((ROOT / PAGE).read_text())
    described = {(who, short) for who, name in rows for short in short_names(name)}
    described |= {(who, name.split("/")[0]) for who, name in rows}
    # Cards are answered under the name of their command, and that is said once for all of them.
    described |= {(SERVER, short) for who, name in rows if name.startswith("x4") for short in short_names(name)}

    problems = []
    for (who, name), files in sorted(code.items()):
        if (who, name) not in described:
            problems.append(f"{PAGE} lacks {name}, which the {who} sends, see {', '.join(sorted(files)[:3])}. "
                            f"Add below its subject: | {who} | `{name}` | fields | what it means |")
    for who, name in rows:
        if not any((who, short) in code for short in short_names(name)):
            problems.append(f"{PAGE} describes {name}, but no {who} sends it any more. Remove its line.")
    for (who, name), count in collections.Counter(rows).items():
        if count > 1 and not name.startswith("NET_"):
            problems.append(f"{PAGE} describes {name} of the {who} {count} times.")
    print("\n".join(problems) or f"{PAGE} has all {len(rows)} messages and commands.")
    return 1 if problems else 0


if __name__ == "__main__":
    sys.exit(main())
