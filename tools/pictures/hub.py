#!/usr/bin/python3
"""Draws what the home screen's header and chest slots need into content/Menu/Pictures."""

from drawing import *

BADGE, SMALL = 112, 64


def learner():
    """Stands in for the league's badge during the first cup."""
    squares = "".join(rect(39 + 10 * x, 35 + 10 * y, 10, 10, 0, NIGHT) for x in range(4) for y in range(3) if (x + y) % 2)
    flag = rect(36, 32, 46, 36, 3, NIGHT) + rect(39, 35, 40, 30, 0, WHITE) + squares + line("M37 31 V83", 10, NIGHT) + line("M37 31 V83", 4.5, YELLOW)
    return (gradient("ring", YELLOW_LIGHT, YELLOW_DARK) + gradient("face", CORAL_LIGHT, CORAL_DEEP) + circle(56, 56, 47, "url(#ring)")
            + circle(56, 56, 39, "url(#face)") + element("g", flag, transform="rotate(8 56 56)"))


def gift():
    """Stands in for it while a reward waits."""
    loop = line("M56 35 C44 8 20 18 33 31 Q40 36 56 35", 7, YELLOW)
    return (gradient("box", GREEN, GREEN_DARK) + gradient("lid", GREEN_LIGHT, GREEN) + gradient("ribbon", YELLOW_LIGHT, YELLOW_DEEP)
            + loop + element("g", loop, transform="translate(112 0) scale(-1 1)")
            + rect(22, 50, 68, 50, 7, "url(#box)") + rect(22, 54, 68, 8, 0, GREEN_DARK) + rect(15, 36, 82, 21, 6, "url(#lid)")
            + rect(47, 34, 18, 66, 3, "url(#ribbon)") + rect(47, 57, 18, 5, 0, YELLOW_DARK) + line("M23 43 H37", 3.5, WHITE, opacity=0.8))


def star(top, bottom):
    return gradient("star", top, bottom) + shape(star_path(32, 34, 24, 12, 5), "url(#star)", rounding=2.5)


def chest_shape():
    """White, to take the colour of its image."""
    gaps = rect(0, 0, SMALL, SMALL, 0, WHITE) + rect(0, 29, SMALL, 4, 0, BLACK) + rect(23, 22, 18, 21, 6, BLACK)
    body = shape("M6 52 V25 Q6 10 21 10 H43 Q58 10 58 25 V52 Z", rounding=2, mask="url(#gaps)")
    return element("mask", gaps, id="gaps") + body + rect(27, 26, 10, 13, 3, WHITE)


if __name__ == "__main__":
    save("Menu/Pictures/Learner", BADGE, BADGE, learner(), rim=4)
    save("Menu/Pictures/Gift", BADGE, BADGE, gift(), rim=4)
    save("Menu/Pictures/StarLit", SMALL, SMALL, star(YELLOW_LIGHT, YELLOW_DEEP), rim=4)
    save("Menu/Pictures/StarUnlit", SMALL, SMALL, star(LAVENDER, IRIS), rim=4)
    save("Menu/Pictures/ChestShape", SMALL, SMALL, chest_shape())
