"""A night of northern lights: up the switchbacks, through the ice cave, off the ski jump, over the lake."""

import numpy as np

from climate import Climate
from crowd import person
from model import Model, around, smoothstep
from palette import *
from props import alpine, nature, trackside
from props.alpine import GRANITE
from source import *
from terrain import mound, swell

# Where the districts begin, in metres of the lap.
CLIMB, CAVE, SLOPE, LAKE, FOREST, VILLAGE = 110, 590, 800, 1050, 1200, 1370
LIP, PODIUM, LAKE_CENTRE = 900, (62, 10), (250, -45)
BANK, RED_AND_WHITE = Wall("bank", (SNOW, mix(SNOW, ICE, 0.15))), Wall(colours=(RED, WHITE))


def relief(x, z):
    slope = 46 * smoothstep(50, 290, z) + 40 * mound(x, z, (130, 350), 90) + (4 + 4 * swell(x, z, 60))
    chasm = 34 * np.maximum.reduce([mound(x, z, (east, 120), 42) for east in (265, 300, 335)])
    return (slope - chasm) * smoothstep(0.25, 0, mound(x, z, LAKE_CENTRE, 150)) * (1 - mound(x, z, PODIUM, 110))


def soil(points, normals):
    x, _, z = np.moveaxis(points, -1, 0)
    snow = mix(SNOW, ICE, 0.1 + 0.08 * swell(x, z, 20, 1)[..., None])
    lake = smoothstep(101, 99, np.hypot(x - LAKE_CENTRE[0], z - LAKE_CENTRE[1]) + 7 * swell(x, z, 50, 2))
    ice = mix(ICE, WHITE, 0.5 * np.exp(-((swell(x, z, 22, 3) * 22) ** 2))[..., None])
    return mix(mix(snow, GRANITE, smoothstep(0.8, 0.72, normals[..., 1:2])), ice, lake[..., None])


def sky(random):
    moon = Model().ball(nature.sky_point(205, 21), 60, CREAM, sides=20, rings=10)
    return nature.stars(random, 520).add(nature.in_the_sky(moon)).add(alpine.aurora(random))


def village(stage):
    random, end = stage.random, stage.lap.length + CLIMB
    stage.mark_bends(trackside.arrow_board)
    stage.span(0, lambda half: trackside.gantry(half, SKY).lamp((0, 7, -14), WHITE * 0.35, 26))
    for side in BOTH:
        stage.crowd(-38, -4, side)
        stage.crowd(6, 50, side)
    stage.face_road(alpine.chalet(random).add(trackside.board("HOT COCOA", (0, 5, -1.2), (8, 2))), 24, LEFT, 5, room=9)
    stage.put(alpine.festive_fir(), stage.beside(88, LEFT, 13), scale=2.8, room=10)
    for side in BOTH:
        stage.row(VILLAGE, end, side, 5, lambda: alpine.chalet(random), gap=3)
    stage.row(VILLAGE, end, LEFT, 24, lambda: alpine.chalet(random), gap=8)
    for metres in (-70, -48, -26, 24, 46, 68):
        stage.span(metres, alpine.fairy_lights)
    for metres in (VILLAGE - 16, VILLAGE - 8, VILLAGE):
        stage.span(metres, alpine.candy_arch)


def winners_square(stage):
    centre = stage.ground(*PODIUM)
    for radius, colour in ((21, RED), (19.5, WHITE), (13, ICE)):
        stage.paint_disc(*PODIUM, radius, colour)
    stage.put(alpine.festive_fir().lamp((0, 4, -15), WHITE * 0.4, 34), centre + (0, 0, 30), scale=2, room=8)
    for yaw, direction in around(70, 1):
        if 25 < yaw < 95 or 265 < yaw < 335:
            stage.put(person(stage.random, 2.2), centre + direction * stage.random.uniform(16, 20))


def climb(stage):
    for index, metres in enumerate(range(CLIMB, CAVE - 10, 24)):
        stage.on_walls(metres, metres + 1, 1, (BOTH[index % 2],), alpine.street_lamp)
    for centre in ((128, 143), (72, 229)):
        stage.put(alpine.festive_fir(), stage.ground(*centre), scale=2.2, room=8)
    for metres, side in ((240, RIGHT), (275, RIGHT), (310, RIGHT), (430, LEFT), (465, LEFT), (500, LEFT)):
        stage.face_road(alpine.chalet(stage.random), metres, side, 7, room=14)
    stage.crowd(255, 300, RIGHT)
    stage.crowd(440, 490, LEFT)
    feet = np.array([stage.ground(100, z) for z in (62, 124, 208, 250, 312)])
    stage.put(alpine.ski_lift(feet), (0, 0, 0))
    stage.span(368, lambda half: trackside.banner_arch(half, "SKI LIFT", RED))


def ice_cave(stage):
    random = stage.random
    stage.span(CAVE - 3, lambda half: trackside.banner_arch(half, "SUMMIT", NAVY))
    for index, metres in enumerate(range(CAVE + 12, SLOPE - 4, 9)):
        colour = (NEON, rgb("#5CFFB0"), VIOLET, PINK)[index // 3 % 4]
        stage.inside(metres, BOTH[index % 2], lambda: nature.crystals(random, colour, 17), inset=-0.5, lift=0.8)
        stage.span(metres, lambda half: alpine.icicles(random, half))
    for x, z, radius, height in ((205, 395, 70, 125), (110, 375, 70, 150), (375, 345, 50, 90)):
        stage.put(alpine.peak(random, radius, height), (x, 30, z), room=radius * 0.7)


def ski_jump(stage):
    stage.span(LIP - 62, lambda half: trackside.banner_arch(half, "JUMP!", RED))
    stage.on_walls(SLOPE + 10, LIP, 12, BOTH, lambda: trackside.flag(stage.pick(BRIGHTS), 6))
    for metres in (LIP - 26, LIP - 4, LIP + 22, LIP + 42):
        stage.put(trackside.pier(34, 10), stage.lap.point(metres), stage.lap.yaw(metres))
    for side in BOTH:
        for metres in (LIP - 45, LIP + 62, LIP + 125):
            stage.face_road(trackside.floodlight().lamp((0, 12, -14), WHITE * 0.3, 36), metres, side, 5, room=2)
        stage.crowd(LIP + 66, LIP + 100, side)
        stage.face_road(trackside.grandstand(stage.random, (RED, SKY)[side > 0], "VANTOR"), LAKE - 6, side, 3, room=18)
    stage.scatter_along(LIP - 15, LIP + 35, (2, 30), 26, lambda: nature.crystals(stage.random, NEON), 3, (2, 4.5))


def lake(stage):
    random = stage.random
    stage.span(LAKE + 16, lambda half: trackside.banner_arch(half, "THIN ICE", SKY))
    for metres, side in ((1095, LEFT), (1128, RIGHT), (1160, LEFT), (1190, RIGHT)):
        stage.face_road(alpine.igloo(), metres, side, 12, room=7)
    stage.put(alpine.snowman().lamp((0, 1, -2), WHITE * 0.3, 30), stage.ground(232, -22), 290, scale=12, room=14)
    stage.every(LAKE + 25, FOREST, 5.5, BOTH, 3.4, alpine.penguin, room=0.6)
    stage.scatter_along(LAKE, FOREST, (10, 36), 22, lambda: nature.crystals(random, ICE), 3, (1.2, 2.6))
    stage.reserve((LAKE_CENTRE[0], 0, LAKE_CENTRE[1]), 100)


def forest(stage):
    random = stage.random
    for index, metres in enumerate(range(FOREST + 15, VILLAGE - 20, 24)):
        stage.on_walls(metres, metres + 1, 1, (BOTH[index % 2],), alpine.street_lamp)
    stage.every(FOREST + 50, VILLAGE - 20, 30, BOTH, 6, alpine.festive_fir, room=3)
    stage.scatter_along(0, stage.lap.length, (4, 30), 520, alpine.fir, 3, (0.9, 1.7))
    stage.scatter_along(CLIMB, CAVE, (3, 14), 50, lambda: nature.boulder(random, GRANITE, SNOW), 2.5, (1, 2))
    stage.scatter((-110, -210, 400, 330), 420, lambda: alpine.fir(2, 5), 5, (1.3, 2.1))
    for yaw, direction in around(24, 1):
        far = alpine.peak(random, random.uniform(140, 200), random.uniform(80, 190))
        stage.put_far(far, stage.terrain.centre + direction * random.uniform(600, 760))


def _snowball_way(metres, across):
    """From the slope above, down the road towards those who climb, and over its edge."""
    return [
        (metres + 8, -19, 2),
        (metres, -9, 0),
        (metres - 16, across, 0),
        (metres - 34, across, 0),
        (metres - 50, 10, 0),
        (metres - 56, 19, -5),
    ]


TRACK = TrackSource(
    name="Aurora_Peak",
    climate=Climate(
        sun_yaw=25,
        sun_pitch=38,
        sunlit=(0.72, 0.82, 1.0),
        sky_light=(0.42, 0.5, 0.84),
        ground_light=(0.58, 0.62, 0.88),
        zenith="#0C1250",
        haze="#3563B8",
        haze_reach=(60, 1250),
    ),
    sky=sky,
    sky_effects=["Aurora", "Snowfall"],
    relief=relief,
    soil=soil,
    plain=SNOW * (0.67, 0.8, 1),
    road=RoadSource(
        corners=[
            Corner(0, 0),
            Corner(0, 100, 46, bank=4, marked=True),
            Corner(170, 100, 42, bank=7, marked=True),
            Corner(170, 186, 42, bank=7, marked=True),
            Corner(30, 186, 42, bank=7, marked=True),
            Corner(30, 272, 42, bank=7, marked=True),
            Corner(200, 272, 90),
            Corner(300, 310, 48, bank=6, marked=True),
            Corner(300, -130, 78, marked=True),
            Corner(140, -70, 70),
            Corner(0, -140, 46, bank=5, marked=True),
        ],
        widths=[
            (0, 20),
            (60, 20),
            (140, 23),
            (540, 23),
            (CAVE, 20),
            (980, 20),
            (LAKE + 20, 28),
            (FOREST, 28),
            (1290, 21),
            (1430, 20),
        ],
        heights=[(0, 0), (55, 0), (380, 23), (700, 44), (SLOPE - 15, 44), (LAKE - 10, 0)],
        surfaces=[
            (0, "Cobbles"),
            (CLIMB - 30, "Piste"),
            (LIP - 38, "Planks"),
            (LIP + 50, "Piste"),
            (LAKE, "Ice"),
            (FOREST, "Piste"),
            (VILLAGE, "Cobbles"),
        ],
        verge_widths={
            side: [
                (0, 1.5),
                (80, 1.5),
                (140, 3),
                (540, 3),
                (CAVE, 0.8),
                (960, 0.8),
                (LAKE, 2),
                (1120, 4),
                (1340, 3),
                (1400, 1.5),
            ]
            for side in BOTH
        },
        verge_surfaces=[(0, "Snow")],
        walls=[
            (0, RED_AND_WHITE),
            (CLIMB, BANK),
            (CAVE, Wall(colours=(ICE, WHITE))),
            (SLOPE, RED_AND_WHITE),
            (LAKE, BANK),
            (VILLAGE, RED_AND_WHITE),
        ],
        kerb_colours=(RED, WHITE),
        bridges=[(LIP - 38, LIP + 50)],
        jumps=[Jump(lip=LIP, ramp=24, rise=6.5, gap=16, floor=2)],
        gravity=[(LIP - 4, LIP + 70, 0.6)],
        tunnels=[
            Tunnel(
                CAVE,
                SLOPE,
                (mix(ICE, WHITE, 0.3), ICE, mix(ICE, WHITE, 0.55)),
                (GRANITE, SNOW, SNOW),
                gloom=(0.62, 0.7, 0.85),
                height=12,
            )
        ],
        patches=[Patch("Ice", 622, 3.5, 4), Patch("Ice", 684, -4, 3.5)],
        props=[
            ("Snowman", LAKE + 35 + 14 * index, across) for index, across in enumerate((-8, 5, -2, 10, -10, 2, 8, -5))
        ],
        pads=[(358, 5), (560, -4.5), (LIP - 34, -5.6), (LIP - 34, 0), (LIP - 34, 5.6), (1300, 0)],
        coins=[
            (20, 48, 5, 5, 4),
            (235, 310, -6, -6, 6),
            (425, 500, 6, 6, 6),
            (715, 760, 5, 5, 5),
            (965, 1000, 0, 0, 4),
            (1095, 1160, 9, 9, 5),
            (1350, 1395, 5, 5, 4),
        ],
        item_boxes=[122, 540, 822, 1212],
        extra_boxes=[385, 1025, 1320],
        forced_boxes=[(122, 0, "BOOSTX3"), (1212, 0, "BOOST")],
        billboards=[(174, RIGHT, 5), (422, LEFT, 5), (820, LEFT, 5), (1267, RIGHT, 5)],
        clocks=[(215, -4), (470, 4), (690, 3), (980, 0), (1230, 0), (1440, 0)],
        collectables=[(345, 369, -3, -3, 3), (645, 669, 0, 0, 3), (1245, 1269, -3, -3, 3)],
        cheers=[(-60, 60, 0.45), (250, 305, 0.2), (LIP + 40, LAKE + 15, 0.5)],
        places=[(350, CAVE - 45, "Wind", 0.18), (CAVE, SLOPE, "IceCave", 0.18), (LAKE + 60, FOREST + 60, "Wind", 0.18)],
    ),
    volleys=[
        Volley(
            "Snowball",
            [_snowball_way(200, -5), _snowball_way(206, 0), _snowball_way(212, 5)],
            speed=13,
            radius=1.9,
            seconds=2.4,
        )
    ],
    line_reach=0.45,
    checkpoints=[0, 280, 560, 820, 1030, 1290],
    camera_runs=[
        CameraRun(move=[(-16, 24, -62), (-8, 20, -40), (0, 16, -22)], look=[(14, 22, 60), (30, 24, 110)]),
        CameraRun(move=[(5, 5, 44), (2, 3.5, 18), (0, 2.4, -5)], look=[(0, 8, -10), (0, 0.5, -32)]),
    ],
    podium=(*PODIUM, 180),
    land=(-136, -232, 432, 440),
    districts=[village, winners_square, climb, ice_cave, ski_jump, lake, forest],
)
