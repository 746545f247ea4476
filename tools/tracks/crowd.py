"""The onlookers: flat figures cut out of one picture, which their shader turns to the camera and lets hop."""

import numpy as np
from PIL import Image

from atlas import CELL, FINER, Canvas
from model import LIGHT_UV, Model
from palette import *

MATERIAL = "Track/Crowd"
COLUMNS, ROWS = 8, 4
HAIRS = (BARK * 0.7, INDIGO, YELLOW, ORANGE, CONCRETE)


def _arms(canvas, pose, shirt, skin):
    for side, is_raised in ((-1, pose in (0, 1, 2)), (1, pose != 4)):
        hand = (50 + side * 29, 36) if is_raised else (50 + side * 23, 80)
        if is_raised and side > 0 and pose in (1, 3):
            canvas.line([hand, (hand[0] - 5, 4)], 2.5, WHITE)
            canvas.polygon([(74, 4), (97, 11), (77, 22)], CORAL if pose == 1 else YELLOW)
        canvas.line([(50 + side * 10, 62), hand], 9, shirt * 0.9)
        canvas.disc(*hand, 5.5, skin)


def _head(canvas, skin, hair, cap):
    canvas.disc(50, 35, 20.5, hair if cap is None else cap)
    canvas.box(31.5, 30, 68.5, 57, skin, 13)
    if cap is not None:
        canvas.box(27, 27, 73, 33, cap * 0.8, 2.5)
    for side in (-1, 1):
        canvas.disc(50 + side * 7.5, 40, 2.6, INDIGO)
        canvas.disc(50 + side * 13, 46, 2.8, mix(skin, CORAL, 0.4))
    canvas.disc(50, 48.5, 4.6, RED * 0.6)
    canvas.box(44, 43.5, 56, 47, skin)


def _figure(index):
    canvas, shirt, skin = Canvas(1, None), BRIGHTS[index % len(BRIGHTS)], SKINS[index % len(SKINS)]
    for left in (38, 52):
        canvas.box(left, 80, left + 10, 98, NAVY, 3)
    _arms(canvas, index % 5, shirt, skin)
    canvas.box(35, 54, 65, 86, shirt, 9)
    if index % 3 == 1:
        canvas.box(35, 68, 65, 74, WHITE)
    _head(canvas, skin, HAIRS[index // 2 % len(HAIRS)], BRIGHTS[(index + 3) % 4] if index % 7 < 2 else None)
    return canvas.image.reduce(FINER)


def picture():
    image = Image.new("RGBA", (COLUMNS * CELL, ROWS * CELL))
    for index in range(COLUMNS * ROWS):
        image.paste(_figure(index), (index % COLUMNS * CELL, index // COLUMNS * CELL))
    return image


def person(random, height=2.5):
    """Larger than life, so that a crowd reads from the road."""
    height *= random.uniform(0.9, 1.1)
    corner = np.array([random.integers(COLUMNS), random.integers(ROWS)])
    area = np.concatenate([corner + 0.01, corner + 0.99]) / (COLUMNS, ROWS, COLUMNS, ROWS)
    model = Model().picture((0, height / 2, 0), (0.02, height), area, glow=1, material=MATERIAL)
    zeal = random.uniform(0, 0.85)
    model.meshes()[MATERIAL].vertices[:, LIGHT_UV] = [(side * height / 2, zeal) for side in (-1, -1, 1, 1)]
    return model
