#!/usr/bin/python3
"""Draws the emblems of teams into content/Ui/Clans: a shield that takes any colour, the patterns and the signs on it.

All have one size and lie upon each other.
"""

from drawing import *

SIDE = 112
SHIELD = "M56 9 L97 19 V56 Q97 88 56 104 Q15 88 15 56 V19 Z"
FACE = "M56 17 L89 25 V56 Q89 81 56 95 Q23 81 23 56 V25 Z"


def shield():
    """White, to take the colour of its image; the rim stays dark."""
    return (gradient("edge", WHITE, "#C9CBDC") + gradient("face", "#F8F8FC", "#D0D2E4") + shape(SHIELD, NIGHT, rounding=6)
            + shape(SHIELD, "url(#edge)", rounding=1.5) + shape(FACE, "#A9ABC6", rounding=1.5) + shape(FACE, "url(#face)", rounding=0.5))


def pattern(shapes, opacity=0.42):
    """Lies on the shield's face only."""
    face = element("clipPath", element("path", d=FACE), id="face")
    return face + element("g", element("g", shapes, opacity=opacity), clip_path="url(#face)")


def beams():
    return "".join(element("path", d="M56 54 L46 -30 H66 Z", fill=WHITE, transform=f"rotate({45 * i} 56 54)") for i in range(8))


PATTERNS = {
    "Plain": "",
    "Half": rect(56, 0, 56, SIDE, 0, WHITE),
    "Stripes": "".join(rect(x, 0, 10, SIDE, 0, WHITE) for x in (31, 51, 71)),
    "Sash": line("M10 104 L102 12", 24),
    "Chevrons": "".join(line(f"M10 {y + 34} L56 {y} L102 {y + 34}", 11) for y in (22, 46, 70)),
    "Chequers": "".join(rect(17 + 13 * x, 17 + 13 * y, 13, 13, 0, WHITE) for x in range(6) for y in range(6) if (x + y) % 2),
    "Rays": beams(),
    "Quarters": rect(0, 0, 56, 54, 0, WHITE) + rect(56, 54, 56, 58, 0, WHITE),
}


# The signs are drawn around the origin, about 50 wide. What lies in them is night.

def wheel():
    return (circle(0, 0, 22, "none", stroke=WHITE, stroke_width=8) + line("M0 0 H-20 M0 0 H20 M0 0 V20", 8) + circle(0, 0, 8, WHITE) + circle(0, 0, 3, NIGHT))


def tyre():
    cleats = "".join(rect(-4, -27, 8, 10, 2, WHITE, transform=f"rotate({30 * i})") for i in range(12))
    return cleats + circle(0, 0, 22, WHITE) + circle(0, 0, 12.5, NIGHT) + shape(star_path(0, 0.5, 10, 4.6, 5), WHITE, 0.5)


def helmet():
    return (shape("M-24 6 A24 25 0 0 1 23 -3 L25 8 V14 Q25 20 19 20 H-13 Q-24 18 -24 6 Z", rounding=2)
            + shape("M24 -4 H2 Q-5 -4 -4 2 Q-2 9 5 9 H25 Z", NIGHT, rounding=1.5) + line("M7 1 H16", 3))


def rocket():
    body = shape("M0 -28 Q13 -14 11 12 H-11 Q-13 -14 0 -28 Z", rounding=1) + shape("M-11 0 L-21 16 H-10 Z M11 0 L21 16 H10 Z", rounding=1.5)
    return element("g", body + circle(0, -6, 5, NIGHT) + shape("M-6 17 H6 L0 28 Z", rounding=1.5), transform="rotate(38)")


def flags():
    def one(side):
        squares = "".join(rect(4 + 7 * x, -24 + 7 * y, 7, 7, 0, NIGHT) for x in range(3) for y in range(3) if (x + y) % 2)
        flag = line("M2 -24 V28", 5) + rect(4, -24, 21, 21, 0, WHITE) + squares
        return element("g", flag, transform=f"scale({side} 1) rotate(22)")

    return one(-1) + one(1)


def eyes(x, y, radius):
    return circle(-x, y, radius, NIGHT) + circle(x, y, radius, NIGHT)


def fox():
    return (shape("M-24 -24 L-6 -12 H6 L24 -24 L22 4 L0 24 L-22 4 Z", rounding=2.5) + eyes(9, 0, 3.6)
            + shape("M-4 15 H4 L0 20 Z", NIGHT, 1))


def bear():
    return (circle(-17, -15, 9, WHITE) + circle(17, -15, 9, WHITE) + circle(-17, -15, 4, NIGHT) + circle(17, -15, 4, NIGHT) + circle(0, 3, 22, WHITE)
            + eyes(9, -2, 3.4) + element("ellipse", cx=0, cy=7, rx=5, ry=3.6, fill=NIGHT) + line("M-6 14 Q0 19 6 14", 3, NIGHT))


def shark():
    return (shape("M-26 14 Q-12 -18 20 -26 Q10 -8 22 14 Z", rounding=2) + line("M-26 22 Q-17 15 -9 22 Q0 29 9 22 Q18 15 26 22", 5))


def bull():
    horns = line("M-14 -8 Q-27 -8 -25 -23 M14 -8 Q27 -8 25 -23", 7)
    return (horns + shape("M-16 -12 H16 L12 12 Q10 22 0 22 Q-10 22 -12 12 Z", rounding=2.5) + eyes(7.5, -3, 3.2)
            + circle(-4, 13, 2.2, NIGHT) + circle(4, 13, 2.2, NIGHT))


def paw():
    return (shape("M0 0 Q12 2 16 13 Q16 22 7 20 Q0 17 -7 20 Q-16 22 -16 13 Q-12 2 0 0 Z", rounding=2)
            + "".join(element("ellipse", cx=x, cy=y, rx=5.6, ry=7.6, fill=WHITE, transform=f"rotate({turn} {x} {y})")
                      for x, y, turn in ((-20, -4, -22), (-8, -16, -8), (8, -16, 8), (20, -4, 22))))


def wings():
    feathers = "".join(line(f"M6 {2 + 8 * i} L{26 - 5 * i} {-12 + 9 * i}", 7.5) for i in range(3))
    return feathers + element("g", feathers, transform="scale(-1 1)") + circle(0, 6, 9.5, WHITE) + circle(0, 6, 4, NIGHT)


def comet():
    return (line("M-24 22 L-2 2 M-12 26 L2 12 M-26 8 L-12 -3", 6) + shape(star_path(9, -9, 19, 9, 5), rounding=2))


SIGNS = {
    "Bolt": shape("M9 -28 L-18 4 H-3 L-9 28 L18 -6 H4 Z", rounding=2.5),
    "Star": shape(star_path(0, 2, 27, 13, 5), rounding=3),
    "Crown": shape("M-21 18 L-25 -14 L-12 -3 L0 -22 L12 -3 L25 -14 L21 18 Z", rounding=2.5) + line("M-17 11 H17", 4, NIGHT),
    "Flame": shape("M2 -28 Q20 -8 20 8 A20 19 0 0 1 -20 8 Q-20 -2 -12 -10 Q-10 -2 -5 -3 Q-6 -16 2 -28 Z", rounding=1.5)
             + shape("M1 2 Q9 9 8 15 A8 7.5 0 0 1 -8 15 Q-8 9 1 2 Z", NIGHT, 0.5),
    "Rocket": rocket(), "Wheel": wheel(), "Tyre": tyre(), "Helmet": helmet(), "Flags": flags(), "Wings": wings(), "Comet": comet(),
    "Fox": fox(), "Bear": bear(), "Bull": bull(), "Shark": shark(), "Paw": paw(),
}


def badge():
    """Stands for any team."""
    return (gradient("field", SKY_LIGHT, SKY_DARK) + shape(SHIELD, YELLOW_DARK, rounding=2) + shape(SHIELD, YELLOW, rounding=0.5)
            + shape(FACE, "url(#field)", rounding=0.5) + shape(star_path(56, 58, 25, 12, 5), rounding=2.5))


if __name__ == "__main__":
    save("Ui/Clans/Shield", SIDE, SIDE, shield(), colours=255)
    save("Ui/Clans/Badge", SIDE, SIDE, badge(), rim=5, colours=128)
    for name, shapes in PATTERNS.items():
        save(f"Ui/Clans/Pattern{name}", SIDE, SIDE, pattern(shapes), colours=32)
    for name, sign in SIGNS.items():
        save(f"Ui/Clans/Sign{name}", SIDE, SIDE, element("g", sign, transform="translate(56 54) scale(0.98)"), rim=4, colours=32)
