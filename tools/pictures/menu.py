#!/usr/bin/python3
"""Draws the main menu's backgrounds, and the postcards that stand for no one track, into content/Menu/Pictures."""

from drawing import *

WIDTH, HEIGHT = 640, 360


def chequers(cell, opacity):
    """Leaning squares that repeat from the right edge to the left."""
    squares = [rect(x * cell, y * cell, cell, cell, 0, WHITE) for x in range(-2, WIDTH // cell + 4)
               for y in range(HEIGHT // cell + 1) if (x + y) % 2]
    return element("g", "".join(squares), opacity=opacity, transform="skewX(-9.4)")


def ground(top, bottom):
    return gradient("ground", top, bottom) + rect(0, 0, WIDTH, HEIGHT, 0, "url(#ground)")


def backgrounds():
    for name, top, bottom in [("", SKY_DEEP, IRIS), ("Summer", YELLOW_DEEP, CORAL_DARK), ("Winter", SKY_LIGHT, SKY_DARK)]:
        save(f"Menu/Pictures/Pattern{name}", WIDTH, HEIGHT, ground(top, bottom) + chequers(40, 0.05))
    stops = element("stop", offset=0.45, stop_color=NIGHT, stop_opacity=0) + element("stop", offset=1, stop_color=NIGHT, stop_opacity=0.5)
    save("Menu/Pictures/Vignette", 80, 45, element("radialGradient", stops, id="shade", r=0.75) + rect(0, 0, 80, 45, 0, "url(#shade)"))


def die(x, y, turn, pips):
    body = (rect(-62, -62, 124, 130, 28, NIGHT) + rect(-56, -56, 112, 118, 22, MIST) + rect(-56, -56, 112, 108, 22, WHITE)
            + "".join(circle(28 * across, 27 * down - 2, 11, CORAL if len(pips) == 3 else INDIGO) for across, down in pips))
    return element("g", body, transform=f"translate({x} {y}) rotate({turn})")


def postcards():
    dice = die(246, 186, -14, [(-1, -1), (1, -1), (0, 0), (-1, 1), (1, 1)]) + die(394, 170, 16, [(-1, 1), (0, 0), (1, -1)])
    save("Menu/Pictures/RandomTrack", WIDTH, HEIGHT, ground(VIOLET_LIGHT, VIOLET_DARK) + chequers(40, 0.07) + dice)

    bend, head = "M280 280 V200 Q280 150 220 150 H190", "M190 108 L135 150 L190 192 Z"
    arrow = line(bend, 50, NIGHT) + shape(head, NIGHT, rounding=12) + line(bend, 36) + shape(head, rounding=5)
    mirrored = element("g", arrow.replace(WHITE, YELLOW), transform=f"translate({WIDTH} 0) scale(-1 1)")
    save("Menu/Pictures/MirroredTracks", WIDTH, HEIGHT, ground(TEAL, TEAL_DARK) + chequers(40, 0.07) + arrow + mirrored)


if __name__ == "__main__":
    backgrounds()
    postcards()
