"""Red rock at sundown: out of a frontier town, through a giant's jaws and ribs, down a gold mine, over the gorge."""

import numpy as np

from climate import Climate
from crowd import person
from model import UP, Model, around, rotation, smoothstep
from palette import *
from props import desert, nature, trackside
from props.desert import STRATA, TIMBER
from source import *
from terrain import mound, swell

# Where the districts begin, in metres of the lap.
OIL_FIELD, BONES, MINE, GORGE, FORD, RANCH, TOWN = 120, 322, 492, 868, 1056, 1170, 1345
MINE_END, LIP, CART_CROSSINGS = 792, 925, (640, 668)
PODIUM, RIVER_LEVEL = (178, 10), -6
SHOPS = ("SALOON", "BANK", "HOTEL", "SHERIFF", "DONUTS", "NUT & BOLT", "TOYS")
FENCE, ROCKS = Wall("planks", (WOOD, mix(WOOD, TIMBER, 0.4))), Wall("bank", (STRATA[1], STRATA[3], STRATA[4]))


def relief(x, z):
    gorge = np.maximum.reduce([mound(x, z, (-95 + 22 * step, -139 + 20 * step), 46) for step in range(-3, 3)])
    level = np.maximum(mound(x, z, (215, 0), 210), mound(x, z, (25, -160), 100))
    return (7 + 5 * swell(x, z, 70)) * (1 - level**0.3) - 26 * gorge


def soil(points, normals):
    x, height, z = np.moveaxis(points, -1, 0)
    sand = mix(DUNE, mix(DUNE, RUST, 0.5), smoothstep(0, 0.7, swell(x, z, 45, 1))[..., None])
    ripples = 1 + 0.03 * np.sin(x * 1.1 + 4 * swell(x, z, 25, 2))[..., None]
    layers = np.array(STRATA)[(height / 2.5 % len(STRATA)).astype(int) % len(STRATA)]
    return mix(sand * ripples, layers, smoothstep(0.93, 0.85, normals[..., 1:2]))


def sky(random):
    sun = Model().ball(nature.sky_point(290, 9, 1300), 105, rgb("#FFE45E"), sides=24, rings=12)
    return nature.clouds(random, 14, shade=rgb("#FFB070"), light=rgb("#F08CB0")).add(nature.in_the_sky(sun))


def _plant(stage):
    return stage.pick([desert.cactus(stage.random), desert.cactus(stage.random), desert.prickly_pear()])


def _camp_fire(stage, position):
    stage.put(desert.fire_place(), position, room=3)
    stage.fix("Fire", position)


def town(stage):
    random, end = stage.random, stage.lap.length + OIL_FIELD - 10
    stage.mark_bends(trackside.arrow_board)
    stage.span(0, lambda half: trackside.gantry(half, WOOD, "DRY GULCH"))
    for side in BOTH:
        stage.crowd(-38, -4, side)
        stage.crowd(6, 70, side)
        stage.row(TOWN, end, side, 6.5, lambda: desert.store(random, stage.pick(SHOPS)), gap=2.5)
    for metres in (36, 66, 96):
        stage.span(metres, trackside.bunting)
    stage.face_road(desert.water_tower(), 122, RIGHT, 9, room=6)
    stage.face_road(desert.wagon(), 136, LEFT, 6, room=5)


def winners_square(stage):
    centre = stage.ground(*PODIUM)
    for radius, colour in ((22, TILE), (20, CREAM), (13, mix(YELLOW, WHITE, 0.4))):
        stage.paint_disc(*PODIUM, radius, colour)
    stage.put(trackside.trophy(), centre + (0, 0, 30), scale=1.3, room=7)
    for yaw, direction in around(70, 1):
        if 25 < yaw < 95 or 265 < yaw < 335:
            stage.put(person(stage.random, 2.2), centre + direction * stage.random.uniform(16, 20))
    for x in (-20, 20):
        stage.put(desert.cactus(stage.random), centre + (x, 0, 22), scale=1.5)


def oil_field(stage):
    for metres, side, distance in (
        (165, RIGHT, 12),
        (200, RIGHT, 16),
        (228, LEFT, 10),
        (246, RIGHT, 9),
        (180, LEFT, 16),
    ):
        stage.face_road(desert.derrick(), metres, side, distance, room=6)
        stage.paint_disc(*stage.beside(metres, side, distance)[::2], 6, mix(INDIGO, CLAY, 0.3))
    stage.face_road(trackside.billboard("FIZZ POP", 14, 3), 280, LEFT, 8, room=7)


def bones(stage):
    stage.span(BONES + 17, desert.skull)
    for metres in range(BONES + 36, BONES + 116, 8):
        height = 14 + 4 * np.sin((metres - BONES - 30) / 28)
        stage.span(metres, lambda half: desert.rib_pair(half, height))
    for step in range(9):
        stage.put(
            Model().ball(UP, 2.6 - step * 0.2, desert.BONE),
            stage.beside(BONES + 120 + step * 4, RIGHT, 4 + step),
            room=2,
        )


def mine(stage):
    random = stage.random
    stage.span(MINE, desert.mine_mouth)
    for metres in range(MINE + 18, MINE_END, 24):
        stage.span(metres, desert.pit_props)
    for index, metres in enumerate(range(MINE + 30, MINE_END - 10, 12)):
        colour = (NEON, VIOLET, PINK)[index // 7 % 3]
        find = nature.crystals(random, colour, 13) if index % 3 else desert.gold_heap(random)
        stage.inside(metres, BOTH[index % 2], lambda: find, inset=-0.6, lift=0.6)
    for metres in CART_CROSSINGS:
        stage.span(metres, desert.rails)
    for metres, side, radius, height in (
        (545, LEFT, 26, 58),
        (590, RIGHT, 30, 48),
        (690, LEFT, 28, 66),
        (735, RIGHT, 26, 52),
    ):
        stage.put(desert.mesa(random, radius, height), stage.beside(metres, side, radius * 1.7), room=radius)
    _camp_fire(stage, stage.beside(MINE - 14, LEFT, 6))
    stage.face_road(desert.wagon(), MINE - 26, LEFT, 9, room=4)


def gorge(stage):
    lap = stage.lap
    for metres in (*range(GORGE + 10, LIP, 11), *range(LIP + 14, LIP + 60, 11)):
        stage.span(metres, lambda half: desert.trestle(30, half))
    stage.span(LIP - 42, lambda half: trackside.banner_arch(half, "JUMP!", TIMBER))
    river = lap.point(LIP + 6 + np.array([[-45], [45]]), [-95, 95]) * (1, 0, 1) + UP * RIVER_LEVEL
    stage.animate("River", nature.water_sheet(river, "Track/StillWater", 30), "WaterController")
    for corner in np.linspace(river.mean(axis=0)[0], river.mean(axis=0)[1], 9):
        stage.reserve(corner, 20)

    # The fall faces those who come out of the mine.
    cliff, yaw = lap.point(LIP + 32, 68) * (1, 0, 1), lap.yaw(LIP) + 55
    stage.put(desert.mesa(stage.random, 27, 62), cliff - UP * 12, room=30)
    course = np.array([(0, 51.5, 0), (0, 51, -27), (0, 44, -33), (0, 20, -38), (0, RIVER_LEVEL, -46)])
    fall = (course[:, None] + [(6, 0, 0), (-6, 0, 0)]) @ rotation(yaw).T + cliff
    stage.animate("Waterfall", nature.water_sheet(fall, "Track/RunningWater", 22), "FlowingWaterController", speed=0.9)
    stage.fix("Spray", fall[-1].mean(axis=0))
    stage.span(1012, lambda half: desert.rock_arch(stage.random, half))


def oasis(stage):
    creek = stage.lap.point(FORD + 10, np.linspace(-50, 50, 11))
    stage.terrain.paint(creek, mix(GRASS, DUNE, 0.25), 44)
    stage.terrain.paint(creek, rgb("#3CC4D8"), 20)
    for point in creek:
        stage.reserve(point, 9)
    stage.scatter_along(FORD - 22, FORD + 42, (2, 26), 60, nature.palm, 1.5, (1, 1.5))
    stage.scatter_along(FORD - 20, FORD + 40, (2, 12), 24, lambda: nature.bush(PINK), 1.4)


def ranch(stage):
    shortcut = stage.roadway.shortcuts[0]
    stage.span(78, lambda half: trackside.banner_arch(half, "SHORTCUT", TIMBER, 6), shortcut)
    for metres in range(1110, 1160, 8):
        stage.reserve(stage.beside(metres, LEFT, 6), 7)
    pump = stage.beside(1270, LEFT, 16)
    stage.put(desert.wind_pump(), pump, 250, room=4)
    stage.spin("WindWheel", desert.wind_wheel(), pump + rotation(250) @ (0, 16, -1), 250, (0, 0, 1), 70)
    stage.paint_along(RANCH, RANCH + 60, 22, mix(GRASS, DUNE, 0.5))
    stage.scatter_along(RANCH, RANCH + 60, (2, 18), 50, desert.pumpkin, 1.2, (1, 2.2))
    stage.every(1240, 1320, 20, (RIGHT,), 9, desert.wagon, room=4)
    stage.crowd(1245, 1310, RIGHT)
    stage.span(TOWN - 8, lambda half: desert.rock_arch(stage.random, half))


def wilderness(stage):
    random, length = stage.random, stage.lap.length
    for metres in random.uniform(OIL_FIELD, TOWN, 70):
        radius = random.uniform(13, 26)
        position = stage.beside(metres, stage.pick(BOTH), radius * 1.6 + random.uniform(8, 50))
        stage.try_put(desert.mesa(random, radius, random.uniform(18, 40)), position - UP * 2, 0, radius * 1.5)
    stage.scatter_along(OIL_FIELD, TOWN, (5, 30), 50, lambda: desert.hoodoo(random), 4, (0.7, 1.5))
    stage.scatter_along(0, length, (2, 30), 260, lambda: _plant(stage), 2)
    stage.scatter_along(0, length, (2, 20), 170, lambda: nature.boulder(random, stage.pick(STRATA)), 2, (0.6, 1.6))
    stage.scatter_along(70, 200, (2, 12), 30, lambda: _plant(stage), 2, road=stage.roadway.shortcuts[0])
    for yaw, direction in around(26, 1):
        if not 275 < yaw < 305:
            far = desert.mesa(random, random.uniform(30, 85), random.uniform(70, 150))
            stage.put_far(far, stage.terrain.centre + direction * random.uniform(470, 760))


TRACK = TrackSource(
    name="Sunset_Canyon",
    climate=Climate(
        sun_yaw=110,
        sun_pitch=27,
        sunlit=(1.1, 0.98, 0.84),
        sky_light=(0.7, 0.6, 0.8),
        ground_light=(1.0, 0.76, 0.72),
        zenith="#6B4FC8",
        haze="#FFB27A",
        haze_reach=(70, 1150),
    ),
    sky=sky,
    relief=relief,
    soil=soil,
    plain=DUNE * (1, 0.9, 0.8),
    road=RoadSource(
        corners=[
            Corner(240, 0),
            Corner(240, 190, 46, bank=5, marked=True),
            Corner(110, 150, 60, bank=3, marked=True),
            Corner(10, 260, 50, bank=5, marked=True),
            Corner(-140, 180, 55, bank=4, marked=True),
            Corner(-70, 40, 60, bank=3, marked=True),
            Corner(-150, -80, 52, bank=5, marked=True),
            Corner(-40, -200, 55, bank=5, marked=True),
            Corner(90, -120, 70),
            Corner(240, -220, 48, bank=5, marked=True),
        ],
        widths=[
            (0, 20),
            (150, 22),
            (300, 22),
            (BONES, 19),
            (MINE, 19.5),
            (800, 19.5),
            (1000, 20),
            (1100, 21),
            (1320, 22),
            (1390, 20),
        ],
        heights=[
            (0, 0),
            (130, 0),
            (400, 9),
            (MINE - 20, 9),
            (630, -1),
            (675, -1),
            (GORGE, 12),
            (LIP + 25, 12),
            (FORD, 0),
        ],
        surfaces=[(0, "Clay"), (GORGE, "Planks"), (LIP + 62, "Clay"), (FORD, "Shallows"), (FORD + 20, "Clay")],
        verge_widths={
            side: [
                (0, 1.5),
                (110, 1.5),
                (160, 4),
                (290, 4),
                (BONES, 1),
                (830, 1),
                (GORGE, 0.5),
                (990, 0.5),
                (1100, 3),
                (1320, 3),
                (1380, 1.5),
            ]
            for side in BOTH
        },
        verge_surfaces=[
            (0, "Planks"),
            (110, "Dunes"),
            (MINE, "Gravel"),
            (GORGE, "Planks"),
            (LIP + 62, "Dunes"),
            (FORD - 12, "Grass"),
            (FORD, "Shallows"),
            (FORD + 20, "Grass"),
            (FORD + 32, "Dunes"),
        ],
        walls=[
            (0, FENCE),
            (OIL_FIELD, ROCKS),
            (MINE, FENCE),
            (MINE_END, Wall("planks", (TEAL, CREAM))),
            (LIP + 62, ROCKS),
            (RANCH, FENCE),
        ],
        kerb_colours=(TEAL, CREAM),
        bridges=[(GORGE, LIP + 62)],
        jumps=[Jump(lip=LIP, ramp=22, rise=4.5, gap=11, floor=RIVER_LEVEL)],
        tunnels=[
            Tunnel(MINE, MINE_END, (rgb("#B9705A"), rgb("#A05C58"), rgb("#C9825E")), STRATA, gloom=(0.55, 0.52, 0.7))
        ],
        patches=[Patch("Oil", 226, -5, 2.4), Patch("Oil", 240, 5.5, 2.4)],
        props=[("Pumpkin", RANCH + 14 + 6 * index, across) for index, across in enumerate((-6, 4, -2, 7, 1, -7, 5))],
        crates=[(70, 7.5), (73, 5.5), (100, -7.5), (768, -6.5), (771, -4)],
        pads=[(372, 0), (LIP - 30, -5.6), (LIP - 30, 0), (LIP - 30, 5.6), (FORD - 8, 5), (1350, 4.5)],
        coins=[
            (30, 60, -5, -5, 4),
            (150, 195, -6, -6, 5),
            (385, 420, -3, -5, 4),
            (550, 595, -5, -5, 5),
            (700, 735, 5, 5, 4),
            (975, 1010, -5, -5, 4),
            (1245, 1305, -6, -6, 6),
        ],
        item_boxes=[105, 468, 808, 1040],
        extra_boxes=[300, 622, 1335],
        forced_boxes=[(1040, 0, "BOOST"), (105, 0, "BOOSTX3")],
        billboards=[(267, RIGHT, 5), (462, RIGHT, 5), (850, RIGHT, 5), (1191, LEFT, 5)],
        clocks=[(215, 0), (470, 3), (700, 0), (960, -4), (1200, 0), (1420, 0)],
        collectables=[(340, 364, 0, 0, 3), (750, 774, 3, 3, 3), (1140, 1164, 4, 4, 3)],
        cheers=[(-60, 80, 0.45), (1240, 1315, 0.25)],
        places=[
            (OIL_FIELD + 40, MINE - 45, "Wind", 0.18),
            (MINE, MINE_END, "Mine", 0.22),
            (GORGE - 15, LIP + 62, "River", 0.15),
            (FORD - 25, FORD + 45, "River", 0.18),
        ],
    ),
    shortcuts=[
        RoadSource(
            corners=[Corner(38, -152), Corner(110, -107.7, 80), Corner(240, -92, 38), Corner(240, -50)],
            widths=[(0, 12.5), (80, 12.5), (120, 11), (170, 13)],
            surfaces=[(0, "Gravel")],
            walls=[(0, FENCE)],
            crates=[(82, across) for across in (-4.4, -2.2, 0, 2.2, 4.4)],
            pads=[(130, 0)],
            coins=[(95, 120, 0, 0, 4)],
        )
    ],
    obstacles=[
        Obstacle("MineCart", [(CART_CROSSINGS[0], -9), (CART_CROSSINGS[0], 9)], speed=6, radius=1.4),
        Obstacle("MineCart", [(CART_CROSSINGS[1], 9), (CART_CROSSINGS[1], -9)], speed=4.5, radius=1.4),
    ],
    line_reach=0.5,
    checkpoints=[0, 280, 560, 800, 1020],
    camera_runs=[
        CameraRun(move=[(118, 22, 184), (110, 17, 172), (98, 12, 168)], look=[(54, 16, 208), (52, 15, 214)]),
        CameraRun(move=[(245, 5, 44), (242, 3.5, 18), (240, 2.4, -5)], look=[(240, 8, -10), (240, 0.5, -32)]),
    ],
    podium=(*PODIUM, 180),
    land=(-256, -304, 344, 352),
    districts=[town, winners_square, oil_field, bones, mine, gorge, oasis, ranch, wilderness],
)
