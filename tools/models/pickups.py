"""What lies on the road besides coins: the item box, the clock of challenges, and the tokens of special events."""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from modelling import *


def paint(tint):
    return Paint(material("PickUp"), tint)


def all_round(shape, count, axis="y"):
    return join(shape.turn(**{axis: 360 * step / count}) for step in range(count))


def question_mark(colour):
    """It faces -z."""
    angles = [math.radians(165 - 45 * step) for step in range(6)]
    hook = [(0.2 * math.cos(angle), 0.2 + 0.19 * math.sin(angle), 0) for angle in angles] + [(0, -0.04, 0), (0, -0.14, 0)]
    return (tube(hook, 0.095, colour, sides=4) + cylinder(0.1, 0.16, colour, sides=6).turn(x=90).move(y=-0.36)).scale(1, 1, 0.6)


def item_box():
    """A parcel with a lid and a bow."""
    paper, lid, ribbon = paint("#E23BD0"), paint("#8A3DF0"), paint("#FFC928")
    loop = torus(0.2, 0.085, ribbon, sides=7, round_sides=4).scale(1.25, 1.6, 0.8).turn(x=90).turn(z=25).move(0.27, 0.86)
    return [
        box((1.3, 1.2, 1.3), paper, bevel=0.12).move(y=-0.1),
        box((1.46, 0.3, 1.46), lid, bevel=0.09).move(y=0.53),
        box((0.3, 0.34, 1.5), ribbon).move(y=0.53) + box((1.5, 0.33, 0.3), ribbon).move(y=0.53),
        loop.paired(),
        all_round(question_mark(paint("#FFFFFF")).scale(0.92).move(y=-0.15, z=-0.66), 4),
    ]


def clock():
    case, face, hand, brass = paint("#19C8C0"), paint("#FFFFFF"), paint("#1B1F4B"), paint("#FFC928")
    dial = lathe([(0.66, -0.17), (0.74, -0.22), (0.86, -0.1), (0.86, 0.1), (0.74, 0.22), (0.66, 0.17)], case, sides=16)
    hands = box((0.11, 0.56, 0.42), hand).move(y=0.22) + box((0.11, 0.42, 0.42), paint("#FF5A4E")).move(y=0.17).turn(z=-115)
    return [
        dial.turn(x=90).paint(face, where=lambda centre: centre.xy.length < 0.1),
        hands,
        all_round(box((0.07, 0.1, 0.37), hand).move(y=0.57), 4, "z"),
        cylinder(0.1, 0.2, brass, sides=6).move(y=0.92) + cylinder(0.22, 0.16, brass, sides=8, bevel=0.04).move(y=1.08),
        cylinder(0.11, 0.22, brass, sides=6).move(y=0.92).turn(z=42).paired(),
    ]


def sun():
    ray = lathe([(0.19, 0.5), (0, 0.95)], paint("#FF8A1E"), sides=4).scale(1, 1, 0.6)
    return [ball(0.56, paint("#FFD83A")).turn(x=90).scale(1, 1, 0.55), all_round(ray, 10, "z")]


def snowflake():
    ice, snow = paint("#7FD8FF"), paint("#FFFFFF")
    twigs = box((0.11, 0.34, 0.12), snow).move(y=0.15).turn(z=50).move(y=0.52).paired()
    return [cylinder(0.27, 0.24, snow, sides=6).turn(x=90), all_round(box((0.15, 0.92, 0.16), ice).move(y=0.46) + twigs, 6, "z")]


if __name__ == "__main__":
    clear_scene()
    export("Models/PickUps/ItemBox.glb", [make_object("ItemBox", item_box())])
    export("Models/PickUps/Clock.glb", [make_object("Clock", clock())])
    export("Models/PickUps/Tokens.glb", [make_object("Summer", sun()), make_object("Winter", snowflake())])
