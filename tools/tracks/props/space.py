"""A base on a moon: domes, rockets, dishes, gates of light, and the planet in its sky."""

import numpy as np

from model import COLOUR, NORMAL, UP, Model, around, smoothstep
from palette import *
from props.trackside import board

HULL, MAGENTA = rgb("#F2F4FF"), rgb("#FF5AD8")


def dome(radius, colour):
    angles = np.linspace(0, np.pi / 2, 5)
    model = Model().lathe(
        [(radius + 1, -3), (radius + 1, 1.6), (radius, 2), (radius, 3.6), (radius + 0.5, 3.6), (radius, 4.4)],
        None,
        sides=14,
        bands=(HULL, STEEL, NAVY, colour, colour),
    )
    model.lathe([(radius + 0.1, 2.3), (radius + 0.1, 3.3)], None, sides=28, stripes=(NEON, NAVY), glow=1)
    model.lathe(
        np.stack([radius * np.cos(angles), 4.4 + radius * 0.75 * np.sin(angles)], axis=1),
        None,
        sides=14,
        stripes=(HULL, mix(HULL, colour, 0.3)),
    )
    top = UP * (4.4 + radius * 0.75)
    return model.beam(top, top + UP * 4, 0.15, STEEL).ball(top + UP * 4, 0.5, CORAL, sides=5, rings=3, glow=1)


def habitat(random):
    """A tube on legs, its long side to the front."""
    colour = BRIGHTS[random.integers(6)]
    profile = [(0, -8), (2.4, -7.4), (3.4, -6), (3.4, -4.8), (3.4, 4.8), (3.4, 6), (2.4, 7.4), (0, 8)]
    tube = Model().lathe(profile, None, bands=(STEEL, HULL, colour, HULL, colour, HULL, STEEL))
    model = Model().add(tube, (0, 4.6, 3.6), roll=90)
    for x in (-3, 0, 3):
        model.ball((x, 4.8, 0.35), (1, 1, 0.3), mix(YELLOW, WHITE, 0.4), sides=8, rings=4, glow=1)
    return model.box((-5, -2, 3.6), (1.4, 4, 5), NAVY).box((5, -2, 3.6), (1.4, 4, 5), NAVY)


def rocket(colour):
    profile = [(2.5, 3), (3.8, 7), (5, 14), (5.3, 20), (5.2, 24), (4.6, 31), (3, 39), (0, 46)]
    model = Model().lathe(profile, None, sides=12, bands=(STEEL, HULL, HULL, colour, HULL, HULL, colour))
    fin = Model().slab([(3.6, 7), (4.6, 17), (10, 7), (10.5, 0)], -0.4, 0.4, colour)
    for yaw in range(45, 360, 90):
        model.add(fin, yaw=yaw).add(Model().ball((0, 28, -4.6), (1.5, 1.5, 0.6), NEON, glow=1), yaw=yaw - 45)
    return model.lathe([(14, -3), (13, 0.3), (11.5, 0.3), (0, 0.3)], None, sides=12, bands=(STEEL, YELLOW, NAVY))


def dish():
    """Turns on a `mast`."""
    bowl = Model().lathe(
        [(0, 0), (4, 0.8), (8, 3.4), (7.6, 3.6), (4, 1.4), (0, 0.7)],
        None,
        sides=12,
        bands=(STEEL, HULL, CORAL, HULL, HULL),
    )
    return Model().add(bowl.beam((0, 0, 0), (0, 7, 0), 0.2, STEEL).ball((0, 7, 0), 0.7, CORAL, glow=1), pitch=-50)


def mast():
    return Model().lathe([(4, -2), (3.4, 2), (1.4, 3), (1, 11)], None, sides=8, bands=(NAVY, YELLOW, HULL))


def solar_panel():
    panel = Model().box((0, 0, 0), (8.4, 0.2, 5.4), HULL, floor=True)
    for column in range(3):
        panel.box((column * 2.7 - 2.7, 0.1, 0), (2.5, 0.2, 5), mix(SKY, NAVY, 0.45 + 0.15 * (column % 2)))
    return Model().beam((0, -1, 0), (0, 3, 0), 0.25, STEEL).add(panel, (0, 3.2, 0), pitch=-38)


def beacon(colour):
    model = (
        Model()
        .lathe([(0.4, -1), (0.2, 4)], HULL, sides=4)
        .lathe([(0.35, 4), (0.35, 6.4), (0, 6.7)], colour, sides=4, glow=1)
    )
    return model.lamp((0, 4, -2), colour * 0.3, 12)


def hoop(radius, colour):
    """A ring of light round the origin."""
    model = Model().ring((0, 0, 0), radius + 1.1, 0.9, None, sides=24, rounds=4, stripes=(HULL, HULL, NAVY))
    return model.ring((0, 0, -0.3), radius, 0.5, colour, sides=24, rounds=4, glow=1)


def light_frame(half, colour):
    """A rib of light under a tunnel's roof."""
    turns = np.linspace(0, np.pi, 9)
    points = np.stack(
        [
            np.sign(np.cos(turns)) * np.abs(np.cos(turns)) ** 0.6 * (half + 0.3),
            np.sin(turns).clip(0) ** 0.6 * 11 - 1,
            0 * turns,
        ],
        axis=1,
    )
    model = Model()
    for start, end in zip(points, points[1:]):
        model.beam(start, end, 0.35, colour)
    return model.glowing().lamp((0, 6, 0), colour * 0.6, 16)


def coils():
    """The three posts between which the lightning of a pair of switching pads strikes."""
    model = Model()
    for x in (-12.6, 12.6):
        model.lathe([(1.1, -1), (0.5, 4)], NAVY, (x, 0, 0), 6).ball((x, 5, 0), 1.2, NEON, glow=1).beam(
            (x, 5, 0), (x, 10, 0), 0.3, HULL
        )
        for height in (1.4, 2.3, 3.2):
            model.lathe([(0.6, height - 0.2), (1.4, height), (0.6, height + 0.2)], ORANGE, (x, 0, 0), 8)
    return model.box((0, 8.4, 0), (25, 0.8, 0.8), HULL, floor=True).add(
        board("HIGH VOLTAGE", (0, 10, -0.6), (11, 2.75))
    )


def turntable(radius, speed):
    """Its arrows point the way that it turns."""
    model = Model().lathe([(radius, 0), (radius - 0.7, 0)], None, sides=32, stripes=(YELLOW, INDIGO))
    model.lathe(
        [(radius - 0.7, 0), (2.5, 0)],
        None,
        sides=32,
        stripes=(VIOLET, VIOLET, mix(VIOLET, NAVY, 0.35), mix(VIOLET, NAVY, 0.35)),
    )
    model.lathe([(2.5, 0), (0, 0)], NEON, sides=32)
    way = np.sign(speed)
    arrow = Model().face(
        [(-1.3 * way, 0.02, radius * 0.7 - 2), (-1.3 * way, 0.02, radius * 0.7 + 2), (1.8 * way, 0.02, radius * 0.7)],
        WHITE,
        both_sides=True,
    )
    for yaw, _ in around(8, 1):
        model.add(arrow, yaw=yaw)
    return model.glowing()


def saucer():
    model = (
        Model()
        .lathe([(0, -2), (4, -1.6), (10, 0), (4.5, 1.5)], None, sides=14, bands=(LIME, STEEL, HULL))
        .ball((0, 1.4, 0), (4.3, 3.6, 4.3), NEON, glow=0.7)
    )
    for _, at in around(8, 8):
        model.ball(at - UP * 0.6, 0.7, YELLOW, sides=5, rings=3, glow=1)
    return model


def toadstool(random):
    colour, height = (MAGENTA, TEAL, LIME, ORANGE)[random.integers(4)], random.uniform(3, 7)
    model = Model().lathe([(0.8, -1), (0.4, height)], HULL, sides=5)
    return model.lathe(
        [(0, height), (3, height - 0.4), (2.3, height + 1.1), (0, height + 1.9)],
        None,
        sides=8,
        bands=(mix(colour, WHITE, 0.7), colour, colour),
        glow=0.6,
    )


def alien_egg():
    return Model().ball((0, 1, 0), (0.8, 1.05, 0.8), rings=7, bands=(LIME, LIME, MAGENTA))


def pad_plate():
    """The face of a boost pad that is switched."""
    uv = [(0, 2), (0, 0), (1, 0), (1, 2)]
    return Model().face(
        [(-2.5, 0.1, -4), (-2.5, 0.1, 4), (2.5, 0.1, 4), (2.5, 0.1, -4)], 1, material="Track/Boost", uv=uv, glow=1
    )


def planet(radius, bands, rings=()):
    """Shaded by hand, lit from the upper left."""
    model = Model().ball((0, 0, 0), radius, sides=32, rings=18, bands=bands)
    for mesh in model.meshes().values():
        lit = smoothstep(-0.45, 0.5, mesh.vertices[:, NORMAL] @ (-0.8, 0.35, -0.45))[:, None]
        mesh.vertices[:, COLOUR] *= mix(np.array([0.22, 0.17, 0.42]), 1, lit)
    for index, colour in enumerate(rings):
        inner, outer = radius * (1.35 + 0.2 * index), radius * (1.52 + 0.2 * index)
        model.lathe([(inner, 0), (outer, 0)], colour, sides=48).lathe([(outer, 0), (inner, 0)], colour, sides=48)
    return model
