#!/usr/bin/python3
"""Draws the trophy road into content/Menu/Road: a landscape for each kind of league, the road, and the gates' pole.

Every picture continues from its right edge to its left.
"""

import random

from drawing import *

WIDTH, HEIGHT = 900, 580
# Landscapes lie far behind the signs, so they do with fewer pixels.
LAND_SCALE = 0.6


def at(x, y, body, scale=1):
    """Places a shape that stands on its origin, and again beyond both edges."""
    return "".join(element("g", body, transform=f"translate({x + shift:.1f} {y:.1f}) scale({scale:.2f})")
                   for shift in (-WIDTH, 0, WIDTH))


def scattered(seed, count, make, y, sizes):
    """A row of shapes at uneven distances; `make` gets the chance to vary each by."""
    chance = random.Random(seed)
    return "".join(at((i + chance.uniform(0.15, 0.85)) * WIDTH / count, chance.uniform(*y), make(chance), chance.uniform(*sizes))
                   for i in range(count))


def wave(y, height, waves, phase):
    return [(x, y + height * (math.sin(math.tau * waves * x / WIDTH + phase) + 0.35 * math.sin(math.tau * (waves + 1) * x / WIDTH)))
            for x in range(-10, WIDTH + 11, 10)]


def path_of(points):
    return "M" + " L".join(f"{x} {y:.1f}" for x, y in points)


def hills(y, height, waves, phase, colour):
    crest = path_of(wave(y, height, waves, phase))
    return shape(f"{crest} V{HEIGHT} H-10 Z", colour) + line(crest, 5, mix(colour, WHITE, 0.22))


def sky(top, bottom):
    return gradient("sky", top, bottom) + rect(0, 0, WIDTH, HEIGHT, 0, "url(#sky)")


def clouds(seed, colour):
    cloud = (rect(-80, -30, 160, 30, 15, colour) + circle(-30, -34, 28, colour) + circle(16, -42, 38, colour)
             + circle(52, -26, 20, colour))
    return scattered(seed, 3, lambda _: cloud, (130, 270), (0.6, 1.05))


def stars(seed, count=60):
    return scattered(seed, count, lambda chance: shape(star_path(0, 0, 5, 1.6, 4), WHITE, opacity=round(chance.uniform(0.4, 1), 1)),
                     (10, 400), (0.5, 1.4))


def peak(colour, cap=None):
    body = shape("M-170 0 L0 -230 L170 0 Z", colour, rounding=6) + shape("M0 -234 L174 0 H30 L-14 -110 Z", NIGHT, opacity=0.16)
    return body + (shape("M0 -231 L52 -160 L26 -172 L6 -146 L-18 -174 L-50 -162 Z", cap, rounding=6) if cap else "")


def tree(chance):
    leaves = chance.choice([GREEN_DEEP, mix(GREEN_DEEP, GREEN_DARK, 0.5), mix(GREEN_DEEP, YELLOW, 0.25)])
    return (rect(-7, -50, 14, 52, 3, mix(BRONZE, NIGHT, 0.45)) + circle(-24, -62, 28, mix(leaves, NIGHT, 0.15))
            + circle(24, -60, 26, mix(leaves, NIGHT, 0.2)) + circle(0, -88, 36, leaves) + circle(-11, -99, 15, mix(leaves, WHITE, 0.22)))


def balloon(colour):
    return (line("M-12 34 L-7 56 M12 34 L7 56", 2, WHITE) + rect(-9, 54, 18, 13, 3, mix(BRONZE, NIGHT, 0.3))
            + shape("M-13 38 C-62 -8 -34 -44 0 -44 C34 -44 62 -8 13 38 Z", colour)
            + shape("M-5 38 C-24 -8 -16 -44 0 -44 C16 -44 24 -8 5 38 Z", WHITE))


def meadow():
    return (sky(SKY_DEEP, mix(SKY_LIGHT, WHITE, 0.6)) + clouds(1, WHITE) + at(250, 170, balloon(CORAL), 0.9) + at(700, 260, balloon(VIOLET), 0.55)
            + hills(400, 34, 2, 0, mix(GREEN, SKY_LIGHT, 0.55)) + hills(460, 24, 2, 2.4, mix(GREEN, GREEN_LIGHT, 0.5))
            + scattered(2, 11, tree, (490, 505), (0.45, 0.65)) + hills(525, 10, 3, 1, GREEN_DEEP)
            + scattered(3, 4, tree, (550, 565), (0.95, 1.25)))


def mesa(colour):
    return (shape("M-130 0 L-92 -70 L-80 -190 H50 L60 -130 H84 L98 -60 L140 0 Z", colour, rounding=6)
            + line("M-80 -186 H50", 14, mix(colour, CREAM, 0.3)) + line("M-84 -112 H84 M-94 -66 H96", 7, mix(colour, NIGHT, 0.12)))


def cactus(_):
    return line("M0 0 V-92 M0 -36 H-16 Q-28 -36 -28 -48 V-68 M0 -50 H14 Q26 -50 26 -62 V-78", 17, GREEN_DARK) + line("M-3 -6 V-92", 4, GREEN_DEEP)


def canyon():
    sand = mix(BRONZE, YELLOW_LIGHT, 0.45)
    return (sky(CORAL, YELLOW_LIGHT) + circle(520, 310, 120, CREAM, opacity=0.35) + circle(520, 310, 84, mix(CREAM, WHITE, 0.6))
            + clouds(4, mix(CORAL_LIGHT, CREAM, 0.55))
            + scattered(5, 4, lambda _: mesa(mix(CORAL_LIGHT, YELLOW, 0.3)), (480, 490), (0.6, 0.85))
            + scattered(6, 2, lambda _: mesa(mix(CORAL_DARK, BRONZE, 0.55)), (510, 520), (1, 1.3))
            + hills(495, 12, 2, 1, sand) + hills(535, 8, 3, 3, mix(sand, BRONZE, 0.6)) + scattered(7, 4, cactus, (545, 565), (0.7, 1.15)))


def fir(_):
    tiers = "".join(shape(f"M0 {-60 - 28 * i} L{40 - 9 * i} {-12 - 28 * i} H{9 * i - 40} Z", mix(TEAL_DARK, NIGHT, 0.3 - 0.12 * i), rounding=3)
                    for i in range(3))
    return rect(-6, -14, 12, 16, 0, DUSK) + tiers + shape("M0 -117 L11 -93 L0 -98 L-11 -93 Z", WHITE, rounding=3)


def mountains():
    return (sky(SKY_DARK, mix(MIST, WHITE, 0.5)) + clouds(8, mix(MIST, WHITE, 0.6))
            + scattered(9, 5, lambda _: peak(mix(HAZE, MIST, 0.6), WHITE), (470, 490), (0.75, 1))
            + scattered(10, 3, lambda _: peak(HAZE, WHITE), (520, 540), (1.1, 1.5)) + hills(490, 14, 2, 0.5, mix(MIST, WHITE, 0.45))
            + scattered(11, 10, fir, (515, 525), (0.45, 0.65)) + hills(535, 8, 3, 2, WHITE) + scattered(12, 4, fir, (555, 570), (0.95, 1.25)))


def tower(colour, light):
    def make(chance):
        width, height = chance.choice([66, 82, 98]), chance.randrange(150, 300, 26)
        windows = "".join(rect(x, y, 8, 12, 1.5, light) for x in range(13, width - 10, 16) for y in range(16 - height, -10, 26)
                          if chance.random() < 0.6)
        return rect(width * 0.3, -height - 18, width * 0.4, 24, 3, colour) + rect(0, -height, width, height, 5, colour) + windows
    return make


def city():
    far = mix(YELLOW_DEEP, CORAL_LIGHT, 0.45)
    beam = shape("M-6 0 L-70 -600 H70 L6 0 Z", WHITE, opacity=0.14)
    beams = "".join(at(x, 540, element("g", beam, transform=f"rotate({lean})")) for x, lean in [(160, 18), (480, -14), (720, 24)])
    return (sky(mix(VIOLET_DEEP, CORAL, 0.45), YELLOW_LIGHT) + beams + clouds(13, mix(YELLOW, CORAL_LIGHT, 0.5))
            + scattered(14, 11, tower(far, CREAM), (548, 552), (0.85, 1.1))
            + scattered(15, 7, tower(mix(VIOLET_DARK, CORAL_DARK, 0.35), YELLOW), (550, 560), (0.7, 1.05))
            + hills(540, 5, 6, 0, mix(VIOLET_DARK, NIGHT, 0.4)))


def crystal(light, deep):
    def spike(lean, scale):
        body = shape("M-12 0 L-18 -78 L0 -104 L18 -78 L12 0 Z", deep, rounding=1) + shape("M-12 0 L-18 -78 L0 -104 V0 Z", light)
        return element("g", body, transform=f"rotate({lean}) scale({scale})")
    return lambda _: spike(-30, 0.62) + spike(26, 0.74) + spike(-2, 1)


def glacier():
    aurora = "".join(line(path_of(wave(y, 40, 2, phase)), width, colour, opacity=0.09)
                     for y, phase, colour in [(170, 0, GREEN), (260, 2, TEAL_LIGHT)] for width in (130, 100, 72, 46, 20))
    return (sky(INDIGO, SKY_DARK) + stars(16) + aurora + scattered(17, 4, lambda _: peak(SKY_DEEP, mix(SKY_LIGHT, WHITE, 0.6)), (510, 530), (0.8, 1.2))
            + hills(495, 12, 2, 1, SKY_LIGHT) + hills(538, 7, 3, 0, mix(SKY_LIGHT, WHITE, 0.6))
            + scattered(18, 5, crystal(mix(TEAL_LIGHT, WHITE, 0.6), TEAL), (550, 570), (0.7, 1.3)))


def crater(_):
    return element("ellipse", rx=44, ry=11, fill=MIST) + element("ellipse", cy=-1, rx=36, ry=7, fill=LAVENDER)


def moon():
    ring = element("ellipse", rx=130, ry=26, fill="none", stroke=CREAM, stroke_width=11)
    planet = element("g", ring + circle(0, 0, 72, CORAL_LIGHT) + shape("M-72 0 A72 72 0 0 0 72 0 Z", CORAL)
                     + line("M-130 0 A130 26 0 0 0 130 0", 11, CREAM), transform="rotate(-18)")
    return (sky(NIGHT, VIOLET_DEEP) + stars(19, 80) + at(600, 220, planet) + circle(190, 280, 26, TEAL_LIGHT)
            + scattered(20, 5, lambda _: peak(VIOLET_DARK), (490, 510), (0.4, 0.7)) + hills(480, 14, 2, 2, HAZE)
            + scattered(21, 6, crater, (520, 555), (0.6, 1.2)) + scattered(22, 3, crystal(VIOLET_LIGHT, VIOLET), (555, 570), (0.7, 1.1)))


def firework(chance):
    colour = chance.choice([YELLOW, TEAL_LIGHT, CORAL_LIGHT, VIOLET_LIGHT])
    return "".join(element("g", line("M0 -22 V-52", 4, colour) + circle(0, -64, 3.5, WHITE), transform=f"rotate({30 * i})") for i in range(12))


def stadium():
    chance = random.Random(23)
    stands = "".join(rect(0, y, WIDTH, 40, 0, mix(CORAL_DARK, NIGHT, 0.55 - 0.1 * row))
                     + "".join(circle(x + 9 * (row % 2), y + chance.uniform(10, 16), 7, chance.choice([YELLOW, SKY_LIGHT, WHITE, CORAL_LIGHT, TEAL]))
                               for x in range(0, WIDTH + 1, 18))
                     for row, y in enumerate(range(420, 560, 28)))
    flags = "".join(at(x, 420, line("M0 0 V-70", 4, MIST) + shape("M2 -70 L44 -56 L2 -42 Z", YELLOW)) for x in range(50, WIDTH, 150))
    return sky(NIGHT, CORAL_DEEP) + stars(24, 30) + scattered(25, 5, firework, (120, 290), (0.6, 1.2)) + flags + stands


LANDSCAPES = {"Rookie": meadow, "Bronze": canyon, "Silver": mountains, "Gold": city, "Diamond": glacier, "Master": moon, "Elite": stadium}


def road(width=240, height=128):
    def kerb(y):
        blocks = "".join(rect(x, y, 40, 13, 0, CORAL if x % 80 else WHITE) for x in range(0, width, 40))
        return rect(0, y - 3, width, 19, 0, NIGHT) + blocks + rect(0, y + 9, width, 4, 0, NIGHT, opacity=0.2)
    save("Menu/Road/Asphalt", width, height, gradient("asphalt", mix(GREY_DARK, IRIS, 0.5), mix(GREY_DARK, DUSK, 0.7))
         + rect(0, 0, width, height, 0, "url(#asphalt)") + kerb(3) + kerb(height - 16))


def pole(cell=14, rows=52):
    squares = "".join(rect(4 + cell * x, cell * y, cell, cell, 0, WHITE) for x in range(2) for y in range(rows) if (x + y) % 2)
    save("Menu/Road/Pole", 2 * cell + 8, cell * rows, rect(0, 0, 2 * cell + 8, cell * rows, 0, NIGHT) + squares, colours=4)


if __name__ == "__main__":
    for name, draw in LANDSCAPES.items():
        save(f"Menu/Road/{name}", round(WIDTH * LAND_SCALE), round(HEIGHT * LAND_SCALE), element("g", draw(), transform=f"scale({LAND_SCALE})"))
    road()
    pole()
