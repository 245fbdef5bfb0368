#!/usr/bin/env python3
"""Two classes of one name in one namespace link without a word and break at run time. This finds them first."""
import collections
import pathlib
import re
import sys

DECLARATION = re.compile(r"^(?:template <.*> *)?(?:class|struct|enum class|enum) (\w+)(?: final)?(?: *:[^:].*)?(?: *\{.*)?;?$")


def main():
    root = pathlib.Path(__file__).resolve().parent.parent / "src"
    places = collections.defaultdict(list)
    for header in sorted(root.rglob("*.h")):
        space = ""
        for line in header.read_text().splitlines():
            if line.startswith("namespace "):
                space = line.split()[1]
            found = DECLARATION.match(line)
            if found and ("{" in line or not line.endswith(";")):
                places[space, found[1]].append(str(header.relative_to(root)))
    twice = {name: headers for name, headers in places.items() if len(set(headers)) > 1}
    for (space, name), headers in twice.items():
        print(f"{space}::{name} is defined in {' and in '.join(headers)}")
    return 1 if twice else 0


if __name__ == "__main__":
    sys.exit(main())
