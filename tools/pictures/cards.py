#!/usr/bin/python3
"""Draws the cards that rewards and parts lie on, and the light of the chests' stage, into content/Ui/Rewards."""

from drawing import *

# Each card's light, deep and dark tone. The plain one is nearly white, so that the colour of its image shades it.
TONES = {name: (COLOURS[colour + "Light"], COLOURS[colour + "Deep"], COLOURS[colour + "Dark"])
         for name, colour in (("Common", "Teal"), ("Rare", "Sky"), ("Epic", "Violet"), ("Legendary", "Yellow"), ("Exclusive", "Coral"))}
TONES["Plain"] = ("#FFFFFF", "#D6D8F4", "#8484C8")


def radial(name, stops, x=0.5, y=0.5, radius=0.5):
    """`stops` are (offset, colour, opacity)."""
    inside = "".join(element("stop", offset=offset, stop_color=colour, stop_opacity=opacity) for offset, colour, opacity in stops)
    return element("radialGradient", inside, id=name, cx=x, cy=y, r=radius)


def card(width, height, light, deep, dark):
    """A bright frame on a lip, round a face that is lit from its middle."""
    return (gradient("frame", mix(light, WHITE, 0.6), light) + radial("face", [(0, light, 1), (0.45, deep, 1), (1, dark, 1)], y=0.38, radius=0.72)
            + rect(1, 1, width - 2, height - 2, 18, NIGHT)
            + rect(4, 4, width - 8, height - 8, 15, dark)
            + rect(4, 4, width - 8, height - 12, 15, "url(#frame)")
            + rect(9, 9, width - 18, height - 22, 10, "url(#face)", stroke=dark, stroke_width=1.5))


def fronts():
    for name, tones in TONES.items():
        save(f"Ui/Rewards/Card{name}", 88, 112, card(88, 112, *tones), border=(20, 24, 20, 20))


def back():
    squares = [rect(25 * x, 25 * y, 25, 25, 0, NIGHT, opacity=0.16) for x in range(-3, 11) for y in range(14) if (x + y) % 2]
    pattern = element("g", element("g", "".join(squares), transform="skewX(9.4)"), clip_path="url(#inside)")
    emblem = (circle(125, 166, 70, NIGHT) + circle(125, 166, 65, YELLOW) + circle(125, 166, 55, CORAL_DEEP)
              + shape("M94 138 H113 L125 176 L137 138 H156 L134 200 H116 Z", NIGHT, 6) + shape("M94 138 H113 L125 176 L137 138 H156 L134 200 H116 Z", WHITE, 2))
    inside = element("clipPath", rect(10, 10, 230, 316, 10, WHITE), id="inside")
    cloth = gradient("cloth", SKY_DEEP, VIOLET_DARK)
    save("Ui/Rewards/CardBack", 250, 340, cloth + card(250, 340, *TONES["Legendary"]) + rect(9, 9, 232, 318, 10, "url(#cloth)") + inside + pattern + emblem)


def halo():
    stops = [(i / 8, WHITE, round((1 - i / 8) ** 2, 3)) for i in range(9)]
    save("Ui/Rewards/Halo", 64, 64, radial("fade", stops) + circle(32, 32, 32, "url(#fade)"))


def sunburst():
    """Finer than the kit's rays, since it fills the screen."""
    stops = element("stop", offset=0.05, stop_color=WHITE) + element("stop", offset=1, stop_color=WHITE, stop_opacity=0)
    fade = element("radialGradient", stops, id="fade", cx=128, cy=128, r=128, gradientUnits="userSpaceOnUse")
    beams = [element("path", d=f"M128 128 L{128 - width} 0 H{128 + width} Z", fill="url(#fade)", transform=f"rotate({22.5 * i} 128 128)")
             for i, width in enumerate([15, 7] * 8)]
    save("Ui/Rewards/Sunburst", 256, 256, fade + "".join(beams))


def shaft():
    """The light that leaves an open chest."""
    stops = element("stop", offset=0, stop_color=WHITE, stop_opacity=0) + element("stop", offset=1, stop_color=WHITE)
    beams = [element("path", d=f"M{64 + 6 * i - 4} 124 L{64 + 16 * i - 7} {4 + 9 * (i % 2)} h14 L{64 + 6 * i + 4} 124 Z", fill="url(#fade)") for i in range(-3, 4)]
    save("Ui/Rewards/Shaft", 128, 128, element("linearGradient", stops, id="fade", x1=0, y1=0, x2=0, y2=1) + blurred("".join(beams), 1.2))


def backdrop():
    glow = radial("glow", [(0, "#5A4FE0", 1), (0.45, "#332C9A", 1), (1, HOLLOW, 1)], y=0.48, radius=0.72)
    save("Ui/Rewards/Backdrop", 160, 90, glow + rect(0, 0, 160, 90, 0, "url(#glow)"))


def signs():
    save("Ui/Rewards/Upgrade", 48, 48, gradient("face", GREEN_LIGHT, GREEN_DEEP) + shape("M24 7 L41 26 H31 V41 H17 V26 H7 Z", "url(#face)", 1.5), rim=3)
    mark = line("M44 48 A20 20 0 1 1 74 65 Q64 71 64 80", 15) + circle(64, 103, 9.5, WHITE)
    save("Ui/Rewards/Missing", 128, 128, mark, rim=3, colours=32)


if __name__ == "__main__":
    for draw in (fronts, back, halo, sunburst, shaft, backdrop, signs):
        draw()
