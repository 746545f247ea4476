"""Under a ringed planet: round a crater, past live wires, across the next in one long leap, into the base."""

import numpy as np

from climate import Climate
from crowd import person
from model import UP, Model, around, smoothstep
from palette import *
from props import nature, space, trackside
from props.space import HULL, MAGENTA
from source import *
from terrain import mound, swell

# Where the districts begin, in metres of the lap.
RIM, GARDEN, LEAP, TUBE, PLAZA, BASE = 120, 300, 540, 800, 1005, 1090
LIP, GAP, SWITCHES, PODIUM = 636, 32, (397, 1218), (62, 0)
TURNTABLE = Turntable(1040, 0, 15, speed=-24)
DARK_DUST, PIT_LEVEL = rgb("#8678C4"), -6


def _craters():
    """x, z, radius, depth."""
    small = np.random.default_rng(4).uniform((-120, -290, 14), (430, 330, 30), (46, 3))
    return [
        (310, 19, 62, 30),
        (66, 128, 48, 14),
        (170, 10, 60, 14),
        *((x, z, radius, radius / 4) for x, z, radius in small),
    ]


def relief(x, z):
    height = 2 + 2.5 * swell(x, z, 80)
    for east, north, radius, depth in _craters():
        share = np.hypot(x - east, z - north) / radius
        height = height + depth * (0.4 * np.exp(-(((share - 1) / 0.25) ** 2)) - smoothstep(1, 0.35, share))
    return height * smoothstep(0.35, 0, mound(x, z, PODIUM, 80))


def soil(points, normals):
    x, height, z = np.moveaxis(points, -1, 0)
    dust = mix(
        REGOLITH,
        DARK_DUST,
        np.maximum(smoothstep(0, -7, height), 0.5 * smoothstep(0.2, 0.5, swell(x, z, 40, 1)))[..., None],
    )
    pocks = smoothstep(0.85, 0.95, swell(x, z, 7, 2)) * 0.12
    return mix(dust, WHITE, 0.35 * smoothstep(4, 9, height)[..., None]) * (1 - pocks[..., None])


def sky(random):
    giant = space.planet(
        250, (ORANGE, STONE, CORAL, ORANGE, CREAM, YELLOW, CORAL), (CREAM, mix(ORANGE, CREAM, 0.5), PINK)
    )
    planets = Model().add(giant, nature.sky_point(172, 17, 1050), 172, pitch=-14, roll=18)
    planets.add(
        space.planet(120, (WHITE, SKY, SKY, LEAF, SKY, WHITE, SKY, LEAF, LEAF, SKY)),
        nature.sky_point(18, 17),
        18,
        roll=-25,
    )
    planets.add(space.planet(55, (PINK, MAGENTA, PINK)), nature.sky_point(275, 15), 275, roll=30)
    return nature.stars(random, 800).add(nature.in_the_sky(planets))


def _building(stage):
    colour = stage.pick((TEAL, ORANGE, MAGENTA, SKY))
    dome = Model().add(space.dome(9, colour), (0, 0, 10))
    return stage.pick([dome, space.habitat(stage.random)])


def base(stage):
    end = stage.lap.length + RIM
    stage.mark_bends(trackside.arrow_board)
    stage.span(0, lambda half: trackside.gantry(half, HULL, "MOON BASE"))
    stage.paint_along(BASE + 60, end, 26, mix(STEEL, HULL, 0.4))
    for metres, side, colour in ((-24, LEFT, VIOLET), (24, LEFT, TEAL), (-24, RIGHT, ORANGE)):
        stage.face_road(trackside.grandstand(stage.random, colour, "VANTOR"), metres, side, 2.5)
        for along in (-10, 0, 10):
            stage.reserve(stage.beside(metres + along, side, 8), 6)
    stage.crowd(6, 50, RIGHT)
    for metres, side, distance, colour in ((95, LEFT, 22, CORAL), (135, LEFT, 34, TEAL), (1130, LEFT, 26, VIOLET)):
        stage.put(space.rocket(colour), stage.beside(metres, side, distance), scale=1.25, room=18)
    for side in BOTH:
        stage.row(BASE, end, side, 4, lambda: _building(stage), gap=4)
    for metres in SWITCHES:
        stage.put(space.coils(), stage.lap.point(metres), stage.lap.yaw(metres), room=14)


def winners_square(stage):
    centre = stage.ground(*PODIUM)
    for radius, colour in ((22, NEON), (20.5, NAVY), (13, VIOLET)):
        stage.paint_disc(*PODIUM, radius, colour)
    stage.put(space.rocket(YELLOW), centre + (0, 0, 36), scale=0.7, room=10)
    for yaw, direction in around(70, 1):
        if 25 < yaw < 95 or 265 < yaw < 335:
            stage.put(person(stage.random, 2.2), centre + direction * stage.random.uniform(16, 20))


def crater_rim(stage):
    stage.on_walls(RIM, GARDEN, 16, (LEFT,), lambda: space.beacon(NEON))
    stage.put(space.dome(22, ORANGE), stage.ground(66, 128), room=26)
    stage.spin("Saucer", Model().add(space.saucer(), (70, 0, 0), roll=12), (80, 40, 150), 0, (0, 1, 0), 14)
    for number, metres in enumerate((185, 240, 470), 1):
        foot = stage.beside(metres, LEFT, 24)
        stage.put(space.mast(), foot, scale=1.6, room=12)
        stage.spin(f"Dish{number}", Model().add(space.dish(), scale=1.6), foot + UP * 17.5, 100 * number, (0, 1, 0), 14)


def garden(stage):
    random = stage.random
    stage.paint_along(GARDEN, 385, 24, mix(TEAL, REGOLITH, 0.45))
    stage.scatter_along(GARDEN - 10, 385, (3, 24), 70, lambda: space.toadstool(random), 3, (0.9, 1.9))
    stage.scatter_along(GARDEN, 385, (2, 8), 16, space.alien_egg, 1.2, (1, 2))
    for distance in (5, 14):
        stage.every(415, LEAP, 10, BOTH, distance, space.solar_panel, room=3.5)


def leap(stage):
    lap = stage.lap
    stage.span(LEAP + 22, lambda half: trackside.banner_arch(half, "LOW GRAVITY", VIOLET))
    for index, (beyond, lift) in enumerate(((-14, 3), (4, 7), (22, 9), (40, 8), (58, 5))):
        centre = lap.point(LIP + beyond) * (1, 0, 1) + UP * (lap.base_height(LIP) + lift)
        stage.put(space.hoop(16, (NEON, MAGENTA)[index % 2]), centre, lap.yaw(LIP))
    pool = lap.point(LIP + GAP / 2 + np.array([[-48], [48]]), [-52, 52]) * (1, 0, 1) + UP * PIT_LEVEL
    stage.animate("Pool", nature.water_sheet(pool, "Track/Plasma", 30), "WaterController")
    stage.reserve(lap.point(LIP + GAP / 2), 45)
    for metres in (LIP - 24, LIP - 4, LIP + GAP + 5, LIP + GAP + 25):
        stage.put(trackside.pier(30, 10), lap.point(metres), lap.yaw(metres))
    stage.on_walls(LIP + 70, TUBE - 8, 16, BOTH, lambda: space.beacon(MAGENTA))


def tube(stage):
    for index, metres in enumerate(range(TUBE + 2, PLAZA - 6, 13)):
        stage.span(metres, lambda half: space.light_frame(half, (NEON, MAGENTA, YELLOW)[index // 5 % 3]))
    stage.span(TUBE - 4, lambda half: trackside.banner_arch(half, "MOON BASE", TEAL, 10))
    for metres, side, radius in ((830, LEFT, 24), (880, RIGHT, 18), (960, LEFT, 20)):
        stage.put(space.dome(radius, TEAL), stage.beside(metres, side, radius + 8), room=radius + 2)


def plaza(stage):
    place = stage.lap.point(TURNTABLE.metres, TURNTABLE.across, 0.08)
    model, speed = space.turntable(TURNTABLE.radius, TURNTABLE.speed), TURNTABLE.speed
    stage.spin("Turntable", model, place, 0, (0, 1, 0), speed, is_floor=True)
    stage.spin("Halo", Model().add(space.hoop(17, NEON), pitch=78), place + UP * 15, 0, (0, 1, 0), speed)
    for side in BOTH:
        stage.crowd(PLAZA + 12, BASE - 20, side)
    stage.on_walls(PLAZA + 8, BASE, 14, BOTH, lambda: space.beacon(YELLOW))


def wasteland(stage):
    random, length = stage.random, stage.lap.length
    stage.scatter_along(
        RIM, BASE, (4, 36), 80, lambda: nature.crystals(random, stage.pick((NEON, MAGENTA, LIME))), 3.5, (1.2, 3.2)
    )
    stage.scatter_along(0, length, (3, 45), 230, lambda: nature.boulder(random, DARK_DUST, REGOLITH), 2.5, (0.6, 2.6))
    stage.scatter((90, -90, 250, 100), 9, lambda: _building(stage), 20)
    for yaw, direction in around(34, 1):
        profile = np.array([(1, -0.02), (0.55, 0.45), (0.25, 0.85), (0, 1)]) * (
            random.uniform(80, 140),
            random.uniform(40, 105),
        )
        far = nature.crag(random, profile, (DARK_DUST, REGOLITH, HULL), 7, 0.25)
        stage.put_far(far, stage.terrain.centre + direction * random.uniform(500, 680))


TRACK = TrackSource(
    name="Moon_Base",
    climate=Climate(
        sun_yaw=75,
        sun_pitch=36,
        sunlit=(1.04, 0.96, 1.16),
        sky_light=(0.52, 0.46, 0.76),
        ground_light=(0.74, 0.66, 0.9),
        zenith="#07061F",
        haze="#41238A",
        haze_reach=(150, 1300),
    ),
    sky=sky,
    relief=relief,
    soil=soil,
    plain=mix(REGOLITH, DARK_DUST, 0.3),
    road=RoadSource(
        corners=[
            Corner(0, 0),
            Corner(0, 290, 66, bank=16, marked=True),
            Corner(150, 140, 60, marked=True),
            Corner(310, 230, 50, bank=5, marked=True),
            Corner(310, -230, 56, bank=6, marked=True),
            Corner(170, -130, 52, marked=True),
            Corner(0, -220, 54, marked=True),
        ],
        widths=[
            (0, 20),
            (90, 20),
            (160, 22),
            (760, 22),
            (TUBE, 20),
            (PLAZA - 25, 20),
            (1025, 32),
            (1055, 32),
            (1120, 22),
            (1235, 22),
            (1270, 20),
        ],
        heights=[(0, 0), (70, 0), (210, 9), (370, 2), (425, 2), (LIP - 50, 6), (LIP + 90, 6), (900, 0)],
        surfaces=[(0, "Panels")],
        verge_widths={
            side: [(0, 1), (420, 1), (470, 4), (LEAP, 0.5), (1080, 0.5), (1130, 4), (1200, 1)] for side in BOTH
        },
        verge_surfaces=[(0, "Dust")],
        walls=[
            (at, Wall("rail", (HULL, CONCRETE), stripe))
            for at, stripe in ((0, NEON), (GARDEN, LIME), (LEAP, MAGENTA), (TUBE, NEON), (PLAZA, ORANGE))
        ],
        edge_colour=NEON,
        kerb_colours=(MAGENTA, WHITE),
        bridges=[(LIP - 44, LIP + GAP + 44)],
        jumps=[Jump(lip=LIP, ramp=26, rise=5.5, gap=GAP, floor=PIT_LEVEL)],
        gravity=[(LIP - 12, LIP + 120, 0.28)],
        tunnels=[
            Tunnel(
                TUBE,
                PLAZA - 5,
                (HULL, mix(HULL, SLATE, 0.4)),
                (STEEL, HULL, ORANGE, HULL),
                (0.55, 0.52, 0.7),
                ridge_height=15,
                spread=6,
                roughness=0,
            )
        ],
        turntables=[TURNTABLE],
        switches=SWITCHES,
        props=[("AlienEgg", GARDEN + 12 + 9 * index, across) for index, across in enumerate((7, -3, 4, -8, 0, 8))],
        crates=[(1100, -8), (1103, -5.5), (1110, 8)],
        pads=[(208, -7), (LIP - 36, -6.5), (LIP - 36, 0), (LIP - 36, 6.5), (930, 0)],
        coins=[
            (30, 60, -5, -5, 4),
            (160, 255, 6, 6, 7),
            (450, 500, 6, 6, 5),
            (745, 775, 0, 0, 4),
            (830, 880, 5, 5, 5),
            (1028, 1052, 10, 10, 4),
            (1125, 1165, 6, 6, 4),
        ],
        item_boxes=[105, 535, 788, 1190],
        extra_boxes=[288, 920, 1075],
        forced_boxes=[(105, 0, "BOOST"), (788, 0, "BOOSTX3")],
        billboards=[(153, RIGHT, 5), (460, LEFT, 5), (592, RIGHT, 5), (1030, RIGHT, 5)],
        clocks=[(200, 0), (440, 0), (735, 0), (960, -3), (1150, 0), (1290, 0)],
        collectables=[(70, 94, 3, 3, 3), (555, 579, 0, 0, 3), (965, 989, -3, -3, 3)],
        cheers=[(-55, 55, 0.5), (PLAZA, BASE - 15, 0.25)],
        places=[(TUBE, PLAZA - 45, "Base", 0.22), (BASE + 30, 1270, "Base", 0.15)],
    ),
    line_reach=0.5,
    checkpoints=[0, 290, 520, 790, 1080],
    camera_runs=[
        CameraRun(move=[(332, 26, 92), (326, 22, 76), (316, 18, 58)], look=[(305, 22, -20), (310, 18, -40)]),
        CameraRun(move=[(5, 5, 44), (2, 3.5, 18), (0, 2.4, -5)], look=[(0, 8, -10), (0, 0.5, -32)]),
    ],
    podium=(*PODIUM, 180),
    land=(-136, -304, 448, 336),
    districts=[base, winners_square, crater_rim, garden, leap, tube, plaza, wasteland],
)
