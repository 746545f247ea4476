"""The repeating pictures of what is driven on: each covers 8 by 8 metres."""

import numpy as np
from PIL import Image, ImageDraw
from scipy.ndimage import gaussian_filter

from palette import *

SIZE = 256
ROWS, COLUMNS = np.mgrid[:SIZE, :SIZE]


def to_image(colours):
    return Image.fromarray(np.uint8(np.round(np.clip(colours, 0, 1) * 255)))


def _noise(seed, blur):
    noise = gaussian_filter(np.random.default_rng(seed).normal(size=(SIZE, SIZE)), blur, mode="wrap")
    return noise / noise.std()


def _tinted(colour, change):
    return to_image(colour * (1 + change[..., None]))


def _tiles(colour, width, length, stagger, variety):
    row = ROWS // length
    shifted = (COLUMNS + row % 2 * stagger) % SIZE
    shades = np.random.default_rng(width).normal(size=(SIZE // length, SIZE // width))[row, shifted // width]
    joints = gaussian_filter(((ROWS % length < 1) | (shifted % width < 1)) * 1.0, 0.6, mode="wrap")
    return _tinted(colour, shades * variety - joints * 0.3 + _noise(2, 1) * 0.008)


def _water(colour=WATER):
    crests = np.exp(-((_noise(8, (5, 11)) - 0.9) ** 2) * 14)
    return to_image(mix(colour * (1 + 0.035 * _noise(9, 14)[..., None]), WHITE, 0.3 * crests[..., None]))


def ground_pictures():
    mown = np.tanh(4 * np.sin(ROWS * 2 * np.pi / SIZE))
    return {
        "Asphalt": _tinted(ASPHALT, _noise(1, 0.7) * 0.028 + _noise(2, (14, 4)) * 0.014 + _noise(3, 20) * 0.008),
        "Grass": _tinted(GRASS, mown * 0.045 + _noise(4, 0.8) * 0.03 + _noise(5, 6) * 0.012),
        "Sand": _tinted(SAND, _noise(6, 0.6) * 0.014 + _noise(7, (2.5, 12)) * 0.02),
        "Gravel": _tinted(GRAVEL, _noise(8, 1.0) * 0.05 + _noise(9, (20, 6)) * 0.025),
        "Paving": _tiles(PAVING, 32, 32, 0, 0.018),
        "Cobbles": _tiles(rgb("#B79A98"), 32, 16, 16, 0.045),
        "Planks": _tiles(WOOD, 128, 16, 64, 0.045),
        "Water": _water(),
        "Shallows": _water(rgb("#3CC4D8")),
        "Clay": _tinted(CLAY, _noise(10, 0.8) * 0.025 + _noise(11, (30, 2)) * 0.03 + _noise(12, 14) * 0.012),
        "Dunes": _tinted(DUNE, _noise(6, 0.6) * 0.014 + _noise(7, (2.5, 12)) * 0.025),
        "Oil": to_image(INDIGO * 0.8 + 0.13 * (1 + np.sin(_noise(13, 14)[..., None] * 3 + (0, 2, 4))) * (0.9, 0.5, 1)),
        "Snow": _tinted(SNOW * 0.97, _noise(14, 0.6) * 0.012 + _noise(15, 7) * 0.014),
        "Piste": _tinted(
            rgb("#9FABDA"), _noise(16, (40, 1.2)) * 0.03 + _noise(17, 0.7) * 0.018 + _noise(18, 16) * 0.012
        ),
        "Ice": _ice(),
        "Dust": _tinted(REGOLITH, _noise(19, 1) * 0.03 - np.clip(_noise(20, 4) - 1.3, 0, 0.5) * 0.3),
        "Panels": _tiles(rgb("#5E6AB0"), 128, 128, 0, 0.04),
    }


def _ice():
    cracks = np.exp(-(_noise(21, 22) ** 2) * 900) + 0.5 * np.exp(-(_noise(22, 12) ** 2) * 500)
    return to_image(mix(ICE * (1 + 0.05 * _noise(23, 18)[..., None]), WHITE, 0.55 * cracks[..., None].clip(0, 1)))


def flame_picture():
    """Tongues that repeat from left to right."""
    heat = ROWS / SIZE - 0.28 + 0.17 * _noise(24, (40, 7))
    colours = mix(mix(RED, ORANGE, np.clip(heat * 5, 0, 1)[..., None]), YELLOW, np.clip(heat * 3 - 1, 0, 1)[..., None])
    return to_image(np.dstack([colours, heat > 0])).reduce(2)


def aurora_picture():
    """A curtain of light to be added to the sky: sharp and green below, fading into violet above."""
    height = 1 - ROWS / SIZE
    rays = (1 + 0.25 * _noise(25, (200, 3))).clip(0)
    strength = np.clip(height / 0.1, 0, 1) ** 2 * np.clip(0.97 - height, 0, 1) ** 1.4 * rays
    return to_image(
        mix(rgb("#2CFF9E"), rgb("#C850FF"), np.clip(height * 1.8 - 0.35, 0, 1)[..., None]) * strength[..., None]
    )


def boost_picture():
    """A chevron that points to the top."""
    image = to_image(np.broadcast_to(mix(ORANGE, rgb("#FF3D1F"), 0.6), (SIZE * 2, SIZE * 2, 3)))
    brush = ImageDraw.Draw(image)
    for colour, depth in ((YELLOW, 270), (WHITE, 90)):
        outline = [(0, 220), (256, 10), (512, 220), (512, 220 + depth), (256, 10 + depth), (0, 220 + depth)]
        brush.polygon(outline, tuple(np.uint8(colour * 255)))
    return image.reduce(4)
