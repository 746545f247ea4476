"""Makes the pictures for the boards along the road: karts, tracks and jokes, without a word, to be read at speed.

blender -b -t 2 --python-exit-code 1 --python tools/models/billboards.py [-- Snail Donut]
"""

import random
import sys
from pathlib import Path

sys.path[:0] = [str(Path(__file__).parent), str(Path(__file__).resolve().parents[1] / "pictures")]
import drawing
import seasons
from event_designs import *
from icon_studio import *
from reward_icons import show_tints

WIDTH, HEIGHT = 512, 256


def _eyes(x, y, z, size):
    eye = bead(size, WHITE).scale(1, 1.15, 0.6) + bead(0.52 * size, INDIGO).move(0.12 * size, 0, -0.5 * size)
    return eye.move(-x, y, z) + eye.move(x, y, z)


def snail():
    """Its house is a tyre, with a rocket on top."""
    skin = "#FFD15C"
    foot = tube([(-1.5, -0.84, 0), (-0.9, -0.76, 0), (0, -0.72, 0), (0.85, -0.7, 0), (1.2, -0.42, 0), (1.28, 0.1, 0)], [0.02, 0.2, 0.26, 0.27, 0.28, 0.3], enamel(skin), 14)
    horns = pipe([(1.2, 0.1, -0.1), (1.08, 0.62, -0.1)], 0.07, skin) + pipe([(1.36, 0.1, -0.1), (1.52, 0.6, -0.1)], 0.07, skin)
    face = bead(0.32, skin).move(1.28, 0.12) + _eyes(0.22, 0.68, -0.12, 0.2).move(x=1.3) + pipe([(1.22, 0.02, -0.31), (1.34, -0.04, -0.32), (1.46, 0.04, -0.27)], 0.035, INDIGO)
    missile = enamelled(weapon_designs.DESIGNS["Rocket"]()).turn(x=-90).turn(y=75).turn(z=-86).scale(0.62)
    return foot + horns + face + wheel().scale(0.92).move(-0.12, 0.12, -0.1) + missile.move(-0.3, 1.18) + flame(0.7).turn(z=96).move(-1.2, 1.2)


def donut():
    """It serves as a wheel."""
    dough = hoop(0.66, 0.36, "#D98B45", 32) + hoop(0.66, 0.33, "#FF7DB8", 32).move(z=-0.09)
    dice = random.Random(5)
    crumbs = join(block((0.15, 0.055, 0.05), dice.choice((WHITE, YELLOW, TEAL_LIGHT, SKY)), 0.015).turn(z=dice.uniform(0, 180)).move(*on_circle(dice.uniform(0.5, 0.82), 360 * i / 30), -0.41) for i in range(30))
    puffs = join(bead(radius, WHITE, 14).move(x, y, 0.2) for x, y, radius in ((-1.15, -0.72, 0.3), (-1.6, -0.8, 0.24), (-1.35, -0.42, 0.22), (-1.95, -0.88, 0.15)))
    lines = join(block((0.5, 0.08, 0.08), WHITE).move(-1.5 - 0.2 * i, 0.55 - 0.35 * i) for i in range(2))
    return dough + crumbs + disc(0.3, 0.2, STEEL) + star(0.26, YELLOW).move(z=-0.12) + puffs + lines


def chick():
    """Far too small for its helmet."""
    body = bead(0.62, YELLOW, 24).scale(1, 0.9, 1).move(y=-0.42)
    shell = bead(0.82, CORAL, 32).paint(enamel(WHITE), where=lambda c: abs(c.x) < 0.14 and c.y > 0).without(lambda c: c.z < -0.32 and -0.42 < c.y < 0.3 and abs(c.x) < 0.62)
    head = bead(0.72, YELLOW, 28).move(z=-0.05)
    beak = spun([(0.16, 0), (0, 0.3)], ORANGE, 10).turn(x=-90).scale(1.2, 0.8, 1).move(0, -0.16, -0.72)
    feet = join(pipe([(x, -0.9, 0), (x, -1.12, -0.05), (x + spread, -1.14, -0.25)], 0.045, ORANGE) for x in (-0.2, 0.2) for spread in (-0.12, 0, 0.12))
    flaps = bead(0.3, YELLOW_DEEP).scale(0.45, 0.8, 0.8).turn(z=-34).move(0.64, -0.5, -0.1).paired()
    return (body + (shell + head + _eyes(0.25, 0.02, -0.68, 0.17) + beak).move(y=0.25) + feet + flaps).turn(y=-14)


def planet():
    """Its ring is a tyre."""
    ball_shape = bead(0.72, ORANGE, 32).turn(z=18)
    stripes = ball_shape.paint(enamel(CREAM), where=lambda c: math.floor((c.y - 0.32 * c.x) * 5) % 2)
    tread = all_round(block((0.2, 0.2, 0.07), IRON, 0.02).move(z=-1.34), 26)
    ring = hoop(1.12, 0.2, "#343963", 40).turn(x=90).scale(1, 0.7, 1) + hoop(1.1, 0.05, WHITE, 40).turn(x=90).move(y=0.13) + tread
    return stripes + _eyes(0.24, 0.2, -0.64, 0.17) + pipe([(x, y - 0.3, -0.74) for x, y, _ in arc(0.2, 120, 240, 6)], 0.035, INDIGO).move(y=0.3) + ring.turn(x=-20).turn(z=14)


def _rays(light, deep):
    return drawing.rect(0, 0, WIDTH, HEIGHT, 0, deep) + seasons.rays(WIDTH / 2, HEIGHT * 0.6, light, 1, 12)


def _stripes(light, deep):
    return drawing.rect(0, 0, WIDTH, HEIGHT, 0, deep) + "".join(drawing.shape(f"M{x} 0 h44 l-90 {HEIGHT} h-44 Z", light) for x in range(0, WIDTH + 120, 92))


def _dots(light, deep):
    return drawing.rect(0, 0, WIDTH, HEIGHT, 0, deep) + "".join(drawing.circle(32 * x + 16 * (y % 2), 32 * y, 9, light) for x in range(18) for y in range(9))


def _land(draw):
    return draw(WIDTH, HEIGHT, random.Random(4), "")


# Each: its ground, what stands before it, and that thing's share of the board's height.
BOARDS = {
    "Rocket": (_rays("#8C5BFF", VIOLET_DEEP), lambda: kart("Rocket", "Snow", 62, burns=True).turn(z=16), 0.94),
    "Racer": (_stripes(YELLOW_LIGHT, YELLOW), lambda: kart("Formula", "Cherry"), 0.94),
    "Canyon": (_land(seasons.canyon), lambda: kart("Dirt", "Lagoon"), 0.96),
    "Polar": (_land(seasons.polar), lambda: kart("Quad", "Tango"), 0.8),
    "Snail": (_rays("#7FF08A", GREEN_DEEP), snail, 0.9),
    "Donut": (_stripes(TEAL_LIGHT, TEAL), donut, 0.9),
    "Chick": (_dots("#5CB8FF", SKY), chick, 0.9),
    "Planet": (_dots("#4A50B8", INDIGO), planet, 0.92),
}

if __name__ == "__main__":
    studio = IconStudio(512, [(7, (14, 16, 51))], samples=24)
    bpy.context.scene.cycles.max_bounces = 2
    show_tints(material("Chest"))
    wanted = sys.argv[sys.argv.index("--") + 1 :] if "--" in sys.argv else BOARDS
    for name in wanted:
        ground, design, share = BOARDS[name]
        board = drawing.render(WIDTH, HEIGHT, ground, (2 * WIDTH, 2 * HEIGHT))
        thing = studio.picture(design())
        thing = thing.crop(thing.getbbox())
        scale = min(2 * HEIGHT * share / thing.height, 1.8 * WIDTH / thing.width)
        thing = thing.resize((round(thing.width * scale), round(thing.height * scale)), Image.LANCZOS)
        board.alpha_composite(thing, ((board.width - thing.width) // 2, (board.height - thing.height) // 2 + round(HEIGHT * (1 - share) / 2)))
        frame = drawing.render(WIDTH, HEIGHT, drawing.rect(4, 4, WIDTH - 8, HEIGHT - 8, 4, "none", stroke=WHITE, stroke_width=8), board.size)
        board.alpha_composite(frame)
        file = CONTENT / f"Textures/Billboards/{name}.jpg"
        file.parent.mkdir(exist_ok=True)
        board.convert("RGB").reduce(2).save(file, quality=88, subsampling=0, optimize=True)
