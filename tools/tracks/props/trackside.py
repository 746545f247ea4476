"""What stands at every race track: gantry, boards, stands with their crowd, flags, lamps."""

import numpy as np

import atlas
from crowd import person
from model import UP, Model
from palette import *
from source import LEFT

BOARD_CENTRE, BOARD_SIZE = (0, 7.2, 0), (11, 5.5)
START_LIGHTS_CENTRE, START_LIGHTS_SIZE = (0, 6.3, -1.02), (6.6, 2.2)


def board(name, centre, size, frame=WHITE, mirrored=False):
    """A picture of the atlas on a plate."""
    width, height = size
    model = Model().box((0, -height / 2 - 0.15, 0), (width + 0.3, height + 0.3, 0.3), frame, floor=True)
    model.picture((0, 0, -0.2), size, atlas.area(name, mirrored), glow=0.75, material=atlas.material(name))
    return Model().add(model, centre)


def _on_posts(model, half_span, height, radius=0.16):
    for x in (-half_span, half_span):
        model.beam((x, -2, 0.3), (x, height, 0.3), radius, STEEL)
    return model


def arrow_board(turn):
    return _on_posts(board("arrows", (0, 2.2, 0), (4.4, 2.2), WHITE, mirrored=turn == LEFT), 1.2, 2)


def billboard(text, width=12, clearance=3):
    return _on_posts(board(text, (0, clearance + width / 8, 0), (width, width / 4)), width / 3, clearance + 1, 0.25)


def advertisement():
    """A board on posts whose face is filled while the game runs."""
    width, height = BOARD_SIZE
    foot = np.array(BOARD_CENTRE) - UP * height / 2
    model = Model().box(foot - UP * 0.35, (width + 0.7, height + 0.7, 0.4), YELLOW, floor=True)
    for x in (-width / 3, width / 3):
        model.beam((x, -14, 0.3), (x, foot[1], 0.3), 0.28, STEEL)
    return model


def advertisement_pattern():
    """What an empty board shows. It reads the same from left and right."""
    (width, height), model = BOARD_SIZE, Model()
    for x in (-width / 4, width / 4):
        model.picture(np.array(BOARD_CENTRE) + (x, 0, -0.22), (width / 2, height), atlas.area("chequers"), glow=0.6)
    return model


def advertisement_face():
    """For the picture that the game hangs there."""
    return Model().picture(np.array(BOARD_CENTRE) + (0, 0, -0.32), BOARD_SIZE, (0, 0, 1, 1), glow=0.85)


def gantry(half, pillars=CORAL, title="VANTOR"):
    """Over the line; the lamps themselves are `start_lights`."""
    model = Model()
    for side in (-1, 1):
        x = side * (half + 1.2)
        model.box((x, -2, 0), (3.2, 4, 3.2), INDIGO, bevel=0.3).box((x, 2, 0), (2.4, 10.4, 2.4), pillars, bevel=0.3)
        model.ball((x, 13.4, 0), 1.3, YELLOW, sides=10, rings=6)
        model.add(flag(None, 6), (x, 14, 0), 90 - side * 90)
        for height in (3.6, 5.6):
            model.picture((x, height, -1.26), (2, 2), atlas.area("chequers"))
    model.box((0, 7.6, 0), (2 * half, 3, 1.8), INDIGO, floor=True)
    squares = round(half / 1.3)
    for x in (np.arange(squares) + 0.5) * 2 * half / squares - half:
        face = Model().picture((x, 9.1, -0.96), (2 * half / squares, 2.6), atlas.area("chequers"), glow=0.6)
        model.add(face).add(face, yaw=180)
    model.add(board(title, (0, 10, -1.2), (15, 3.75), YELLOW)).add(
        board(title, (0, 10, -1.2), (15, 3.75), YELLOW), yaw=180
    )
    model.add(Model().picture((0, 6.3, -0.2), (6.8, 1.7), atlas.area("START"), glow=0.75), yaw=180)
    return model.box((0, 4.9, -0.4), (7.2, 2.8, 1.1), YELLOW, floor=True)


def start_lights():
    return Model().picture(START_LIGHTS_CENTRE, START_LIGHTS_SIZE, atlas.START_LIGHTS_AREA, 1, "Track/StartLights")


def banner_arch(half, text, colour, height=8):
    model = board(text, (0, height + 0.6, -0.7), (min(13, 1.6 * half), min(13, 1.6 * half) / 4))
    model.box((0, height, 0), (2 * half + 1, 1.2, 1), colour, floor=True)
    for x in (-half - 0.5, half + 0.5):
        model.box((x, -3, 0), (1.3, height + 4.6, 1.3), WHITE, bevel=0.2).ball((x, height + 2.3, 0), 0.9, colour)
    return model


def balloon_arch(half, colours):
    model, count = Model(), int(half * 1.7)
    for index, angle in enumerate(np.linspace(0, np.pi, count)):
        position = ((half + 1) * np.cos(angle), 11 * np.sin(angle) ** 0.8 if 0 < index < count - 1 else 0, 0)
        model.ball(position, 1.35, colours[index % len(colours)], sides=8, rings=5, glow=0.25)
    return model


def bunting(half, height=8.5):
    model, count = Model(), int(half * 1.3)
    xs = np.linspace(-half, half, count + 1)
    points = np.stack([xs, height - 1.6 * (1 - (xs / half) ** 2), 0 * xs], axis=1)
    for index, (a, b) in enumerate(zip(points, points[1:])):
        model.face([a, b, (a + b) / 2 - UP * 1.4], BRIGHTS[index % 6], both_sides=True, glow=0.6)
    for x in (-half, half):
        model.beam((x, -2, 0), (x, height + 0.3, 0), 0.14, WHITE)
    return model


def flag(colour, height=9):
    """Chequered without a colour."""
    model = Model().beam((0, -1, 0), (0, height, 0), 0.11, WHITE).ball((0, height, 0), 0.25, YELLOW, sides=4, rings=2)
    if colour is None:
        cloth = Model().picture((0, 0, 0), (3, 2.2), atlas.area("chequers"), glow=0.5)
        return model.add(cloth, (1.6, height - 1.4, 0)).add(cloth, (1.6, height - 1.4, 0), 180)
    xs = np.linspace(0, 3.2, 4)
    cloth = np.array([[(x, height - 1.3 + edge * (1 - x / 3.4), 0.3 * np.sin(2 * x)) for x in xs] for edge in (-1, 1)])
    return model.sheet(cloth, colour, glow=0.5).sheet(cloth[::-1], colour, glow=0.5)


def lamp(colour=NAVY, pennant=None):
    """Leans over what lies before it."""
    model = Model().lathe([(0.24, -1), (0.13, 7)], colour, sides=5).beam((0, 6.9, 0), (0, 7.7, -2), 0.11, colour)
    model.ball((0, 7.5, -2.2), (0.45, 0.35, 0.65), CREAM, sides=6, rings=3, glow=0.8)
    if pennant is not None:
        model.face(
            [(0, 6.2, -0.2), (0, 6.2, -1.4), (0, 3.9, -1.4), (0, 3.4, -0.8), (0, 3.9, -0.2)],
            pennant,
            both_sides=True,
            glow=0.5,
        )
    return model


def floodlight():
    model = Model().lathe([(0.7, -1), (0.35, 24)], WHITE, sides=6)
    head = Model().box((0, 0, 0), (7, 4.4, 0.8), NAVY, floor=True)
    for row, column in np.ndindex(2, 3):
        head.ball((2.1 * column - 2.1, 1.2 + 2 * row, -0.4), (0.85, 0.85, 0.3), CREAM, sides=6, rings=4, glow=1)
    return model.add(head, (0, 23, 0), pitch=-15)


def grandstand(random, colour, text, length=30, tiers=5):
    parapet, rise, tread = 3.1, 1.3, 1.8
    model, depth, top = Model(), tread * tiers, parapet + rise * tiers
    for tier in range(tiers):
        floor, paint = parapet + rise * tier, mix(colour, WHITE, 0.25 * (tier % 2))
        model.box((0, -1, tread * (tier + 0.5)), (length, floor + 1, tread), paint if tier else WHITE, CONCRETE)
        for x in np.arange(1.2 + tier % 2 * 0.8 - length / 2, length / 2 - 0.8, 1.6):
            if random.random() < 0.9:
                place = (x, floor - 0.2, tread * (tier + 0.45))
                model.add(person(random), place)
    model.box((0, -1, depth + 0.2), (length, top + 2.4, 0.4), colour)
    for x in (-length / 3, 0, length / 3):
        model.picture((x, parapet - 1, -0.06), (7.2, 1.8), atlas.area(text), glow=0.6)
    eaves = top + 4.5
    for x in (0.3 - length / 2, 0, length / 2 - 0.3):
        model.beam((x, top, depth), (x, eaves, depth), 0.25, WHITE)
        model.beam((x, top + 1.5, depth), (x, eaves + 0.9, 3.5), 0.18, WHITE)
        model.add(flag(YELLOW, 4), (x, eaves + 0.5, depth))
    return model.add(awning(length + 1, depth, -1.4, (colour, WHITE), 2.6), (0, eaves, depth + 0.5))


def awning(width, reach, drop, colours, stripe=0.9):
    """Hangs from the origin towards the front, with a scalloped hem."""
    model = Model()
    xs = np.linspace(-width / 2, width / 2, 2 * round(width / stripe / 2) + 2)
    for index, (left, right) in enumerate(zip(xs, xs[1:])):
        colour, hem = colours[index % 2], (right - left) * 0.45
        model.face(
            [(left, -drop, -reach), (left, 0, 0), (right, 0, 0), (right, -drop, -reach)],
            colour,
            both_sides=True,
            glow=0.3,
        )
        model.face(
            [(left, -drop, -reach), (right, -drop, -reach), ((left + right) / 2, -drop - hem, -reach)], colour, glow=0.3
        )
    return model


def pier(height, half):
    """Carries a bridge whose deck is at the origin."""
    model = Model().box((0, -2.4, 0), (2 * half, 1.2, 2.2), WHITE, floor=True)
    for x in (-half * 0.6, half * 0.6):
        model.lathe([(1.2, -height - 3), (1.0, -2.3)], CONCRETE, at=(x, 0, 0), sides=8)
    return model


def trophy():
    model = Model().box((0, -1, 0), (7, 4, 7), INDIGO, bevel=0.4).box((0, 3, 0), (5, 1, 5), WHITE, bevel=0.2)
    cup = [(2.2, 4), (0.7, 5), (0.55, 7), (2.6, 8.6), (3.6, 11), (3.8, 14), (4.2, 14.4), (0, 13.6)]
    model.lathe(cup, YELLOW, sides=14, glow=0.2)
    for x in (-4.2, 4.2):
        model.ring((x, 11.6, 0), 1.6, 0.4, YELLOW, sides=10, rounds=5, glow=0.2)
    return model
