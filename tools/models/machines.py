"""Makes the two machines that stand beside the season pass's challenges. One mints the tokens, the other packs the chests.

blender -b -t 2 --python-exit-code 1 --python tools/models/machines.py
"""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from chest_designs import *


def foot(colour):
    return block((1.9, 0.2, 1.5), INDIGO, 0.06).move(y=0.1) + block((1.7, 0.12, 1.3), colour, 0.04).move(y=0.26)


def feet_and_bolts(height):
    return join(bead(0.07, YELLOW_LIGHT, 10).move(x, height, -0.66) for x in (-0.7, 0.7))


def token():
    return disc(0.3, 0.1, CORAL) + disc(0.22, 0.14, WHITE) + star(0.2, YELLOW_DEEP).move(z=-0.08)


def mint():
    """Metal goes in above, and a token lies in the tray."""
    boiler = drum(0.62, 1.3, VIOLET, 24).move(y=0.98) + join(hoop(0.63, 0.05, YELLOW).turn(x=90).move(y=y) for y in (0.5, 1.45))
    funnel = spun([(0.2, 1.6), (0.24, 1.78), (0.62, 2.16), (0.66, 2.2), (0.52, 2.2), (0.16, 1.8)], SKY)
    gauge = disc(0.24, 0.1, WHITE).move(0, 1.15, -0.62) + disc(0.3, 0.06, INDIGO).move(0, 1.15, -0.6) + block((0.05, 0.2, 0.05), CORAL).turn(z=-35).move(0.05, 1.2, -0.7)
    tray = block((0.8, 0.1, 0.5), IRON, 0.03).move(0, 0.42, -0.78) + token().turn(x=55).move(0, 0.62, -0.82)
    steam = pipe([(0.45, 1.3, 0.2), (0.82, 1.35, 0.2), (0.84, 1.95, 0.2)], 0.08, STEEL)
    return foot(VIOLET) + feet_and_bolts(0.34) + boiler + funnel + gauge + tray + steam


def packer():
    """A chest comes out of it on a belt."""
    house = block((1.5, 1.5, 1.0), TEAL, 0.1).move(0, 1.07, 0.1) + block((1.66, 0.16, 1.14), WHITE, 0.05).move(0, 1.86, 0.1)
    door = block((1.02, 0.92, 0.06), INDIGO, 0.03).move(0, 0.86, -0.4) + join(block((0.13, 0.1, 0.05), (YELLOW, INDIGO)[i % 2], 0.01).move(-0.46 + 0.13 * i, 1.38, -0.42) for i in range(8))
    belt = block((0.96, 0.14, 0.9), IRON, 0.05).move(0, 0.42, -0.62)
    style = next(iter(styles().values()))
    chest = (body(style) + lid(style)).scale(0.42).move(0, 0.5, -0.72)
    lamp = drum(0.12, 0.12, INDIGO).move(0.45, 1.98, 0.1) + bead(0.16, CORAL).move(0.45, 2.1, 0.1)
    return foot(TEAL) + house + door + belt + chest + lamp


clear_scene()
wheel = gear(0.34, YELLOW)
models = [make_object("Mint", [mint()]), make_object("Packer", [packer()]), make_object("Wheel", [wheel])]
for model in models[:2]:
    bake_shade([model], reach=0.4, strength=0.5, rays=24)
export("Models/Machines.glb", models, compact=True)
