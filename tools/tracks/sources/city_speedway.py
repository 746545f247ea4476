"""A lap of a sunny toy city: speedway, downtown, old town, harbour, beach and park, funfair."""

import numpy as np

from crowd import person
from model import UP, Model, around, rotation
from palette import *
from props import buildings, landmarks, nature, trackside
from source import *

# Where the districts begin, in metres of the lap.
DOWNTOWN, OLD_TOWN, HARBOUR, BEACH, FUNFAIR, SPEEDWAY = 90, 306, 478, 668, 950, 1372
PODIUM, CLOCK_TOWER, WINDMILL, BIG_WHEEL = (66, 6), (226, 180), (228, -140), (-50, -158)


def _afloat(x, z):
    return np.array([x, WATER_LEVEL, z])


def _any_tree(stage):
    return stage.pick([nature.tree(), nature.tree(), nature.tree(LIME), nature.tree(PINK), nature.pine()])


def _far_tree(stage):
    return stage.pick([nature.far_tree(), nature.far_tree(mix(LEAF, LIME, 0.6)), nature.far_tree(mix(LEAF, PINE, 0.6))])


def arrow_boards(stage):
    stage.mark_bends(trackside.arrow_board)


def speedway(stage):
    random = stage.random
    stage.paint_along(SPEEDWAY, stage.lap.length + DOWNTOWN, 18, PAVING)
    stage.span(0, trackside.gantry)
    stands = (
        (-56, LEFT, TEAL, "NUT & BOLT"),
        (-23, LEFT, CORAL, "FIZZ POP"),
        (22, LEFT, SKY, "TOYS"),
        (55, LEFT, ORANGE, "DONUTS"),
        (24, RIGHT, CORAL, "TURBO TOAST"),
        (57, RIGHT, TEAL, "FIZZ POP"),
    )
    for metres, side, colour, text in stands:
        stage.face_road(trackside.grandstand(random, colour, text), metres, side, 2.5)
        for along in (-10, 0, 10):
            stage.reserve(stage.beside(metres + along, side, 8), 6)
    stage.face_road(buildings.pit_building(), -34, RIGHT, 4)
    for metres in (-48, -34, -20):
        stage.reserve(stage.beside(metres, RIGHT, 9), 7)
    for metres, side in ((-76, LEFT), (-66, RIGHT), (76, LEFT), (76, RIGHT)):
        stage.face_road(trackside.floodlight(), metres, side, 6, room=1)
    stage.every(-100, -58, 7, BOTH, 2.4, lambda: trackside.flag(stage.pick(BRIGHTS)))
    stage.crowd(-14, -3, RIGHT)


def winners_square(stage):
    for radius, colour in ((29, PAVING), (21, mix(SKY, WHITE, 0.4)), (19, CREAM), (13, mix(YELLOW, WHITE, 0.4))):
        stage.paint_disc(*PODIUM, radius, colour)
    centre = stage.ground(*PODIUM)
    stage.put(trackside.trophy(), centre + (0, 0, 30), scale=1.3, room=7)
    for yaw, direction in around(22, 1):
        if 15 < yaw < 110 or 250 < yaw < 345:
            stage.put(trackside.flag(stage.pick(BRIGHTS), 10), centre + direction * 22)
            stage.try_put(nature.tree(stage.pick((PINK, LEAF, LIME))), centre + direction * 33, yaw, 2)
    for yaw, direction in around(110, 1):
        if 25 < yaw < 95 or 265 < yaw < 335:
            stage.put(person(stage.random, 2.2), centre + direction * stage.random.uniform(16, 20))


def downtown(stage):
    random = stage.random
    stage.paint_area((-112, 84, 150, 270), PAVING)
    stage.put(landmarks.needle(), stage.ground(-6, 250), room=12)
    stage.span(212, buildings.sky_bridge)
    for side in BOTH:
        stage.reserve(stage.beside(212, side, 9), 7)
    bakery = buildings.city_house(random, (3, 4)).add(landmarks.donut(), (0, 12.5, 5))
    stage.put(bakery, stage.beside(128, LEFT, 5), stage.lap.yaw(128) - 68)
    stage.reserve(stage.beside(128, LEFT, 11), 10)
    stage.paint_disc(46, 104, 27, GRASS)
    stage.put(landmarks.fountain(), stage.ground(40, 112), scale=1.3, room=9)
    stage.row(DOWNTOWN, OLD_TOWN - 12, LEFT, 4.5, lambda: buildings.city_house(random), gap=1)
    stage.row(176, OLD_TOWN - 12, RIGHT, 4.5, lambda: buildings.city_house(random, (3, 5)), gap=1)
    stage.every(DOWNTOWN, 176, 11, (RIGHT,), 5, lambda: nature.tree(PINK), room=2)
    stage.on_walls(DOWNTOWN, OLD_TOWN - 10, 22, BOTH, lambda: trackside.lamp(pennant=stage.pick(BRIGHTS)))
    for start, end, side in ((186, 204, LEFT), (222, 250, LEFT), (182, 204, RIGHT), (250, 290, RIGHT)):
        stage.crowd(start, end, side)
    _city_blocks(stage)


def _city_blocks(stage):
    """Streets with a tower in each block that has room; the tallest stand round the needle."""
    xs, zs = np.arange(-112, 151, 37), np.arange(85, 271, 37)
    for x in xs:
        stage.terrain.paint([(x, 0, zs[0]), (x, 0, zs[-1])], ASPHALT, 8)
    for z in zs:
        stage.terrain.paint([(xs[0], 0, z), (xs[-1], 0, z)], ASPHALT, 8)
    stage.paint_disc(46, 104, 27, GRASS)
    for x in xs[:-1] + 18.5:
        for z in zs[:-1] + 18.5:
            storeys = 24 - np.hypot(x - 30, z - 220) / 11 + stage.random.uniform(-5, 3)
            if np.hypot(x - 46, z - 104) > 36:
                stage.try_put(buildings.tower(stage.random, int(storeys)), stage.ground(x, z), 0, 12)
    for x, z in ((190, 122), (160, 96), (128, 58), (168, 128)):
        stage.try_put(buildings.tower(stage.random, stage.random.integers(6, 12)), stage.ground(x, z), 0, 12)


def old_town(stage):
    random = stage.random
    stage.paint_along(OLD_TOWN - 8, HARBOUR, 16, STONE)
    stage.paint_disc(*CLOCK_TOWER, 34, STONE)
    stage.span(OLD_TOWN, buildings.town_gate)
    for side in BOTH:
        stage.reserve(stage.beside(OLD_TOWN, side, 5), 5)
    stage.put(buildings.clock_tower(), stage.ground(CLOCK_TOWER[0], CLOCK_TOWER[1] + 14), 45, room=8)
    stage.row(OLD_TOWN + 7, HARBOUR - 14, LEFT, 3.6, lambda: buildings.town_house(random))
    stage.row(OLD_TOWN + 7, 345, RIGHT, 3.6, lambda: buildings.town_house(random))
    stage.row(446, 525, RIGHT, 3.6, lambda: buildings.town_house(random))
    stage.row(352, 440, RIGHT, 3.5, lambda: landmarks.stall(stage.pick(BRIGHTS)), gap=2)
    stage.row(OLD_TOWN, 440, LEFT, 22, lambda: buildings.town_house(random), gap=3)
    for metres in (324, 342, 398, 446, 464):
        stage.span(metres, trackside.bunting)
    for start, end in ((312, 340), (452, 476)):
        stage.crowd(start, end, LEFT)
    stage.crowd(352, 440, RIGHT)
    stage.scatter((196, 130, 256, 200), 30, lambda: _any_tree(stage), 4)


def harbour(stage):
    random = stage.random
    stage.paint_area((168, -40, 296, 120), CONCRETE)
    stage.span(561, landmarks.drawbridge_towers)
    stage.span(632, landmarks.portal_crane)
    stage.put(landmarks.lighthouse(), _afloat(322, 92))
    stage.put(landmarks.cargo_ship(random), _afloat(309, -6), 90)
    stage.put(landmarks.rubber_duck(), _afloat(300, 54), 160, scale=1.15)
    for x, z in (
        (345, 40),
        (380, 110),
        (350, -90),
        (410, -20),
        (325, -150),
        (372, -190),
        (300, -250),
        (230, -244),
        (236, 56),
        (204, 52),
        (460, 70),
    ):
        stage.put(landmarks.sailing_boat(stage.pick(BRIGHTS)), _afloat(x, z), random.uniform(-40, 40))
    stage.row(594, BEACH, LEFT, 2.5, lambda: landmarks.container_stack(random), gap=2)
    stage.row(594, BEACH - 6, RIGHT, 2.5, lambda: landmarks.container_stack(random), gap=1)
    stage.row(526, 552, RIGHT, 3.6, lambda: buildings.warehouse(random), gap=2)
    stage.row(596, 660, RIGHT, 16, lambda: buildings.warehouse(random), gap=2)
    for x in range(180, 240, 14):
        stage.put(buildings.town_house(random), stage.ground(x, 78), 0)
        stage.reserve((x, 0, 82), 7)
    stage.on_walls(HARBOUR, 550, 18, (LEFT,), lambda: trackside.lamp(WHITE, SKY))
    stage.every(HARBOUR, 550, 12, (LEFT,), 5, nature.palm)


def beach_and_park(stage):
    shortcut = stage.roadway.shortcuts[0]
    stage.terrain.paint(
        np.concatenate([stage.lap.point(np.arange(BEACH, 880, 4)), [(130, 0, -216), (300, 0, -216), (300, 0, -38)]]),
        SAND,
    )
    stage.put(landmarks.windmill(), stage.ground(*WINDMILL), 215, room=9)
    hub = stage.ground(*WINDMILL) + rotation(215) @ landmarks.WINDMILL_HUB
    stage.spin("WindmillSails", landmarks.windmill_sails(), hub, 215, (0, 0, 1), 30)
    stage.span(60, lambda half: trackside.banner_arch(half, "SHORTCUT", ORANGE, 6), shortcut)
    # Nothing tall may hide the way in.
    stage.every(BEACH + 8, 706, 4, (RIGHT,), 3.5, lambda: nature.bush(stage.pick((WHITE, PINK, YELLOW))))
    for metres in range(BEACH, 730, 10):
        stage.reserve(stage.beside(metres, RIGHT, 9), 9)
    stage.span(BEACH + 4, landmarks.life_ring)
    stage.put(landmarks.sand_castle(), stage.ground(279, -192), 160, room=13)
    stage.face_road(trackside.billboard("FIZZ POP", 16, 4), 838, LEFT, 12, room=8)
    stage.every(752, 800, 3.5, (LEFT,), 3.2, lambda: landmarks.surfboard(stage.pick(BRIGHTS)), room=0.3)
    stage.row(BEACH + 12, 745, LEFT, 3, lambda: landmarks.beach_hut(stage.pick(BRIGHTS)), gap=5)
    stage.every(BEACH, 880, 13, (LEFT,), 4, nature.palm, room=0.6)
    stage.every(750, 880, 9, (LEFT,), 9, lambda: landmarks.parasol(stage.pick(BRIGHTS)), room=1.5)
    stage.scatter_along(20, 170, (3, 6), 40, lambda: nature.bush(stage.pick((WHITE, PINK, YELLOW))), 1.4, road=shortcut)
    stage.scatter_along(20, 170, (4, 14), 50, lambda: _any_tree(stage), 3, road=shortcut)
    stage.scatter_along(BEACH, 690, (4, 30), 20, lambda: _any_tree(stage), 3.5)
    stage.scatter_along(860, 1010, (4, 26), 70, lambda: _any_tree(stage), 3.5)
    stage.scatter((190, -170, 226, -120), 16, lambda: _any_tree(stage), 4)
    stage.scatter((84, -96, 250, 36), 90, lambda: _far_tree(stage), 5)


def _roller_coaster(stage):
    """Runs round the outside of the long bend."""
    shares = np.linspace(0, 1, 56)
    metres = 1120 + 205 * shares
    rails = stage.lap.point(metres, 52 + 6 * np.sin(shares * 11))
    rails[:, 1] = 3 + np.sin(np.pi * shares) ** 0.6 * (22 + 11 * np.cos(shares * 7.5 * np.pi))
    stage.put(landmarks.roller_coaster(rails, stage.terrain.height(rails[:, 0], rails[:, 2]), train_at=16), (0, 0, 0))
    for point in rails:
        stage.reserve(point, 2)


def funfair(stage):
    stage.paint_disc(*BIG_WHEEL, 34, SAND)
    stage.span(FUNFAIR + 4, lambda half: trackside.balloon_arch(half, (CORAL, YELLOW, TEAL, SKY)))
    stage.span(1040, lambda half: landmarks.pylon(half, lambda z: stage.lap.height(1040 + z) - stage.lap.height(1040)))
    _roller_coaster(stage)
    for metres in (1018, 1092, 1112):
        stage.put(trackside.pier(stage.lap.height(metres), 10), stage.lap.point(metres), stage.lap.yaw(metres))
    stage.put(landmarks.big_wheel_frame(), stage.ground(*BIG_WHEEL), 245, room=18)
    stage.spin(
        "BigWheel", landmarks.big_wheel(), stage.ground(*BIG_WHEEL) + UP * landmarks.WHEEL_HUB, 245, (0, 0, 1), 7
    )
    for metres, colour in ((1150, CORAL), (1205, SKY), (1262, VIOLET), (1315, TEAL)):
        stage.put(
            landmarks.circus_tent(colour, 13), stage.beside(metres, RIGHT, 18), stage.lap.yaw(metres) + 70, room=14
        )
    ride = stage.beside(1234, RIGHT, 17)
    stage.reserve(ride, 6)
    stage.spin("SwingRide", landmarks.swing_ride(), ride, 0, (0, 1, 0), 50)
    for metres in (1178, 1289):
        stage.face_road(landmarks.ice_cream(), metres, RIGHT, 8, room=4)
    stage.row(1170, 1335, LEFT, 3.5, lambda: landmarks.stall(stage.pick(BRIGHTS)), gap=3)
    for metres in (1135, 1220, 1300):
        stage.span(metres, lambda half: trackside.bunting(half, 9.5))
    stage.span(1345, lambda half: trackside.balloon_arch(half, (PINK, WHITE, VIOLET, WHITE)))
    for start, end in ((1150, 1215), (1240, 1310)):
        stage.crowd(start, end, LEFT)
    for metres, side, text in ((925, LEFT, "DONUTS"), (985, RIGHT, "NUT & BOLT")):
        stage.put(
            trackside.billboard(text, 14, 5), stage.beside(metres, side, 9), stage.lap.yaw(metres) + side * 25, room=7
        )
    stage.on_walls(975, 1125, 15, BOTH, lambda: trackside.flag(stage.pick(BRIGHTS), 6))
    stage.scatter_along(1100, 1350, (6, 40), 90, lambda: _any_tree(stage), 4)


def outskirts(stage):
    random, centre = stage.random, stage.terrain.centre
    for area, count in (
        ((-190, -60, -40, 76), 34),
        ((84, -70, 180, 30), 14),
        ((40, -240, 130, -140), 14),
        ((160, 250, 340, 310), 16),
    ):
        stage.scatter(area, count, lambda: buildings.cottage(random), 9, (1, 1.2))
    for x, z in (
        (-262, -40),
        (-250, -110),
        (-290, -150),
        (-255, -190),
        (-300, -80),
        (-240, -262),
        (-170, -330),
        (-110, -345),
        (-205, -310),
        (-40, -340),
        (-250, 30),
        (-180, 150),
        (-160, 210),
    ):
        stage.put(buildings.tower(random, random.integers(6, 17)), (x, 0, z), random.uniform(0, 90))
    stage.scatter((-200, -290, 340, 320), 330, lambda: _far_tree(stage), 5, (1, 1.5))
    for yaw, direction in around(22, 1):
        position = centre + direction * random.uniform(540, 620)
        if not 70 < yaw < 175:
            stage.put_far(
                nature.hill(
                    random.uniform(100, 150), random.uniform(40, 75), mix(GRASS, PINE, random.uniform(0.1, 0.7))
                ),
                position,
            )
        if not 50 < yaw < 195 and random.random() < 0.7:
            stage.put_far(
                nature.mountain(random.uniform(150, 200), random.uniform(150, 230)), centre + direction * 790, yaw
            )
    for x, z, radius in ((620, -160, 70), (560, 40, 45), (330, -520, 80)):
        stage.put_far(nature.hill(radius, radius * 0.4, GRASS), _afloat(x, z))


def air(stage):
    balloons = (
        ((220, 60, -230), CORAL, YELLOW),
        ((-130, 75, -100), TEAL, WHITE),
        ((110, 65, -300), VIOLET, PINK),
        ((330, 70, -80), SKY, WHITE),
    )
    for index, (position, *colours) in enumerate(balloons, 1):
        drifting = Model().add(landmarks.hot_air_balloon(colours), (30, 0, 0))
        stage.spin(f"Balloon{index}", drifting, position, 70 * index, (0, 1, 0), 3)
    stage.spin("Airship", Model().add(landmarks.airship(), (0, 0, 90)), (20, 62, 0), 0, (0, 1, 0), -2.5)


TRACK = TrackSource(
    name="City_Speedway",
    road=RoadSource(
        corners=[
            Corner(0, 0),
            Corner(0, 150, 47, bank=4, marked=True),
            Corner(135, 150, 70, bank=2),
            Corner(272, 292, 47.3, bank=6, marked=True),
            Corner(272, -232, 44, marked=True),
            Corner(160, -110, 70, marked=True),
            Corner(-100, -110, 48, bank=6, marked=True),
            Corner(-100, -207, 48, bank=6, marked=True),
            Corner(0, -207, 48, bank=6, marked=True),
        ],
        widths=[
            (0, 20),
            (200, 20),
            (OLD_TOWN, 18),
            (370, 21),
            (440, 21),
            (520, 18),
            (590, 18),
            (630, 22),
            (700, 20),
            (1080, 20),
            (1150, 22),
            (1320, 22),
            (1390, 20),
        ],
        heights=[(0, 0), (225, 0), (350, 7), (420, 7), (530, 0), (945, 0), (1052, 9.4), (1085, 9.4), (1320, 0)],
        surfaces=[(0, "Asphalt"), (OLD_TOWN, "Cobbles"), (HARBOUR, "Asphalt"), (552, "Planks"), (596, "Asphalt")],
        verge_widths={
            LEFT: [
                (0, 1.5),
                (DOWNTOWN, 1.5),
                (125, 4),
                (200, 3),
                (OLD_TOWN, 1.5),
                (380, 3),
                (470, 3),
                (530, 0.5),
                (600, 0.5),
                (BEACH, 2),
                (740, 3),
                (790, 8),
                (850, 8),
                (900, 4),
                (1000, 0.5),
            ],
            RIGHT: [
                (0, 1.5),
                (DOWNTOWN, 1.5),
                (200, 3),
                (OLD_TOWN, 1.5),
                (470, 2),
                (530, 0.5),
                (600, 0.5),
                (BEACH, 2),
                (700, 3),
                (900, 4),
                (1000, 0.5),
                (1110, 0.5),
                (1160, 4),
                (1330, 4),
                (1380, 1.5),
            ],
        },
        verge_surfaces=[
            (0, "Grass"),
            (DOWNTOWN, "Paving"),
            (552, "Planks"),
            (596, "Paving"),
            (BEACH, "Sand"),
            (870, "Grass"),
            (1000, "Paving"),
            (1125, "Grass"),
        ],
        walls=[
            (0, Wall()),
            (DOWNTOWN, Wall(colours=(SKY, WHITE))),
            (OLD_TOWN, Wall(colours=(TILE, CREAM))),
            (HARBOUR, Wall(colours=(YELLOW, NAVY))),
            (BEACH, Wall(colours=(TEAL, WHITE))),
            (FUNFAIR, Wall(colours=(VIOLET, WHITE))),
            (SPEEDWAY, Wall()),
        ],
        bridges=[(552, 596), (1000, 1125)],
        jumps=[Jump(lip=574, ramp=22, rise=4.5, gap=10)],
        pads=[(236, 4.5), (544, -5.6), (544, 0), (544, 5.6), (905, -4), (1062, -4.5), (1400, 4.5)],
        coins=[
            (40, 70, 5, 5, 4),
            (125, 160, 6, 6, 5),
            (255, 285, -4, -4, 4),
            (375, 415, 6, 6, 5),
            (495, 520, 0, 0, 4),
            (785, 825, 6, 6, 5),
            (1025, 1050, -4.5, -4.5, 4),
            (1190, 1270, -6, -6, 7),
        ],
        item_boxes=[92, 458, 712, 1130],
        extra_boxes=[310, 930, 1350],
        forced_boxes=[(712, 0, "BOOST"), (1350, 0, "BOOSTX3")],
        billboards=[(526, LEFT, 5), (876, RIGHT, 5), (1026, LEFT, 5), (1376, RIGHT, 5)],
        clocks=[(215, -4), (470, 3), (700, 0), (940, 4), (1160, -5), (1420, 0)],
        collectables=[(175, 205, -3, -3, 3), (610, 634, 0, 0, 3), (1290, 1320, -4, 0, 3)],
        cheers=[(-85, 75, 0.5), (345, 440, 0.25), (1175, 1300, 0.25)],
        places=[(HARBOUR + 20, 870, "Sea", 0.18)],
        crossings=[196, 296, 492, 650],
    ),
    shortcuts=[
        RoadSource(
            corners=[Corner(272, -52), Corner(272, -110, 44), Corner(108, -110)],
            widths=[(0, 12.5), (65, 12.5), (110, 10.5), (200, 10.5)],
            surfaces=[(0, "Gravel")],
            walls=[(0, Wall("hedge", (LEAF, mix(LEAF, PINE, 0.3))))],
            # Far enough from the main road that its drivers are not lured into the hedge.
            coins=[(62, 110, 0, 0, 7)],
        )
    ],
    obstacles=[
        Obstacle("ForkLift", [(650, -8), (650, 8)], speed=4, radius=1.5),
        Obstacle(
            "BeachBall",
            [(972, 0), (980, 6.5), (998, 6.5), (1006, 0), (998, -6.5), (980, -6.5)],
            speed=7,
            radius=1.7,
            count=2,
            rolls=True,
        ),
    ],
    line_reach=0.5,
    checkpoints=[0, 270, 510, 960, 1230],
    camera_runs=[
        CameraRun(move=[(-128, 40, -222), (-128, 36, -185), (-118, 32, -150)], look=[(-30, 14, -140), (-10, 12, -100)]),
        CameraRun(move=[(5, 5, 44), (2, 3.5, 18), (0, 2.4, -5)], look=[(0, 8, -10), (0, 0.5, -32)]),
    ],
    podium=(*PODIUM, 180),
    land=(-208, -296, 352, 328),
    waters=[(296, -2000, 2000, 136), (176, 40, 296, 72), (136, -2000, 296, -208)],
    districts=[
        arrow_boards,
        speedway,
        winners_square,
        downtown,
        old_town,
        harbour,
        beach_and_park,
        funfair,
        outskirts,
        air,
    ],
)
