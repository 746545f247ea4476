#!/usr/bin/python3
"""Draws the emotes' faces and the icons of the gestures."""

from drawing import *

SUNNY, CROSS, BLUE = ("#FFEE70", "#FFB617"), ("#FF9580", "#F0403F"), ("#8FE0FF", "#3AA8FF")
ROSY, GREEN, VIOLET = ("#FFC2E0", "#FF77BC"), ("#CDF57A", "#62D134"), ("#D2B4FF", "#8F4BF2")
TEAR, TONGUE = "#DDF6FF", "#FF6F86"


def both(drawing):
    return drawing + element("g", drawing, transform="translate(64 0) scale(-1 1)")


def outlined(path, fill, rounding=0):
    return shape(path, NIGHT, rounding + 2.4) + shape(path, fill, rounding)


def face(colours, features):
    return gradient("skin", *colours) + circle(32, 32, 31, NIGHT) + circle(32, 32, 27.5, "url(#skin)") + features


def heart(x, y):
    return f"M{x} {y + 8} C{x - 17} {y - 3} {x - 6} {y - 13} {x} {y - 4} C{x + 6} {y - 13} {x + 17} {y - 3} {x} {y + 8} Z"


GRIN = shape("M18 36 H46 Q44 51 32 51 Q20 51 18 36 Z", NIGHT, rounding=1) + rect(21, 37, 22, 4.5, 2, WHITE)
FACES = {
    "Happy": face(SUNNY, both(line("M17 27 Q22 18 27 27", 4.5, NIGHT)) + GRIN),
    "Cool": face(SUNNY, shape("M10 21 H54 V25 Q53 35 44 35 Q35 35 34 26 H30 Q29 35 20 35 Q11 35 10 25 Z", NIGHT, rounding=1)
                 + line("M16 28 L20 24.5 M40 28 L44 24.5", 2.2, SKY) + line("M24 45 Q35 50 44 42", 4.5, NIGHT)),
    "Wow": face(BLUE, both(circle(22, 25, 8, WHITE) + circle(22, 26, 4, NIGHT)) + element("ellipse", cx=32, cy=45, rx=6.5, ry=8, fill=NIGHT)),
    "Angry": face(CROSS, both(line("M15 20 L28 27", 4.5, NIGHT) + circle(22, 31, 3.8, NIGHT)) + line("M22 48 Q32 39 42 48", 4.5, NIGHT)),
    "Laugh": face(SUNNY, both(line("M17 19 L27 24 L17 28", 4, NIGHT) + outlined("M14 31 Q2 35 4 42 Q9 48 13 41 Z", "#8FE0FF"))
                  + shape("M19 35 H45 Q45 54 32 54 Q19 54 19 35 Z", NIGHT, rounding=1) + rect(22, 36, 20, 4, 2, WHITE) + rect(26, 46, 12, 6, 3, TONGUE)),
    "Cry": face(BLUE, both(rect(16, 28, 9, 25, 4, TEAR) + line("M14 26 Q21 31 27 25 M16 18 L25 14", 4, NIGHT)) + shape("M27 49 Q27 38 32 38 Q37 38 37 49 Z", NIGHT, rounding=1.5)),
    "Cheeky": face(GREEN, line("M15 26 Q21 20 27 26", 4.5, NIGHT) + circle(42, 24, 8, WHITE) + circle(41, 25, 4, NIGHT)
                   + outlined("M29 43 H41 V50 Q35 59 29 50 Z", TONGUE) + line("M18 38 Q32 47 47 38", 4.5, NIGHT)),
    "Love": face(ROSY, both(outlined(heart(20, 25), "#F0254F")) + shape("M22 40 H42 Q40 51 32 51 Q24 51 22 40 Z", NIGHT, rounding=1) + rect(28, 46, 8, 4, 2, TONGUE)),
    "Sleepy": face(VIOLET, both(line("M15 31 Q21 37 27 31", 4.5, NIGHT)) + circle(32, 47, 4.5, NIGHT)
                   + line("M42 6 H56 L42 20 H56", 9, NIGHT) + line("M42 6 H56 L42 20 H56", 4)),
    "Dizzy": face(GREEN, both(line("M21 26 a2 2 0 0 1 3 -2 a4.5 4.5 0 0 1 -4 7 a7 7 0 0 1 -2 -13 a9 9 0 0 1 9 2", 3, NIGHT)) + line("M19 45 q4.3 -6 8.6 0 t8.6 0 t8.6 0", 4, NIGHT)),
    "Starstruck": face(VIOLET, both(outlined(star_path(20, 23, 11, 5, 5), "#FFE45C")) + element("g", GRIN, transform="translate(0 2)")),
    "Champion": element("g", face(SUNNY, both(line("M16 32 Q21 24 27 32", 5, NIGHT)) + element("g", GRIN, transform="translate(0 3)")), transform="translate(5 10) scale(0.845)")
    + outlined("M17 21 L13 6 L24 13 L32 4 L40 13 L51 6 L47 21 Z", "#FF9F1C") + circle(32, 16, 3, "#F0254F"),
}


def stroked(path, width, colour):
    return line(path, width + 6, NIGHT) + line(path, width, colour)


def hand(colour):
    return stroked("M24 38 L20 15 M31 36 V10 M38 36 L42 12 M44 40 L51 21 M11 34 L22 47 Q33 58 42 47 L44 40", 7, colour) + circle(33, 41, 12.5, colour)


GESTURES = {
    "Wave": element("g", hand(WHITE), transform="rotate(10 32 34)"),
    "Dance": stroked("M25 46 V15 L50 10 V41 M25 22 L50 17 M24 47 a6 5 0 1 0 -12 2 a6 5 0 1 0 12 -2 M49 42 a6 5 0 1 0 -12 2 a6 5 0 1 0 12 -2", 6, "#FF77BC")
    + circle(18, 48, 5, "#FF77BC") + circle(43, 43, 5, "#FF77BC"),
    "Jump": outlined("M32 7 L53 30 H41 V42 H23 V30 H11 Z", "#62D134", 1.5) + stroked("M23 55 H41", 5, "#62D134"),
    "Clap": "".join(element("g", hand(colour), transform=f"translate({x} 14) rotate({turn} 24 26) scale(0.78)") for colour, x, turn in ((YELLOW, 14, 16), (WHITE, 1, -14)))
    + line("M32 4 V9 M20 6 L23 11 M44 6 L41 11", 3.5, YELLOW),
    "Flex": element("g", stroked("M8 32 H56", 6, "#C9D0F5") + both(stroked("M20 18 V46 M11 23 V41", 8, CORAL)), transform="rotate(-24 32 32)"),
    "Sulk": stroked("M21 47 L18 55 M33 47 L30 57 M45 47 L42 55", 4, SKY) + outlined("M17 38 a9.5 9.5 0 0 1 0 -19 a14 14 0 0 1 27 -1 a10 10 0 0 1 2 20 Z", "#C9D0F5"),
}

if __name__ == "__main__":
    for name, body in FACES.items():
        save(f"Emotes/Faces/{name}", 64, 64, body)
    for name, body in GESTURES.items():
        save(f"Emotes/Gestures/{name}", 64, 64, body, colours=64)
