"""What stands for a reward in lists and on cards. Each design is one shape, posed to be seen along +z."""

from functools import partial

import chest_designs
from trinkets import *


def _from_above(shape):
    return shape.turn(y=-24).turn(x=-18)


def closed_chest(style):
    return _from_above(chest_designs.body(style) + chest_designs.lid(style))


def open_chest(style):
    hinge = Vector(chest_designs.HINGE)
    lid = chest_designs.lid(style).move(*-hinge).turn(x=62).move(*hinge)
    heap = join(coin(0.2).turn(x=50 + 13 * (i % 3), y=47 * i % 60 - 30).move(0.29 * (i % 5 - 2), 0.86 + 0.07 * (i // 5), 0.26 * (i // 5) - 0.3) for i in range(15))
    return _from_above(chest_designs.body(style) + lid + heap + jewel(0.24, TEAL_LIGHT, TEAL).turn(z=-20).move(0.2, 1.1, -0.25))


def empty_chest():
    return closed_chest(chest_designs.ChestStyle((GREY, GREY_DARK), SILVER, MIST, Shape([], [])))


def coins():
    def stack(count, x, z):
        return join(drum(0.42, 0.15, (YELLOW, YELLOW_DEEP)[i % 2]).move(x + 0.04 * math.sin(i * 2.4), 0.16 * i, z) for i in range(count))

    piles = (stack(8, -0.1, 0.6) + stack(5, -0.72, 0) + stack(4, 0.68, 0.25)).turn(x=-22)
    return piles + coin(0.56).turn(y=-16, z=-10).move(0.15, 0.1, -1) + sparkle(0.24).move(0.72, 1.25, -1)


def gems():
    def gem(radius, tilt):
        return jewel(radius, TEAL_LIGHT, TEAL_DEEP).turn(x=-14).turn(z=tilt)

    return gem(0.85, -6) + gem(0.5, 26).move(-0.72, -0.52, -1) + gem(0.42, -28).move(0.72, -0.6, -1) + sparkle(0.3).move(0.6, 0.52, -1.2)


def power_points():
    def token(size):
        hexagon = [on_circle(1, 60 * i) for i in range(6)]
        return (plaque(hexagon, 0.3, VIOLET_DEEP, 0.08) + plaque(hexagon, 0.5, VIOLET_LIGHT, 0.05).scale(0.76) + bolt(1.1, WHITE).move(z=-0.2)).scale(size)

    return token(0.5).turn(z=20).move(-0.72, -0.45, 0.6) + token(0.45).turn(z=-18).move(0.75, 0.5, 0.6) + token(0.85).turn(y=-16, x=-8)


def part_cards(colour, dark):
    def card(face):
        return block((1.15, 1.55, 0.08), WHITE, 0.03) + block((1.0, 1.4, 0.11), face, 0.02)

    behind = card(dark).turn(z=17).move(-0.35, -0.03, 0.3) + card(dark).turn(z=-17).move(0.35, -0.03, 0.5)
    return (behind + card(colour) + gear(0.42, WHITE, depth=0.14).move(z=-0.1)).turn(y=-10, x=-8)


def blueprint():
    def drawn(path):
        return pipe([(x, y, -0.05) for x, y in path], 0.035, WHITE)

    outline = drawn(point[:2] for point in rounded_path([(-0.62, -0.14, 0), (-0.62, 0.08, 0), (-0.2, 0.12, 0), (0, 0.38, 0), (0.3, 0.38, 0), (0.4, 0.1, 0), (0.64, 0.1, 0), (0.64, -0.14, 0)], 0.06))
    wheels = hoop(0.17, 0.035, WHITE).move(0.36, -0.22, -0.05).paired() + drawn([(-0.16, -0.2), (0.16, -0.2)])
    roll = drum(0.17, 1.4, SKY_LIGHT).move(-0.92, 0, -0.1)
    return (block((1.8, 1.3, 0.06), SKY_DARK) + outline + wheels + roll).turn(y=-14, x=-10, z=8)


def kart_present():
    """A parcel on wheels: any kart may be in it."""
    parcel = block((1.7, 0.85, 1.1), CORAL, 0.08) + block((1.82, 0.26, 1.22), CORAL_LIGHT).move(y=0.42)
    ribbon = block((0.3, 1.02, 1.26), YELLOW).move(y=0.07) + block((1.86, 1.02, 0.3), YELLOW).move(y=0.07)
    bow = hoop(0.24, 0.09, YELLOW).scale(1.3, 0.85, 1.8).turn(z=24).move(0.32, 0.76).paired() + bead(0.16, YELLOW_DEEP).move(y=0.64)
    wheel = (hoop(0.27, 0.15, IRON) + disc(0.22, 0.3, WHITE) + disc(0.09, 0.36, YELLOW)).move(0.58, -0.42, -0.68)
    return _from_above(parcel + ribbon + bow + all_round(wheel.paired(), 2))


def hat():
    dome = bead(0.72, CORAL, 24).without(lambda centre: centre.y < 0).paint(enamel(WHITE), where=lambda centre: centre.z < -0.2 and abs(centre.x) < -centre.z * 0.8)
    peak = drum(0.62, 0.09, CORAL_DARK).scale(1, 1, 1.15).move(0, 0.02, -0.62)
    badge = star(0.24, YELLOW).turn(x=28).move(0, 0.35, -0.66)
    return (dome + drum(0.73, 0.1, CORAL_DARK, 24) + peak + badge + bead(0.1, YELLOW).move(y=0.73)).turn(y=32).turn(x=-20, z=-8)


def paint_tin():
    tin = spun([(0.58, -0.65), (0.68, 0.6)], STEEL) + spun([(0.61, -0.38), (0.665, 0.2)], SKY_DEEP) + hoop(0.68, 0.06, STEEL).turn(x=90).move(y=0.6)
    drips = join(pipe([(0, 0.62, -0.69), (0, 0.6 - length, -0.67)], 0.11, CORAL).turn(y=angle) + bead(0.125, CORAL).move(0, 0.6 - length, -0.67).turn(y=angle)
                 for angle, length in ((-14, 0.3), (3, 0.62), (20, 0.2)))
    brush = block((0.46, 0.3, 0.16), YELLOW).move(y=0.1) + spun([(0.1, 0.2), (0.07, 0.45), (0.12, 0.8), (0, 0.92)], WOOD, 10)
    return (tin + drum(0.65, 0.08, CORAL).move(y=0.61) + drips + brush.turn(z=-24).move(0.15, 0.65, 0.1)).turn(x=-22)


def trail():
    bands = join(tube(arc(1.5 - 0.24 * i, -82, -5), [0.03 + 0.12 * min(1, step / 6) for step in range(15)], enamel(colour), 10)
                 for i, colour in enumerate((CORAL, YELLOW, TEAL)))
    return bands + star(0.62, YELLOW).turn(z=-14).move(0.05, 1.25, -0.4) + sparkle(0.22).move(-0.25, 0.35)


def emote():
    bubble = disc(1, 0.2, WHITE, 32) + plaque([(-0.75, -0.5), (-0.95, -1.1), (-0.2, -0.85)], 0.18, WHITE)
    eyes = bead(0.11, INDIGO).scale(1, 1.6, 0.6).move(0.26, 0.2, -0.39).paired()
    smile = pipe([(x, y + 0.04, -0.37) for x, y, _ in arc(0.44, 112, 248)], 0.06, INDIGO)
    return (bubble + bead(0.8, YELLOW, 28).scale(1, 1, 0.45).move(z=-0.06) + eyes + smile).turn(y=-12)


def _circuit():
    def ring(radius, width, height, colour):
        return lathe([(radius - width, 0), (radius - width, height), (radius + width, height), (radius + width, 0)], enamel(colour), 28, caps=False)

    kerb = ring(0.8, 0.3, 0.06, WHITE).paint(enamel(CORAL), where=lambda centre: round(math.atan2(centre.x, centre.z) / math.tau * 28) % 2)
    return (drum(1.16, 0.24, GREEN_DEEP, 28).move(y=-0.12) + kerb + ring(0.8, 0.2, 0.08, IRON)).turn(x=-38)


def track():
    return _circuit() + flag(chequers(5, 4, 0.2)).scale(0.8).move(-0.1, 0, -0.2)


def flipped_tracks():
    arrow = block((0.9, 0.24, 0.2), YELLOW).move(x=-0.2) + plaque([(0.15, 0.34), (0.7, 0), (0.15, -0.34)], 0.22, YELLOW, 0.04)
    return _circuit() + arrow.move(0.12, 1.05, -1) + arrow.turn(z=180).paint(enamel(WHITE)).move(-0.12, 0.42, -1)


def stopwatch():
    marks = all_round(block((0.06, 0.14, 0.04), INDIGO).move(0, 0.56, -0.17), 12, "z")
    hand = plaque([(-0.07, -0.1), (0.07, -0.1), (0, 0.52)], 0.06, CORAL, 0).turn(z=-50).move(z=-0.2) + bead(0.1, INDIGO).move(z=-0.2)
    knob = drum(0.1, 0.3, STEEL).move(y=0.98) + drum(0.22, 0.16, CORAL).move(y=1.15)
    return (hoop(0.8, 0.16, SKY) + disc(0.8, 0.3, WHITE) + marks + hand + knob + knob.scale(0.88).turn(z=-42)).turn(y=-14, z=8)


def teams():
    def banner(colour):
        return flag(join(box((0.1, 0.78, 0.04), enamel(colour)).move(x=0.1 * i - 0.45) for i in range(10))).move(y=-0.5).turn(z=-20)

    return banner(CORAL) + banner(SKY).scale(-1, 1, 1).move(z=0.3)


def designs():
    """By the names of their files."""
    chests = chest_designs.styles()
    rarities = {"Common": (TEAL, TEAL_DARK), "Rare": (SKY_DEEP, SKY_DARK), "Epic": (VIOLET, VIOLET_DARK), "Legendary": (YELLOW_DEEP, YELLOW_DARK)}
    return {
        **{name: partial(closed_chest, style) for name, style in chests.items()},
        **{f"{name}Open": partial(open_chest, style) for name, style in chests.items()},
        **{f"Part{name}": partial(part_cards, *colours) for name, colours in rarities.items()},
        "Empty": empty_chest,
        "Coins": coins,
        "Gems": gems,
        "Powerpoints": power_points,
        "Blueprint": blueprint,
        "Kart": kart_present,
        "Skin": hat,
        "Paint": paint_tin,
        "Trail": trail,
        "Emote": emote,
        "Track": track,
        "FlippedTracks": flipped_tracks,
        "TimeTrial": stopwatch,
        "Teams": teams,
    }
