"""A flat loop through a meadow, with bends to both sides and one boost pad: for tests and for learning."""

from model import around
from palette import *
from props import nature, trackside
from source import *


def meadow(stage):
    random = stage.random
    stage.span(0, trackside.gantry)
    stage.mark_bends(trackside.arrow_board)
    stage.face_road(trackside.grandstand(random, SKY, "VANTOR"), 25, LEFT, 3, room=20)
    stage.every(60, 100, 18, (LEFT, RIGHT), 3, lambda: trackside.flag(stage.pick(BRIGHTS)))
    stage.paint_disc(48, 0, 22, PAVING)
    stage.scatter_along(
        0,
        stage.lap.length,
        (6, 45),
        230,
        lambda: stage.pick([nature.far_tree(), nature.far_tree(LIME), nature.pine()]),
        4,
    )
    for yaw, position in around(14, 480):
        stage.put_far(
            nature.hill(random.uniform(120, 180), random.uniform(35, 80), mix(GRASS, PINE, random.random())),
            stage.terrain.centre + position,
        )


TRACK = TrackSource(
    name="Test_Loop",
    road=RoadSource(
        corners=[
            Corner(0, 0),
            Corner(0, 170, 55, marked=True),
            Corner(290, 170, 55, marked=True),
            Corner(290, -10, 50, marked=True),
            Corner(160, -10, 55, marked=True),
            Corner(160, -140, 55, marked=True),
            Corner(0, -140, 55, marked=True),
        ],
        widths=[(0, 22)],
        verge_widths={LEFT: [(0, 6)], RIGHT: [(0, 6)]},
        pads=[(260, 0)],
        cheers=[(0, 50, 0.3)],
        coins=[(60, 84, -4, -4, 4)],
        item_boxes=[320, 700],
        extra_boxes=[500],
        forced_boxes=[(320, 0, "BOOST")],
        clocks=[(300, 0), (560, 0), (820, 0)],
        collectables=[(280, 300, 4, 4, 3)],
    ),
    checkpoints=[0, 230, 450, 680, 880],
    camera_runs=[
        CameraRun(move=[(-30, 32, 90), (0, 30, 125), (25, 28, 135)], look=[(60, 0, 170), (110, 0, 165)]),
        CameraRun(move=[(6, 4, 35), (3, 3, 10), (-2, 2.5, -8)], look=[(0, 5, -10), (0, 1, -35)]),
    ],
    podium=(56, 0, 270),
    land=(-96, -240, 392, 264),
    districts=[meadow],
)
