"""What each kart part looks like. A design is one shape, posed to be seen along +z."""

from trinkets import *


def _at_an_angle(shape, tilt=0):
    return shape.turn(y=-24).turn(x=-16).turn(z=tilt)


def engine():
    fins = join(block((0.62, 0.08, 0.86), STEEL, 0.025).move(y=0.5 + 0.14 * i) for i in range(4))
    bank = (block((0.46, 0.8, 0.7), IRON).move(y=0.6) + fins + block((0.58, 0.22, 0.82), RED, 0.07).move(y=1.08)).turn(z=-33).paired()
    pulley = (disc(0.34, 0.16, YELLOW) + disc(0.13, 0.24, INDIGO)).move(0, -0.02, -0.52)
    return _at_an_angle(block((1.05, 0.8, 0.9), "#7C86B0", 0.12) + bank + pulley)


def gearbox():
    return _at_an_angle(gear(0.78, ORANGE, 9).move(-0.3, -0.25) + gear(0.52, SKY_LIGHT, 7).turn(z=12).move(0.6, 0.55))


def steering():
    spokes = join(block((0.26, 0.8, 0.1), STEEL).move(y=0.4).turn(z=angle) for angle in (90, 180, 270))
    grips = pipe(arc(0.85, 55, 125), 0.18, RED).paired()
    return _at_an_angle(hoop(0.85, 0.15, IRON, 32) + grips + spokes + disc(0.32, 0.26, YELLOW) + star(0.22, WHITE).move(z=-0.14), 12)


def turbo():
    steps = range(25)
    shell = tube([(*on_circle(0.5 + 0.008 * i, 15 * i), 0) for i in steps] + [(1.05, 0.69, 0)], [0.14 + 0.007 * i for i in steps] + [0.31], enamel(STEEL), 12)
    blades = all_round(block((0.15, 0.4, 0.03), YELLOW).turn(y=35).move(0, 0.24, -0.26), 9, "z")
    flange = drum(0.4, 0.14, RED).turn(z=90).move(1.05, 0.69)
    return _at_an_angle(shell + disc(0.5, 0.4, INDIGO) + hoop(0.48, 0.08, RED).move(z=-0.28) + blades + bead(0.13, WHITE).move(z=-0.28) + flange)


def propeller():
    blade = bead(0.5, WHITE).scale(0.5, 1.05, 0.14).paint(enamel(RED), where=lambda centre: centre.y > 0.22).turn(y=25).move(y=0.6)
    return _at_an_angle(all_round(blade, 3, "z", start=15) + spun([(0.3, -0.1), (0.26, 0.2), (0, 0.48)], YELLOW).turn(x=-90))


def fat_cells():
    cell = drum(0.45, 0.95, GREEN).move(y=-0.2) + drum(0.46, 0.4, IRON).move(y=0.45) + drum(0.18, 0.2, STEEL).move(y=0.7) + bolt(0.62, WHITE).move(0, -0.2, -0.44)
    return (cell.turn(z=12).move(-0.46, 0.08, 0.5) + cell.turn(z=-10).move(0.42, -0.05)).turn(x=-16)


def hot_wire():
    turns = [(0.42 * math.sin(i * math.pi / 6), i * 0.028 - 0.75, 0.42 * math.cos(i * math.pi / 6)) for i in range(55)]
    coil = pipe(turns, 0.1, ORANGE) + drum(0.26, 1.9, IRON) + all_round(drum(0.5, 0.16, STEEL).move(y=0.92), 2, "z")
    return coil.turn(x=-14).turn(z=-40) + bolt(0.9, YELLOW_LIGHT).move(-0.62, 0.6, -0.7)


def flint_tyres():
    tread = all_round(block((0.2, 0.12, 0.5), IRON, 0.03).move(y=0.84), 16, "z")
    wheel = hoop(0.6, 0.27, "#343963") + tread + disc(0.46, 0.4, STEEL) + all_round(disc(0.07, 0.44, INDIGO, 10).move(y=0.27), 5, "z")
    sparks = join(sparkle(size, SKY_LIGHT).move(x, y, -1) for size, x, y in ((0.45, 0.72, -0.6), (0.28, 1.0, 0.05), (0.2, 0.2, -0.88)))
    return _at_an_angle(wheel) + sparks


def powder_keg():
    staves = spun([(0.55, -0.75), (0.7, -0.35), (0.74, 0), (0.7, 0.35), (0.55, 0.75)], WOOD)
    hoops = all_round(drum(0.71, 0.15, IRON).move(y=0.48), 2, "z")
    fuse = pipe(rounded_path([(0, 0.7, 0), (0, 1.05, 0), (0.4, 1.1, 0)], 0.2, 4), 0.06, CREAM) + star(0.28, YELLOW, 7).move(0.5, 1.12)
    return (staves + hoops + fuse + flame(0.62).move(z=-0.74)).turn(x=-14, z=10)


def feather():
    barbs = join(bead(0.5, WHITE if i % 2 else SKY_LIGHT, 12).scale(0.36, 0.95 - 0.05 * abs(i - 2), 0.1).move(y=0.32).turn(z=-42 + 3 * i).move(y=0.2 * i - 0.45) for i in range(6))
    tip = bead(0.5, WHITE, 12).scale(0.4, 0.9, 0.1).move(y=0.95)
    return (barbs.paired() + tip + tube([(0, -1.05, -0.06), (0, 1, -0.06)], [0.06, 0.025], enamel(YELLOW), 8)).turn(z=-38)


def polish():
    bottle = spun([(0.42, -0.9), (0.5, -0.8), (0.5, 0.05), (0.18, 0.42), (0.18, 0.6)], SKY) + drum(0.51, 0.5, WHITE).move(y=-0.4)
    head = block((0.85, 0.3, 0.32), CORAL, 0.09).move(0.1, 0.72) + block((0.12, 0.42, 0.14), YELLOW).turn(z=20).move(0.38, 0.42)
    return (bottle + head + sparkle(0.2, SKY_DEEP).move(0, -0.4, -0.52)).turn(x=-10, z=8) + sparkle(0.36, YELLOW_LIGHT).move(0.85, 0.75) + sparkle(0.24).move(0.85, 0.1)


def slot_machine():
    reels = join((block((0.36, 0.56, 0.1), WHITE) + star(0.16, YELLOW_DEEP).move(z=-0.06)).move(0.4 * i, 0.12, -0.42) for i in (-1, 0, 1))
    lever = pipe(rounded_path([(0.7, -0.2, 0), (1, -0.2, 0), (1, 0.6, 0)], 0.12), 0.06, STEEL) + bead(0.18, YELLOW).move(1, 0.7)
    case = block((1.5, 1.3, 0.8), RED, 0.14) + block((1.32, 0.7, 0.06), INDIGO).move(0, 0.12, -0.4) + block((1.6, 0.26, 1), YELLOW, 0.07).move(y=-0.58)
    return (case + reels + lever + coin(0.34).move(y=0.76)).turn(y=14).turn(x=-12)


def magnet():
    path = [(-0.58, 0.45, 0), *arc(0.58, 270, 90), (0.58, 0.45, 0)]
    return _at_an_angle(tube(path, 0.28, enamel(RED), 14) + drum(0.29, 0.4, STEEL).move(0.58, 0.62).paired(), -35) + bolt(0.6, YELLOW_LIGHT).move(0.68, 0.85)


def dynamo():
    barrel = drum(0.58, 1.2, SKY_DEEP) + all_round(drum(0.64, 0.2, STEEL).move(y=0.55), 2, "z") + drum(0.12, 0.6, IRON).move(y=0.85) + drum(0.36, 0.18, ORANGE).move(y=1.02)
    return _at_an_angle(barrel.turn(z=-90) + block((1.2, 0.2, 0.9), IRON).move(y=-0.62) + bolt(0.8, YELLOW_LIGHT).move(z=-0.6), 8)


def leech():
    """A plug with fangs."""
    fangs = spun([(0.12, 0.4), (0.12, 0.75), (0, 1.1)], WHITE, 10).move(x=0.26).paired()
    plug = spun([(0.16, -0.55), (0.5, -0.2), (0.54, 0.3)], GREEN) + drum(0.62, 0.16, GREEN_DEEP).move(y=0.34)
    eyes = (bead(0.17, WHITE) + bead(0.09, INDIGO).move(z=-0.12)).move(0.2, -0.02, -0.46).paired()
    cord = pipe(rounded_path([(0, -0.5, 0), (0, -1.05, 0), (0.7, -1.05, 0), (0.8, -0.4, 0), (1.2, -0.4, 0)], 0.3, 5), 0.1, GREEN_DEEP)
    return (fangs + plug + eyes + cord).turn(z=200)


def skeleton_key():
    skull = bead(0.52, YELLOW).scale(1, 0.92, 0.5) + block((0.55, 0.36, 0.34), YELLOW, 0.08).move(y=-0.44) + bead(0.15, INDIGO).move(0.21, -0.04, -0.17).paired()
    bits = join(block((0.42, 0.18, 0.16), YELLOW_DEEP).move(0.22, y) for y in (-1.25, -1.56))
    return (skull + drum(0.12, 1.2, YELLOW_DEEP).move(y=-1.1) + drum(0.22, 0.1, YELLOW).move(y=-0.75) + bits).turn(z=38) + sparkle(0.3).move(0.85, 0)


def second_wind():
    return flag(chequers(5, 4, 0.2)).turn(z=12) + chevron(0.6, TEAL_LIGHT).move(0.35, 0.42) + chevron(0.6, YELLOW).move(0.8, 0.42)


def balloon():
    skin = bead(0.72, CORAL, 24).warp(lambda point: Vector((point.x * (1 + 0.16 * point.y), point.y * 1.12, point.z)))
    string = pipe([(0.12 * math.sin(i * 0.7), -0.9 - 0.06 * i, 0) for i in range(10)], 0.04, WHITE)
    return (skin + spun([(0.16, -0.95), (0.05, -0.76)], CORAL_DARK) + string + star(0.36, YELLOW_LIGHT).move(0, 0.08, -0.7)).turn(z=-18)


def big_bottle():
    bottle = spun([(0.45, -0.95), (0.58, -0.82), (0.58, 0.25), (0.45, 0.52), (0.18, 0.68)], SKY_DEEP) + drum(0.59, 0.62, WHITE).move(y=-0.26)
    valve = drum(0.15, 0.35, STEEL).move(y=0.8) + drum(0.34, 0.13, RED, 8).move(y=1) + drum(0.09, 0.4, STEEL).turn(z=90).move(0.22, 0.78)
    return (bottle + valve + flame(0.52).move(0, -0.27, -0.6)).turn(x=-12).turn(z=-26)


def underdog():
    """A bone with wings."""
    bone = drum(0.2, 1.4, CREAM).turn(z=90) + all_round(bead(0.28, CREAM).move(0.75, 0.2).paired(), 2, "z")
    return (bone + wing(SKY_LIGHT).scale(1.15).turn(z=22).move(0.1, 0.15, 0.3).paired() + drum(0.25, 0.26, RED).turn(z=90)).turn(z=14)


def fuse():
    caps = all_round(drum(0.44, 0.45, STEEL).move(y=0.75), 2, "z")
    wire = pipe([(0.2 * (-1) ** i * (0 < i < 5), 0.2 * i - 0.5, -0.4) for i in range(6)], 0.06, YELLOW_LIGHT)
    return (drum(0.38, 1.2, SKY_DARK) + caps + wire).turn(x=-10).turn(z=-42)


def violet_fuel():
    handle = pipe(rounded_path([(-0.45, 0.6, 0), (-0.45, 0.98, 0), (0.12, 0.98, 0), (0.12, 0.6, 0)], 0.14), 0.085, VIOLET_DARK)
    spout = (drum(0.14, 0.4, STEEL) + drum(0.2, 0.16, YELLOW).move(y=0.22)).turn(z=-35).move(0.52, 0.76)
    return _at_an_angle(block((1.25, 1.45, 0.6), VIOLET, 0.16) + handle + spout + flame(0.9, WHITE, VIOLET_LIGHT).move(0, -0.02, -0.28))


def steady_hand():
    """An hourglass with violet sand."""
    glass = spun([(0.4, -0.78), (0.5, -0.5), (0.36, -0.22), (0.1, 0), (0.36, 0.22), (0.5, 0.5), (0.4, 0.78)], "#D6ECFF")
    sand = glass.paint(enamel(VIOLET), where=lambda centre: centre.y < -0.25 or 0 < centre.y < 0.45)
    frame = all_round(drum(0.7, 0.18, YELLOW).move(y=0.85), 2, "z") + drum(0.06, 1.6, YELLOW_DEEP, 10).move(x=0.6).paired()
    return (sand + frame).turn(x=-14).turn(z=-16)


def bumper():
    bar = tube([(0.1 * i, 0, 0.004 * i * i) for i in range(-10, 11)], 0.28, enamel(YELLOW), 14)
    striped = bar.paint(enamel(INDIGO), where=lambda centre: math.floor(centre.x / 0.2 + 0.5) % 2 and abs(centre.x) < 0.9)
    spring = pipe([(0.5 + 0.2 * math.sin(i * math.pi / 5), 0.2 + 0.024 * i, 0.2 + 0.2 * math.cos(i * math.pi / 5)) for i in range(32)], 0.06, STEEL)
    return (striped + bead(0.3, YELLOW).move(1, 0, 0.4).paired() + spring.paired() + block((1.7, 0.18, 0.6), RED).move(0, 1, 0.2)).turn(x=-12).turn(z=-160)


def wind_catcher():
    sock = lathe([(0.46 - 0.055 * i, 0.3 * i) for i in range(6)], enamel(WHITE), 20)
    striped = sock.paint(enamel(ORANGE), where=lambda centre: int(centre.y / 0.3) % 2 == 0) + hoop(0.47, 0.06, STEEL).turn(x=90)
    return striped.turn(z=-100).turn(y=-20).move(0.12, 0.45) + drum(0.08, 1.9, IRON).move(z=0.1) + bead(0.14, YELLOW).move(0, 1, 0.1)


def launch_pad():
    arrows = join(chevron(0.8, YELLOW_LIGHT).move(0.5 * i, 0, -0.08) for i in (-1, 0, 1))
    pad = (block((1.9, 1.25, 0.2), IRON, 0.07) + block((1.72, 1.05, 0.24), SKY_DEEP) + arrows).turn(x=38).turn(z=26)
    return pad + drum(0.16, 0.8, STEEL).move(0.6, -0.3, 0.6) + block((1.7, 0.18, 0.9), RED).move(0.05, -0.76, 0.6)


DESIGNS = {
    "PART_AIR_BOOST": propeller,
    "PART_BATTERY_AMOUNT": fat_cells,
    "PART_BATTERY_SPEED": hot_wire,
    "PART_BLUE_BOOST_GENERATION": flint_tyres,
    "PART_BOMB_RADIUS": powder_keg,
    "PART_BOOST_WHEN_NO_WEAPON": feather,
    "PART_CLEAN_DRIVING_BONUS": polish,
    "PART_COIN_COLLECT_BOOST": slot_machine,
    "PART_COIN_COLLECT_RANGE": magnet,
    "PART_DRIFT_CHARGES_BATTERY": dynamo,
    "PART_ENERGY_ON_HIT_ENEMY": leech,
    "PART_ENGINE": engine,
    "PART_GEARBOX": gearbox,
    "PART_HACKING_LEGENDARY": skeleton_key,
    "PART_HOME_STRETCH": second_wind,
    "PART_INCREASED_AIR_TIME": balloon,
    "PART_LONGER_NITRO": big_bottle,
    "PART_LOSER_SPEED_BOOST": underdog,
    "PART_LOSE_ENERGY_NO_STUN": fuse,
    "PART_PURPLE_BOOST_LENGTH": violet_fuel,
    "PART_PURPLE_BOOST_WINDOW": steady_hand,
    "PART_QUICKER_HIT_RECOVERY": bumper,
    "PART_SLIPSTREAM_BOOST": wind_catcher,
    "PART_START_BOOST_LENGTH": launch_pad,
    "PART_STEERING": steering,
    "PART_TURBO": turbo,
}
