#!/usr/bin/python3
"""Draws the plates, buttons and panels that the templates in content/Ui are made of, into content/Ui/Kit."""

from drawing import *

# The face of a button from top to bottom, and the lip that it stands on.
BUTTON_COLOURS = {name: (COLOURS[name + "Light"], COLOURS[name + "Deep"], COLOURS[name + "Dark"])
                  for name in ("Yellow", "Coral", "Teal", "Sky", "Green")}
BUTTON_COLOURS["Indigo"] = (LAVENDER, IRIS, "#23276B")


def buttons():
    for name, (top, bottom, lip) in BUTTON_COLOURS.items():
        body = (gradient("face", top, bottom)
                + rect(1, 4, 62, 67, 17, NIGHT, opacity=0.3)
                + rect(1, 1, 62, 67, 17, NIGHT)
                + rect(4, 4, 56, 61, 14, lip)
                + rect(4, 4, 56, 54, 14, mix(top, WHITE, 0.6))
                + rect(4, 6.5, 56, 51.5, 14, "url(#face)"))
        save(f"Ui/Kit/Button{name}", 64, 72, body, border=(22, 28, 22, 22))


def plates():
    """White shapes that take their colour from the image that shows them."""
    save("Ui/Kit/Plate", 32, 32, rect(1, 1, 30, 30, 10, WHITE), border=(13,) * 4)
    save("Ui/Kit/Pill", 64, 64, rect(1, 1, 62, 62, 31, WHITE), border=(31.5,) * 4)
    save("Ui/Kit/Frame", 32, 32, rect(2.5, 2.5, 27, 27, 8.5, "none", stroke=WHITE, stroke_width=3), border=(13,) * 4)
    save("Ui/Kit/Disc", 96, 96, circle(48, 48, 47, WHITE))
    save("Ui/Kit/Ring", 96, 96, circle(48, 48, 43, "none", stroke=WHITE, stroke_width=8))
    save("Ui/Kit/Glow", 96, 96, blurred(rect(22, 22, 52, 52, 14, WHITE), 7), border=(44,) * 4)
    squares = [rect(8 * x, 8 * y, 8, 8, 0, WHITE, opacity=round((x + 1) / 12, 2))
               for x in range(12) for y in range(4) if (x + y) % 2]
    save("Ui/Kit/Chequers", 96, 32, "".join(squares))


def panel():
    body = (gradient("face", DUSK, INDIGO)
            + rect(1, 7, 78, 120, 25, NIGHT, opacity=0.35)
            + rect(1, 1, 78, 120, 25, NIGHT)
            + rect(4, 4, 72, 114, 22, "#4D56BE")
            + rect(6, 7, 68, 110, 20, "url(#face)"))
    save("Ui/Kit/Panel", 80, 128, body, border=(30, 36, 30, 30))


def well():
    """The hollow that fields, lists and the tracks of sliders lie in."""
    body = rect(1, 1, 38, 38, 13, "#3D449E") + rect(1, 1, 38, 36, 13, "#090A24") + rect(2, 4, 36, 33, 12, HOLLOW)
    save("Ui/Kit/Well", 40, 40, body, border=(16,) * 4)


def knob():
    body = (gradient("face", WHITE, "#DCE2FF") + circle(20, 20, 19, NIGHT) + circle(20, 20, 16, "#98A2DE")
            + element("ellipse", cx=20, cy=18.5, rx=15.6, ry=14.5, fill="url(#face)"))
    save("Ui/Kit/Knob", 40, 40, body)


def tile():
    """In greys, so that the colour of its image shades it."""
    body = (gradient("face", "#F0F0F0", "#B4B4BE")
            + rect(1, 1, 62, 94, 16, NIGHT)
            + rect(4, 4, 56, 88, 13, "#74748A")
            + rect(4, 4, 56, 83, 13, WHITE)
            + rect(4, 6.5, 56, 80.5, 13, "url(#face)"))
    save("Ui/Kit/Tile", 64, 96, body, border=(20, 24, 20, 20))


def rays():
    """What shines behind a reward."""
    stops = element("stop", offset=0.1, stop_color=WHITE) + element("stop", offset=1, stop_color=WHITE, stop_opacity=0)
    fade = element("radialGradient", stops, id="fade", cx=64, cy=64, r=64, gradientUnits="userSpaceOnUse")
    beams = [element("path", d="M64 64 L54 0 H74 Z", fill="url(#fade)", transform=f"rotate({36 * i} 64 64)") for i in range(10)]
    save("Ui/Kit/Rays", 128, 128, fade + "".join(beams))


def backdrop():
    """What fills a screen that shows no scene. It is stretched, so it has nothing round."""
    bands = [rect(x, -10, width, 380, 0, WHITE, opacity=0.06) for x, width in ((120, 70), (205, 18), (430, 110), (555, 26))]
    squares = [rect(24 * x, 360 - 24 * (y + 1), 24, 24, 0, NIGHT, opacity=round(0.16 - 0.026 * y, 3))
               for x in range(31) for y in range(6) if (x + y) % 2]
    body = (gradient("sky", SKY_DEEP, IRIS) + rect(0, 0, 640, 360, 0, "url(#sky)")
            + element("g", "".join(bands + squares), transform="skewX(-9.4)"))
    save("Ui/Kit/Backdrop", 640, 360, body)


if __name__ == "__main__":
    for draw in (buttons, plates, panel, well, knob, tile, rays, backdrop):
        draw()
