"""What a player collects."""

from drawing import *


def coin():
    return (gradient("rim", "#FFF08A", YELLOW_DEEP) + circle(32, 32, 30, NIGHT) + circle(32, 32, 26.5, YELLOW_DARK)
            + element("ellipse", cx=32, cy=30.3, rx=26, ry=24.8, fill="url(#rim)")
            + circle(32, 30.5, 18.5, "#E8930C") + circle(32, 31.5, 17.5, YELLOW)
            + shape("M23 22 H29 L32 33 L38 22 H44 L33 42 H28 Z", "#C96A04", rounding=1))


def gem():
    outline = "M18 11 H46 L58 26 L32 56 L6 26 Z"
    facets = [("M18 11 L23 26 H6 Z", "#7DF5E6"), ("M18 11 H32 L23 26 Z", "#C9FFF8"), ("M32 11 L41 26 H23 Z", "#8CF8EC"),
              ("M32 11 H46 L41 26 Z", "#5BE8DC"), ("M46 11 L58 26 H41 Z", "#2FD3CE"), ("M6 26 H23 L32 56 Z", TEAL),
              ("M23 26 H41 L32 56 Z", "#3FE0D4"), ("M41 26 H58 L32 56 Z", "#0B93A3")]
    return (shape(outline, NIGHT, rounding=4) + "".join(shape(path, colour, rounding=0.3) for path, colour in facets)
            + shape(star_path(20, 19, 7, 1.8, 4)))


def trophy():
    cup = "M18 8 H46 V23 Q46 36 35 39 V47 H29 V39 Q18 36 18 23 Z"
    handles = "M18 14 H9 Q8 29 21 31 M46 14 H55 Q56 29 43 31"
    foot = "M22 48 H42 L44 57 H20 Z"
    return (gradient("gold", "#FFE96E", "#FFA812") + line(handles, 11, NIGHT) + shape(cup, NIGHT, rounding=4.5)
            + shape(foot, NIGHT, rounding=4.5) + line(handles, 4.5, "#F2A00F") + shape(cup, "url(#gold)", rounding=1)
            + shape(foot, CORAL, rounding=1) + line("M23 13 V23 Q23 28 25 30", 3, WHITE, opacity=0.75)
            + shape(star_path(34, 21, 7, 3.2, 5), YELLOW_DARK, rounding=0.6))


def token():
    """Of the season pass: a flower of eight petals."""
    def petals(radius, colour, y=31):
        return circle(32, y, 20 + radius, colour) + "".join(
            circle(32 + 19.5 * math.sin(math.pi * i / 4), y - 19.5 * math.cos(math.pi * i / 4), 6.6 + radius, colour) for i in range(8))

    return (gradient("petals", CORAL_LIGHT, CORAL_DEEP) + petals(4, NIGHT, 32) + petals(0.5, CORAL_DARK, 33) + petals(0.5, CORAL_DEEP)
            + circle(32, 31, 25, "url(#petals)") + circle(32, 31, 17.5, CORAL_DARK) + circle(32, 31, 17.5, "none", stroke=WHITE, stroke_width=2.6)
            + shape(star_path(32, 32, 12, 5.8, 5), YELLOW, rounding=1.2))


COLOURED = {"Coin": coin(), "Gem": gem(), "Trophy": trophy(), "Token": token()}
