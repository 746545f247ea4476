"""What makes a kart better."""

from drawing import *


def experience():
    star = star_path(32, 34, 25, 13, 5)
    return gradient("sky", TEAL_LIGHT, SKY_DEEP) + shape(star, NIGHT, rounding=6) + shape(star, "url(#sky)", rounding=2)


COLOURED = {"Experience": experience()}
