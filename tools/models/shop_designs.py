"""What the shop's packs, bundles and offers look like. Each design is one shape, posed to be seen along +z."""

import chest_designs
import part_designs
from reward_designs import *

def _gem(radius, tilt=0):
    return jewel(radius, TEAL_LIGHT, TEAL_DEEP).turn(x=-14).turn(z=tilt)


def _coin(radius, x, y, z, lean=0):
    return coin(radius).turn(y=-16, z=lean).move(x, y, z)


def _heap(thing, rows, width, rise=0.2):
    """Rows of things, the nearest first and lowest, each one shorter than the one before."""
    places = [(i - (count - 1) / 2, row) for row, count in enumerate(rows) for i in range(count)]
    return join(thing(number).move(width * x, rise * row, 0.24 * row - 0.02 * abs(x)) for number, (x, row) in enumerate(places))


def _heap_of_gems(rows, radius):
    """Some are paler, so that one sees where each ends."""
    def gem(i):
        colours = (("#8CF8EC", TEAL), (TEAL_LIGHT, TEAL_DEEP), (TEAL, "#0B93A3"))[i % 3]
        return jewel(radius * (1 + 0.12 * (-1) ** i), *colours).turn(x=-14).turn(z=(i * 67) % 50 - 25)

    return _heap(gem, rows, radius * 1.45, radius)


def _heap_of_coins(rows, radius):
    return _heap(lambda i: coin(radius).turn(x=-24 + 16 * (i % 3), y=-20 + 17 * (i % 4), z=(i * 53) % 40 - 20), rows, radius * 1.4, radius * 0.8)


def _sack(colour, dark, emblem):
    """Open at its top, with a cord round its neck."""
    cloth = spun([(0.5, -0.95), (0.85, -0.75), (0.95, -0.35), (0.78, 0.1), (0.52, 0.34)], colour, 24)
    brim = spun([(0.5, 0.3), (0.74, 0.62), (0.7, 0.66), (0.46, 0.36)], dark, 24).warp(lambda p: Vector((p.x, p.y + 0.05 * math.sin(6 * math.atan2(p.x, p.z)), p.z)))
    cord = hoop(0.54, 0.08, YELLOW).turn(x=90).move(y=0.32) + bead(0.13, YELLOW_LIGHT).move(0.1, 0.3, -0.6)
    return (cloth + brim + cord).turn(x=-16) + emblem.move(0, -0.42, -1.0)


def handful_of_gems():
    return _gem(0.7, 10).move(0.12, 0.1) + _gem(0.42, 30).move(-0.62, -0.42, -0.9) + sparkle(0.24).move(-0.5, 0.5, -1)


def pouch_of_gems():
    sack = _sack(VIOLET, VIOLET_DARK, _gem(0.34).scale(1, 1, 0.5))
    return sack + _heap_of_gems([3, 2], 0.32).move(0, 0.68, -0.4) + _gem(0.36, -22).move(0.82, -0.85, -1.2)


def tyre_of_gems():
    tread = all_round(block((0.3, 0.5, 0.12), IRON, 0.03).move(z=-1.2), 18)
    tyre = hoop(0.86, 0.36, "#343963", 32).turn(x=90).scale(1, 1.25, 1) + tread + hoop(0.96, 0.07, WHITE, 32).turn(x=90).move(y=0.38)
    return tyre.turn(x=-24) + _heap_of_gems([3, 4, 3, 2], 0.38).move(0, 0.36, -0.45)


def _wagon(colour, dark):
    """A kart's trailer, open at its top."""
    tub = loft([[(x * w, y, z * d) for x, z in ((-1, -1), (1, -1), (1, 1), (-1, 1))] for y, w, d in ((-0.45, 0.9, 0.55), (0.3, 1.1, 0.7))], enamel(colour))
    rim = block((2.36, 0.14, 0.16), YELLOW).move(0, 0.3, -0.7) + block((0.16, 0.14, 1.5), YELLOW).move(1.12, 0.3).paired()
    band = chequers(14, 2, 0.14).turn(x=-11).move(0, -0.02, -0.66)
    wheel = (hoop(0.3, 0.16, IRON) + disc(0.25, 0.3, WHITE) + disc(0.1, 0.36, YELLOW)).move(0.62, -0.56, -0.72)
    flags = flag(chequers(5, 4, 0.2)).scale(0.75).move(0.98, 0.3, 0.5)
    return bevelled(tub, 0.05) + rim + band + wheel.paired() + block((0.5, 0.12, 0.12), dark).move(-1.2, -0.35) + flags


def wagon_of_gems():
    return (_wagon(CORAL, CORAL_DARK) + _heap_of_gems([5, 4, 3, 2], 0.38).move(0, 0.46, -0.4)).turn(y=-20).turn(x=-16)


def stack_of_coins():
    pile = join(drum(0.6, 0.2, (YELLOW, YELLOW_DEEP)[i % 2]).move(0.05 * math.sin(i * 2.4), 0.21 * i) for i in range(5)).turn(x=-24)
    return pile + _coin(0.5, 0.55, 0.02, -1, -8) + sparkle(0.22).move(-0.4, 1.3, -1)


def sack_of_coins():
    letter = coin(0.42)
    return _sack(WOOD, "#8A4A1C", letter) + _heap_of_coins([3, 2], 0.34).move(0, 0.68, -0.4) + _coin(0.4, -0.88, -0.8, -1.2, 14)


def cup_of_coins():
    bowl = spun([(0.2, -0.55), (0.62, -0.35), (0.88, 0.1), (0.95, 0.5)], YELLOW, 28) + hoop(0.95, 0.09, YELLOW_LIGHT, 28).turn(x=90).move(y=0.5)
    handle = pipe(rounded_path([(0.85, 0.4, 0), (1.45, 0.45, 0), (1.3, -0.25, 0), (0.66, -0.28, 0)], 0.3, 5), 0.1, YELLOW_DEEP).paired()
    foot = spun([(0.62, -1.25), (0.62, -1.05), (0.2, -0.9), (0.2, -0.5)], YELLOW_DEEP, 24) + drum(0.76, 0.3, CORAL).move(y=-1.3)
    heap = _heap_of_coins([4, 3, 2], 0.36).move(0, 0.66, -0.55)
    return (bowl + handle + foot + star(0.34, WHITE).move(0, 0, -0.86)).turn(x=-14) + heap + _coin(0.4, 0.95, -1.3, -1.1, -14) + _coin(0.34, -0.95, -1.4, -1.1, 16)


def _placed(shape, size, x, y, z=0.0):
    """Around its own middle, with its longer side that large."""
    corners = [[choose(point[axis] for point in shape.points) for axis in range(3)] for choose in (min, max)]
    middle = [(low + high) / 2 for low, high in zip(*corners)]
    return shape.move(*(-value for value in middle)).scale(size / max(corners[1][axis] - corners[0][axis] for axis in (0, 1))).move(x, y, z)


def _goods_before(goods, z=-1.6):
    """Gems and coins that lie at a bundle's foot."""
    return join(_placed(shape, size, x, y, z - 0.3 * i) for i, (shape, size, x, y) in enumerate(goods))


def starter():
    """A tool box that holds all that one begins with."""
    box_front = block((2.3, 0.8, 1.1), CORAL, 0.1) + block((2.42, 0.16, 1.2), CORAL_DARK).move(y=0.38) + block((0.4, 0.36, 0.1), YELLOW).move(0, 0.26, -0.62)
    badge = disc(0.3, 0.1, WHITE).move(0, -0.14, -0.56) + star(0.24, YELLOW_DEEP).move(0, -0.14, -0.64)
    tools = _placed(part_designs.steering(), 1.25, -0.42, 0.72, 0.2) + _placed(part_designs.engine(), 1.2, 0.6, 0.74, 0.3)
    shine = _goods_before([(_gem(0.5, -12), 0.66, 1.0, -0.52), (coin(0.5).turn(y=-16), 0.62, -1.0, -0.5)])
    return (box_front + badge).turn(x=-12) + tools.move(z=0.5) + shine


def _league_bundle(light, deep, dark, feathers, sign, riches):
    """The league's badge over its riches."""
    outline = [(0, 1), (0.82, 0.74), (0.82, -0.1), (0.62, -0.62), (0, -1.05), (-0.62, -0.62), (-0.82, -0.1), (-0.82, 0.74)]
    badge = plaque(outline, 0.3, light, 0.07) + plaque(outline, 0.4, deep, 0.05).scale(0.78).move(y=-0.01) + sign.move(0, 0.06, -0.26)
    plumes = join(bead(0.5, light, 12).scale(0.95 - 0.12 * i, 0.3, 0.16).move(x=0.45).turn(z=38 - 26 * i).move(0.62, 0.2 - 0.1 * i, 0.1) for i in range(feathers))
    return badge + plumes.paired() + riches


def bronze():
    riches = _goods_before([(coin(0.5), 0.72, -0.62, -0.86), (_gem(0.5, -14), 0.72, 0.62, -0.84)], -0.8)
    return _league_bundle("#F4B68A", BRONZE, "#8A4A2A", 1, star(0.46, WHITE), riches)


def silver():
    riches = _goods_before([(coin(0.5), 0.66, -0.9, -0.72), (_gem(0.5, -14), 0.7, 0.88, -0.72), (coin(0.5), 0.72, -0.36, -0.98), (_gem(0.5, 12), 0.66, 0.36, -1.0)], -0.8)
    return _league_bundle("#E6EAFA", "#98A2CC", GREY_DARK, 2, star(0.46, WHITE), riches)


def gold():
    riches = _goods_before([(coin(0.5), 0.7, -1.0, -0.66), (_gem(0.5, -14), 0.74, 1.0, -0.66), (coin(0.5), 0.74, -0.55, -0.98), (_gem(0.5, 12), 0.76, 0.55, -0.98), (_gem(0.5), 0.7, 0, -1.16)], -0.8)
    return _league_bundle(YELLOW_LIGHT, YELLOW_DEEP, YELLOW_DARK, 3, star(0.46, WHITE), riches)


def master():
    sign = plaque([(-0.42, -0.3), (-0.5, 0.3), (-0.22, 0.06), (0, 0.42), (0.22, 0.06), (0.5, 0.3), (0.42, -0.3)], 0.2, WHITE, 0.03)
    riches = _goods_before([(coin(0.5), 0.74, -1.1, -0.6), (_gem(0.5, -14), 0.8, 1.1, -0.6), (coin(0.5), 0.78, -0.62, -0.96), (_gem(0.5, 12), 0.84, 0.6, -0.96), (_gem(0.5), 0.86, 0, -1.2)], -0.8)
    return _league_bundle(VIOLET_LIGHT, VIOLET_DEEP, VIOLET_DARK, 3, sign, riches) + chest_designs.crown(YELLOW, TEAL_LIGHT).move(y=-1.34).scale(1.4).turn(x=-10).move(0, 1.0)


def _parts_offer(main, left, right):
    """The main part before two others."""
    return _placed(left, 1.3, -0.6, 0.42, 1.4) + _placed(right, 1.3, 0.6, 0.46, 1.4) + _placed(main, 1.6, 0, -0.3, -0.8)


def speed():
    return _parts_offer(part_designs.turbo().turn(z=-12), part_designs.engine(), part_designs.big_bottle())


def drift():
    return _parts_offer(part_designs.steering(), part_designs.flint_tyres(), part_designs.steady_hand())


def tricks():
    return _parts_offer(part_designs.powder_keg(), part_designs.fat_cells(), part_designs.bumper().turn(z=-20))


def treasure():
    chest = _placed(open_chest(chest_designs.styles()["Legend"]), 2.3, 0, 0.2, 0.5)
    return chest + _goods_before([(_gem(0.5, 14), 0.72, -0.86, -0.78), (coin(0.5).turn(y=-16), 0.66, -0.24, -0.98), (_gem(0.5, -10), 0.82, 0.5, -0.9), (coin(0.5).turn(y=-16, z=-12), 0.6, 1.05, -0.74)])


DESIGNS = {
    "gems1": handful_of_gems, "gems2": pouch_of_gems, "gems3": tyre_of_gems, "gems4": wagon_of_gems,
    "coins1": stack_of_coins, "coins2": sack_of_coins, "coins3": cup_of_coins,
    "bundle_starter": starter, "bundle_bronze": bronze, "bundle_silver": silver, "bundle_gold": gold, "bundle_master": master,
    "bundle_speed": speed, "bundle_drift": drift, "bundle_tricks": tricks, "bundle_treasure": treasure,
}
