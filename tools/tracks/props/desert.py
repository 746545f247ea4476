"""A canyon and its gold rush: mesas, cacti, a frontier town, a mine, old bones."""

import numpy as np

from model import UP, Model, around, unit
from palette import *
from props.buildings import BAY, STOREY, block
from props.nature import crag
from props.trackside import board

STRATA = (rgb("#C9503A"), rgb("#EE8A4E"), rgb("#FFD09A"), rgb("#E06A40"), rgb("#F7A85E"))
CACTUS, BONE, TIMBER = rgb("#3FB06A"), rgb("#FFF4DC"), rgb("#8A5434")


def mesa(random, radius, height):
    profile = [(1.45, -0.15), (1.05, 0.25), (0.98, 0.45), (1.0, 0.55), (0.9, 0.8), (0.92, 0.95), (0.8, 1), (0, 1.02)]
    return crag(random, np.array(profile) * (radius, height), (*STRATA, STRATA[0], DUNE), 9, 0.12)


def hoodoo(random):
    profile = [(3.4, -2), (2.2, 3), (2.5, 6), (1.5, 9), (1.1, 12), (3, 12.6), (2.6, 14.6), (0, 15.2)]
    return crag(random, profile, (*STRATA[:4], STRATA[0], STRATA[0], STRATA[1]), 6)


def rock_arch(random, half):
    turns, rounds = np.linspace(-0.15, np.pi + 0.15, 12)[:, None], np.linspace(0, 2 * np.pi, 6)
    girth = 3 + 4 * np.cos(turns) ** 4
    out = girth * (1 + np.cos(rounds))
    points = np.stack([(half + 2 + out) * np.cos(turns), (14 + out) * np.sin(turns), -girth * np.sin(rounds)], axis=-1)
    points += random.uniform(-0.9, 0.9, (12, 5, 3))[:, np.arange(6) % 5]
    return Model().facets(points, np.array(STRATA)[[0, 1, 2, 3, 4, 4, 4, 3, 2, 1, 0]][:, None])


def _limb(radius, height):
    return Model().lathe(
        [(radius, -0.6), (radius, height - radius), (radius * 0.6, height), (0, height + 0.15)], CACTUS, sides=6
    )


def cactus(random):
    model = _limb(0.65, random.uniform(6, 8))
    for side in (-1, 1):
        elbow = np.array([side * 1.7, random.uniform(2.6, 4.2), 0])
        model.beam(elbow * (0, 1, 0) - UP * 0.7, elbow - UP * 0.3, 0.42, CACTUS, 5).add(_limb(0.45, 2.4), elbow)
    return model


def prickly_pear():
    model = Model()
    for x, y, roll in ((0, 0.7, 0), (-0.8, 1.8, 30), (0.8, 1.7, -35)):
        model.add(
            Model().ball((0, 0, 0), (0.7, 0.9, 0.3), mix(CACTUS, LIME, 0.3), sides=5, rings=3), (x, y, 0), roll=roll
        )
    return model.ball((-1.2, 2.7, 0), 0.3, PINK, sides=4, rings=2)


def lantern(reach=13):
    """Hangs at the origin."""
    model = Model().lathe([(0, -1.1), (0.4, -1), (0.5, -0.2)], mix(LANTERN, WHITE, 0.55), sides=5, glow=1)
    return model.lathe([(0.65, -0.25), (0, 0.25)], INDIGO, sides=5).lamp((0, -0.8, 0), LANTERN * 0.85, reach)


def store(random, sign):
    """A false front and a porch."""
    paint, bays = list(FACADES)[random.integers(len(FACADES))], random.integers(3, 5)
    width, top, colour = bays * BAY, 2 * STOREY, FACADES[paint]
    model = block(bays, 2, 2, paint, "shutters", ("window", "door", "shop"))
    model.box((0, top, BAY), (width, 0.3, 2 * BAY), TIMBER).box((0, top, 0.2), (width, 1.6, 0.5), colour, WHITE)
    model.box((0, top + 1.6, 0.2), (width * 0.75, 2.2, 0.5), colour).box(
        (0, top + 3.8, 0.2), (width * 0.8, 0.5, 1), WHITE, floor=True
    )
    model.add(board(sign, (0, top + 1.9, -0.3), (8.4, 2.1), TIMBER))
    model.box((0, 3.9, -1.5), (width, 0.4, 3), TIMBER, WOOD, floor=True).box((0, -1, -1.5), (width, 1.3, 3), WOOD)
    model.box((0, 5.3, -2.9), (width, 0.2, 0.2), CREAM, floor=True)
    for x in np.linspace(0.2 - width / 2, width / 2 - 0.2, bays + 1):
        model.beam((x, 0, -2.8), (x, 5.4, -2.8), 0.18, CREAM)
    return model


def _lattice(half, height, taper, tiers):
    model, shares = Model(), np.linspace(0, 1, tiers + 1)
    rings = [
        [at * (1 + (taper - 1) * share) + UP * (height * share - 1) for _, at in around(4, half, 45)]
        for share in shares
    ]
    for corner in range(4):
        model.beam(rings[0][corner], rings[-1][corner], 0.35, TIMBER)
        for lower, upper in zip(rings, rings[1:]):
            model.beam(lower[corner], upper[corner - 1], 0.18, WOOD, 3).beam(
                upper[corner], upper[corner - 1], 0.18, WOOD, 3
            )
    return model


def water_tower():
    tank = [(0, 12), (4, 12), (4, 13), (4, 13.5), (4, 17), (4, 17.5), (4.7, 17.5), (0, 20.5)]
    return _lattice(4.5, 13, 0.7, 2).lathe(tank, None, bands=(TIMBER, WOOD, NAVY, WOOD, NAVY, TIMBER, TEAL))


def derrick():
    return (
        _lattice(5, 26, 0.2, 5)
        .box((0, 25, 0), (3, 1.2, 3), CORAL, floor=True)
        .ball((0, 27, 0), (1.2, 1.9, 1.2), INDIGO)
    )


def wind_pump():
    return _lattice(2.6, 17, 0.15, 4).slab([(0, 16), (3.5, 17.2), (3.5, 14.8)], -0.1, 0.1, CORAL)


def wind_wheel():
    model, blade = Model(), Model().face(
        [(-0.15, 0.6, 0), (-0.8, 4, 0.3), (0.8, 4, 0), (0.15, 0.6, 0)], WHITE, both_sides=True
    )
    for roll in range(0, 360, 36):
        model.add(blade, roll=roll)
    return model.ball((0, 0, 0), 0.7, CORAL)


def wagon():
    model = Model().box((0, 1, 0), (7, 1.3, 3.2), TIMBER, floor=True)
    hood = Model().lathe([(0, -3.2), (1.9, -3.3), (1.7, -1), (1.7, 1), (1.9, 3.3), (0, 3.2)], CREAM, sides=8)
    for x, z in np.ndindex(2, 2):
        model.ring((x * 4.6 - 2.3, 1.1, z * 3.6 - 1.8), 1, 0.18, CORAL, sides=8, rounds=3)
    return model.add(hood, (0, 3.2, 0), roll=90)


def trestle(height, half):
    """Carries a bridge whose deck is at the origin."""
    model = Model().box((0, -2.2, 0), (2 * half + 3, 1, 1), TIMBER, floor=True)
    for side in (-1, 1):
        model.beam((side * half * 1.25, -height, 0), (side * (half + 1), 3, 0), 0.55, TIMBER)
        model.beam((side * half * 1.2, -height, 0), (-side * half, -2, 0), 0.35, WOOD)
    return model


def pit_props(half):
    """The timbers that hold a mine's roof, with a lantern at each post."""
    model = Model().box((0, 7.2, 0), (2 * half + 1, 1, 1), TIMBER, floor=True)
    for side in (-1, 1):
        model.box((side * (half - 0.2), -1, 0), (1, 8.4, 1), TIMBER)
        model.beam((side * (half - 0.2), 4.8, 0), (side * (half - 3), 7.4, 0), 0.4, WOOD)
        model.add(lantern(), (side * (half - 4), 7, -0.8))
    return model


def mine_mouth(half):
    model = (
        Model()
        .box((0, 8, -2), (2 * half + 6, 2, 2), TIMBER, floor=True)
        .add(board("GOLD MINE", (0, 11.6, -3), (16, 4), WOOD))
    )
    for side in (-1, 1):
        model.box((side * (half + 0.6), -1, -2), (2, 9, 2), WOOD).add(lantern(10), (side * (half - 2), 7.6, -3))
    return model


def gold_heap(random):
    return crag(random, [(2, -0.3), (1.3, 1), (0, 1.9)], (YELLOW, mix(YELLOW, WHITE, 0.4)), 6, 0.25).glowing(0.7)


def rails(half):
    """Across the road."""
    model = Model()
    for x in np.arange(-half, half, 1.6):
        model.box((x, 0, 0), (0.6, 0.06, 3), TIMBER)
    return model.box((0, 0, -0.9), (2 * half, 0.12, 0.2), CONCRETE).box((0, 0, 0.9), (2 * half, 0.12, 0.2), CONCRETE)


def _horn(points, radius):
    model = Model()
    for share, start, end in zip(np.linspace(1, 0.4, len(points) - 1), points, points[1:]):
        model.beam(start, end + unit(end - start) * 0.3, radius * share, BONE, 5)
    return model


def rib_pair(half, height):
    """With its piece of the spine."""
    turns = np.linspace(0.05, 1.85, 8)
    model = Model().ball((0, height, 0), (1.9, 1.6, 3.9), BONE).lathe([(1, 0), (0, 4.5)], BONE, (0, height + 1, 0), 4)
    for side in (-1, 1):
        model.add(
            _horn(
                np.stack([side * (half + 2) * np.sin(turns), height * (0.2 + 0.8 * np.cos(turns)), -turns], axis=1), 1.1
            )
        )
    return model.glowing(0.3)


def skull(half):
    """Its jaws stand open over the road."""
    vault = [(0, 0), (1, 0), (1.02, 0.25), (0.86, 0.62), (0.5, 0.9), (0, 1)]
    dome, fang = Model().lathe(vault, BONE, sides=14), Model().lathe([(0, -4), (0.8, -1.8), (1.1, 0)], WHITE, sides=5)
    model = Model().add(dome, (0, 10, 7), scale=np.array([half + 4, 16, 12]))
    model.add(dome, (0, 10, -4), pitch=7, scale=np.array([half + 1, 7.5, 19]))
    for index, turn in enumerate(np.linspace(-1.5, 1.5, 13)):
        root = (half * np.sin(turn), 10.3 + 2.1 * np.cos(turn), -4 - 17.5 * np.cos(turn))
        model.add(fang, root, scale=1.5 if index in (3, 9) else 0.9)
    for side in (-1, 1):
        socket = Model().ring((0, 0, 0), 3.1, 0.8, BONE, sides=10, rounds=5).ball((0, 0, 0.1), (3, 3, 0.7), INDIGO)
        model.add(socket, (side * half * 0.55, 19.6, -1.6), -side * 22, pitch=22)
        model.ball((side * 2.6, 15.6, -18.6), (1.2, 1, 1.7), INDIGO, sides=6, rings=4)
        model.add(_horn(np.array([(8, 22, 6), (13, 26, 5), (15, 31, 2), (14.5, 35, -2)]) * (side, 1, 1), 1.9))
        model.ball((side * (half + 2.4), 5, 8), (2.6, 9, 5), BONE)
        model.ball((side * (half + 2), 0.5, -6), (2, 2.6, 15), BONE)
        for z in range(-16, 2, 4):
            model.add(fang, (side * (half + 2), 2, z), roll=180, scale=0.9)
    return model.lamp((-8, 24, -34), LANTERN * 0.4 + 0.15, 48).glowing(0.15)


def fire_place():
    model = Model().lamp((0, 2, 0), ORANGE * 0.7, 12)
    for _, foot in around(5, 1.7):
        model.beam(foot, UP * 0.9, 0.3, TIMBER)
    return model


def flames():
    """A ring that a burning picture runs round."""
    shares, turns = np.meshgrid([0, 0.5, 1], np.linspace(0, 2 * np.pi, 9), indexing="ij")
    radii = 1.2 - 0.9 * shares**1.5
    points = np.stack([radii * np.cos(turns), 4.5 * shares, radii * np.sin(turns)], axis=-1)
    uv = np.stack([turns / (2 * np.pi), 0.98 - 0.96 * shares], axis=-1).reshape(-1, 2)
    return Model().sheet(points, 1, material="Track/Fire", uv=uv, glow=1)


def crate():
    model = Model().box((0, 0.1, 0), (1.9, 1.8, 1.9), WOOD)
    side = Model().beam((-0.9, 0.2, -0.96), (0.9, 1.8, -0.96), 0.14, TIMBER).box((0.9, 0, -0.9), (0.3, 2, 0.3), TIMBER)
    for yaw in range(0, 360, 90):
        model.add(side, yaw=yaw)
    return model.box((0, 0, 0), (2.05, 0.25, 2.05), TIMBER).box((0, 1.75, 0), (2.05, 0.27, 2.05), TIMBER, WOOD)


def pumpkin():
    model = Model().ball((0, 0.75, 0), (0.95, 0.75, 0.95), sides=12, stripes=(ORANGE, mix(ORANGE, RED, 0.25)))
    return model.beam((0, 1.3, 0), (0.15, 1.85, 0), 0.14, PINE)


def mine_cart():
    """An obstacle that fills about a ball of radius 1."""
    model = Model().box((0, -0.7, 0), (1.2, 1.1, 1.7), mix(TEAL, WHITE, 0.3), INDIGO, taper=1.25, floor=True)
    for x, z in np.ndindex(2, 2):
        model.ball((x * 1.2 - 0.6, -0.7, z - 0.5), (0.12, 0.3, 0.3), INDIGO, sides=6, rings=4)
    return model.add(gold_heap(np.random.default_rng(1)), (0, 0.4, 0), scale=0.36)
