#!/usr/bin/python3
"""Draws the icons in content/Ui/Icons: icons.py [SET ...] [--sheet FILE.png]

Each file in icon_sets/ is one subject's set, and has any of these tables of a name and its SVG on 64 x 64 units:

  PLAIN     white signs that take the colour of their image. Lines are 6 to 11 wide, ends and corners round.
  RIMMED    things in the theme's colours, lit from above: a lighter top, a darker foot, one white glint. They get
            their dark rim here, so keep them 5 units from the edge.
  COLOURED  the same, for those that draw their own rim.

The sheet shows all icons side by side on a panel's colour, to see whether a new one is of the same hand.
"""

import argparse
import importlib
import pathlib

from PIL import Image

from drawing import CONTENT, IRIS, PIXELS_A_UNIT, element, save

SIDE = 64
RIM_OF_TABLE = {"PLAIN": 0, "RIMMED": 3.5, "COLOURED": 0}
# Sets whose icons also fill a screen, and how many times as large they are drawn.
MAGNIFIED = {"leagues": 3}
SETS = sorted(file.stem for file in (pathlib.Path(__file__).parent / "icon_sets").glob("*.py"))


def icons_of(set_name):
    module = importlib.import_module(f"icon_sets.{set_name}")
    return [(name, body, rim) for table, rim in RIM_OF_TABLE.items() for name, body in getattr(module, table, {}).items()]


def refuse_twins():
    names = [name for set_name in SETS for name, _, _ in icons_of(set_name)]
    if twins := sorted({name for name in names if names.count(name) > 1}):
        raise SystemExit(f"drawn twice: {', '.join(twins)}")


def write_sheet(path, columns=12):
    files = sorted((CONTENT / "Ui/Icons").glob("*.png"))
    pitch = SIDE * PIXELS_A_UNIT + 16
    sheet = Image.new("RGBA", (columns * pitch, -(-len(files) // columns) * pitch), IRIS)
    for i, file in enumerate(files):
        icon = Image.open(file).convert("RGBA").resize((SIDE * PIXELS_A_UNIT,) * 2)
        sheet.alpha_composite(icon, (i % columns * pitch + 8, i // columns * pitch + 8))
    sheet.save(path)


if __name__ == "__main__":
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("sets", nargs="*", default=SETS)
    parser.add_argument("--sheet")
    arguments = parser.parse_args()
    refuse_twins()
    for set_name in arguments.sets:
        times = MAGNIFIED.get(set_name, 1)
        for name, body, rim in icons_of(set_name):
            save(f"Ui/Icons/{name}", SIDE * times, SIDE * times, element("g", body, transform=f"scale({times})"), rim=rim * times)
    if arguments.sheet:
        write_sheet(arguments.sheet)
