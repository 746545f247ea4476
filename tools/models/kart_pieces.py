"""The paints and the building blocks that all karts are made of: hulls, wings, pipes, lamps, seats and wheels."""

import math
from dataclasses import dataclass

from modelling import *
from palette import picture_uv, swatch_uv, tyre_uv

clear_scene()
BODY, TYRE = material("KartBody"), material("KartTyre")


def swatch(name, tint="#FFFFFF", shaded=True):
    return Paint(BODY, tint, swatch_uv(name), shaded)


MAIN, ACCENT, TRIM = swatch("main"), swatch("accent"), swatch("trim")
WHITE, GLASS = swatch("gloss"), swatch("gloss", "#8FE0FF")
DARK, SOOT, LEATHER = swatch("matte", "#3B3F5C"), swatch("matte", "#14152A"), swatch("matte", "#4A4468")
CHROME, STEEL, BRASS = swatch("chrome", "#E6EDF7"), swatch("chrome", "#8D97B3"), swatch("chrome", "#FFC24A")
RED_LAMP, AMBER_LAMP, HEAD_LAMP = (swatch("lamp", tint, False) for tint in ("#FF3B3B", "#FFB02E", "#FFF6C9"))


@dataclass
class Axle:
    """A pair of wheels: their middles lie at plus and minus `x`."""

    x: float
    z: float
    radius: float
    width: float


@dataclass
class Exhaust:
    """The mouth of a pipe, and how far it is turned up and outwards from pointing straight back."""

    at: tuple
    up: float = 0
    out: float = 0
    size: float = 1

    def place(self, shape):
        return shape.turn(x=self.up, y=-self.out).move(*self.at)

    def paired(self):
        x, y, z = self.at
        return [self, Exhaust((-x, y, z), self.up, -self.out, self.size)]


@dataclass
class Design:
    """A kart's body and the places where the game attaches things to it."""

    shapes: list
    front: Axle
    rear: Axle
    rim: str
    tread: str
    seat: tuple
    exhausts: list
    sprung: bool = False


HULL_SECTION = [(0.72, 0.0), (1.0, 0.22), (1.0, 0.52), (0.88, 0.8), (0.6, 0.96), (0.24, 1.0)]
BOXY_SECTION = [(0.88, 0.0), (1.0, 0.14), (1.0, 0.62), (0.9, 0.92), (0.44, 1.0), (0.14, 1.0)]


def hull(sections, paint, stripe=None, belt=None, beside_stripe=None, outline=HULL_SECTION):
    """A rounded body through (z, half width, bottom, top) sections, whose ends are rounded off as well."""
    around = outline + [(-x, y) for x, y in reversed(outline)]

    def ring(z, half, bottom, top, inset=0.0):
        inset = min(inset, 0.4 * half, 0.3 * (top - bottom))
        return [(x * (half - inset), bottom + inset + y * (top - bottom - 2 * inset), z) for x, y in around]

    (back, *back_size), (front, *front_size) = sections[0], sections[-1]
    rings = [ring(back - 0.055, *back_size, 0.06), *(ring(*section) for section in sections), ring(front + 0.055, *front_size, 0.06)]
    shape = loft(rings, paint)
    columns = {5: stripe, 4: beside_stripe, 6: beside_stripe, 1: belt, 9: belt}
    for number in range((len(rings) - 1) * len(around)):
        band = columns.get(number % len(around))
        if band:
            shape.paints[number], shape.uvs[number] = band, [band.uv] * 4
    return shape


def along_z(profile, paint, sides=10, caps=True):
    """A lathe whose axis points forward: the profile's points are (radius, z)."""
    return lathe(profile, paint, sides, caps).turn(x=90)


def plate(outline, thickness, paint, bevel=0.02):
    """An upright slab in the driving direction, from (z, y) points: a fin or the end of a wing."""
    return prism(outline, thickness, paint, bevel).turn(y=-90)


def wing(span, chord, paint, tips, tip_height=0.26):
    """A wing across the kart, around the origin, with a plate at each end."""
    profile = [(0.5, -0.02), (0.36, 0.1), (-0.1, 0.12), (-0.5, 0.24), (-0.5, 0.1), (-0.1, -0.08), (0.34, -0.11)]
    blade = loft([[(x, y * chord, z * chord) for z, y in profile] for x in (-span / 2, -0.14, 0.14, span / 2)], paint)
    outline = [(0.55, -0.4), (0.5, 0.2), (-0.62, 0.7), (-0.55, -0.4)]
    end = plate([(z * chord, y * tip_height) for z, y in outline], 0.06, tips, 0.018)
    return blade.paint(TRIM, lambda centre: abs(centre.x) < 0.1) + end.move(x=span / 2).paired()


def mudguard(radius, width, paint, lip):
    """An arch over a wheel at the origin, with a lip along its outer edge."""
    half = width / 2
    section = [(-half, 0), (half, -0.02), (half + 0.02, 0.03), (half - 0.06, 0.075), (-half, 0.085)]
    rings = [[rotation(x=angle) @ Vector((x, radius + y, 0)) for x, y in section] for angle in range(-66, 67, 22)]
    return loft(rings, paint).paint(lip, lambda centre: centre.x > half - 0.05)


def pipe(exhaust, length=0.4, paint=CHROME):
    """A flared tail pipe with a dark throat."""
    r = 0.105 * exhaust.size
    profile = [(0.55 * r, length), (0.7 * r, 0.4 * length), (r, 0.06), (r, 0.015), (0.8 * r, 0), (0.66 * r, 0.07), (0, 0.07)]
    shape = along_z(profile, paint, 12).paint(SOOT, lambda centre: math.hypot(centre.x, centre.y) < 0.76 * r and centre.z < 0.08)
    return exhaust.place(shape)


def lamp(radius, glow, housing=CHROME, depth=0.1):
    """A round lamp that shines backwards from the origin."""
    profile = [(0.55 * radius, depth), (radius, 0.3 * depth), (radius, 0), (0.78 * radius, -0.012), (0, -0.3 * radius)]
    return along_z(profile, housing, 8, caps=depth > 0.09).paint(glow, lambda centre: centre.z < -0.013)


def head_lamp(radius, housing=CHROME):
    return lamp(radius, HEAD_LAMP, housing, 1.3 * radius).turn(y=180)


def badge(radius):
    """The paint job's number on a disc that faces backwards."""
    face = Paint(BODY, uv=lambda point: picture_uv(point.x / radius, point.y / radius))
    disc = along_z([(radius, 0.04), (radius, 0), (0, -0.012)], TRIM, 12, caps=False)
    return disc.paint(face, lambda centre: centre.z < 0)


def bar(path, radius, paint, bend=0.14):
    return tube(rounded_path(path, bend), radius, paint)


def hoop(half, radius, paint, bend=0.14):
    """A bar from the points of its right half, mirrored to the left."""
    return bar(half + [(-x, y, z) for x, y, z in reversed(half)], radius, paint, bend)


def cockpit(seat, back=LEATHER, width=0.56):
    """A low seat, so that the driver shows from behind, and the column that leads to the wheel in the driver's hands."""
    rest = box((width, 0.42, 0.13), back, 0.05).warp(lambda p: (p.x * (1 - 0.35 * p.y), p.y, p.z))
    column = tube([(0, 0.27, 0.35), (0, 0.05, 0.66)], 0.03, DARK)
    return (rest.turn(x=-12).move(y=0.12, z=-0.27) + column).move(*seat)


def well(seat, half_width, height, rim=DARK):
    """The dark opening of a closed body, with a padded edge, that the driver sits in."""
    edge = lathe([(1.0, -0.08), (1.0, 0.02), (0.92, 0.055), (0.82, 0.02), (0, 0.0)], rim, 12, caps=False)
    edge = edge.paint(SOOT, lambda centre: math.hypot(centre.x, centre.z) < 0.7)
    return edge.scale(half_width, 1, 0.46).move(y=height, z=seat[2] + 0.1)


def windscreen(half_width, height):
    rings = [[(x * half_width * shrink, y, z - lean - 0.16 * x * x) for x, z in ((-1, 0), (-0.55, 0), (0, 0), (0.55, 0), (1, 0), (0.55, -0.04), (0, -0.04), (-0.55, -0.04))]
             for y, shrink, lean in ((-0.06, 1, -0.04), (height, 0.85, 0.12))]
    return loft(rings, GLASS)


def axles(*pairs):
    return join(tube([(-a.x, a.radius, a.z), (a.x, a.radius, a.z)], 0.045, STEEL, caps=False) for a in pairs)


def engine(paint=ACCENT):
    """A block with two finned cylinders in a V, around the origin."""
    fins = lathe([(0.1, 0), (0.135, 0.05), (0.1, 0.08), (0.135, 0.12), (0.1, 0.15), (0.135, 0.19), (0.11, 0.25), (0, 0.27)], STEEL, 8, False)
    head = fins.paint(paint, lambda centre: centre.y > 0.19)
    return box((0.46, 0.24, 0.34), DARK, 0.05) + head.turn(z=-32).move(x=0.1, y=0.05).paired()


def wheel(axle, rim, tread):
    """A wheel around the origin that looks the same from both sides, so that one mesh serves left and right."""
    r, half, sides = axle.radius, axle.width / 2, 16
    shoulder = 0.2 * r
    side = [(0, half - 0.02), (0.56 * r, half - 0.05), (0.66 * r, half), (0.9 * r, half - 0.012), (r, half - shoulder)]
    shape = lathe([(radius, -y) for radius, y in side] + side[::-1], None, sides)

    def on_tread(point):
        step = round(math.atan2(point.x, point.z) / math.tau * sides - 0.5)
        return tyre_uv(tread, point.y / half, 1 if step % 2 else -1)

    shape = shape.paint(Paint(TYRE, uv=lambda point: tyre_uv(rim, point.x / r, point.z / r)))
    return shape.paint(Paint(TYRE, uv=on_tread), lambda centre: math.hypot(centre.x, centre.z) > 0.88 * r).turn(z=90)


def spring():
    """A coil-over strut of length 1 along z, around the origin; the game stretches it."""
    coils = [(0.075 if i % 2 else 0.045, -0.36 + 0.09 * i) for i in range(9)]
    return along_z([(0.03, -0.5), *coils, (0.03, 0.5)], swatch("gloss", "#FFC928"), 6, caps=False)


def flame():
    """A jet of length 1 that burns backwards from the origin. Its vertex colour is how white it burns.

    The outer skins are inside out, so that from every side they lie behind the core like the layers of a drawn flame.
    """

    def skin(radius, length, heat):
        outline = [(0.4, -0.02), (0.8, 0.08), (1, 0.22), (0.9, 0.38), (0.58, 0.58), (0.26, 0.8), (0, 1)]
        return along_z([(radius * r, -length * z) for r, z in outline], Paint(material("Flame"), heat), 12)

    return skin(0.185, 1, "#000000").inside_out() + skin(0.14, 0.76, "#707070").inside_out() + skin(0.085, 0.5, "#FFFFFF")
