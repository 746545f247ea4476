#!/usr/bin/python3
"""Finds headers that include each other in a circle, and tests that use another folder's instead of tests/support."""
import pathlib
import re
import sys

INCLUDE = re.compile(r'^#include "([^"]+)"', re.MULTILINE)


def includes(file):
    return INCLUDE.findall(file.read_text())


def circles(root):
    graph = {str(file.relative_to(root)): includes(file) for file in root.rglob("*.h")}
    done = set()

    def visit(header, path):
        if header in path:
            yield " -> ".join(path[path.index(header):] + [header])
        elif header not in done:
            for other in graph.get(header, []):
                yield from visit(other, path + [header])
            done.add(header)
    for header in graph:
        yield from visit(header, [])


def strangers(tests):
    for file in sorted(tests.rglob("*.*")):
        if file.suffix not in (".cpp", ".h"):
            continue
        own = file.relative_to(tests).parts[0]
        for other in includes(file):
            if (tests / other).exists() and other.split("/")[0] not in (own, "support"):
                yield f"{file} includes {other}, which belongs in {tests}/support"


if __name__ == "__main__":
    faults = [f"a circle of headers: {circle}" for circle in circles(pathlib.Path("src"))]
    faults += strangers(pathlib.Path("tests"))
    print("\n".join(faults), end="\n" if faults else "", file=sys.stderr)
    sys.exit(bool(faults))
