"""Pictures that hold all facades and signs, so that a whole street is drawn in one call."""

from functools import cache, partial

import numpy as np
from PIL import Image, ImageDraw, ImageFont

from palette import *

WIDTH, CELL = 2048, 128
SHEETS = {"Pictures": 1024, "Signs": 512}  # and their heights
FINER = 3  # painted this much larger, for smooth edges
FONT = "/usr/share/fonts/truetype/noto/NotoSans-BoldItalic.ttf"
PANE, PANE_LIGHT = rgb("#3C78D8"), rgb("#8FD6FF")


class Canvas:
    """A cell to paint, 100 units high; y runs down. Without a colour it is clear."""

    def __init__(self, cells_wide, colour):
        size = (cells_wide * CELL * FINER, CELL * FINER)
        self.image = Image.new("RGBA", size) if colour is None else Image.new("RGB", size, _ink(colour))
        self.brush, self.unit = ImageDraw.Draw(self.image), self.image.height / 100
        self.width = 100 * cells_wide

    def _pixels(self, values):
        return (np.ravel(values) * self.unit).round().tolist()

    def box(self, left, top, right, bottom, colour, radius=0):
        self.brush.rounded_rectangle(self._pixels([left, top, right, bottom]), round(radius * self.unit), _ink(colour))

    def disc(self, x, y, radius, colour):
        self.brush.ellipse(self._pixels([x - radius, y - radius, x + radius, y + radius]), _ink(colour))

    def polygon(self, points, colour):
        self.brush.polygon(self._pixels(points), _ink(colour))

    def line(self, points, width, colour):
        self.brush.line(self._pixels(points), _ink(colour), round(width * self.unit))

    def text(self, text, colour, shadow):
        length = ImageFont.truetype(FONT, 100).getlength(text)
        font = ImageFont.truetype(FONT, round(min(72, 84 * self.width / length) * self.unit))
        for offset, paint in ((3, shadow), (0, colour)):
            place = self._pixels([self.width / 2 + offset, 47 + offset])
            self.brush.text(place, text, _ink(paint), font, "mm", stroke_width=round(1.4 * self.unit))

    def pane(self, left, top, right, bottom, frame=WHITE, border=4):
        self.box(left - border, top - border, right + border, bottom + border, frame, border / 2)
        self.box(left, top, right, bottom, PANE)
        width, height = right - left, bottom - top
        glint = [
            (left, bottom),
            (left, bottom - height * 0.45),
            (left + width * 0.6, top),
            (right, top),
            (right, top + height * 0.15),
        ]
        self.polygon(glint, mix(PANE, PANE_LIGHT, 0.55))
        self.box(left, top, right, top + height * 0.1, PANE * 0.7)


def _ink(colour):
    return tuple(int(channel * 255) for channel in np.clip(colour, 0, 1))


def _window(canvas, wall):
    canvas.pane(28, 22, 72, 72)
    canvas.line([(50, 22), (50, 72)], 3, WHITE)
    canvas.box(20, 78, 80, 84, wall * 0.8, 2)
    canvas.box(19, 74, 81, 80, WHITE, 2)


def _shutters(canvas, wall):
    for left in (14, 70):
        canvas.box(left, 20, left + 16, 72, mix(wall * 0.6, NAVY, 0.3), 2)
    canvas.pane(35, 23, 65, 70, border=3)
    canvas.line([(35, 44), (65, 44)], 3, WHITE)
    for index, x in enumerate(range(31, 72, 8)):
        canvas.disc(x, 71, 5.5, LEAF)
        canvas.disc(x, 68, 3, (RED, WHITE)[index % 2])
    canvas.box(26, 73, 74, 83, BARK, 2)


def _arch(canvas, wall):
    canvas.box(0, 94, 100, 100, mix(wall, WHITE, 0.6))
    canvas.disc(50, 40, 25, WHITE)
    canvas.pane(29, 40, 71, 78)
    canvas.disc(50, 40, 21, PANE)
    canvas.line([(50, 19), (50, 78)], 3, WHITE)
    canvas.line([(29, 44), (71, 44)], 3, WHITE)


def _office(canvas, wall):
    canvas.pane(8, 20, 92, 74, mix(wall, WHITE, 0.65), 3)
    canvas.line([(50, 20), (50, 74)], 2, mix(wall, WHITE, 0.65))


def _shop(canvas, wall):
    canvas.box(0, 88, 100, 100, wall * 0.75)
    canvas.pane(10, 30, 90, 82)
    for index, x in enumerate((24, 50, 76)):
        canvas.box(x - 9, 62 - 8 * (index % 2), x + 9, 82, BRIGHTS[index], 4)


def _door(canvas, wall):
    canvas.box(0, 88, 100, 100, wall * 0.75)
    canvas.box(24, 26, 76, 130, WHITE, 12)
    canvas.box(29, 31, 71, 130, mix(wall * 0.55, NAVY, 0.4), 9)
    canvas.pane(37, 41, 63, 66, border=1)
    canvas.disc(64, 76, 2.5, YELLOW)


def _windows(canvas, wall):
    for row, column in np.ndindex(3, 3):
        left, top = 6 + column * 33.3, 7 + row * 33.3
        canvas.pane(left, top, left + 21, top + 19, mix(wall, WHITE, 0.7), 1.5)


def _glass(canvas, wall):
    for row, column in np.ndindex(3, 4):
        left, top = 1 + column * 25, 5 + row * 33.3
        canvas.box(left, top, left + 23, top + 25, mix(PANE, PANE_LIGHT, 0.25 + 0.2 * ((row + column) % 3)))


STYLES = {paint.__name__[1:]: paint for paint in (_window, _shutters, _arch, _office, _shop, _door, _windows, _glass)}

SIGNS = {
    "VANTOR": (INDIGO, YELLOW),
    "START": (INDIGO, WHITE),
    "FIZZ POP": (CORAL, WHITE),
    "TURBO TOAST": (YELLOW, INDIGO),
    "NUT & BOLT": (TEAL, WHITE),
    "DONUTS": (PINK, WHITE),
    "TOYS": (SKY, YELLOW),
    "HOTEL": (NAVY, WHITE),
    "PIZZA": (LEAF, WHITE),
    "HARBOUR": (SKY, WHITE),
    "FUNFAIR": (VIOLET, YELLOW),
    "SHORTCUT": (ORANGE, WHITE),
    "OLD TOWN": (TILE, CREAM),
    "JUMP!": (YELLOW, RED),
}
FAR_AWAY_SIGNS = {
    "SALOON": (BARK, CREAM),
    "BANK": (NAVY, YELLOW),
    "SHERIFF": (CREAM, BARK),
    "GOLD MINE": (BARK * 0.6, YELLOW),
    "DRY GULCH": (TILE, CREAM),
    "HOT COCOA": (RED, CREAM),
    "SKI LIFT": (SKY, WHITE),
    "THIN ICE": (WHITE, SKY),
    "SUMMIT": (NAVY, WHITE),
    "MOON BASE": (INDIGO, TEAL),
    "LOW GRAVITY": (VIOLET, WHITE),
    "HIGH VOLTAGE": (YELLOW, INDIGO),
}


def _facade(style, wall):
    canvas = Canvas(1, wall)
    STYLES[style](canvas, wall)
    return canvas


def _sign(text, ground, letters):
    canvas = Canvas(4, mix(ground, WHITE, 0.75))
    canvas.box(5, 5, 395, 95, ground, 14)
    canvas.text(text, letters, ground * 0.7)
    return canvas


def _arrows():
    canvas = Canvas(2, INDIGO)
    canvas.box(5, 5, 195, 95, YELLOW, 8)
    for left in (22, 74, 126):
        canvas.polygon(
            [(left, 14), (left + 26, 14), (left + 56, 50), (left + 26, 86), (left, 86), (left + 30, 50)], INDIGO
        )
    return canvas


def _chequers():
    canvas = Canvas(1, WHITE)
    for row, column in np.ndindex(4, 4):
        if (row + column) % 2:
            canvas.box(column * 25, row * 25, column * 25 + 25, row * 25 + 25, INDIGO)
    return canvas


def _clock():
    canvas = Canvas(1, CREAM)
    canvas.disc(50, 50, 48, NAVY)
    canvas.disc(50, 50, 42, WHITE)
    for angle in np.arange(12) * np.pi / 6:
        canvas.disc(50 + 34 * np.sin(angle), 50 + 34 * np.cos(angle), 2.6, NAVY)
    canvas.line([(33, 38), (50, 50)], 6, INDIGO)
    canvas.line([(50, 50), (75, 33)], 4, INDIGO)
    canvas.disc(50, 50, 5, CORAL)
    return canvas


def _ribs():
    """Grey, to be tinted: the side of a container, a rolling door."""
    canvas = Canvas(1, WHITE)
    for left in range(8, 92, 12):
        canvas.box(left, 9, left + 5, 91, WHITE * 0.8, 1)
    return canvas


def _painters(sheet):
    """(name, cells wide, painter) in the order in which they fill the rows."""
    if sheet == "Signs":
        yield from ((text, 4, partial(_sign, text, *colours)) for text, colours in FAR_AWAY_SIGNS.items())
        return
    for name, wall in FACADES.items():
        for style in STYLES:
            yield (style, name), 1, partial(_facade, style, wall)
    for text, colours in SIGNS.items():
        yield text, 4, partial(_sign, text, *colours)
    yield from (("arrows", 2, _arrows), ("chequers", 1, _chequers), ("clock", 1, _clock), ("ribs", 1, _ribs))


@cache
def _places(sheet):
    places, cell = {}, 0
    for name, cells, _ in _painters(sheet):
        row, column = divmod(cell, WIDTH // CELL)
        places[name] = np.array([column, row, column + cells, row + 1]) * CELL
        cell += cells
    return places


def _sheet_of(name):
    return next(sheet for sheet in SHEETS if name in _places(sheet))


def material(name):
    return f"Track/{_sheet_of(name)}"


def area(name, mirrored=False):
    """Left, top, right and bottom of a picture, kept clear of its neighbours."""
    sheet = _sheet_of(name)
    left, top, right, bottom = (_places(sheet)[name] + (2, 2, -2, -2)) / ((WIDTH, SHEETS[sheet]) * 2)
    return (right, top, left, bottom) if mirrored else (left, top, right, bottom)


def picture(sheet):
    image = Image.new("RGB", (WIDTH, SHEETS[sheet]), _ink(CREAM))
    for name, _, paint in _painters(sheet):
        image.paste(paint().image.reduce(FINER), tuple(_places(sheet)[name][:2]))
    return image


START_LIGHTS_AREA = (0, 0.005, 1, 0.195)


def start_lights_picture():
    """Five rows of three lamps, from the top: dark, one, two and three red, green."""
    rows = []
    for step in range(5):
        canvas = Canvas(3, INDIGO)
        for lamp in range(3):
            colour = rgb("#3CFF5E") if step == 4 else rgb("#FF2E2E") if lamp < step else None
            x = 54 + lamp * 96
            canvas.disc(x, 50, 44, STEEL if colour is None else colour * 0.7)
            canvas.disc(x, 50, 39, INDIGO * 1.5 if colour is None else colour)
            canvas.disc(x - 10, 38, 13, NAVY if colour is None else mix(colour, WHITE, 0.7))
        rows.append(np.asarray(canvas.image.reduce(2 * FINER)))
    return Image.fromarray(np.concatenate(rows))
