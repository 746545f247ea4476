"""Builds the two stages that karts and drivers are shown on: the podium after a race, and the main menu's showground.

Both are seen from -z. Run: blender -b -t 2 --python-exit-code 1 --python tools/models/stages.py
"""

import math
import random
import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
sys.path.insert(0, str(Path(__file__).parents[1]))
from modelling import *
from theme import CORAL, INDIGO, IRIS, SKY, TEAL, WHITE, YELLOW

FESTIVE = [CORAL, YELLOW, TEAL, SKY, WHITE]


def matt(tint):
    return Paint(material("Stage"), tint)


def shiny(tint):
    return Paint(material("StageGloss", roughness=0.25), tint)


def around(radius, degrees):
    """The x and z of a point on a circle; 0 degrees is straight behind the stage."""
    return {"x": radius * math.sin(math.radians(degrees)), "z": radius * math.cos(math.radians(degrees))}


def sector_of(point, sectors):
    return math.floor(math.atan2(point.x, point.z) / math.tau * sectors + 0.5)


def round_deck(radius, height, top, sides, square):
    """A low round stage with a rim of two rows of chequers, each `square` wide."""
    middle, rim, line = radius - square, radius - 2 * square, radius - 2.25 * square
    inner = [line * (1 - i / 9) for i in range(10)]
    profile = [(radius, 0), (radius, height - 0.04), (radius - 0.04, height), (middle, height), (rim, height)]
    deck = lathe(profile + [(r, height) for r in inner], matt(top), sides)

    def distance(centre):
        return math.hypot(centre.x, centre.z)

    def is_dark(centre):
        return (sector_of(centre, sides) + (distance(centre) > middle)) % 2

    deck = deck.paint(matt(YELLOW), lambda centre: distance(centre) > line)
    deck = deck.paint(matt(WHITE), lambda centre: distance(centre) > rim)
    deck = deck.paint(matt(INDIGO), lambda centre: distance(centre) > rim and is_dark(centre))
    return deck.without(lambda centre: centre.y < 0.01)


def balloon(tint):
    return lathe([(0, -0.5), (0.2, -0.38), (0.38, -0.1), (0.41, 0.12), (0.29, 0.36), (0, 0.46)], shiny(tint), 10)


def balloon_bunch(seed):
    chance = random.Random(seed)
    shapes = [cylinder(0.22, 0.25, matt(INDIGO), 8, 0.05).move(y=0.12)]
    for i, tint in enumerate(FESTIVE):
        place = {**around(0.55 if i else 0, i * 90 + seed * 40), "y": (3.9 if i == 0 else 2.9) + chance.uniform(0, 0.45)}
        shapes += [balloon(tint).move(**place),
                   tube([(0, 0.2, 0), (place["x"], place["y"] - 0.48, place["z"])], 0.012, matt(WHITE), 3, caps=False)]
    return join(shapes)


def chequered_flag(height):
    """A flag that waves towards +x."""
    columns, rows, side = 6, 4, 0.27
    squares = [box((side, side, 0.03), matt(INDIGO if (x + y) % 2 else WHITE)).move((x + 0.5) * side, -(y + 0.5) * side)
               for x in range(columns) for y in range(rows)]
    cloth = join(squares).warp(lambda p: (p.x, p.y - 0.08 * p.x + 0.05 * math.sin(p.x * 4), p.z + 0.16 * math.sin(p.x * 4)))
    pole = cylinder(0.05, height, matt(WHITE), 6).move(y=height / 2) + ball(0.12, shiny(YELLOW), 8, 4).move(y=height + 0.06)
    return pole + cloth.move(0.04, height - 0.1)


def bunting(start, end, count, sag):
    start, end = Vector(start), Vector(end)
    points = [start.lerp(end, i / count) - Vector((0, sag * math.sin(math.pi * i / count), 0)) for i in range(count + 1)]
    shapes = [tube(points, 0.018, matt(WHITE), 3, caps=False)]
    for i, (a, b) in enumerate(zip(points, points[1:])):
        corners = [a.lerp(b, 0.08), a.lerp(b, 0.92), a.lerp(b, 0.5) - Vector((0, 0.9 * (b - a).length, 0))]
        paint = matt(FESTIVE[i % 4])
        shapes += [Shape(corners, [(0, 1, 2)], paint), Shape(corners, [(2, 1, 0)], paint)]
    return join(shapes)


def tyre_stack(tints):
    profile = [(0.26, 0.04), (0.44, 0), (0.52, 0.09), (0.52, 0.25), (0.44, 0.34), (0.26, 0.3), (0.26, 0.04)]
    return join(lathe(profile, matt(tint), 14, caps=False).move(y=0.34 * i) for i, tint in enumerate(tints))


def star(radius, depth, paint):
    corners = [(math.sin(math.pi * i / 5), math.cos(math.pi * i / 5), radius * (0.52 if i % 2 else 1)) for i in range(10)]
    rim = [(x * r, y * r, 0) for x, y, r in corners]
    return loft([[(0, 0, -depth)], rim, [(0, 0, depth)]], paint)


# The podium

DECK = 0.35
STEPS = [(1, 0, 1.35, YELLOW), (2, -1.95, 1.0, "#C9D3F5"), (3, 1.95, 0.75, "#F0904A")]
DIGITS = {
    1: [[(-0.42, 0.55), (0.1, 1)], [(0.1, 1), (0.1, -1)]],
    2: [[(-0.55, 0.55), (-0.4, 1), (0.55, 1), (0.55, 0.2), (-0.55, -1)], [(-0.55, -1), (0.6, -1)]],
    3: [[(-0.5, 0.9), (0.55, 1.15), (0.55, 0.08), (-0.1, 0.05)], [(-0.1, 0.05), (0.62, 0.05), (0.62, -1.15), (-0.55, -0.88)]],
}


def digit(number, size, paint):
    strokes = [rounded_path([(x + 0.12 * y, y, 0) for x, y in stroke], 0.5, 3) for stroke in DIGITS[number]]
    ends = [ball(0.24, paint, 8, 4).move(*point) for stroke in strokes for point in (stroke[0], stroke[-1])]
    return join([tube(stroke, 0.24, paint, 8, caps=False) for stroke in strokes] + ends).scale(size / 2)


def podium_step(number, x, height, tint):
    block = box((1.86, height, 1.8), matt(WHITE), 0.08, 2).move(y=height / 2 - 0.1)
    cap = box((1.94, 0.2, 1.9), shiny(tint), 0.07, 2).move(y=height - 0.1)
    numeral = digit(number, min(0.62, height * 0.46), shiny(CORAL if number == 1 else IRIS)).move(0, height / 2 - 0.1, -0.9)
    return (block + cap + numeral).move(x, DECK)


def sunburst(radius, rays):
    """Half a disc of rays behind the podium."""
    shapes = []
    for i in range(rays):
        angles = [math.pi * (i + part / 2) / rays for part in range(3)]
        for near, far in ((0.02, 0.3), (0.3, 0.6), (0.6, 0.88), (0.88, 1)):
            outline = ([(far * radius * math.cos(a), far * radius * math.sin(a)) for a in angles]
                       + [(near * radius * math.cos(a), near * radius * math.sin(a)) for a in angles[::-1]])
            shapes.append(prism(outline, 0.2, matt("#4A54D6" if i % 2 else "#343BA6")))
    arch = [(radius * math.cos(math.pi * i / 28), radius * math.sin(math.pi * i / 28), 0) for i in range(29)]
    bulb = Paint(material("Stage"), "#FFF6C8", shaded=False)
    bulbs = [ball(0.13, bulb, 6, 4).move(x, y, -0.3) for x, y, _ in arch[1:-1]]
    return join([*shapes, tube(arch, 0.3, shiny(CORAL), 8), *bulbs])


def trophy():
    gold = shiny(YELLOW)
    cup = lathe([(0.34, 0.3), (0.3, 0.38), (0.09, 0.46), (0.09, 0.7), (0.3, 0.82), (0.46, 1.1), (0.5, 1.5), (0.43, 1.5),
                 (0, 1.1)], gold, 14)
    handle = tube(rounded_path([(0.45, 1.38, 0), (0.85, 1.42, 0), (0.78, 1.0, 0), (0.33, 0.9, 0)], 0.2), 0.055, gold)
    return box((0.85, 0.3, 0.85), matt(INDIGO), 0.05).move(y=0.15) + cup + handle.paired()


def podium():
    stars = [star(size, 0.16, shiny(YELLOW)).turn(z=tilt).move(x, y, 1.95) for x, y, size, tilt in ((3.2, 3.4, 0.42, -15), (4.1, 2.2, 0.3, 10))]
    side = join([chequered_flag(5.2).turn(z=-14).move(4.6, DECK, 2.7), *stars])
    stage = make_object("Podium", [
        round_deck(8, DECK, "#5660D8", 96, 0.42), *(podium_step(*step) for step in STEPS),
        sunburst(5.3, 13).move(0, DECK, 2.3), side.paired(), trophy().move(-3.7, DECK, 0.7),
        balloon_bunch(1).move(-6.3, DECK, 1.6), balloon_bunch(2).move(6.3, DECK, 1.6)])
    bake_shade([stage], ground=0, reach=1.3, rays=32)
    export("Models/Stages/Podium.glb", [stage])


# The showground


def tree(seed):
    chance = random.Random(seed)
    green = matt(chance.choice(["#4CC443", "#6AD13E", "#2FB35A"]))
    crown = [ball(radius, green, 10, 6).move(x, y, z) for radius, x, y, z in
             ((1.7, 0, 3.6, 0), (1.15, 1.25, 2.9, -0.3), (1.1, -1.2, 3.0, -0.2), (1.05, 0.3, 4.8, -0.2))]
    return join([cylinder(0.3, 2.6, matt("#9A6238"), 7).move(y=1.3), *crown]).turn(y=chance.uniform(-50, 50)).scale(chance.uniform(0.7, 1.0))


def tower(seed):
    chance = random.Random(seed)
    width, storeys = chance.uniform(11, 16), chance.randint(4, 11)
    height = storeys * 3.6 + 2
    wall = matt(chance.choice(["#FFB3A0", "#FFE29A", "#9FE6E0", "#A9CFFF", "#D5C4FF", WHITE]))
    windows = [panel(width / 5.5, 1.9, matt("#4F86DB")).move(x * width / 3.6, 3 + 3.6 * y, -width / 2 - 0.08)
               for x in (-1, 0, 1) for y in range(storeys)]
    return join([box((width, height, width), wall, 0.6).move(y=height / 2),
                 box((width * 0.6, 2.4, width * 0.6), matt(chance.choice([CORAL, TEAL, IRIS])), 0.4).move(y=height + 1), *windows])


def cloud(size):
    white = Paint(material("StageCloud", emission="#8C99AD"), WHITE, shaded=False)
    puffs = [ball(radius, white, 12, 6).move(x, y) for radius, x, y in ((1, 0, 0.2), (0.72, 1.15, 0), (0.66, -1.1, -0.05), (0.45, 1.9, -0.15))]
    return join(puffs).warp(lambda p: (p.x, max(p.y, -0.35), p.z)).scale(size)


def grounds():
    """Asphalt around the turntable, then a kerb, then lawn as far as the eye goes."""
    radii = [400, 90, 40, 28, 24, 21, 18, 16, 14.4, 13, 12.4, 12.1, 10.5, 9, 7.5, 6, 5, 4.2, 3.6, 0]
    ground = lathe([(400, -1)] + [(radius, 0) for radius in radii], matt("#6FD04A"), 72).without(lambda centre: centre.y < -0.1)
    for reach, paint in ((14.4, matt(WHITE)), (13, matt("#6B719E")), (12.4, matt(WHITE)), (12.1, matt("#6B719E"))):
        ground = ground.paint(paint, lambda centre: math.hypot(centre.x, centre.z) < reach)
    return ground.paint(matt(CORAL), lambda centre: 13 < math.hypot(centre.x, centre.z) < 14.4 and sector_of(centre, 72) % 2)


def showground():
    poles = [around(15.5, angle) for angle in range(-72, 73, 24)]
    tops = [(pole["x"], 4.6, pole["z"]) for pole in poles]
    boards = [box((3.1, 0.95, 0.4), matt([SKY, WHITE][i % 2]), 0.12).move(y=0.47).turn(y=angle).move(**around(15, angle))
              for i, angle in enumerate(range(-72, 73, 12))]
    near = make_object("Grounds", [
        grounds(), *boards, *(bunting(a, b, 10, 0.7) for a, b in zip(tops, tops[1:])),
        *((cylinder(0.07, 4.7, matt(WHITE), 6).move(y=2.35) + ball(0.17, shiny(YELLOW), 8, 4).move(y=4.8)).move(**pole) for pole in poles),
        *(tree(i).move(**around(21 + 5 * (i % 3), angle)) for i, angle in enumerate(range(-70, 71, 11))),
        tyre_stack([CORAL, WHITE, CORAL]).move(-4.6, 0, 5.2), tyre_stack([WHITE, CORAL]).move(-3.6, 0, 5.8),
        tyre_stack([TEAL, WHITE, TEAL]).move(4.4, 0, 6.2), tyre_stack([WHITE]).move(5.3, 0, 5.5),
        balloon_bunch(3).move(-6.6, 0, 8), balloon_bunch(4).move(6.9, 0, 8.6),
        lathe([(2.36, 0), (2.32, 0.12), (0, 0.12)], shiny(CORAL), 48)])
    far = make_object("Skyline", [
        *(tower(i).turn(y=angle + 18 * (i % 3 - 1)).move(**around(170 + 35 * (i % 3), angle)) for i, angle in enumerate(range(-60, 61, 5))),
        *(cloud(size).move(x, y, 260) for size, x, y in ((13, -170, 58), (9, -5, 62), (13, 95, 56), (10, 230, 68), (12, -290, 62)))])
    turntable = make_object("Turntable", [round_deck(2.15, 0.3, "#5660D8", 72, 0.16)])
    bake_shade([near], others=[turntable], reach=2.2, rays=32)
    export("Models/Stages/Showground.glb", [near, far])
    export("Models/Stages/Turntable.glb", [turntable])


for build in (podium, showground):
    clear_scene()
    build()
