#!/usr/bin/python3
"""Draws the decals with their materials, and the icons of paint jobs and trails."""

import json
import pathlib
import sys

from drawing import (CONTENT, CORAL, NIGHT, SKY, TEAL, WHITE, YELLOW, circle, element, gradient, line, mix, rect, save,
                     shape, star_path)

sys.path.append(str(pathlib.Path(__file__).resolve().parents[1] / "models"))
from liveries import PAINTS

SIZE = 96
ORANGE, PINK, LIME, VIOLET = "#FF8419", "#FF62B0", "#6FD62A", "#8F4BF2"
SPECTRUM = [CORAL, ORANGE, YELLOW, LIME, SKY, VIOLET]


def sticker(outline, colour, *details):
    """A shape with a dark line and a white margin, which stands out on any paint."""
    fill = gradient("fill", mix(colour, WHITE, 0.3), colour)
    return (fill + shape(outline, WHITE, 7) + shape(outline, NIGHT, 3.5)
            + element("path", d=outline, fill="url(#fill)") + "".join(details))


def disc(radius, x=48, y=48):
    return f"M{x - radius} {y} a{radius} {radius} 0 1 0 {2 * radius} 0 a{radius} {radius} 0 1 0 {-2 * radius} 0 Z"


def eyes(y, apart, radius):
    return "".join(circle(48 + side * apart, y, radius, NIGHT) + circle(48 + side * apart - 1, y - 1.5, radius / 3, WHITE)
                   for side in (-1, 1))


def chequers():
    cells = [rect(18 + 15 * x, 18 + 15 * y, 15, 15, 0, NIGHT) for x in range(4) for y in range(4) if (x + y) % 2]
    return sticker("M18 18 H78 V78 H18 Z", WHITE, *cells)


def paw():
    toes = [disc(8, x, y) for x, y in ((19, 44), (36, 24), (60, 24), (77, 44))]
    return sticker("M48 45 C60 45 74 64 70 75 C66 85 55 79 48 79 C41 79 30 85 26 75 C22 64 36 45 48 45 Z" + "".join(toes), ORANGE)


def blossom():
    petals = [element("path", d=disc(15, 48, 25), transform=f"rotate({turn} 48 48)") for turn in range(0, 360, 72)]

    def layer(colour, margin):
        return element("g", "".join(petals), fill=colour, stroke=colour, stroke_width=2 * margin)

    return layer(WHITE, 7) + layer(NIGHT, 3.5) + layer(PINK, 0) + circle(48, 48, 12, YELLOW, stroke=NIGHT, stroke_width=3.5)


def wings():
    left = "M44 40 C34 28 20 24 8 24 C9 33 13 38 19 41 L13 43 C16 50 21 53 28 54 L24 57 C29 64 37 66 44 62 Z"
    right = "M52 40 C62 28 76 24 88 24 C87 33 83 38 77 41 L83 43 C80 50 75 53 68 54 L72 57 C67 64 59 66 52 62 Z"
    return sticker(left + right, SKY, shape(star_path(48, 52, 17, 8, 5), NIGHT, 3), shape(star_path(48, 52, 17, 8, 5), YELLOW))


DECALS = {
    "Star": sticker(star_path(48, 51, 40, 19, 5), YELLOW),
    "Heart": sticker("M48 84 C20 64 10 50 10 35 C10 14 38 9 48 30 C58 9 86 14 86 35 C86 50 76 64 48 84 Z", CORAL,
                     line("M21 36 C21 29 25 26 30 26", 4)),
    "Smile": sticker(disc(38), YELLOW, eyes(39, 14, 6), shape("M27 54 H69 C66 78 30 78 27 54 Z", NIGHT, 1),
                     shape("M39 68 C43 62 53 62 57 68 C52 72 44 72 39 68 Z", CORAL)),
    "Chequers": chequers(),
    "Paw": paw(),
    "Bolt": sticker("M58 9 L20 54 H43 L36 87 L76 39 H52 Z", TEAL),
    "Blossom": blossom(),
    "Target": sticker(disc(38), SKY, circle(48, 48, 26, WHITE), circle(48, 48, 15, CORAL)),
    "Flame": sticker("M50 9 C52 26 78 36 78 60 C78 77 64 87 48 87 C32 87 18 77 18 60 C18 49 24 42 28 34 "
                     "C31 40 33 43 37 44 C36 30 41 17 50 9 Z", CORAL,
                     shape("M50 44 C53 54 64 59 64 69 C64 88 33 88 33 69 C33 59 46 55 50 44 Z", YELLOW)),
    "Ghost": sticker("M18 84 V42 C18 2 78 2 78 42 V84 L68 75 L58 84 L48 75 L38 84 L28 75 Z", "#D9BBFF", eyes(40, 13, 6.5),
                     circle(48, 57, 5, NIGHT)),
    "Wings": wings(),
    "Crown": sticker("M17 76 L10 28 L32 45 L48 16 L64 45 L86 28 L79 76 Z", YELLOW, line("M18 66 H78", 3, NIGHT),
                     circle(48, 50, 7, CORAL, stroke=NIGHT, stroke_width=2.5)),
}


def nothing():
    return circle(48, 48, 28, "none", stroke="#8D97B3", stroke_width=9) + line("M29 67 L67 29", 9, "#8D97B3")


def swatch(main, accent, trim):
    stripe = "M42 10.5 L54 10.5 L54 85.5 L42 85.5 Z"
    stripes = shape(stripe, accent) + line("M38 12.5 V83.5 M58 12.5 V83.5", 2.5, trim)
    return sticker(disc(38), main, element("g", stripes, transform="rotate(35 48 48)"), line("M21 42 C23 33 28 27 35 23", 4, opacity=0.7))


def wake(mark):
    """Marks that grow towards the upper right, as if left behind by a kart."""
    places = ((15, 80, 6), (36, 78, 8), (20, 55, 9), (47, 52, 13), (76, 62, 10), (42, 23, 10), (72, 26, 17))
    return "".join(mark(x, y, size, SPECTRUM[index % len(SPECTRUM)]) for index, (x, y, size) in enumerate(places))


def inked(outline, colour, **more):
    return element("path", d=outline, fill=colour, stroke=NIGHT, stroke_width=2.5, stroke_linejoin="round", **more)


def rainbow():
    bands = [line(f"M{12 + 6 * index} 82 A{70 - 6 * index} {70 - 6 * index} 0 0 1 82 {12 + 6 * index}", 6.5, colour)
             for index, colour in enumerate(SPECTRUM)]
    return "".join(bands)


TRAILS = {
    "Sparks": wake(lambda x, y, size, _: inked(star_path(x, y, size * 1.15, size * 0.55, 5), YELLOW)),
    "Petals": wake(lambda x, y, size, _: inked(f"M{x - size} {y + size} Q{x - size} {y - size} {x + size} {y - size} "
                                               f"Q{x + size} {y + size} {x - size} {y + size} Z", "#FF9CD0")),
    "Bubbles": wake(lambda x, y, size, _: inked(disc(size, x, y), "#8FE9FF") + circle(x - size / 3, y - size / 3, size / 4, WHITE)),
    "Confetti": wake(lambda x, y, size, colour: inked(f"M{x - size} {y - size / 2} h{2 * size} v{size} h{-2 * size} Z", colour,
                                                      transform=f"rotate({x * 7} {x} {y})")),
    "Rainbow": rainbow(),
    "Comet": inked("M6 90 L36 36 L38 44 L50 21 A21 21 0 1 1 75 46 L52 58 L60 60 Z", VIOLET) + circle(64, 32, 13, "#8FE9FF")
             + circle(64, 32, 8, WHITE),
}


def main():
    save("Ui/Cosmetics/None", SIZE, SIZE, nothing())
    for name, (main_colour, accent, trim, _) in PAINTS.items():
        save(f"Ui/Cosmetics/Paint{name}", SIZE, SIZE, swatch(main_colour, accent, trim))
    for name, picture in TRAILS.items():
        save(f"Ui/Cosmetics/Trail{name}", SIZE, SIZE, picture)
    (CONTENT / "Materials/Decals").mkdir(exist_ok=True)
    for name, picture in DECALS.items():
        save(f"Textures/Decals/{name}", SIZE, SIZE, picture)
        material = {"type": "Material", "shader": "Standard", "blend": "Alpha", "depthWrite": False, "wrap": "Clamp",
                    "properties": {"_MainTex": f"Textures/Decals/{name}.png"}}
        (CONTENT / f"Materials/Decals/{name}.json").write_text(json.dumps(material) + "\n")


if __name__ == "__main__":
    main()
