"""The things that give each district its face: harbour, park and funfair."""

import numpy as np

import atlas
from model import UP, Model, around, unit
from palette import *
from props.buildings import pitched_roof
from props.trackside import awning, board, flag

WHEEL_HUB, WHEEL_RADIUS = 33, 27
WINDMILL_HUB = (0, 17, -4.6)


def needle():
    """The television tower."""
    model = Model().lathe([(9, -2), (4, 14), (2.6, 50), (2.2, 92)], WHITE, sides=10)
    pod = [(2.2, 88), (11, 94), (13, 97), (13, 101), (10, 104.5), (2, 108)]
    model.lathe(pod, None, sides=14, bands=(WHITE, CORAL, SKY, CORAL, WHITE))
    return model.lathe([(1.3 - 0.3 * i, 107 + 7 * i) for i in range(5)], None, sides=6, bands=(CORAL, WHITE))


def donut():
    model = (
        Model()
        .ring((0, 8, 0), 4.8, 2.6, WOOD, sides=16, rounds=8)
        .ring((0, 8, -0.6), 4.8, 2.35, PINK, sides=16, rounds=8, glow=0.2)
    )
    for index, (yaw, _) in enumerate(around(14, 1)):
        sprinkle = Model().beam(
            (-0.5, 4 + index % 3 * 0.7, 0), (0.5, 4.3 + index % 2, 0), 0.22, (WHITE, YELLOW, SKY)[index % 3]
        )
        model.add(sprinkle, (0, 8, -2.95), roll=yaw)
    return model


def fountain():
    model = Model().lathe(
        [(6, -1), (6, 1.2), (5.3, 1.2), (5.3, 0.9), (0, 0.9)], None, sides=14, bands=(WHITE, WHITE, WHITE, WATER)
    )
    model.lathe([(0.9, 0.9), (0.6, 3), (2.8, 4), (0, 4)], None, sides=10, bands=(WHITE, WHITE, WATER))
    return model.lathe([(0.3, 4), (0.5, 6.4), (1.7, 6), (1.1, 7.4), (0, 7.8)], GLASS, sides=8, glow=0.6)


def _on_wheels(model, xs, half_track, radius):
    wheel = Model().lathe(
        [(radius, -0.4), (radius, 0), (radius * 0.5, 0.03), (0, 0.03)], None, sides=8, bands=(INDIGO, INDIGO, WHITE)
    )
    for x in xs:
        for side in (-1, 1):
            model.add(wheel, (x, radius, side * half_track), pitch=side * 90)
    return model


def lighthouse():
    model = Model().lathe([(13, -4), (10, 1), (6, 2.5), (0, 2.5)], None, sides=9, bands=(STEEL, STEEL, GRASS))
    model.lathe([(4.6 - 0.36 * i, 2 + 5.4 * i) for i in range(6)], None, sides=12, bands=(RED, WHITE))
    top = [(2.8, 28.5), (4.4, 29.4), (4.4, 30.2), (2.3, 30.2), (2.3, 33.8), (3.3, 33.8), (0, 37.5)]
    return model.lathe(top, None, sides=12, bands=(WHITE, INDIGO, WHITE, YELLOW, RED, RED), glow=0.3)


def container(colour):
    model = Model().face([(-4, 3, -1.6), (-4, 3, 1.6), (4, 3, 1.6), (4, 3, -1.6)], WHITE)
    for yaw, width, distance in ((0, 8, 1.6), (90, 3.2, 4), (180, 8, 1.6), (270, 3.2, 4)):
        model.add(Model().picture((0, 1.5, -distance), (width, 3), atlas.area("ribs")), yaw=yaw)
    return model.tinted(colour)


def container_stack(random, rows=2):
    model = Model()
    for row in range(rows):
        for level in range(random.integers(1, 4)):
            colour = (CORAL, YELLOW, TEAL, SKY, ORANGE)[random.integers(5)]
            model.add(container(colour), (random.uniform(-0.4, 0.4), 3 * level, 1.6 + 3.4 * row), random.uniform(-3, 3))
    return model


def portal_crane(half):
    """Stands astride the road and reaches out over the water on the left."""
    model = Model()
    for z in (-4, 4):
        for x in (-half - 1, half + 1):
            model.box((x, -3, z), (1.5, 21, 1.5), YELLOW).box((x, -3, z), (2.1, 5, 2.1), INDIGO, bevel=0.3)
        model.box((-9, 17, z), (2 * half + 26, 2, 1.7), YELLOW, floor=True)
        for end in (-half - 20, half + 1):
            model.beam((-half - 1, 29, 0), (end, 19, z), 0.25, WHITE)
        model.beam((-half - 1, 19, z), (-half - 1, 29, 0), 0.6, YELLOW)
    for x in (-half - 1, half + 1):
        model.beam((x, 4, -4), (x, 16, 4), 0.4, YELLOW).beam((x, 4, 4), (x, 16, -4), 0.4, YELLOW)
    model.box((half - 3, 19, 0), (7, 4, 9), CORAL, WHITE, bevel=0.4).add(board("HARBOUR", (0, 18, -5.1), (14, 3.5)))
    for x in (-6, 0):
        model.beam((x, 12, 0), (x, 18, 0), 0.12, INDIGO)
    model.box((-3, 8.9, 0), (8, 0.1, 3.2), TEAL * 0.8, floor=True)
    return model.add(container(TEAL), (-3, 9, 0))


def _hull(length, width, height, colour, deck):
    outline = np.array(
        [(-0.5, 0, -0.4), (-0.5, 0, 0.4), (-0.3, 0, 0.5), (0.25, 0, 0.5), (0.5, 0, 0), (0.25, 0, -0.5), (-0.3, 0, -0.5)]
    )
    rings = [
        outline * (length * scale, 0, width * scale) + UP * height * share
        for scale, share in ((0.85, -0.1), (0.98, 0.8), (1, 1))
    ]
    return Model().loft(rings[:2], colour).loft(rings[1:], WHITE, deck)


def cargo_ship(random):
    model = _hull(76, 18, 8, NAVY, TILE)
    for x in range(-12, 22, 9):
        model.add(container_stack(random, 4), (x, 8, -6.7))
    for level, size in enumerate(((14, 4, 14), (13, 1.6, 13), (14, 2.6, 14), (10, 1.8, 15), (11, 0.8, 16))):
        model.box((-27, 8 + (0, 4, 5.6, 8.2, 10)[level], 0), size, (WHITE, SKY)[level % 2])
    return model.lathe(
        [(2.4, 18), (2.3, 22), (2.25, 23.5), (2.2, 25), (0, 25)], None, (-29, 0, 0), bands=(CORAL, WHITE, CORAL, INDIGO)
    )


def sailing_boat(colour):
    model = _hull(11, 3.8, 1.5, colour, WOOD).beam((0.5, 1, 0), (0.5, 14, 0), 0.14, WHITE)
    model.face([(0.3, 2.4, 0), (0.3, 14, 0), (-5, 2.6, 1)], WHITE, both_sides=True, glow=0.6)
    return model.face([(0.8, 2.2, 0.4), (0.7, 12, 0), (5.3, 1.8, 0)], colour, both_sides=True, glow=0.5)


def rubber_duck():
    model = (
        Model()
        .ball((0, 2.2, 1), (6, 4.6, 7.5), YELLOW, sides=12, rings=8)
        .ball((0, 9, -2.6), 3.9, YELLOW, sides=12, rings=8)
    )
    model.ball((0, 8.3, -6.6), (2.1, 0.8, 1.9), ORANGE).ball((0, 5.4, 7.6), (2, 2.6, 1.8), YELLOW)
    for side in (-1, 1):
        model.ball((side * 1.9, 10.2, -5.3), (0.9, 1.1, 0.9), WHITE, glow=0.7).ball(
            (side * 1.95, 10.2, -5.85), 0.55, INDIGO
        ).ball((side * 5.4, 3.4, 1.4), (1.2, 2.2, 3.8), mix(YELLOW, ORANGE, 0.25))
    return model


def drawbridge_towers(half):
    model = Model()
    for side in (-1, 1):
        x = side * (half + 2.2)
        model.box((x, -9, 0), (4.4, 22, 4.4), CREAM).box((x, 13, 0), (5.4, 1, 5.4), WHITE, floor=True)
        model.box((x, 14, 0), (5, 6, 5), SKY, taper=0.05).add(flag(CORAL, 3.5), (x, 19.5, 0))
        for height in (4, 9):
            model.picture((x, height, -2.26), (3.4, 3.8), atlas.area(("arch", "cream")))
    return model.box((0, 10.4, 0), (2 * half, 1.4, 1.6), SKY, floor=True).add(board("JUMP!", (0, 11.2, -1.1), (12, 3)))


def parasol(colour):
    model = Model().beam((0, -1, 0), (0, 3.4, 0), 0.08, WHITE)
    return model.lathe([(0, 3.2), (2.4, 2.9), (0, 4)], None, sides=8, stripes=(colour, WHITE), glow=0.3)


def beach_hut(colour):
    model = Model().box((0, -1, 2), (4, 4.6, 4), colour).box((0, 0, 0), (1.6, 2.8, 0.2), WHITE)
    return model.add(pitched_roof(4, 4, 1.8, WHITE, mix(colour, NAVY, 0.25)), (0, 3.6, 0))


def sand_castle():
    colour = mix(SAND, ORANGE, 0.15)
    model = Model().box((0, -1, 0), (22, 8, 14), colour, SAND, taper=0.92).box((0, 7, 1), (11, 7, 8), SAND, taper=0.88)
    for x in np.linspace(-6, 6, 5):
        model.box((x, 7, -5.6), (1.7, 1.4, 1.4), SAND)
    for x, z, height in ((-11, -6, 12), (11, -6, 12), (-11, 6, 14), (11, 6, 14), (0, 1, 22)):
        model.lathe(
            [(3.8, -1), (2.7, height - 2), (3.4, height - 1.4), (3.4, height), (0, height)],
            None,
            (x, 0, z),
            9,
            bands=(colour, SAND, SAND, SAND),
        )
        model.lathe([(2.6, height), (0, height + 4.5)], CORAL if x else TEAL, (x, 0, z), 9).add(
            flag(YELLOW, 3), (x, height + 4, z)
        )
    return model.slab([(-2.4, 0), (-2.4, 3.6), (0, 5.4), (2.4, 3.6), (2.4, 0)], -7.1, -5, BARK)


def surfboard(colour):
    return Model().add(
        Model().ball(
            (0, 2, 0),
            (0.8, 2.9, 0.2),
            sides=6,
            rings=6,
            bands=(colour, colour, colour, WHITE, colour, colour),
            glow=0.3,
        ),
        roll=6,
    )


def life_ring(half):
    """Half sunk into the ground, as an arch over the road."""
    ring = Model().ring(
        (0, 0, 0), half + 2.6, 2.3, None, sides=28, rounds=8, stripes=(RED, RED, WHITE, WHITE), glow=0.25
    )
    return Model().add(ring, (0, -1, 0), scale=np.array([1, 0.88, 1]))


def roller_coaster(rail_points, ground_heights, train_at):
    """Rails on stilts through points in the world, with a train at one of them."""
    model = Model()
    for index, (start, end) in enumerate(zip(rail_points, rail_points[1:])):
        beside = unit(np.cross(UP, end - start)) * 1.1
        for side in (-1, 1):
            model.beam(start + side * beside, end + side * beside, 0.42, YELLOW, sides=3)
        model.beam(start - UP * 0.6, end - UP * 0.6, 0.6, CORAL, sides=3)
        if index % 2 == 0:
            model.beam((start[0], ground_heights[index] - 1, start[2]), start - UP * 0.6, 0.4, WHITE)
        if index - train_at in range(3):
            model.ball((start + end) / 2 + UP, (2, 1.3, 2), (TEAL, SKY, PINK)[index % 3], glow=0.3)
    return model


def windmill():
    model = Model().lathe(
        [(6, -2), (5.6, 4), (6.8, 4.2), (6.8, 4.9), (5.2, 4.9), (3.7, 16)],
        None,
        sides=10,
        bands=(STONE, WOOD, WOOD, WOOD, WHITE),
    )
    return model.lathe([(3.7, 16), (4.5, 16), (3.6, 19), (0, 21.5)], CORAL, sides=10)


def windmill_sails():
    sail = Model().beam((0, 0, 0), (0, 12, 0), 0.25, BARK)
    for index in range(3):
        low = 2.7 + 3.1 * index
        sail.face(
            [(0.2, low, 0), (0.2, low + 3.1, 0), (3, low + 3.1, 0.3), (3, low, 0.3)],
            (WHITE, SKY)[index % 2],
            both_sides=True,
            glow=0.7,
        )
    model = Model().ball((0, 0, 0), 1, YELLOW)
    for roll in range(0, 360, 90):
        model.add(sail, roll=roll)
    return model


def hot_air_balloon(colours):
    profile = [(1.6, 4), (5.4, 9.5), (7.4, 14), (7, 18.4), (4.2, 21.6), (0, 22.8)]
    model = (
        Model()
        .lathe(profile, None, sides=12, stripes=colours, glow=0.3)
        .box((0, 0, 0), (2.2, 1.7, 2.2), WOOD, floor=True)
    )
    for _, corner in around(4, 1.4, 45):
        model.beam(corner + UP * 1.6, corner + UP * 4.2, 0.08, BARK, sides=3)
    return model


def airship():
    hull = Model().ball(
        (0, 0, 0), (8, 24, 8), sides=12, rings=10, bands=(CORAL, CORAL) + (WHITE,) * 6 + (CORAL, CORAL), glow=0.4
    )
    model = Model().add(hull, roll=90).box((0, -10.4, 0), (9, 3, 3.4), NAVY, floor=True)
    fin = Model().slab([(14, 3), (20, 10), (25, 10), (23, 0)], -0.3, 0.3, YELLOW)
    for pitch in range(0, 360, 90):
        model.add(fin, pitch=pitch)
    for yaw in (0, 180):
        model.add(Model().picture((0, -0.6, -8.1), (20, 5), atlas.area("VANTOR"), glow=1), yaw=yaw)
    return model


def big_wheel_frame():
    model = (
        Model()
        .beam((0, WHEEL_HUB, -4.5), (0, WHEEL_HUB, 4.5), 1, WHITE, sides=8)
        .box((0, -2, 0), (34, 4, 13), VIOLET, CREAM, bevel=0.4)
    )
    for x, z in ((-14, -5), (14, -5), (-14, 5), (14, 5)):
        model.beam((x, 0, z), (0, WHEEL_HUB, z * 0.8), 0.8, WHITE, sides=6)
    return model


def big_wheel():
    """Its cabins are balls, which have no top to keep up."""
    model = Model().ball((0, 0, 0), (3.6, 3.6, 5.2), YELLOW, sides=12, rings=6, glow=0.4)
    for z in (-2, 2):
        model.ring((0, 0, z), WHEEL_RADIUS, 0.5, CORAL, sides=28, rounds=4, glow=0.5)
    model.ring((0, 0, 0), WHEEL_RADIUS * 0.55, 0.45, TEAL, sides=28, rounds=4, glow=0.5)
    for index, (roll, _) in enumerate(around(14, 1)):
        arm, colour = Model(), BRIGHTS[index % 7]
        for z in (-2, 2):
            arm.beam((0, 0, z), (0, WHEEL_RADIUS, z), 0.28, WHITE)
        cabin = Model().ball(
            (0, 0, 0), 2.9, sides=10, rings=6, bands=(GLASS, colour, colour, colour, colour, GLASS), glow=0.5
        )
        model.add(arm.add(cabin, (0, WHEEL_RADIUS, 0), pitch=90), roll=roll)
    return model


def circus_tent(colour, radius=11):
    profile = np.array([(0.95, -0.2), (0.92, 0.42), (1.04, 0.38), (1.02, 0.46), (0.45, 0.72), (0, 1.2)]) * radius
    model = Model().lathe(profile, None, sides=16, stripes=(colour, WHITE)).add(flag(YELLOW, 4), (0, 1.15 * radius, 0))
    return model.slab([(-2.2, 0), (0, radius * 0.4), (2.2, 0)], -radius * 0.97, 0, INDIGO)


def swing_ride():
    """Turns as a whole."""
    model = Model().lathe([(2.4, -1), (1, 3), (0.8, 17)], None, sides=8, stripes=(YELLOW, WHITE))
    model.lathe([(0, 16), (7, 16.5), (7, 18), (2, 20), (0, 23)], None, sides=12, stripes=(TEAL, WHITE), glow=0.3)
    for index, (_, outwards) in enumerate(around(10, 1)):
        seat = outwards * 11.5 + UP * 9
        model.beam(outwards * 6.6 + UP * 16.5, seat, 0.08, WHITE, sides=3).ball(
            seat, 0.9, BRIGHTS[index % 8], sides=6, rings=4, glow=0.4
        )
    return model


def stall(colour):
    model = Model().box((0, -1, 1.8), (6, 2.4, 3.6), colour, WHITE).box((0, 1.4, 3.3), (6, 3.4, 0.6), CREAM)
    for x in (-2, 0, 2):
        model.ball((x, 1.9, 0.8), 0.6, BRIGHTS[x + 2], sides=5, rings=3)
    return model.add(awning(6.6, 4.4, 1.3, (colour, WHITE)), (0, 5, 3.6))


def ice_cream():
    model = Model().lathe([(0.4, -1), (3, 9), (3.4, 9.2), (3.4, 10)], WOOD, sides=10)
    for height, colour in ((11.4, PINK), (15, FACADES["mint"])):
        model.ball((0, height, 0), 5.6 - height * 0.17, colour, sides=10, rings=6, glow=0.2)
    return model.ball((0, 18.6, 0), 1, RED)


def pylon(half, deck_height):
    """Of the cable bridge. The deck is at the origin, and at `deck_height(z)` before and behind it."""
    model = (
        Model()
        .box((0, 19, 0), (2 * half + 3, 2, 1.6), CORAL, floor=True)
        .box((0, 10, 0), (2 * half + 3, 1.6, 1.6), CORAL, floor=True)
    )
    for x in (-half - 1, half + 1):
        model.box((x, -13, 0), (2.6, 38, 2.6), CORAL, taper=0.6).ball((x, 25.6, 0), 1.2, YELLOW)
        for reach in (-33, -22, -11, 11, 22, 33):
            model.beam(
                (x, 17 + abs(reach) / 5, 0), (x * (half - 0.4) / (half + 1), deck_height(reach), reach), 0.14, WHITE
            )
    return model.add(board("FUNFAIR", (0, 11.2, -1.1), (14, 3.5)))


def beach_ball():
    """An obstacle: radius 1 round the origin."""
    ball = Model().ball(
        (0, 0, 0),
        1,
        sides=12,
        rings=8,
        stripes=(CORAL, CORAL, WHITE, WHITE, SKY, SKY, WHITE, WHITE, YELLOW, YELLOW, WHITE, WHITE),
    )
    return Model().add(ball, roll=70)


def fork_lift():
    """An obstacle that fills about the same ball, its forks towards +z."""
    truck = (
        Model()
        .box((0, 0.25, 0), (1.6, 0.65, 1.1), ORANGE, bevel=0.12)
        .box((0.1, 0.9, 0), (0.9, 0.65, 0.9), GLASS, taper=0.9)
    )
    truck.box((0.1, 1.55, 0), (1.1, 0.12, 1.05), YELLOW, floor=True).ball(
        (0.1, 1.76, 0), 0.14, RED, sides=6, rings=4, glow=1
    )
    for z in (-0.3, 0.3):
        truck.box((-0.86, 0.1, z), (0.1, 1.7, 0.12), INDIGO)
    truck.box((-1.3, 0.3, 0), (0.78, 0.78, 0.95), WOOD, bevel=0.06, floor=True)
    return Model().add(_on_wheels(truck, (-0.45, 0.5), 0.6, 0.3), (0, -1, -0.3), 90)
