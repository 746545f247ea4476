"""What makes a kart better."""

from drawing import *


def blueprint():
    grid = " ".join(f"M{x} 14 V50" for x in (19, 32, 45)) + " M9 26 H55 M9 38 H55"
    kart = "M14 39 V33 L24 31 L28 23 H37 L41 31 L50 33 V39 Z"
    wheels = "".join(circle(x, 40, 5, SKY_DARK, stroke=WHITE, stroke_width=3) for x in (22, 43))
    return (rect(3, 8, 58, 48, 9, NIGHT) + rect(7, 12, 50, 40, 5, SKY_DEEP) + line(grid, 1.2, SKY_LIGHT, opacity=0.6)
            + line(kart, 3, WHITE) + wheels)


def upgrade():
    arrow = "M32 8 L55 33 H42 V55 H22 V33 H9 Z"
    return (gradient("green", GREEN_LIGHT, GREEN_DEEP) + shape(arrow, NIGHT, rounding=6)
            + shape(arrow, "url(#green)", rounding=1.5) + line("M31 17 L21 28", 3, WHITE, opacity=0.7))


def experience():
    star = star_path(32, 34, 25, 13, 5)
    return gradient("sky", TEAL_LIGHT, SKY_DEEP) + shape(star, NIGHT, rounding=6) + shape(star, "url(#sky)", rounding=2)


COLOURED = {"Blueprint": blueprint(), "Upgrade": upgrade(), "Experience": experience()}
