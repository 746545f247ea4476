#!/usr/bin/python3
"""Paints the items' textures and masks, the eyes and the mouth, and the icons that show no model."""

import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "pictures"))
from drawing import *
from faces import eye_sheet, mouth_sheet
from layout import SWATCH_HEIGHT, SWATCHES
from wardrobe import ITEMS, SLOTS

SKIN, FLUSH = "#CCCCCC", "#A0A0A0"
# The gloss of an item's own colours.
FINISHES = {"Cloth": 30, "Satin": 120, "Lacquer": 205, "Skin": 30}


# Pictures are drawn from -100 to 100, y down.


def mirrored(drawing):
    return drawing + element("g", drawing, transform="scale(-1 1)")


def oval(x, y, width, height, fill):
    return element("ellipse", cx=x, cy=y, rx=width, ry=height, fill=fill)


def blush():
    return blurred(mirrored(oval(60, 24, 14, 9, "#CC9090")), 2.5)


def muzzle():
    return oval(0, 42, 42, 28, "#F2F2F2") + blush()


HEADS = {
    "blush": blush(),
    "muzzle": muzzle(),
    "freckles": blush() + mirrored("".join(circle(x, y, 2.6, "#6E6E6E") for x, y in ((44, 26), (54, 22), (53, 32), (64, 28), (34, 29))))
    + element("g", rect(-13, -6, 26, 12, 4, "#FAFAFA") + rect(-4, -6, 8, 12, 0, "#E6E6E6"), transform="translate(52 48) rotate(-28)"),
    "tiger": oval(0, 42, 42, 28, "#F2F2F2") + shape("M-7 -80 H7 L0 -34 Z", "#383838")
    + mirrored("".join(shape(f"M100 {y - 8} V{y + 8} L{tip} {y + 2} Z", "#383838") for y, tip in ((2, 62), (24, 50), (46, 50)))),
    "glitter": blush() + mirrored(shape(star_path(58, 30, 10, 3.5, 4)) + shape(star_path(72, 16, 5, 2, 4))),
}


def on_helmet(picture, main, accent):
    """Seen from behind."""
    stripe = rect(-17, -110, 34, 220, 0, accent)
    scales = "".join(line(f"M{x + row % 2 * 17 - 17} {row * 22} q17 26 34 0", 4, mix(main, NIGHT, 0.35)) for row in range(-4, 5) for x in range(-102, 103, 34))
    return {
        "stripe": stripe,
        "twin": mirrored(rect(6, -110, 16, 220, 0, accent)),
        "spotted": stripe + mirrored("".join(circle(x, y, size, mix(main, NIGHT, 0.25)) for x, y, size in ((48, -48, 13), (42, 0, 10), (68, -14, 7), (52, 42, 14)))),
        "surf": shape("M-110 38" + " q18 14 27.5 -12 q9.5 26 27.5 12" * 4 + " V110 H-110 Z", accent),
        "hazard": stripe + "".join(shape(f"M-17 {y} l17 -12 l17 12 v11 l-17 -12 l-17 12 Z", main) for y in range(-40, 90, 26)),
        "scales": scales + rect(-10, -110, 20, 220, 0, accent),
    }[picture]


def on_chest(picture, main, accent, is_back):
    belt = rect(-110, 62, 220, 24, 0, WHITE)
    dark = mix(main, NIGHT, 0.3)
    toes = "".join(circle(x, y, 10, accent) for x, y in ((-30, -12), (-11, -28), (11, -28), (30, -12)))
    squares = "".join(rect(x * 22, y * 22 - 14, 22, 22, 0, NIGHT) for x in range(-5, 5) for y in range(2) if (x + y) % 2)
    lights = "".join(circle(x, 18, 8, colour) for x, colour in ((-26, CORAL), (0, YELLOW), (26, TEAL)))
    shirt = shape("M-42 -100 H42 L0 56 Z") + line("M-46 -90 L-44 -20 L0 60 L44 -20 L46 -90", 7, mix(main, WHITE, 0.25)) + circle(0, -10, 5, NIGHT) + circle(0, 14, 5, NIGHT)
    return {
        "bolt": belt + shape("M14 -44 L-26 8 H-3 L-12 46 L28 -8 H5 Z", YELLOW, 3),
        "hoops": "".join(rect(-110, y, 220, 19, 0, accent) for y in range(-50, 100, 38)),
        "paw": belt + toes + oval(0, 16, 27, 21, accent),
        "heart": belt + shape("M0 42 C-62 0 -30 -48 0 -16 C30 -48 62 0 0 42 Z", accent),
        "spots": belt + "".join(circle(x, y, size, accent) for x, y, size in ((-44, -16, 15), (8, 20, 19), (52, -22, 12), (66, 32, 11), (-58, 34, 10), (2, -36, 9))),
        "pocket": rect(-110, 76, 220, 34, 0, dark) + ("" if is_back else shape("M-32 20 H32 L50 62 H-50 Z", dark, 3) + mirrored(line("M18 -70 L21 -8", 6, accent))),
        "chequers": rect(-110, 62, 220, 24, 0, accent) + rect(-110, -22, 220, 60, 0, accent) + rect(-110, -14, 220, 44, 0, WHITE) + squares,
        "waves": shape("M-110 30" + " q18 14 27.5 -18 q9.5 32 27.5 18" * 4 + " V110 H-110 Z", accent) + rect(-110, 62, 220, 48, 0, SKY),
        "dials": rect(-110, 62, 220, 24, 0, accent) + rect(-48, -38, 96, 76, 12, accent) + lights + line("M-34 -12 h14 l8 -14 l12 24 l8 -10 h26", 5, "#5CF5E8"),
        "flames": "".join(shape(f"M-110 110 V{60 + dy}" + f" q26 -10 22 -{56 - dy} q26 22 18 {44 - dy} q10 0 14 -16 q6 20 1 28" * 4 + " V110 Z", colour) for dy, colour in ((0, accent), (26, YELLOW))),
        "lapels": "" if is_back else shirt,
        "star": rect(-110, 62, 220, 24, 0, accent) + line("M-110 44 H110", 4, dark) + circle(0, -6, 40, accent) + shape(star_path(0, -4, 30, 13, 5), WHITE, 1),
    }[picture]


def placed(drawing, left, width):
    """On a texture of 100 by 100. The outermost fiftieth is never shown, and keeps its neighbours from bleeding in."""
    return element("svg", drawing, x=left, width=width, height=100 * (1 - SWATCH_HEIGHT), viewBox="-104 -104 208 208", preserveAspectRatio="none")


def picture_of(slot, item):
    if slot == "HEAD":
        return placed(HEADS[item.picture], 0, 100)
    main, accent = item.colours[:2]
    if slot == "HELMET":
        return placed(on_helmet(item.picture, main, accent), 0, 100)
    return "".join(placed(on_chest(item.picture, main, accent, is_back), 50 * is_back, 50) for is_back in (False, True))


def save_texture(name, background, picture, swatches):
    row = "".join(rect(100 * SWATCH_HEIGHT * index, 100 * (1 - SWATCH_HEIGHT), 20, 20, 0, swatches[swatch]) for index, swatch in enumerate(SWATCHES))
    side = 128 if picture else 16
    save(f"Textures/Drivers/{name}", side, side, element("g", rect(0, 0, 100, 100, 0, background) + picture + row, transform=f"scale({side / 100})"), colours=64)


def save_item(slot, item):
    main, accent, trim = (*item.colours, WHITE, WHITE, WHITE)[:3]
    swatches = {"main": main, "accent": accent, "trim": trim, "skin": SKIN, "flush": FLUSH, "matte": WHITE, "gloss": WHITE, "lacquer": accent}
    save_texture(item.texture, SKIN if slot == "HEAD" else main, picture_of(slot, item) if item.picture else "", swatches)


def save_mask(finish, gloss):
    own, skin, dull, glossy = (f"#{red:02X}00{blue:02X}" for red, blue in ((0, gloss), (255, 30), (0, 30), (0, 205)))
    swatches = {"main": own, "accent": own, "trim": own, "skin": skin, "flush": skin, "matte": dull, "gloss": glossy, "lacquer": glossy}
    save_texture("Mask" + finish, skin if finish == "Skin" else own, "", swatches)


def save_icons():
    """The game tints those of skins and hair colours."""
    shine, shade = "#FFFFFF", "#D5D5D5"
    face = circle(9, 34, 6, shade) + circle(32, 32, 23, shine)
    save("Ui/Items/Skin", 64, 64, circle(9, 34, 8.5, NIGHT) + circle(32, 32, 25.5, NIGHT) + circle(55, 34, 8.5, NIGHT) + circle(55, 34, 6, shade) + face
         + oval(24, 31, 2.6, 4, NIGHT) + oval(40, 31, 2.6, 4, NIGHT) + line("M26 41 Q32 46 38 41", 2.4, NIGHT), colours=64)
    lock = "M34 6 C14 12 6 30 12 44 C17 56 32 61 46 55 C39 53 36 50 35 46 C44 49 52 45 56 37 C50 39 46 37 43 33 C50 24 44 16 34 6 Z"
    save("Ui/Items/HairColour", 64, 64, shape(lock, NIGHT, 2.5) + shape(lock, shine) + line("M28 17 C18 28 18 42 27 51 M33 24 C30 31 32 37 37 40", 2.5, shade), colours=64)
    sign = "M32 14 a18 18 0 1 0 0.01 0 M20 44 L44 20"
    save("Ui/Items/None", 64, 64, line(sign, 11, NIGHT) + line(sign, 6, "#C9D0F5"), colours=64)


def main():
    for slot, item in ITEMS.values():
        if item.mesh and slot not in ("EYES", "MOUTH"):
            save_item(slot, item)
    for item in SLOTS["EYES"]:
        save(f"Textures/Drivers/{item.id}", 256, 256, eye_sheet(item.picture), colours=48)
    save(f"Textures/Drivers/{SLOTS['MOUTH'][0].id}", 160, 160, mouth_sheet(), colours=48)
    for finish, gloss in FINISHES.items():
        save_mask(finish, gloss)
    save_icons()


if __name__ == "__main__":
    main()
