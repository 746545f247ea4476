"""A mountain in winter: firs, chalets, snowmen, a ski lift."""

import numpy as np

from model import UP, Model, around
from palette import *
from props.buildings import pitched_roof
from props.nature import crag

LOGS, WINDOW_LIGHT, GRANITE = rgb("#B5703E"), rgb("#FFE08A"), rgb("#6470B0")


def fir(tiers=3, sides=7):
    model = Model().lathe([(0.45, -1.5), (0.35, 2)], BARK, sides=3)
    for tier in range(tiers):
        radius, foot, tall = 3.2 - 2.3 * tier / tiers, 1.5 + 7.5 * tier / tiers, 2 + 7.5 / tiers
        profile = [(radius, foot), (radius * 0.68, foot + tall * 0.3), (0, foot + tall)]
        model.lathe(profile, None, sides=sides, bands=(mix(PINE, TEAL, 0.2), SNOW))
    return model


def festive_fir():
    model = fir(4, 8).ball((0, 11.4, 0), 0.7, YELLOW, sides=4, rings=2, glow=1).lamp((0, 6, -5), LANTERN * 0.5, 16)
    for index, share in enumerate(np.linspace(0, 0.9, 26)):
        position = np.array([np.cos(index * 2.4), 0, np.sin(index * 2.4)]) * 3.1 * (1 - share * 0.85) + UP * (
            2 + 8.5 * share
        )
        model.ball(position, 0.3, BRIGHTS[index % 6], sides=4, rings=2, glow=1)
    return model


def _window(x, y):
    pane = Model().face([(-0.9, -1, -0.2), (-0.9, 1, -0.2), (0.9, 1, -0.2), (0.9, -1, -0.2)], WINDOW_LIGHT, glow=1)
    pane.face([(-0.07, -1, -0.25), (-0.07, 1, -0.25), (0.07, 1, -0.25), (0.07, -1, -0.25)], BARK, glow=1)
    return Model().add(pane.box((0, -1.25, 0), (2.9, 2.5, 0.25), RED, SNOW), (x, y, 0))


def chalet(random):
    width, height, depth = random.choice((10, 13)), random.choice((4.5, 8)), 10
    paint = (LOGS, LOGS, FACADES["coral"], FACADES["butter"], FACADES["mint"])[random.integers(5)]
    model = (
        Model()
        .box((0, -5, depth / 2), (width + 0.3, 6, depth + 0.3), GRANITE)
        .box((0, 1, depth / 2), (width, height - 1, depth), paint)
    )
    model.add(pitched_roof(width + 1.5, depth + 1, width * 0.5, LOGS, SNOW), (0, height, -0.7))
    model.box((width / 4, height + 1, depth / 2), (1.5, width * 0.45, 1.5), TILE, SNOW).add(
        _window(0, height + 1.9), (0, 0, -0.7)
    )
    for y in np.arange(2.8, height, 3.4):
        for x in np.linspace(2 - width / 2, width / 2 - 2, 3):
            model.add(_window(x, y))
        for side in (-1, 1):
            model.add(_window(0, y), (side * width / 2, 0, depth / 2), -side * 90)
    return model.lamp((0, 3.5, -3.5), LANTERN * 0.5, 14)


def street_lamp():
    """Leans over what lies before it."""
    model = Model().lathe([(0.22, -1), (0.13, 6)], INDIGO, sides=4).beam((0, 5.9, 0), (0, 6.9, -2.2), 0.11, INDIGO)
    model.ball((0, 6.2, -2.3), 0.6, WINDOW_LIGHT, sides=6, rings=4, glow=1).lathe(
        [(0.9, 6.6), (0, 7.4)], SNOW, (0, 0, -2.3), 6
    )
    return model.lamp((0, 6, -3), LANTERN * (0.62, 0.5, 0.2), 18)


def fairy_lights(half, height=8.5):
    model, xs = Model().lamp((0, height - 2, 0), LANTERN * 0.35, 16), np.linspace(-half, half, int(half * 1.5))
    points = np.stack([xs, height - 1.8 * (1 - (xs / half) ** 2), 0 * xs], axis=1)
    for index, (a, b) in enumerate(zip(points, points[1:])):
        model.beam(a, b, 0.05, INDIGO, 3).ball(b - UP * 0.3, 0.3, BRIGHTS[index % 6], sides=4, rings=3, glow=1)
    return model.beam((-half, -2, 0), (-half, height, 0), 0.16, RED).beam((half, -2, 0), (half, height, 0), 0.16, RED)


def candy_arch(half):
    return Model().ring((0, 0, 0), half + 1, 0.9, None, sides=36, stripes=(RED, WHITE), glow=0.7)


def peak(random, radius, height):
    profile = np.array([(1, -0.02), (0.66, 0.3), (0.45, 0.5), (0.2, 0.8), (0, 1)]) * (radius, height)
    return crag(random, profile, (SNOW, mix(GRANITE, SNOW, 0.3), SNOW, SNOW), 8, 0.2)


def icicles(random, half):
    """From a cave's roof."""
    model = Model()
    for x in random.uniform(-0.8, 0.8, 6):
        roof = 11.6 - 3.5 * x * x
        model.lathe(
            [(0, roof - random.uniform(2.5, 4.5)), (0.7, roof)],
            mix(ICE, WHITE, 0.7),
            (x * half, 0, random.uniform(-3, 3)),
            4,
            glow=0.7,
        )
    return model


def igloo():
    model = (
        Model()
        .ball((0, 0, 0), 4.5, sides=10, rings=8, bands=(SNOW, mix(SNOW, ICE, 0.25)))
        .ball((0, 0, -4), (2, 2.6, 2), SNOW)
    )
    return model.ball((0, 0, -5.4), (1.3, 1.9, 0.8), WINDOW_LIGHT, glow=1).lamp((0, 1.5, -8), LANTERN * 0.6, 10)


def penguin():
    model = (
        Model()
        .ball((0, 1.4, 0), (0.95, 1.5, 0.9), INDIGO, sides=6)
        .ball((0, 1.2, -0.35), (0.72, 1.1, 0.7), WHITE, sides=6, rings=4, glow=0.5)
    )
    for side in (-1, 1):
        model.ball((side * 0.27, 2.4, -0.55), 0.15, WHITE, sides=4, rings=2, glow=1)
    return model.add(Model().lathe([(0.22, 0), (0, 0.7)], ORANGE, sides=4, glow=1), (0, 2.2, -0.6), pitch=-90)


def ski_lift(feet):
    """Masts on points in the world, with gondolas between them."""
    model = Model()
    for foot in feet:
        model.beam(foot - UP, foot + UP * 22, 0.6, STEEL, 5).box(foot + UP * 21.5, (3, 0.8, 3), RED, SNOW, floor=True)
    for index, (a, b) in enumerate(zip(feet + UP * 21, feet[1:] + UP * 21)):
        cabin = Model().lathe(
            [(0, -5), (1.7, -5), (2, -3.6), (2, -2.4), (1.5, -1.7), (0.1, -1.5), (0.1, 0)],
            None,
            sides=6,
            bands=(NAVY, BRIGHTS[index % 4], WINDOW_LIGHT, BRIGHTS[index % 4], SNOW, STEEL),
            glow=0.8,
        )
        model.beam(a, b, 0.12, CONCRETE, 3).add(cabin, a * 0.7 + b * 0.3).add(cabin, a * 0.25 + b * 0.75)
    return model


def snowman():
    model = (
        Model()
        .ball((0, 0.7, 0), 0.8, WHITE)
        .ball((0, 1.75, 0), 0.55, WHITE)
        .lathe([(0.55, 1.25), (0.5, 1.5)], RED, sides=8)
    )
    model.lathe([(0, 2.15), (0.6, 2.15), (0.36, 2.25), (0.38, 2.8), (0, 2.8)], NAVY, sides=8)
    for side in (-1, 1):
        model.ball((side * 0.2, 1.92, -0.48), 0.08, INDIGO, sides=4, rings=3).beam(
            (side * 0.6, 1, 0), (side * 1.4, 1.6, 0), 0.06, BARK
        )
    return model.add(Model().lathe([(0.11, 0), (0, 0.6)], ORANGE, sides=5), (0, 1.75, -0.5), pitch=-90)


def snowball():
    """An obstacle: radius 1 round the origin."""
    model = Model().ball((0, 0, 0), 1, WHITE, sides=10, rings=7)
    for yaw, at in around(5, 0.72):
        model.ball((at[0] * 0.4, at[0], at[2]), 0.35, mix(WHITE, ICE, 0.35), sides=5, rings=3)
    return model


def aurora(random):
    """Curtains round the origin, beyond the haze."""
    model = Model()
    for start, sweep, distance, foot in ((-70, 130, 1000, 150), (75, 110, 950, 190), (170, 120, 1050, 130)):
        shares = np.linspace(0, 1, 40)
        turns, phase = np.radians(start + sweep * shares), random.uniform(0, 6)
        hem = np.stack([np.sin(turns), 0 * turns, np.cos(turns)], axis=1) * distance
        hem[:, 1] = foot + 45 * np.sin(shares * 11 + phase) + 110 * shares
        uv = np.stack(np.broadcast_arrays(shares * 4, [[0.99], [0.01]]), axis=-1).reshape(-1, 2)
        fade = np.tile(np.sin(shares * np.pi).clip(0) ** 0.7, 2)[:, None]
        model.sheet([hem, hem + UP * 260], fade, material="Track/Aurora", uv=uv, glow=1)
    return model
