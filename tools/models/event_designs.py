"""What parties, league events, special events and season passes look like. Each design is one shape, posed to be seen along +z."""

from dataclasses import replace

import kart_designs
import pickups
from kart_icons import use_texture
from kart_pieces import BODY, TYRE
from kart_pieces import wheel as kart_wheel
from quest_designs import *

# The nose to the lower left.
TO_US = 215


def _own_paint(paint):
    """A copy of the karts' material with that paint job, so that two colours fit into one picture."""
    name = f"KartBody{paint}"
    if name not in bpy.data.materials:
        BODY.copy().name = name
        use_texture(bpy.data.materials[name], f"Textures/Karts/{paint}.png")
    return bpy.data.materials[name]


def kart(name, paint, facing=TO_US, burns=False):
    design = kart_designs.DESIGNS[name]()
    tyres = [kart_wheel(axle, design.rim, design.tread).move(side * axle.x, axle.radius, axle.z) for axle in (design.front, design.rear) for side in (-1, 1)]
    shape = join([*(join(part) if not isinstance(part, Shape) else part for part in design.shapes), *tyres])
    if not TYRE.node_tree.nodes.get("Image Texture"):
        use_texture(TYRE, "Textures/Karts/TyreSlow.png")
    body = _own_paint(paint)
    shape.paints = [replace(each, material=body) if each.material is BODY else each for each in shape.paints]
    if burns:
        jet = spun([(0.1, 0), (0.17, -0.2), (0, -0.9)], ORANGE, 16) + spun([(0.05, 0), (0.09, -0.16), (0, -0.5)], YELLOW_LIGHT, 12).move(0, 0, -0.1)
        shape += join(jet.turn(x=90).scale(exhaust.size, exhaust.size, 0.75 * exhaust.size).move(*exhaust.at) for exhaust in design.exhausts)
    return shape.turn(y=facing).turn(x=-20)


def token(radius=1.0):
    """Of the season pass: a flower of eight petals with a star."""
    petals = all_round(disc(0.33, 0.28, CORAL, 20).move(y=0.68), 8, "z")
    return (disc(0.8, 0.28, CORAL, 32) + petals + disc(0.7, 0.36, CORAL_DARK, 32) + hoop(0.7, 0.07, WHITE, 32).move(z=-0.16) + star(0.58, YELLOW_LIGHT).move(z=-0.16)).scale(radius)


def _plus(size):
    corners = [(-0.17, 0.5), (0.17, 0.5), (0.17, 0.17), (0.5, 0.17), (0.5, -0.17), (0.17, -0.17), (0.17, -0.5), (-0.17, -0.5), (-0.17, -0.17), (-0.5, -0.17), (-0.5, 0.17), (-0.17, 0.17)]
    return plaque(corners, 0.3, GREEN, 0.05).scale(size)


def rocket_rush():
    missile = enamelled(weapon_designs.DESIGNS["Rocket"]()).turn(x=-90).turn(y=75).turn(z=-45).scale(0.46)
    return kart("Rocket", "Snow", 62, burns=True).turn(z=20) + missile.move(-0.55, 0.9, 0.6) + missile.move(0.42, -0.78, -0.8)


def box_frenzy():
    pile = parcel().scale(0.62)
    return pile.move(-0.8, 0.5, 1.6) + pile.turn(z=8).move(0.75, 0.55, 1.6) + pile.move(-0.05, 1.12, 1.9) + kart("Hotrod", "Grape").scale(1.05).move(0, -0.75, -1)


def mirror_sprint():
    """A kart before a mirror."""
    mirror = hoop(1, 0.1, YELLOW, 40).scale(1.05, 1.2, 1) + disc(1, 0.06, SKY_LIGHT, 40).scale(1.02, 1.16, 1)
    image = kart("Sport", "Sky", 180 + 28).scale(0.72).move(-0.02, 0.32, -0.6)
    return mirror.move(0, 0.25, 0.8) + image + kart("Sport", "Sky", 28).scale(0.92).move(0.02, -1.05, -2.2)


def extra_tokens():
    return token(0.66).turn(y=-24).move(-0.45, 0.42, 0.7) + token(0.86).turn(y=-14, x=-8) + _plus(0.8).move(0.82, -0.72, -1)


def extra_coins():
    return coins() + _plus(0.8).move(1.12, -0.55, -1.8)


def fast_chest():
    chest = closed_chest(chest_designs.styles()["Silver"])
    return chest + wing(WHITE).scale(0.9).turn(z=30).move(0.9, 0.75, 0.5).paired() + stopwatch().scale(0.5).move(0.8, 0.1, -1.4)


def _mark(colour, dark, thing):
    return (disc(1.02, 0.2, WHITE, 40) + disc(0.9, 0.28, colour, 40) + hoop(0.9, 0.04, dark, 40).move(z=-0.12)).move(z=0.3) + thing.scale(0.8).move(z=-0.4)


def summer():
    return _mark(SKY, SKY_DARK, enamelled(pickups.sun()))


def winter():
    return _mark(VIOLET_DEEP, VIOLET_DARK, enamelled(pickups.snowflake()))


def _fir(height, x, z):
    skirts = join(spun([(0.5 - 0.1 * i, 0.4 * i), (0.06, 0.62 + 0.4 * i)], GREEN_DARK, 10) for i in range(3))
    snow = join(spun([(0.4 - 0.1 * i, 0.24 + 0.4 * i), (0.08, 0.66 + 0.4 * i)], WHITE, 10) for i in range(3))
    return (skirts + snow + drum(0.1, 0.3, WOOD)).scale(height).move(x, 0, z)


def _tower(width, height, colour, x, z):
    windows = join(block((0.11, 0.13, 0.04), YELLOW_LIGHT if (row * 7 + column * 3) % 4 else SKY_DARK, 0.01).move((column - 1) * width / 3.4, 0.2 + 0.24 * row, -width / 2)
                   for column in range(3) for row in range(int(height / 0.24) - 1))
    return (block((width, height, width), colour).move(y=height / 2) + windows).turn(y=-10).move(x, 0, z)


def _cactus(size, x, z):
    arm = pipe(rounded_path([(0, 0.5, 0), (0.42, 0.5, 0), (0.42, 0.95, 0)], 0.2, 4), 0.12, GREEN_DEEP)
    return (pipe([(0, 0, 0), (0, 1.3, 0)], 0.18, GREEN_DEEP) + bead(0.18, GREEN_DEEP).move(y=1.3) + arm + bead(0.12, GREEN_DEEP).move(0.42, 0.95) + (arm + bead(0.12, GREEN_DEEP).move(0.42, 0.95)).scale(-1, 1, 1).move(y=0.22)).scale(size).move(x, 0, z)


def _rock(width, height, x, z):
    """In bands, as the canyon's are."""
    bands = join(spun([(width * foot, height * 0.2 * i), (width * top, height * 0.2 * (i + 1))], ("#D9552E", "#FFA04A")[i % 2], 10)
                 for i, (foot, top) in enumerate([(1.1, 0.95), (0.9, 0.88), (0.97, 0.9), (0.84, 0.82), (0.94, 0.86)]))
    return bands.move(x, 0, z)


def _promotion(ground, edge, scenery, racer):
    """A kart on a round piece of the season's land, with a token before it."""
    land = drum(1.5, 0.2, ground, 40).move(y=-0.1) + hoop(1.5, 0.09, edge, 40).turn(x=90).move(y=-0.02)
    return (land + scenery).turn(x=-20).move(y=-0.35) + racer.move(-0.1, -0.28, -0.9) + token(0.5).turn(y=-16).move(1.1, -0.72, -2.6)


def city_lights():
    towers = ((0.62, 1.7, VIOLET_DEEP, -0.85, 0.5), (0.6, 2.3, SKY_DEEP, -0.2, 0.9), (0.62, 1.95, "#5A4FE0", 0.5, 0.75), (0.56, 1.35, TEAL_DEEP, 1.02, 0.35))
    return _promotion(IRON, YELLOW, join(_tower(*each) for each in towers), kart("Sport", "Tango"))


def canyon_gold():
    scenery = _rock(0.6, 1.6, -0.62, 0.6) + _rock(0.45, 2.1, 0.25, 0.95) + _cactus(0.85, 1.1, 0.35) + _cactus(0.6, -1.22, 0.2)
    return _promotion("#FFB65C", CORAL, scenery, kart("Buggy", "Gold"))


def polar_stars():
    scenery = _fir(1.25, -0.8, 0.6) + _fir(1.5, 0.1, 0.9) + _fir(1.15, 0.85, 0.55) + _fir(0.75, -1.25, 0.1)
    return _promotion(WHITE, SKY, scenery, kart("Formula", "Night"))


MARKS = {"ExtraTokens": extra_tokens, "ExtraCoins": extra_coins, "FastChest": fast_chest, "Summer": summer, "Winter": winter}
PARTIES = {"ROCKET_RUSH": rocket_rush, "BOX_FRENZY": box_frenzy, "MIRROR_SPRINT": mirror_sprint}
PASSES = {"CityLightsPromo": city_lights, "CanyonGoldPromo": canyon_gold, "PolarStarsPromo": polar_stars}
