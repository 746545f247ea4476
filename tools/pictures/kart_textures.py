#!/usr/bin/python3
"""Paints the textures of karts and tyres."""

import math
import sys
from pathlib import Path

import numpy as np
from PIL import Image, ImageDraw, ImageFont

TOOLS = Path(__file__).resolve().parents[1]
sys.path.insert(0, str(TOOLS / "models"))
from liveries import PAINTS
from palette import SWATCH_COLUMNS, SWATCH_ROWS, SWATCHES, TYRE_CELLS, TYRE_COLUMNS, TYRE_ROWS

TEXTURES = TOOLS.parent / "content" / "Textures"
FONT = "/usr/share/fonts/truetype/noto/NotoSans-BoldItalic.ttf"
INK, RUBBER, GROOVE = "#1B1F4B", "#383B52", "#1E2033"


class Sheet:
    """A square to draw on, from -1 to 1 with y up. It is drawn large and scaled down, which smooths its edges."""

    SIZE = 1024

    def __init__(self, background):
        self.image = Image.new("RGB", (self.SIZE, self.SIZE), background)
        self.draw = ImageDraw.Draw(self.image)

    def point(self, x, y):
        return (x + 1) * self.SIZE / 2, (1 - y) * self.SIZE / 2

    def oval(self, x, y, width, height, colour):
        self.draw.ellipse([self.point(x - width, y + height), self.point(x + width, y - height)], colour)

    def disc(self, radius, colour, x=0, y=0):
        self.oval(x, y, radius, radius, colour)

    def polygon(self, points, colour):
        self.draw.polygon([self.point(*point) for point in points], colour)

    def stroke(self, points, width, colour):
        self.draw.line([self.point(*point) for point in points], colour, round(width * self.SIZE / 2), "curve")
        for x, y in (points[0], points[-1]):
            self.disc(width / 2, colour, x, y)

    def scaled(self, size):
        return self.image.resize((size, size), Image.LANCZOS)


def save(image, path):
    (TEXTURES / path).parent.mkdir(parents=True, exist_ok=True)
    image.save(TEXTURES / path, optimize=True)


def palette(picture, colours, size):
    image = Image.new("RGB", (2 * size, size))
    image.paste(picture.scaled(size))
    width, height = size // SWATCH_COLUMNS, size // SWATCH_ROWS
    for index, name in enumerate(SWATCHES):
        row, column = divmod(index, SWATCH_COLUMNS)
        image.paste(colours.get(name, "#FFFFFF"), (size + column * width, row * height, size + (column + 1) * width, (row + 1) * height))
    return image


def emblem(ring, number):
    sheet = Sheet(ring)
    sheet.disc(0.8, "#FFFFFF")
    sheet.draw.text(sheet.point(-0.03, 0.03), number, INK, ImageFont.truetype(FONT, 700), "mm", stroke_width=16)
    return sheet


def effect_map():
    """Red is how glossy a swatch is, green how much it shines by itself."""
    lacquer = (220, 0, 0)
    finishes = {"main": lacquer, "accent": lacquer, "trim": lacquer, "gloss": lacquer, "skin": (30, 0, 0), "matte": (30, 0, 0)}
    return palette(Sheet((60, 50, 0)), {**finishes, "chrome": (255, 0, 0), "lamp": (120, 255, 0)}, 32)


def around(count, radius, turn=0.0):
    return [(radius * math.sin(math.tau * (i + turn) / count), radius * math.cos(math.tau * (i + turn) / count)) for i in range(count)]


def rim(style):
    # style: (colour, spokes, their width, how far they sweep, hub)
    colour, count, width, sweep, hub = {
        "star": ("#FFFFFF", 5, 0.2, 0, "#FFC928"),
        "dish": ("#FF4A3E", 4, 0.42, 0, "#E6EDF7"),
        "spokes": ("#FFC928", 6, 0.13, 0, "#E6EDF7"),
        "gold": ("#F5B52B", 5, 0.15, 0.25, "#FF5A4E"),
        "steel": ("#DDE4F2", 6, 0.24, 0, "#5A6285"),
        "turbine": ("#6FE3FF", 7, 0.14, 0.7, "#FFFFFF"),
    }[style]
    sheet = Sheet(RUBBER)
    if style == "dish":
        sheet.disc(0.8, "#FFFFFF")
    else:
        for start in (0, 24):
            sheet.stroke(around(48, 0.78)[start : start + 8], 0.06, "#E9ECF7")
    sheet.disc(0.65, colour)
    sheet.disc(0.52, GROOVE)
    for inner, outer in zip(around(count, 0.1), around(count, 0.53, sweep)):
        sheet.stroke([inner, outer], width, colour)
    sheet.disc(0.24, colour)
    sheet.disc(0.16, hub)
    return sheet


def tread(style):
    """Across the tyre from left to right; upwards it is mirrored again and again around the wheel."""
    sheet = Sheet(RUBBER)
    if style == "road":
        for side in (-1, 1):
            sheet.stroke([(side * 0.24, -1), (side * 0.24, 1)], 0.09, GROOVE)
            sheet.stroke([(side * 0.55, 1), (side, 1)], 0.6, GROOVE)
    else:
        sheet.stroke([(-1, -0.5), (-0.45, -0.5), (-0.2, 0.5), (0.2, 0.5), (0.45, -0.5), (1, -0.5)], 0.42, GROOVE)
    return sheet


def tyres(fast, size=128):
    """At speed the spokes and the tread are smeared along the way they turn."""
    image = Image.new("RGB", (TYRE_COLUMNS * size, TYRE_ROWS * size))
    for index, style in enumerate(TYRE_CELLS):
        is_tread = style in ("road", "knobbly")
        cell = (tread if is_tread else rim)(style).scaled(size)
        if fast and is_tread:
            cell = cell.resize((size, 1), Image.BOX).resize((size, size))
        elif fast:
            turned = [np.asarray(cell.rotate(angle, Image.BILINEAR, fillcolor=RUBBER), float) for angle in range(0, 64, 2)]
            cell = Image.fromarray(np.mean(turned, axis=0).astype(np.uint8))
        image.paste(cell, (index % TYRE_COLUMNS * size, index // TYRE_COLUMNS * size))
    return image


def main():
    for name, (body, accent, trim, number) in PAINTS.items():
        ring = accent if accent != "#FFFFFF" else trim
        save(palette(emblem(ring, number), {"main": body, "accent": accent, "trim": trim}, 128), f"Karts/{name}.png")
    save(effect_map(), "Karts/Finish.png")
    save(tyres(fast=False), "Karts/TyreSlow.png")
    save(tyres(fast=True), "Karts/TyreFast.png")


if __name__ == "__main__":
    main()
