#!/usr/bin/python3
"""Draws the looks of the season passes into content/Ui/Pass.

Each has a dark and quiet background for its menu, and for the popup that sells it a bright one (4:3) and a layer that
lies over that. The promotion's kart is a model: tools/models/event_designs.py.
"""

import random

from drawing import *

MENU, POPUP = (640, 360), (320, 240)


def wave(width, points, foot):
    """An area below a line of (share of the width, height), with straight pieces."""
    return "M" + " L".join(f"{width * x:.1f} {y:.1f}" for x, y in points) + f" L{width} {foot} L0 {foot} Z"


def sky(width, height, *colours):
    stops = "".join(element("stop", offset=i / (len(colours) - 1), stop_color=colour) for i, colour in enumerate(colours))
    return element("linearGradient", stops, id="sky", x1=0, y1=0, x2=0, y2=1) + rect(0, 0, width, height, 0, "url(#sky)")


def rays(x, y, colour, opacity, count=14):
    beams = "".join(element("path", d=f"M{x} {y} L{x - 44} -600 H{x + 44} Z", fill=colour, transform=f"rotate({360 * i / count} {x} {y})") for i in range(count))
    return element("g", beams, opacity=opacity)


def stars(width, height, count, dice):
    return "".join(shape(star_path(dice.uniform(0, width), dice.uniform(0, height), size, size / 3.5, 4), WHITE, 0.2, opacity=0.8)
                   for size in (dice.uniform(1, 3.4) for _ in range(count)))


def towers(width, foot, tallest, colour, window, dice):
    """One row of houses, from the left edge to the right."""
    drawn, x = "", -10
    while x < width:
        wide, high = dice.choice((30, 36, 44)), tallest * dice.uniform(0.5, 1)
        drawn += rect(x, foot - high, wide, high + 10, 3, colour)
        drawn += "".join(rect(x + 6 + 9 * column, foot - high + 8 + 12 * row, 5, 7, 1, window, opacity=dice.choice((0.9, 0.9, 0.2)))
                         for column in range((wide - 8) // 9) for row in range(int(high / 12)))
        x += wide + dice.choice((0, 2, 8))
    return drawn


def city(width, height, dice, beams):
    ground = height * 0.86
    moon = circle(width * 0.82, height * 0.2, height * 0.09, CREAM) + circle(width * 0.845, height * 0.18, height * 0.075, "#6A3BC8")
    return (sky(width, height, "#3A2590", "#7A3FD0", "#F0609A") + beams + stars(width, height * 0.4, 24, dice) + moon
            + towers(width, ground, height * 0.62, "#5A36B8", "#B98CFF", dice) + towers(width, ground, height * 0.42, "#2E2383", YELLOW_LIGHT, dice)
            + rect(0, ground, width, height, 0, INDIGO) + line(f"M0 {height * 0.93} H{width}", 3, YELLOW, stroke_dasharray="22 18"))


def mesa(x, foot, wide, high):
    bands = "".join(element("path", d=f"M{x - wide * low} {foot - high * i / 5} L{x - wide * top} {foot - high * (i + 1) / 5 - 0.5} H{x + wide * top} L{x + wide * low} {foot - high * i / 5} Z",
                            fill=("#D9552E", "#F58A3C")[i % 2]) for i, (low, top) in enumerate(((0.64, 0.56), (0.56, 0.53), (0.53, 0.5), (0.5, 0.48), (0.52, 0.5))))
    return bands


def cactus(x, foot, size):
    arms = f"M{x} {foot} V{foot - 40 * size} M{x} {foot - 14 * size} H{x + 13 * size} V{foot - 28 * size} M{x} {foot - 20 * size} H{x - 12 * size} V{foot - 33 * size}"
    return line(arms, 8.5 * size, GREEN_DARK)


def canyon(width, height, dice, beams):
    ground = height * 0.78
    dunes = wave(width, [(0, ground + 6), (0.25, ground - 6), (0.55, ground + 8), (0.8, ground - 4), (1, ground + 4)], height)
    rocks = "".join(mesa(width * x, ground + 4, width * wide, height * high) for x, wide, high in
                    ((0.1, 0.22, 0.44), (0.34, 0.12, 0.28), (0.9, 0.24, 0.5), (0.68, 0.11, 0.24)))
    return (sky(width, height, "#8A3FB8", "#FF6A6A", "#FFC85C") + beams + circle(width / 2, height * 0.52, height * 0.2, "#FFF0A0") + rocks
            + shape(dunes, "#F0A04A", 4) + shape(wave(width, [(0, height * 0.93), (0.4, height * 0.86), (0.7, height * 0.94), (1, height * 0.88)], height + 9), "#D97A34", 3)
            + "".join(cactus(width * x, height * y, height / 360 * s * 1.2) for x, y, s in ((0.2, 0.86, 1), (0.77, 0.87, 1.25), (0.95, 0.92, 0.9))))


def peak(x, foot, wide, high):
    top = foot - high
    snow = f"M{x} {top} L{x + wide * 0.3} {top + high * 0.42} L{x + wide * 0.12} {top + high * 0.34} L{x} {top + high * 0.48} L{x - wide * 0.14} {top + high * 0.33} L{x - wide * 0.3} {top + high * 0.42} Z"
    return shape(f"M{x} {top} L{x + wide * 0.72} {foot} H{x - wide * 0.72} Z", "#5D7FD6", 2) + shape(snow, WHITE, 2)


def fir(x, foot, size):
    return "".join(shape(f"M{x} {foot - (52 - 13 * i) * size} L{x + (9 + 5 * i) * size} {foot - (30 - 13 * i) * size} H{x - (9 + 5 * i) * size} Z", colour, 1.5 * size)
                   for i, colour in reversed(list(enumerate(("#2C9C8C", "#22867E", "#1A6E70")))))


def polar(width, height, dice, beams):
    ground = height * 0.8
    curtains = "".join(line("M" + " ".join(f"{width * i / 8:.0f} {height * (base + 0.05 * math.sin(i * 1.9 + base * 20)):.0f}" for i in range(-4, 13)), height * 0.09, colour, opacity=0.6)
                       for base, colour in ((0.2, "#45EBD6"), (0.29, "#3AA8FF"), (0.12, "#A85CFF")))
    mountains = "".join(peak(width * x, ground + 5, width * wide, height * high) for x, wide, high in ((0.24, 0.2, 0.34), (0.78, 0.24, 0.42), (0.5, 0.2, 0.26), (0.02, 0.16, 0.26), (1, 0.16, 0.28)))
    snow = wave(width, [(0, ground), (0.3, ground + 10), (0.6, ground - 2), (1, ground + 8)], height + 9)
    return (sky(width, height, "#17195A", "#2B4BB8", "#6FC8F0") + stars(width, height * 0.5, 30, dice) + blurred(curtains, height * 0.03) + beams + mountains
            + shape(snow, "#DDF1FF", 4) + "".join(fir(width * x, height * y, height / 360 * s) for x, y, s in ((0.08, 0.9, 1.5), (0.18, 0.86, 1.1), (0.88, 0.9, 1.5), (0.79, 0.86, 1.1), (0.97, 0.87, 1.1))))


def hanging(width, string, thing, count):
    """Things on a string between the upper corners."""
    def sag(share):
        return 10 + 116 * share * (1 - share)

    path = "M-9 10 " + " ".join(f"L{width * i / 20} {sag(i / 20):.1f}" for i in range(1, 20)) + f" L{width + 9} 10"
    things = "".join(element("g", thing(i), transform=f"translate({width * (i + 0.5) / count:.1f} {sag((i + 0.5) / count):.1f})") for i in range(count))
    return line(path, 3.5, string) + things


def frozen(width, thing, count):
    """Things on the snow along the upper edge."""
    drifts = "".join(circle(width * i / 9, -2, 16 + 5 * (i % 3) + rim, colour) for rim, colour in ((3.5, NIGHT), (0, WHITE)) for i in range(10))
    things = "".join(element("g", thing(i), transform=f"translate({width * (i + 0.5) / count:.1f} 14)") for i in range(count))
    return things + drifts


def lamp(i):
    colour = (YELLOW, CORAL, TEAL, SKY)[i % 4]
    return circle(0, 13, 15, colour, opacity=0.25) + circle(0, 13, 9, NIGHT) + rect(-3.5, -2, 7, 7, 1.5, NIGHT) + circle(0, 13, 6.5, colour) + circle(-2, 11, 2, WHITE)


def pennant(i):
    return shape("M-11 1 H11 L0 24 Z", NIGHT, 3) + shape("M-10 1 H10 L0 22 Z", (YELLOW, CORAL, WHITE, TEAL)[i % 4], 0.5)


def icicle(i):
    length = (18, 30, 22, 36)[i % 4]
    return shape(f"M-9 -14 H9 L0 {length} Z", NIGHT, 3) + shape(f"M-9 -14 H9 L0 {length} Z", "#D8F4FF", 0.5) + line(f"M-3 -6 L-1 {length - 12}", 2, WHITE)


LOOKS = {"CityLights": (city, hanging(POPUP[0], NIGHT, lamp, 9)), "CanyonGold": (canyon, hanging(POPUP[0], NIGHT, pennant, 10)),
         "PolarStars": (polar, frozen(POPUP[0], icicle, 13))}

if __name__ == "__main__":
    for name, (scene, decoration) in LOOKS.items():
        width, height = MENU
        shade = gradient("shade", NIGHT, INDIGO) + rect(0, 0, width, height, 0, "url(#shade)", opacity=0.62)
        save(f"Ui/Pass/{name}Background", width, height, scene(width, height, random.Random(7), "") + shade)
        width, height = POPUP
        save(f"Ui/Pass/{name}Popup", width, height, scene(width, height, random.Random(4), rays(width / 2, height * 0.52, CREAM, 0.2)))
        save(f"Ui/Pass/{name}Extra", width, height, decoration, colours=64)
