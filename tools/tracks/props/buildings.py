"""Houses, from shops with awnings to the towers of the skyline. Their fronts stand on z = 0."""

import numpy as np

import atlas
from model import Model
from palette import *
from props.trackside import awning, board

BAY, STOREY, FOUNDATION = 4.2, 4.0, 4
SHOPS = ("DONUTS", "TOYS", "HOTEL", "PIZZA", "FIZZ POP", "NUT & BOLT")
ROOFS = (TILE, TILE, CORAL, SLATE, mix(TEAL, NAVY, 0.3))


def _wall(bays, storeys, paint, style, cell, street_level):
    model = Model()
    for storey, bay in np.ndindex(storeys, bays):
        shown = street_level[bay % len(street_level)] if storey == 0 and street_level else style
        centre = ((bay + 0.5 - bays / 2) * cell[0], (storey + 0.5) * cell[1], 0)
        model.picture(centre, cell, atlas.area((shown, paint)))
    return model


def block(bays, depth, storeys, paint, style, street_level=(), cell=(BAY, STOREY)):
    """Four walls of windows on a foundation that reaches into any slope. No roof."""
    width, deep = bays * cell[0], depth * cell[0]
    model = Model().box((0, -FOUNDATION, deep / 2), (width, FOUNDATION, deep), FACADES[paint] * 0.75)
    sides = (
        (bays, (0, 0, 0), 0),
        (depth, (-width / 2, 0, deep / 2), 90),
        (depth, (width / 2, 0, deep / 2), -90),
        (bays, (0, 0, deep), 180),
    )
    for count, middle, yaw in sides:
        model.add(_wall(count, storeys, paint, style, cell, street_level if yaw == 0 else ()), middle, yaw)
    return model


def _flat_roof(model, width, depth, height, colour):
    return model.box(
        (0, height, depth / 2), (width + 0.9, 1.0, depth + 0.9), WHITE, mix(colour, STEEL, 0.5), bevel=0.25, floor=True
    )


def pitched_roof(width, depth, rise, wall, colour):
    """Its gable faces the front; its eaves are at height 0."""
    half = width / 2
    model = Model().slab([(-half, 0), (0, rise), (half, 0)], 0, depth, wall)
    eaves = (half + 0.6, -0.6 * rise / half)
    plane = [(0, rise), (0, rise + 0.7), (eaves[0], eaves[1] + 0.7), eaves]
    model.slab(plane, -0.6, depth + 0.6, colour)
    return model.slab([(-x, y) for x, y in plane[::-1]], -0.6, depth + 0.6, colour)


def _any(random, choices):
    return list(choices)[random.integers(len(choices))]


def _shop_front(random, width):
    return Model().add(awning(width - 1.2, 1.9, 1.1, (_any(random, BRIGHTS), WHITE), 1.2), (0, 4.2, 0))


def town_house(random):
    paint, bays, storeys = _any(random, FACADES), random.integers(2, 4), random.integers(2, 5)
    width, height, roof = bays * BAY, storeys * STOREY, _any(random, ROOFS)
    model = block(bays, 2, storeys, paint, _any(random, ("shutters", "shutters", "arch")), ("shop", "door", "shop"))
    if bays == 2 or random.random() < 0.4:
        model.add(pitched_roof(width, 2 * BAY, width * 0.62, FACADES[paint], roof), (0, height, 0))
        model.picture((0, height + 1.7, -0.06), (2.8, 2.8), atlas.area(("window", paint)))
    else:
        model.add(pitched_roof(2 * BAY, width - 1.2, 4.2, FACADES[paint], roof), (0.6 - width / 2, height, BAY), 90)
    model.box((width * 0.25, height + 1, BAY * 1.3), (1.2, 4.6, 1.2), CREAM, INDIGO)
    return model.add(_shop_front(random, width)) if random.random() < 0.5 else model


def cottage(random):
    paint = _any(random, FACADES)
    model = block(2, 2, 2, paint, "window", ("window", "door"))
    return Model().add(
        model.add(pitched_roof(2 * BAY, 2 * BAY, 4.4, FACADES[paint], _any(random, ROOFS)), (0, 2 * STOREY, 0)),
        (0, 0, -BAY),
    )


def city_house(random, storeys=(3, 7)):
    paint, bays, count = _any(random, FACADES), random.integers(3, 6), random.integers(*storeys)
    width, depth, height = bays * BAY, 3 * BAY, count * STOREY
    model = block(bays, 3, count, paint, _any(random, ("window", "office", "arch")), ("shop", "door", "shop", "shop"))
    _flat_roof(model, width, depth, height, FACADES[paint]).add(_shop_front(random, width))
    choice = random.random()
    if choice < 0.45:
        model.add(board(_any(random, SHOPS), (0, 5.6, -0.4), (8, 2)))
    elif choice < 0.7:
        model.add(board(_any(random, SHOPS), (0, height + 2.7, 1), (12, 3)))
    if choice > 0.6:
        tank = [(0.9, 0), (0.9, 1.5), (1.9, 1.5), (1.9, 4.5), (2.2, 4.5), (0, 6)]
        model.lathe(tank, None, (width / 4, height + 1, depth / 2), 8, bands=(STEEL, WOOD, WOOD, TILE, TILE))
    return model


def tower(random, storeys):
    """Stands on its middle. A cell of its walls shows three storeys."""
    paint, style, cell = _any(random, FACADES), _any(random, ("windows", "glass")), (10, 11)
    count = max(storeys // 3, 2)
    model = _flat_roof(block(2, 2, count, paint, style, cell=cell), 20, 20, count * 11, FACADES[paint])
    crown, top = random.random(), count * 11 + 1
    if crown < 0.4:
        model.add(_flat_roof(block(1, 1, 1, paint, style, cell=(12, 11)), 12, 12, 11, FACADES[paint]), (0, top, 4))
        model.lathe([(0.7, 0), (0.1, 14)], CORAL, (0, top + 12, 10), 4)
    elif crown < 0.65:
        model.box((0, top, 10), (18, 11, 18), _any(random, (TEAL, CORAL, NAVY)), taper=0.08)
    else:
        model.box((3, top, 8), (7, 3, 6), CONCRETE)
    return Model().add(model, (0, 0, -10))


def pit_building(bays=7):
    """Garages under a row of offices."""
    width = bays * 6
    model = Model().box((0, -2, 5), (width, 7, 10), WHITE)
    for bay in range(bays):
        door = Model().picture((0, 0, 0), (4, 5), atlas.area("ribs"))
        model.add(door.tinted(BRIGHTS[bay]), ((bay + 0.5) * 6 - width / 2, 2, -0.06), roll=90)
    model.add(block(bays, 1, 1, "sky", "office", cell=(6, 4.4)), (0, 5, 2))
    model.box((0, 9.4, 4), (width + 2, 0.9, 10), CORAL, WHITE, bevel=0.3, floor=True)
    return model.add(board("VANTOR", (0, 12.2, 1), (14, 3.5)))


def warehouse(random):
    paint = _any(random, ("coral", "sky", "butter", "mint"))
    model = block(4, 4, 2, paint, "office", ("window",)).add(
        pitched_roof(4 * BAY, 4 * BAY, 3.6, FACADES[paint], SLATE), (0, 2 * STOREY, 0)
    )
    return model.box((0, -1, 0), (8.6, 6.6, 0.3), WHITE).add(
        Model().picture((0, 2.5, -0.22), (7.6, 5.2), atlas.area("ribs")).tinted(NAVY * 1.4)
    )


def sky_bridge(half):
    """Two towers, joined over the road."""
    model = Model()
    for side in (-1, 1):
        leg = _flat_roof(block(3, 3, 8, "lilac", "office", ("shop",)), 3 * BAY, 3 * BAY, 8 * STOREY, VIOLET)
        model.add(leg, (side * (half + 2), 0, 0), side * 90)
    bays = round((half + 2) / 2.1)
    link = block(bays, 2, 1, "cream", "office", cell=((2 * half + 4) / bays, STOREY))
    model.add(Model().put("Track/Pictures", link.meshes()["Track/Pictures"]), (0, 11.5, -BAY))
    for height in (10, 15.5):
        model.box((0, height, 0), (2 * half + 4, 1.5, 2 * BAY + 1.2), VIOLET, WHITE, floor=True)
    return model.add(board("TURBO TOAST", (0, 19, -BAY), (16, 4)))


def town_gate(half):
    """An arch between two round towers."""
    model, spring, top = Model(), 5, 14
    angles = np.linspace(np.pi, 0, 11)
    arch = np.stack([(half + 0.5) * np.cos(angles), spring + 5.5 * np.sin(angles)], axis=1)
    for index, (a, b) in enumerate(zip(arch, arch[1:])):
        model.slab([a, (a[0], top), (b[0], top), b], -2.5, 2.5, STONE)
        model.slab(
            [a - (0, 0.1), a * (1.04, 1) + (0, 1.1), b * (1.04, 1) + (0, 1.1), b - (0, 0.1)],
            -2.8,
            2.8,
            (CORAL, CREAM)[index % 2],
        )
    for x in np.linspace(2 - half, half - 2, 7):
        model.box((x, top, -1.9), (2, 1.5, 1.2), STONE, CREAM)
    for side in (-1, 1):
        foot = (side * (half + 4.3), 0, 0)
        model.lathe(
            [(4.5, -4), (4.3, 8), (4.1, 16), (5, 17), (5, 19.5)], None, foot, 12, bands=(STONE, STONE, CREAM, CREAM)
        )
        model.lathe([(0, 19.5), (5.8, 19.5), (2.2, 24.5), (0, 30)], TILE, foot, 12)
        model.lathe([(4.9, -4), (4.9, 2.6), (4.4, 3.2)], TILE, foot, 12)
        banner = [(-1.4, 8), (-1.4, 14.5), (1.4, 14.5), (1.4, 8), (0, 6.6)]
        model.slab([(foot[0] + x, y) for x, y in banner], -4.6, -4, SKY).ball(
            (foot[0], 11.5, -4.6), (0.9, 0.9, 0.2), YELLOW
        )
    return model.add(board("OLD TOWN", (0, 13.2, -3), (10, 2.5)))


def clock_tower():
    model = Model().add(block(2, 2, 6, "peach", "arch", ("door",), cell=(4.5, 4.4)), (0, 0, -4.5))
    model.box((0, 26.4, 0), (11, 1, 11), WHITE, floor=True).box((0, 27.4, 0), (9.6, 9, 9.6), CREAM)
    for yaw in range(0, 360, 90):
        model.add(Model().picture((0, 31.9, -4.88), (8.4, 8.4), atlas.area("clock"), glow=0.4), yaw=yaw)
    model.box((0, 36.4, 0), (11.4, 1, 11.4), WHITE, floor=True).box((0, 37.4, 0), (10.4, 13, 10.4), TEAL, taper=0.04)
    return model.ball((0, 51, 0), 1.1, YELLOW)
