#!/usr/bin/python3
"""Draws the pictures of the race display and the results in content/Ui/Race, the emotes and the game's logo."""

import math

from drawing import *

BOLT = "M38 7 L15 36 H29 L26 57 L49 27 H35 Z"

# Where the needle must stand for each start boost; StartBoostController judges by the same bounds.
GAUGE_ZONES = [(0, 0.4, IRIS), (0.4, 0.6, SKY), (0.6, 0.7, TEAL), (0.7, 0.85, GREEN), (0.85, 1, CORAL)]


def lettering(words, x, y, size, top, bottom, lip, spacing=0):
    """Heavy slanted letters with a lip below and a dark rim, like the kit's buttons."""
    def layer(drop, fill, rim, rim_width):
        return element("text", words, x=x, y=y + drop, font_family="Inter", font_weight=900, font_style="italic",
                       font_size=size, letter_spacing=spacing, text_anchor="middle", fill=fill, stroke=rim,
                       stroke_width=rim_width, stroke_linejoin="round")

    depth = size * 0.06
    drops = [depth * step / 4 for step in range(5)]
    return (gradient("letters", top, bottom)
            + "".join(layer(drop, NIGHT, NIGHT, size * 0.14) for drop in drops)
            + "".join(layer(drop, lip, lip, size * 0.035) for drop in drops)
            + layer(0, WHITE, mix(top, WHITE, 0.7), size * 0.035)
            + layer(size * 0.008, "url(#letters)", "url(#letters)", size * 0.022))


def logo():
    squares = [rect(40 + 15 * x, 132 + 13 * y, 15, 13, 0, WHITE) for x in range(28) for y in range(2) if (x + y) % 2]
    ribbon = rect(34, 126, 432, 38, 10, NIGHT) + "".join(squares)
    streaks = line("M22 52 H70 M8 78 H70 M26 104 H70", 22, NIGHT) + line("M22 52 H70", 10, CORAL) \
        + line("M8 78 H70", 10, TEAL) + line("M26 104 H70", 10, SKY)
    body = (element("g", ribbon, transform="translate(44 0) skewX(-11)") + streaks
            + lettering("VANTOR", 274, 114, 106, "#FFEE70", "#FFA812", "#D9530A", spacing=-2))
    save("Ui/Logo", 528, 170, body)


def countdown():
    for number, colours in {"3": ("#FF9580", CORAL_DEEP, "#A81F35"), "2": ("#FFC05C", "#FF8A17", "#BF5206"),
                            "1": ("#FFEE70", "#FFC017", YELLOW_DARK)}.items():
        save(f"Ui/Race/Count{number}", 200, 220, lettering(number, 96, 180, 210, *colours))
    save("Ui/Race/CountGo", 440, 220, lettering("GO!", 214, 176, 200, "#B5FF7A", "#25CF55", "#0C8547", spacing=-6))


def on_dial(share, radius):
    angle = math.pi * (1 - share)
    return f"{130 + radius * math.cos(angle):.2f} {130 - radius * math.sin(angle):.2f}"


def dial_band(start, end, inner, outer):
    return (f"M{on_dial(start, outer)} A{outer} {outer} 0 0 1 {on_dial(end, outer)} L{on_dial(end, inner)} "
            f"A{inner} {inner} 0 0 0 {on_dial(start, inner)} Z")


def gauge():
    case = "M12 130 A118 118 0 0 1 248 130 V146 H12 Z"
    zones = "".join(shape(dial_band(start + 0.011, end - 0.011, 74, 110), colour, rounding=2)
                    for start, end, colour in GAUGE_ZONES)
    star_x, star_y = map(float, on_dial(0.775, 92).split())
    danger_x, danger_y = map(float, on_dial(0.925, 92).split())
    ticks = "".join(line(f"M{on_dial(i / 10, 56)} L{on_dial(i / 10, 63)}", 3, "#7F88E0") for i in range(11))
    body = (gradient("face", DUSK, INDIGO) + shape(case, NIGHT, rounding=11) + shape(case, "#4D56BE", rounding=7.5)
            + shape(case, "url(#face)", rounding=4.5) + zones + ticks
            + shape(star_path(star_x, star_y, 13, 6.2, 5), WHITE, rounding=1.5)
            + line(f"M{danger_x - 7} {danger_y - 7} l14 14 m0 -14 l-14 14", 5.5))
    save("Ui/Race/Gauge", 260, 160, body)

    pointer = "M20 8 L26 104 H14 Z"
    save("Ui/Race/Needle", 40, 128, shape(pointer, NIGHT, rounding=5.5) + circle(20, 108, 18, NIGHT)
         + shape(pointer, WHITE, rounding=2) + circle(20, 108, 14.5, WHITE) + circle(20, 108, 8, CORAL))


def pedal():
    grips = "".join(rect(19, y, 42, 7, 3.5, "#4A5296") for y in range(22, 90, 16))
    body = (gradient("steel", WHITE, "#B4BDF0") + rect(2, 2, 76, 116, 20, NIGHT) + rect(6, 6, 68, 108, 16, "#6C76C4")
            + rect(6, 6, 68, 100, 16, "url(#steel)") + grips)
    save("Ui/Race/Pedal", 80, 120, body)


def key_cap():
    body = rect(1, 1, 30, 32, 9, NIGHT) + rect(3, 3, 26, 28, 7, "#98A2DE") + rect(3, 3, 26, 24, 7, WHITE)
    save("Ui/Race/Key", 32, 34, body, border=(11, 14, 11, 11))


def battery():
    def cells(fill):
        return "".join(shape(f"M{6 + 20 * i} 3 h11.5 l-3.5 16 h-11.5 Z", fill, rounding=2) for i in range(10))

    stops = "".join(element("stop", offset=at, stop_color=colour) for at, colour in ((0, TEAL), (0.55, "#9CF04E"), (1, YELLOW)))
    charge = element("linearGradient", stops, id="charge", gradientUnits="userSpaceOnUse", x1=0, y1=0, x2=200, y2=0)
    save("Ui/Race/BatteryCells", 200, 22, cells(WHITE))
    save("Ui/Race/BatteryCharge", 200, 22, charge + cells("url(#charge)"))
    save("Ui/Race/Bolt", 64, 64, gradient("gold", CREAM, YELLOW_DEEP) + shape(BOLT, NIGHT, rounding=6)
         + shape(BOLT, "url(#gold)", rounding=2))


def minimap():
    save("Ui/Race/MapRoad", 32, 4, rect(1, 0, 30, 4, 0, NIGHT) + rect(7, 0, 18, 4, 0, WHITE))
    arrow = "M16 6 L25 26 L16 21 L7 26 Z"
    save("Ui/Race/MapPlayer", 32, 32, shape(arrow, NIGHT, rounding=5) + shape(arrow, YELLOW, rounding=2))
    save("Ui/Race/MapRival", 16, 16, circle(8, 8, 7.6, NIGHT) + circle(8, 8, 5.4, CORAL))
    save("Ui/Race/MapCrate", 32, 32, rect(3, 3, 26, 26, 6, NIGHT) + rect(6, 6, 20, 20, 3.5, CORAL)
         + line("M16 11 V16 M16 21.5 V21.6", 4))
    squares = [rect(2.5 * x, 2.5 * y, 2.5, 2.5, 0, NIGHT) for x in range(12) for y in range(2) if (x + y) % 2]
    save("Ui/Race/MapLine", 30, 5, rect(0, 0, 30, 5, 0, WHITE) + "".join(squares))


def signs():
    turn = "M45 54 V28 A13 13 0 0 0 19 28 V38"
    save("Ui/Race/TurnRound", 64, 64, line(turn, 10) + shape("M6 38 H32 L19 55 Z", rounding=2))
    face = circle(32, 32, 24, "none", stroke=WHITE, stroke_width=6) + circle(24, 26, 4, WHITE) + circle(40, 26, 4, WHITE)
    save("Ui/Race/Smile", 64, 64, face + line("M22 38 Q32 49 42 38", 5))
    finger = line("M26 18 V44", 11) + line("M15 40 L26 53", 9) + rect(22, 31, 31, 29, 11, WHITE)
    save("Ui/Race/Finger", 64, 64, line("M14 24 A14 14 0 1 1 38 24", 3.5) + finger)
    sight = "".join(line(tick, 5) for tick in ("M32 4 V20", "M32 44 V60", "M4 32 H20", "M44 32 H60"))
    save("Ui/Race/TargetLock", 64, 64, circle(32, 32, 21, "none", stroke=WHITE, stroke_width=5) + sight)
    save("Ui/Race/SlotRing", 144, 144, circle(72, 72, 67, "none", stroke=WHITE, stroke_width=7))
    for name, lit, colour in (("Good", 3, GREEN), ("Medium", 2, YELLOW), ("Bad", 1, CORAL)):
        bars = [rect(3 + 12 * i, 22 - 9 * i, 10, 14 + 9 * i, 3, colour if i < lit else "#4A5296", stroke=NIGHT, stroke_width=2.5)
                for i in range(3)]
        save(f"Ui/Race/Connection{name}", 40, 40, "".join(bars))


def flame():
    outer = "M33 6 Q36 19 45 26 Q53 33 51 43 Q48 57 32 57 Q16 57 13 43 Q12 33 20 25 Q21 32 25 32 Q23 17 33 6 Z"
    core = "M33 31 Q35 38 40 43 Q43 54 32 54 Q21 54 24 43 Q30 39 33 31 Z"
    save("Ui/Race/Flame", 64, 64, gradient("fire", "#FF9A2E", CORAL_DEEP) + shape(outer, NIGHT, rounding=4)
         + shape(outer, "url(#fire)", rounding=0.5) + shape(core, "#FFEE70"))


def medals():
    for name, (top, bottom, lip) in {"Gold": ("#FFF08A", YELLOW_DEEP, YELLOW_DARK), "Silver": (WHITE, "#B9C4EA", "#7480BD"),
                                     "Bronze": ("#FFC291", "#E07F3A", "#A34D1E"), "Plain": ("#6A73D6", "#444BAA", "#2A2F7C")}.items():
        save(f"Ui/Race/Medal{name}", 64, 64, gradient("face", top, bottom) + circle(32, 32, 31, NIGHT) + circle(32, 32, 27.5, lip)
             + element("ellipse", cx=32, cy=30.3, rx=27, ry=25.8, fill="url(#face)"))


def chest():
    body = (rect(4, 10, 56, 46, 12, NIGHT) + rect(8, 14, 48, 38, 8, "#C9712F") + rect(8, 28, 48, 5, 0, NIGHT)
            + rect(15, 14, 6, 38, 0, YELLOW) + rect(43, 14, 6, 38, 0, YELLOW)
            + rect(26, 24, 12, 15, 4, YELLOW, stroke=NIGHT, stroke_width=3))
    save("Ui/Race/Chest", 64, 64, body)


def spotlight():
    stops = (element("stop", offset=0.62, stop_color=NIGHT, stop_opacity=0)
             + element("stop", offset=0.9, stop_color=NIGHT, stop_opacity=1))
    save("Ui/Race/Spotlight", 64, 64, element("radialGradient", stops, id="hole") + rect(0, 0, 64, 64, 0, "url(#hole)"))


if __name__ == "__main__":
    for draw in (logo, countdown, gauge, pedal, key_cap, battery, minimap, signs, flame, medals, chest,
                 spotlight):
        draw()
