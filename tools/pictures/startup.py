#!/usr/bin/python3
"""Draws the game's icons and what the start shows: backdrops and guide in content/Ui/Startup, and the splash's film.

The film ends on the picture with which the start-up scene begins. All of them fade to the plain indigo of the screen
behind them, so they fit any shape of window.
"""

import math

from PIL import Image, ImageColor, ImageDraw

from drawing import (CONTENT, CORAL, INDIGO, NIGHT, SKY, TEAL, WHITE, YELLOW, circle, element, gradient, line, mix,
                     rect, save, shape, star_path)
from film import save_film

WIDTH, HEIGHT = 1280, 720
FILM_SECONDS = 1.4
# As the start-up scene has it.
LOGO_SIZE = (686, 221)
# When the logo comes to stand, and the sound has its chime.
ARRIVAL = 0.45


def glow(name, colour, opacity):
    """It runs out flat, so that no rim shows."""
    stops = "".join(element("stop", offset=step / 10, stop_color=colour,
                            stop_opacity=opacity * (1 + math.cos(math.pi * step / 10)) / 2) for step in range(11))
    return element("radialGradient", stops, id=name, gradientUnits="userSpaceOnUse", cx=0, cy=0, r=100)


def backdrop(name, colour, sparkle):
    """Rays from the middle, with a ring of sparkles."""
    def towards(turn, radius):
        return radius * math.cos(turn * math.tau), radius * math.sin(turn * math.tau)

    count = 18
    rays = " ".join("M0 0 L{:.1f} {:.1f} L{:.1f} {:.1f} Z".format(*towards(i / count, 110),
                                                                  *towards((i + 0.5) / count, 110))
                    for i in range(count))
    burst = circle(0, 0, 100, "url(#halo)") + element("path", d=rays, fill="url(#rays)")
    body = (glow("halo", colour, 0.8) + glow("rays", mix(colour, WHITE, 0.4), 0.45) + rect(0, 0, 640, 360, 0, INDIGO)
            + element("g", burst, transform="translate(320 180) scale(3.18 1.78)"))
    for i in range(14):
        x, y = towards(i / 14 + 0.02, 1 + 0.16 * math.sin(i * 2.4))
        size = 3 + 2 * (i % 3)
        body += shape(star_path(320 + 225 * x, 170 + 105 * y, size, size / 3.5, 4), sparkle[i % len(sparkle)], 0.3)
    save(f"Ui/Startup/{name}", 640, 360, body)
    # It has few colours, and with a palette a third of the size.
    file = CONTENT / f"Ui/Startup/{name}.png"
    picture = Image.open(file).convert("RGB").quantize(256, Image.MEDIANCUT, kmeans=2, dither=Image.NONE)
    palette = picture.getpalette()
    edge = 3 * picture.getpixel((0, 0))
    palette[edge:edge + 3] = ImageColor.getrgb(INDIGO)
    picture.putpalette(palette)
    picture.save(file, optimize=True)


def outlined(path, fill):
    return shape(path, NIGHT, rounding=5) + shape(path, fill, rounding=1.5)


def limb(path, width, colour):
    return line(path, width + 7, NIGHT) + line(path, width, colour)


def fox_head():
    """In his helmet, around (72, 68)."""
    orange, face = "#FF8A1E", "#FFD9A3"
    body = gradient("helmet", "#FFA53A", "#F26A12")
    for ear, inner in (("M30 52 L26 8 L62 30 Z", "M36 38 L34 21 L48 30 Z"),
                       ("M114 52 L118 8 L82 30 Z", "M108 38 L110 21 L96 30 Z")):
        body += outlined(ear, orange) + shape(inner, "#FFF1DC", 1.5)
    body += circle(72, 78, 56, NIGHT) + circle(72, 78, 52.5, "url(#helmet)") + line("M72 31 V52", 11, WHITE)
    body += rect(29, 52, 86, 66, 31, WHITE) + rect(34, 57, 76, 56, 27, face)
    for x in (55, 89):
        body += circle(x, 81, 9, NIGHT) + circle(x - 2.5, 77.5, 3.4, WHITE) + circle(x + 3, 84.5, 1.5, WHITE)
        body += circle(72 + (x - 72) * 1.6, 96, 5, CORAL, opacity=0.45)
    body += (shape("M68.5 90 H75.5 L72 93.5 Z", NIGHT, 1.5) + shape("M63 99 H81 Q79 108 72 108 Q65 108 63 99 Z", NIGHT, 1)
             + shape("M68 105.5 Q72 102 76 105.5 Q72 108.5 68 105.5 Z", CORAL, 0.5))
    return body


def guide(name, arm, hand):
    """The fox from the chest up."""
    suit = "#2D6BE8"
    chest = outlined("M32 174 Q32 126 72 124 Q112 126 112 174 Z", suit) + line("M72 130 V173", 7, WHITE)
    save(f"Ui/Startup/{name}", 180, 180, limb(arm, 17, suit) + hand + chest + fox_head())


def icons():
    """The game's own, for its window and for the desktop's reminders."""
    def tile(light, deep):
        beams = "".join(shape(f"M64 74 L{64 + 130 * math.sin(turn):.1f} {74 - 130 * math.cos(turn):.1f} "
                              f"L{64 + 130 * math.sin(turn + 0.26):.1f} {74 - 130 * math.cos(turn + 0.26):.1f} Z", light)
                        for turn in (math.tau * i / 12 for i in range(12)))
        clip = element("clipPath", rect(7, 7, 114, 114, 25, WHITE), id="tile")
        return (rect(2, 2, 124, 124, 30, NIGHT) + clip
                + element("g", rect(0, 0, 128, 128, 0, deep) + beams, clip_path="url(#tile)"))

    def fox(scale, x, y):
        return element("g", fox_head(), transform=f"translate({x} {y}) scale({scale}) translate(-72 -70)")

    call = (circle(101, 101, 24, NIGHT) + circle(101, 101, 19.5, CORAL) + line("M101 90 V102", 7) + circle(101, 111.5, 3.9, WHITE))
    save("Ui/WindowIcon", 128, 128, tile("#59B9FF", "#2A94F8") + fox(0.82, 64, 66))
    save("Services/icon_large", 128, 128, tile("#FFD94F", YELLOW) + fox(0.78, 62, 69) + call)
    save("Services/icon", 32, 32, element("g", tile("#59B9FF", "#2A94F8") + fox(0.86, 64, 66), transform="scale(0.25)"))


def glove(x, y, finger):
    return line(finger, 16, NIGHT) + circle(x, y, 16, NIGHT) + line(finger, 9, WHITE) + circle(x, y, 12.5, WHITE)


def eased(share):
    return 1 - (1 - min(max(share, 0), 1)) ** 3


def film_frame(time, rays, logo):
    frame = Image.blend(Image.new("RGBA", rays.size, INDIGO), rays, eased((time - ARRIVAL + 0.1) / 0.5))
    # The logo skids in from the left, a little too far, and leans back as it brakes.
    late = max(time - ARRIVAL, 0)
    swing = math.sin(late * 16) * math.exp(-late * 9)
    left = (WIDTH - logo.width) / 2 - WIDTH * (1 - min(time / ARRIVAL, 1)) ** 1.6 + 46 * swing
    top = (HEIGHT - logo.height) / 2

    streaks = ImageDraw.Draw(frame)
    for row, colour in enumerate((CORAL, TEAL, SKY)):
        end = left + 40
        start = end - (900 - 140 * abs(row - 1)) * (1 - eased(late / 0.3))
        y = top + 68 + 33.5 * row
        if end - max(start, 80) > 14:
            streaks.rounded_rectangle((max(start, 80), y - 6, end, y + 6), 6, colour)

    lean = 0.22 * swing
    placed = logo.transform(frame.size, Image.AFFINE, (1, lean, -left - lean * (top + logo.height), 0, 1, -top),
                            Image.BICUBIC)
    return Image.alpha_composite(frame, placed)


def film():
    rays = Image.open(CONTENT / "Ui/Startup/Backdrop.png").convert("RGBA")
    logo = Image.open(CONTENT / "Ui/Logo.png").convert("RGBA").resize(LOGO_SIZE, Image.LANCZOS)
    save_film("Films/Splash", FILM_SECONDS, lambda time: film_frame(time, rays, logo), quality=7)


if __name__ == "__main__":
    backdrop("Backdrop", "#3F55E6", (YELLOW, WHITE, TEAL, WHITE))
    backdrop("BackdropSummer", "#F2643C", (YELLOW, WHITE))
    backdrop("BackdropWinter", "#3AB8F0", (WHITE,))
    guide("GuidePointing", "M102 146 Q122 154 138 140", glove(143, 134, "M146 128 L168 120"))
    guide("GuideThumbsUp", "M102 146 Q134 156 148 128", glove(151, 118, "M145 112 L141 98")
          + line("M153 112 H162 M153 119 H164 M153 126 H161", 2, NIGHT))
    icons()
    film()
