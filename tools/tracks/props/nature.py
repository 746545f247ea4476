"""Trees, hills and clouds."""

import numpy as np

from model import COLOUR, NORMAL, POSITION, UP, Mesh, Model, around, rotation, smoothstep
from palette import *


def tree(colour=LEAF):
    model = Model().lathe([(0.5, -1), (0.3, 3.4)], BARK, sides=5)
    model.ball((0, 5.3, 0), (3.0, 2.7, 3.0), colour, sides=8, rings=5)
    model.ball((1.9, 4.1, 0.6), 1.7, mix(colour, YELLOW, 0.15), sides=6, rings=4)
    return model.ball((-1.6, 4.3, -1.0), 1.6, colour * 0.94, sides=6, rings=4)


def far_tree(colour=LEAF):
    model = Model().lathe([(0.5, -1), (0.4, 2.5)], BARK, sides=3)
    return model.ball((0, 5.2, 0), (3.5, 3.4, 3.5), colour, sides=7, rings=4)


def pine():
    model = Model().lathe([(0.45, -1), (0.35, 2)], BARK, sides=4)
    for tier in range(3):
        radius, foot = 3 - 0.7 * tier, 1.7 + 2.4 * tier
        model.lathe([(0, foot + 0.4), (radius, foot), (0, foot + 4.4)], mix(PINE, LIME, 0.1 * tier), sides=7)
    return model


def palm():
    model = Model()
    spine = [np.array([0.05 * height**1.6, height, 0]) if height > 0 else UP * height for height in (-1, 3, 6, 8.5)]
    for index, (start, end) in enumerate(zip(spine, spine[1:])):
        model.beam(start, end + UP * 0.1, 0.42 - 0.06 * index, (WOOD, mix(WOOD, BARK, 0.4))[index % 2], sides=5)
    rib = np.array([(0, 0, 0), (0, 1.1, 1.7), (0, 0.7, 3.5), (0, -1.0, 4.8)])
    blade = np.array([0.1, 0.9, 0.8, 0])[:, None, None] * np.array([(-1, -0.45, 0), (0, 0, 0), (1, -0.45, 0)])
    leaf = Model().sheet(rib[:, None] + blade, LEAF).sheet((rib[:, None] + blade)[:, ::-1], mix(LEAF, LIME, 0.4))
    for yaw, _ in around(6, 1):
        model.add(leaf, spine[-1], yaw, pitch=10 * (yaw % 120 > 0))
    return model


def bush(blossom=None):
    model = Model().ball((0, 0.8, 0), (1.6, 1.4, 1.6), mix(LEAF, PINE, 0.3), sides=6, rings=4)
    if blossom is not None:
        for yaw, position in around(4, 1.05):
            model.ball(position + UP * (1.6 + 0.2 * (yaw % 180 > 0)), 0.4, blossom, sides=4, rings=2)
    return model


def hill(radius, height, colour):
    shares = np.linspace(0, 1, 6)
    return Model().lathe(
        np.stack([radius * (1 - shares), height * np.sin(shares * np.pi / 2) ** 1.6 - 1], axis=1), colour, sides=12
    )


def mountain(radius, height):
    profile = [
        (radius, -1),
        (radius * 0.55, height * 0.4),
        (radius * 0.24, height * 0.76),
        (radius * 0.08, height * 0.97),
        (0, height),
    ]
    return Model().lathe(profile, None, sides=9, bands=(mix(PINE, SLATE, 0.4), SLATE, WHITE, WHITE))


def crag(random, profile, bands, sides=8, roughness=0.16):
    """Cut rock round (radius, height) pairs, lowest first, with a colour for each band between two."""
    radii, heights = np.array(profile, float).T[:, :, None]
    turns = (np.arange(sides) + random.uniform(-0.3, 0.3, sides)) * 2 * np.pi / sides
    radii = radii * (
        1 + random.uniform(-1.5, 1.5, sides) * roughness + random.uniform(-0.4, 0.4, (len(profile), sides)) * roughness
    )
    points = np.stack([radii * np.cos(turns), heights + 0 * turns, radii * np.sin(turns)], axis=-1)
    return Model().facets(points[:, np.arange(sides + 1) % sides], np.array(bands)[:, None])


def boulder(random, colour, top=None):
    return crag(
        random, [(1.9, -1), (2.1, 0.7), (1.2, 1.9), (0, 2.2)], (colour, colour, colour if top is None else top), 5
    )


def crystals(random, colour, reach=0):
    """A cluster that shines, and lights what lies within `reach`."""
    model = Model()
    for index, (yaw, foot) in enumerate(around(4, 0.5)):
        height = random.uniform(1.6, 2.6) if index else 3.8
        shard = crag(random, [(0.35, -0.5), (0.6, height * 0.7), (0, height)], (colour, mix(colour, WHITE, 0.6)), 4, 0)
        model.add(shard, foot, yaw, pitch=random.uniform(18, 35) if index else 0)
    model.glowing(0.8)
    return model.lamp((0, 2.5, -1.5), colour * 0.7, reach) if reach else model


def in_the_sky(model):
    """Beyond the haze and without light."""
    return Model().put("Track/Clouds", Mesh.join(list(model.glowing().meshes().values())))


def sky_point(yaw, height, distance=1200):
    """`height` is in degrees above the horizon."""
    return rotation(yaw, -height) @ (0, 0, distance)


def stars(random, count):
    model = Model()
    for yaw, share in random.uniform((0, 0.05), (360, 0.9), (count, 2)):
        height, size = np.degrees(np.arcsin(share)), random.uniform(1.6, 3) * (1 + (random.random() < 0.08))
        star = Model().face([(-1, 0, 0), (0, 1.3, 0), (1, 0, 0), (0, -1.3, 0)], mix(WHITE, BRIGHTS[int(yaw) % 8], 0.25))
        model.add(star, sky_point(yaw, height, 1300), yaw, -height, scale=size)
    return in_the_sky(model)


def cloud(random, shade=rgb("#C4DAFA"), light=WHITE):
    """Flat below and shaded by hand, about 5 units wide."""
    model, puffs = Model(), random.integers(4, 7)
    for x in np.linspace(-1.9, 1.9, puffs):
        radius = (1.25 - 0.33 * abs(x)) * random.uniform(0.8, 1.15)
        model.ball((x, radius * 0.4, random.uniform(-0.3, 0.3)), radius, WHITE, sides=10, rings=6, glow=1)
    for mesh in model.meshes().values():
        heights = mesh.vertices[:, POSITION][:, 1]
        lit = smoothstep(-0.5, 0.9, heights * 0.7 + mesh.vertices[:, NORMAL][:, 1] * 0.5)
        mesh.vertices[:, COLOUR] = mix(shade, light, lit[:, None])
        heights[heights < 0] *= 0.2
    return model


def clouds(random, count=16, **colours):
    """A ring round the origin, beyond the haze."""
    model = Model()
    for index, (yaw, direction) in enumerate(around(count, 1)):
        height = random.uniform(*((110, 170), (220, 380))[index % 2])
        position = direction * random.uniform(780, 900) + UP * height
        model.add(
            cloud(random, **colours),
            position,
            yaw + random.uniform(-20, 20),
            scale=random.uniform(26, 42) * np.array([1.15, 0.85, 1]),
        )
    return Model().put("Track/Clouds", *model.meshes().values())


def water_sheet(points, material, metres=12):
    """Rows x columns points; it flows from row to row."""
    points = np.asarray(points, float)
    along, across = (
        np.cumsum(np.linalg.norm(np.diff(line, axis=0, prepend=line[:1]), axis=1)) for line in (points[:, 0], points[0])
    )
    uv = np.stack(np.meshgrid(across, along), axis=-1).reshape(-1, 2) / metres
    return Model().sheet(points, 1, material=material, uv=uv, glow=1)
