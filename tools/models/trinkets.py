"""The paints and small shapes that chests, rewards and kart parts are put together from. Flat ones face -z."""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parents[1]))
from modelling import *
from theme import *
from weapon_designs import BOLT, FLAME, all_round

STEEL, IRON, RED, ORANGE, WOOD = "#C5CDE8", "#4A5080", "#F23A30", "#FF8A1E", "#B8692E"


def enamel(colour):
    return Paint(material("Chest"), colour)


def on_circle(radius, degrees):
    """Clockwise from the top."""
    return radius * math.sin(math.radians(degrees)), radius * math.cos(math.radians(degrees))


def arc(radius, start, end, steps=14):
    return [(*on_circle(radius, start + (end - start) * i / steps), 0) for i in range(steps + 1)]


def block(size, colour, bevel=0.05):
    return box(size, enamel(colour), bevel=min(bevel, min(size) / 3))


def plaque(outline, depth, colour, bevel=0.02):
    return prism(outline, depth, enamel(colour), bevel)


def drum(radius, height, colour, sides=20):
    return cylinder(radius, height, enamel(colour), sides, bevel=min(0.05, height / 4, radius / 4))


def disc(radius, depth, colour, sides=24):
    return drum(radius, depth, colour, sides).turn(x=90)


def hoop(radius, thickness, colour, sides=24):
    return torus(radius, thickness, enamel(colour), sides, round_sides=8).turn(x=90)


def bead(radius, colour, sides=16):
    return ball(radius, enamel(colour), sides, sides // 2)


def pipe(path, radius, colour):
    return tube(path, radius, enamel(colour), sides=10)


def spun(profile, colour, sides=20):
    return lathe(profile, enamel(colour), sides)


def star(radius, colour, points=5, inner=0.5):
    """Raised to its middle, so that each ray has a light side and a dark one."""
    outline = [(*on_circle(radius * (inner if i % 2 else 1), 180 * i / points), 0) for i in range(2 * points)]
    return loft([[(0, 0, -0.3 * radius)], outline, [(0, 0, 0.3 * radius)]], enamel(colour))


def sparkle(radius, colour=WHITE):
    return star(radius, colour, points=4, inner=0.3)


def bolt(size, colour):
    return plaque(BOLT, 0.16, colour).scale(size)


def flame(size, outer=ORANGE, inner=YELLOW_LIGHT):
    return (plaque(FLAME, 0.16, outer) + plaque(FLAME, 0.16, inner).scale(0.55).move(0, -0.16, -0.08)).scale(size)


def chevron(size, colour):
    """It points to the right."""
    return plaque([(-0.45, 0.5), (-0.05, 0.5), (0.4, 0), (-0.05, -0.5), (-0.45, -0.5), (0, 0)], 0.2, colour).scale(size)


def gear(radius, colour, teeth=8, depth=0.28):
    tooth = block((0.36 * radius, 0.4 * radius, depth * 0.9), colour, 0.04).move(y=0.84 * radius)
    hub = disc(0.42 * radius, depth * 1.3, STEEL) + disc(0.22 * radius, depth * 1.4, INDIGO)
    return disc(0.78 * radius, depth, colour) + all_round(tooth, teeth, "z") + hub


def jewel(radius, light, deep):
    """Cut like a brilliant, with its table up."""
    stone = lathe([(0, -radius), (radius, 0.1 * radius), (0.6 * radius, 0.55 * radius)], enamel(light), sides=6)
    return stone.paint(enamel(deep), where=lambda centre: (centre.y < 0.1 * radius) != (abs(centre.x) > 0.2 * radius))


def coin(radius):
    letter = plaque([(-0.42, 0.4), (-0.17, 0.4), (0, -0.1), (0.17, 0.4), (0.42, 0.4), (0.12, -0.44), (-0.12, -0.44)], 0.3, YELLOW_DARK)
    return (disc(0.9, 0.2, YELLOW) + hoop(0.88, 0.14, YELLOW_DEEP) + letter).scale(radius)


def chequers(columns, rows, side, depth=0.04):
    """Around the origin."""
    return join(box((side, side, depth), enamel(WHITE if (x + y) % 2 else INDIGO)).move((x - (columns - 1) / 2) * side, (y - (rows - 1) / 2) * side)
                for x in range(columns) for y in range(rows))


def flag(cloth):
    """`cloth` is about 1 by 0.75. It waves from a pole that stands on the origin."""
    waving = cloth.move(0.54, 1.3).warp(lambda point: point + Vector((0, 0.07 * math.sin(point.x * 6), 0.12 * math.sin(point.x * 6))))
    return waving + drum(0.055, 1.75, STEEL, 10).move(y=0.87) + bead(0.11, YELLOW).move(y=1.8)


def wing(colour):
    """A right one, with its root at the origin."""
    feathers = ((18, 1.0), (-4, 0.82), (-28, 0.62))
    return join(bead(0.5, colour, 12).scale(length, 0.26, 0.14).move(x=0.45 * length).turn(z=angle + 18) for angle, length in feathers)
