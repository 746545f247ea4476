#!/usr/bin/python3
"""Draws what the panels of the first races show: two films and a picture of a kart seen from above.

The moments at which a drive turns are also those at which content/Race/Lessons/Hand.json presses its buttons.
"""

import math
import random

from drawing import *
from film import save_film

WIDTH, HEIGHT = 560, 280
FILM_PIXELS = (768, 384)
ROAD_WIDTH = 170
SPEED = 170
STEP = 1 / 60
GRASS, ASPHALT, PARCEL = "#6CCB4E", "#6B6F8E", "#E23BD0"


class Drive:
    """A way over the ground. Each turn is (from, to, degrees to the right), in seconds; each boost (from, to)."""

    def __init__(self, heading, turns, boosts=()):
        self.turns, self.poses = turns, []
        x = y = 0
        for index in range(round(-3 / STEP), round(8 / STEP)):
            time = index * STEP
            heading += sum(degrees * STEP / (end - begin) for begin, end, degrees in turns if begin <= time < end)
            speed = SPEED * (1.8 if any(begin <= time < end for begin, end in boosts) else 1)
            x, y = x + math.sin(math.radians(heading)) * speed * STEP, y - math.cos(math.radians(heading)) * speed * STEP
            self.poses.append((x, y, heading))

    def at(self, time):
        return self.poses[round((time + 3) / STEP)]

    def ground(self):
        path = "M" + " L".join(f"{x:.1f} {y:.1f}" for x, y, _ in self.poses[::3])

        def band(width, colour, **more):
            return element("path", d=path, fill="none", stroke=colour, stroke_width=width, **more)

        return (self._trees() + band(ROAD_WIDTH + 24, WHITE) + band(ROAD_WIDTH + 24, CORAL, stroke_dasharray="34 34")
                + band(ROAD_WIDTH, ASPHALT) + band(5, WHITE, stroke_dasharray="30 38", opacity=0.55))

    def _trees(self):
        lot = random.Random(3)
        trees = ""
        for x, y, heading in self.poses[::34]:
            for side in (-1, 1):
                away, size = side * lot.uniform(145, 270), lot.uniform(20, 30)
                at = x + math.cos(math.radians(heading)) * away, y + math.sin(math.radians(heading)) * away
                trees += (circle(at[0] + 5, at[1] + 7, size, NIGHT, opacity=0.18) + circle(*at, size, GREEN_DEEP)
                          + circle(at[0] - 5, at[1] - 6, size * 0.6, GREEN))
        return trees


def placed(inside, x, y, degrees=0, size=1):
    return element("g", inside, transform=f"translate({x:.2f} {y:.2f}) rotate({degrees:.2f}) scale({size})")


def kart():
    """It faces up, with its middle at the origin."""
    rim = {"stroke": NIGHT, "stroke_width": 2.5}
    wheels = "".join(rect(side * 21 - 6, y, 12, length, 4, NIGHT) for side in (-1, 1) for y, length in ((-27, 18), (9, 22)))
    ears = "".join(shape(f"M{side * 5} 4 L{side * 16} -3 L{side * 12} 12 Z", BRONZE, rounding=1.5) for side in (-1, 1))
    return (rect(-24, -30, 54, 70, 14, NIGHT, opacity=0.25) + wheels + rect(-14, -33, 28, 62, 12, CORAL, **rim)
            + rect(-3, -31, 6, 22, 0, WHITE) + rect(-22, -39, 44, 9, 4.5, YELLOW, **rim) + rect(-17, 26, 34, 8, 3, SILVER, **rim)
            + ears + circle(0, 8, 12, "#FF8A24", **rim) + rect(-2.5, -3, 5, 22, 2, WHITE))


def sparks(time, colour):
    lot = random.Random(round(time * 15))
    return "".join(shape(star_path(side * lot.uniform(20, 36), lot.uniform(30, 58), lot.uniform(7, 13), 3, 4), lot.choice((colour, colour, WHITE)))
                   for side in (-1, 1) for _ in range(5))


def flames(time):
    length = 52 + 10 * math.sin(time * 50)
    return "".join(shape(f"M{x - width} 35 Q{x - width} 55 {x} {35 + length * width / 9} Q{x + width} 55 {x + width} 35 Z", colour)
                   for x in (-9, 9) for width, colour in ((9, CORAL_LIGHT), (5.5, YELLOW_LIGHT)))


def parcel():
    rim = {"stroke": NIGHT, "stroke_width": 2.5}
    mark = line("M-6 -5 Q-6 -11 0 -11 Q6 -11 6 -5 Q6 -1 0 2 V4", 4.5) + circle(0, 11, 2.8, WHITE)
    bow = "".join(element("ellipse", cx=side * 8, cy=-29, rx=8, ry=5, fill=YELLOW, **rim) for side in (-1, 1))
    return (circle(0, -4, 30, CREAM, opacity=0.45) + bow + rect(-17, -18, 34, 36, 5, PARCEL, **rim)
            + rect(-20, -26, 40, 11, 4, VIOLET_DEEP, **rim) + rect(-3.5, -25, 7, 9, 0, YELLOW) + placed(mark, 0, 1, size=0.9))


def view(drive, time, look, kart_on_screen, slide=0):
    """The ground moves, and the kart stays in its place."""
    x, y, heading = drive.at(time)
    return (rect(0, 0, WIDTH, HEIGHT, 0, GRASS) + placed(drive.ground(), kart_on_screen[0] - x, kart_on_screen[1] - y)
            + placed(look, *kart_on_screen, heading + slide, 1.2))


STEERING = Drive(30, [(begin + 4 * lap, begin + 4 * lap + 1.2, degrees) for lap in (0, 1) for begin, degrees in ((0.4, -60), (2.4, 60))])
DRIFT = Drive(-55, [(0.4, 2.8, 110)], boosts=[(2.8, 8)])


def steering_frame(time):
    return render(WIDTH, HEIGHT, view(STEERING, time, kart(), (WIDTH / 2, 180)), FILM_PIXELS)


def drift_frame(time):
    slide = 38 * min(max((time - 0.6) / 0.5, 0), 1) * min(max((3 - time) / 0.2, 0), 1)
    effect = flames(time) if time >= 2.8 else sparks(time, SKY_LIGHT) if time >= 1.3 else ""
    return render(WIDTH, HEIGHT, view(DRIFT, time, effect + kart(), (WIDTH / 2, 150), slide), FILM_PIXELS)


def item_boxes():
    boxes = "".join(placed(parcel(), WIDTH / 2 + 58 * column, 74, 8 * column, 1.15) for column in (-1, 0, 1))
    arrow = line(f"M{WIDTH / 2 - 13} 137 L{WIDTH / 2} 124 L{WIDTH / 2 + 13} 137", 8, YELLOW)
    save("Tutorials/Pictures/ItemBoxes", WIDTH, HEIGHT, view(Drive(0, []), 1, kart(), (WIDTH / 2, 210)) + boxes + arrow, colours=128)


if __name__ == "__main__":
    save_film("Tutorials/Pictures/Steering", 4, steering_frame, quality=4)
    save_film("Tutorials/Pictures/Drift", 4, drift_frame, quality=4)
    item_boxes()
