"""What a quest asks for, by its type. Each design is one shape, posed to be seen along +z."""

import pickups
import weapon_designs
from reward_designs import *

GHOST = "#E6F4FF"


def enamelled(shapes):
    """Weapons and pick-ups in the paint of the pictures, with the colours that they have on the road."""
    shape = join(shapes)
    colours = zip(weapon_designs.SWATCHES, weapon_designs.PALETTES["Default"])
    by_uv = {weapon_designs.swatch(name).uv: colour for name, colour in colours}
    for number, paint in enumerate(shape.paints):
        shape.paints[number] = enamel(by_uv.get(paint.uv, paint.tint) if paint.tint == WHITE else paint.tint)
        shape.uvs[number] = [None] * len(shape.faces[number])
    return shape


def _weapon(name):
    return enamelled(weapon_designs.DESIGNS[name]())


def _flying(missile):
    return missile.turn(x=-90).turn(y=75).turn(z=-45)


def target(radius=1.0):
    rings = join(disc(radius * share, 0.2 + 0.08 * i, (CORAL, WHITE)[i % 2], 32) for i, share in enumerate((1, 0.76, 0.5, 0.24)))
    return rings.turn(y=-14, x=-8)


def burst(radius):
    """A bang."""
    return star(radius, ORANGE, 9, 0.62).scale(1, 1, 0.4) + star(radius * 0.68, YELLOW_LIGHT, 9, 0.6).scale(1, 1, 0.5).turn(z=20).move(z=-0.16 * radius)


def helmet(colour, stripe=WHITE):
    shell = bead(0.72, colour, 28).scale(1, 0.96, 1.02).paint(enamel(stripe), where=lambda c: abs(c.x) < 0.15 and c.y > 0.1)
    visor = bead(0.66, INDIGO, 28).scale(0.94, 0.56, 0.6).move(0, 0, -0.38) + bead(0.2, SKY_LIGHT, 12).scale(1.1, 0.4, 0.3).turn(z=14).move(0.24, 0.14, -0.74)
    chin = block((0.95, 0.24, 0.4), colour, 0.1).move(0, -0.44, -0.5)
    return (shell + visor + chin).turn(y=-20).turn(x=-8)


def parcel():
    """The item box."""
    return enamelled(pickups.item_box()).turn(y=-28).turn(x=-20)


def podium(colours=(YELLOW, SKY, CORAL)):
    def step(height, x, colour):
        return (block((0.82, height, 0.8), colour, 0.05) + block((0.88, 0.14, 0.88), WHITE, 0.04).move(y=height / 2)).move(x, height / 2 - 0.8)

    return (step(1.15, 0, colours[0]) + step(0.78, -0.84, colours[1]) + step(0.5, 0.84, colours[2])).turn(y=-18).turn(x=-16)


def crossed_out(radius):
    return (hoop(radius, 0.17 * radius, RED, 32) + block((2 * radius, 0.26 * radius, 0.2 * radius), RED).turn(z=45))


def wheel():
    """A road wheel, its hub towards -z."""
    tread = all_round(block((0.16, 0.1, 0.5), IRON, 0.03).move(y=0.85), 18, "z")
    return hoop(0.61, 0.27, "#343963", 28) + tread + disc(0.46, 0.4, WHITE) + all_round(block((0.12, 0.3, 0.06), YELLOW_DEEP).move(0, 0.26, -0.22), 5, "z") + disc(0.13, 0.5, YELLOW)


def finished_races():
    banner = flag(chequers(5, 4, 0.2)).move(y=-0.6).turn(z=-24)
    return banner + banner.scale(-1, 1, 1).move(z=0.3)


def beaten_rivals():
    rivals = helmet(SKY).scale(0.8).move(-0.68, 0.42, 1.2) + helmet(VIOLET).scale(0.8).move(0.68, 0.42, 1.2)
    return rivals + helmet(CORAL, YELLOW).scale(1.12).move(0, -0.24, -0.6)


def bolts():
    def thick(size):
        return (plaque(BOLT, 0.3, YELLOW_LIGHT, 0.05)).scale(size)

    return thick(1.9).turn(y=-16) + thick(0.8).turn(z=-14).move(-0.78, -0.42, -0.4) + thick(0.8).turn(z=12).move(0.82, 0.4, -0.4)


def drift():
    smoke = join(bead(radius, colour, 14).move(x, y, z) for x, y, z, radius, colour in
                 ((-0.85, -0.5, 0.3, 0.42, WHITE), (-1.3, -0.32, 0.4, 0.34, MIST), (-1.15, -0.7, 0.1, 0.3, WHITE), (-1.65, -0.6, 0.4, 0.22, MIST), (-0.7, -0.78, -0.2, 0.26, WHITE)))
    return wheel().turn(y=34).turn(z=-12) + smoke


def distance():
    """A road that leads to a pin."""
    path = rounded_path([(-1.02, 0, -0.28), (-0.5, 0, -0.62), (0.1, 0, -0.35), (0.35, 0, 0.1), (0.12, 0, 0.5)], 0.5, 4)
    road = tube(path, 0.24, enamel(IRON), 10).scale(1, 0.25, 1).move(y=0.12)
    dashes = join(block((0.2, 0.06, 0.07), WHITE, 0.01).turn(y=angle).move(x, 0.2, z)
                  for x, z, angle in ((-0.78, -0.44, 33), (-0.4, -0.57, 8), (-0.02, -0.42, -28), (0.24, -0.1, -58)))
    land = drum(1.2, 0.22, GREEN, 32) + road + dashes
    pin = bead(0.46, CORAL, 24).move(y=0.95) + spun([(0, 0), (0.2, 0.4), (0.4, 0.78)], CORAL, 24) + disc(0.2, 0.14, WHITE).move(0, 0.97, -0.42)
    return land.turn(x=-40).move(y=-0.5) + pin.move(0.12, 0.02, -0.6)


def trophies():
    bowl = spun([(0.14, -0.5), (0.5, -0.3), (0.68, 0.2), (0.72, 0.75)], YELLOW, 28) + hoop(0.72, 0.08, YELLOW_LIGHT, 28).turn(x=90).move(y=0.75)
    handle = pipe(rounded_path([(0.68, 0.6, 0), (1.2, 0.6, 0), (1.05, -0.05, 0), (0.5, -0.1, 0)], 0.28, 5), 0.09, YELLOW_DEEP).paired()
    foot = spun([(0.45, -1.05), (0.4, -0.92), (0.14, -0.75), (0.14, -0.45)], YELLOW_DEEP, 24) + drum(0.6, 0.36, CORAL).move(y=-1.15)
    return (bowl + handle + foot + star(0.36, WHITE).move(0, 0.2, -0.68)).turn(x=-12) + sparkle(0.28).move(0.95, 0.98, -0.8)


def hits():
    return target() + burst(0.72).move(0.1, -0.02, -0.5)


def boost_pads():
    return (block((2.3, 0.2, 1.5), IRON, 0.07) + block((2.1, 0.24, 1.3), SKY_DEEP) + join(chevron(1.0, YELLOW_LIGHT).turn(x=90).move(0.62 * i, 0.16) for i in (-1, 0, 1))).turn(y=-24).turn(x=-44)


def bumps():
    tyre = wheel().turn(y=52)
    return tyre.move(-0.72, -0.1) + tyre.scale(-1, 1, 1).move(0.72, -0.1) + burst(0.72).move(0, 0.42, -1.2)


def _jet(outer, inner, length):
    """An exhaust with its flame."""
    blaze = spun([(0.3, 0), (0.44, -0.3), (0.34, -0.75), (0, -length)], outer, 20) + spun([(0.16, 0), (0.26, -0.25), (0, -0.62 * length)], inner, 16).move(z=-0.26)
    return drum(0.36, 0.75, STEEL).move(y=0.4) + hoop(0.36, 0.08, IRON).turn(x=90).move(y=0.05) + hoop(0.36, 0.06, YELLOW).turn(x=90).move(y=0.6) + blaze


def drift_boosts():
    return _jet(SKY, WHITE, 1.3).turn(z=-52)


def violet_boosts():
    jet = _jet(VIOLET, "#F0D8FF", 1.6)
    return (jet.move(x=-0.48) + jet.move(x=0.48, z=0.3)).turn(z=-52)


def emotes():
    return emote()


def fastest_laps():
    return stopwatch() + bolt(1.25, YELLOW_LIGHT).turn(z=-8).move(0.72, -0.62, -0.8)


def laps():
    sweep = tube([(*on_circle(0.98, angle), 0) for angle in range(20, 316, 8)], 0.15, enamel(TEAL), 12)
    head = plaque([(-0.36, 0.34), (0.42, 0), (-0.36, -0.34)], 0.3, TEAL, 0.05).turn(z=44).move(-0.62, 0.78)
    return (sweep + head) + flag(chequers(5, 4, 0.2)).scale(0.82).move(-0.36, -0.75)


def items_used():
    return parcel()


def jumps():
    """A tyre with wings over a ramp."""
    ramp = prism([(-1, -0.2), (1, -0.2), (1, 0.5)], 1.1, enamel(CORAL), 0.04) + join(
        chevron(0.62, WHITE).scale(1, 1, 0.4).turn(x=90).turn(z=19.3).move(x, 0.17 + 0.35 * x) for x in (-0.3, 0.35))
    return ramp.turn(y=-30).turn(x=-22).move(y=-0.85) + wheel().scale(0.78).turn(y=20).move(0, 0.52, -0.2) + wing(WHITE).scale(0.95).turn(z=24).move(0.5, 0.6, 0.4).paired()


def perfect_start():
    lamps = join(disc(0.26, 0.14, colour, 20).move(0, 0.62 - 0.62 * i, -0.28) + hoop(0.28, 0.06, IRON, 20).move(0, 0.62 - 0.62 * i, -0.26) for i, colour in enumerate(("#7A2A3A", "#7A5A1C", "#5CFF6A")))
    return (block((0.95, 2.05, 0.5), INDIGO, 0.16) + block((1.04, 2.14, 0.3), YELLOW, 0.16).move(z=0.1) + lamps).turn(y=-18).turn(x=-6, z=6) + sparkle(0.4).move(0.2, -0.4, -1)


def podiums():
    return podium() + star(0.42, YELLOW_LIGHT).move(0, 0.95, -0.4)


def podiums_without_items():
    return podium().move(y=0.25) + (parcel().scale(0.5) + crossed_out(0.62).move(z=-0.9)).move(0.72, -0.52, -1.6)


def wins():
    """A rosette for the first."""
    tail = plaque([(-0.2, 0), (0.2, 0), (0.24, -1.1), (0, -0.92), (-0.24, -1.1)], 0.08, CORAL, 0.02).turn(z=16).move(0.26, -0.35, 0.1).paired()
    frill = all_round(disc(0.24, 0.2, CORAL, 14).move(y=0.72), 14, "z")
    one = plaque([(-0.3, 0.2), (0.04, 0.46), (0.2, 0.46), (0.2, -0.46), (-0.06, -0.46), (-0.06, 0.14), (-0.2, 0.06)], 0.16, WHITE, 0.03)
    return (tail + frill + disc(0.76, 0.3, YELLOW, 32) + disc(0.58, 0.38, YELLOW_DEEP, 32) + one.move(0, 0, -0.24)).turn(y=-12, x=-6)


def rocket_hits():
    return target(0.92).move(0.3, 0.3, 0.8) + _flying(_weapon("Rocket")).scale(0.92).move(-0.3, -0.32, -0.8)


def rockets_used():
    trail = join(bead(radius, colour, 14).move(x, y, 0.2) for x, y, radius, colour in ((-0.8, -0.82, 0.3, ORANGE), (-1.12, -0.98, 0.28, MIST), (-0.98, -1.28, 0.24, WHITE), (-1.4, -1.32, 0.2, MIST)))
    return _flying(_weapon("Rocket")) + trail


def bomb_hits():
    return target(0.92).move(0.34, 0.26, 0.9) + _weapon("Bomb").turn(x=-15, z=-22).scale(0.86).move(-0.3, -0.3, -0.8)


def tnt_hits():
    return target(0.92).move(0.34, 0.28, 0.9) + _weapon("Tnt").move(y=-0.7).turn(y=18).turn(x=-14, z=-8).scale(0.82).move(-0.26, -0.3, -0.8)


def coil_hits():
    return target(0.92).move(0, 0.3, 0.9) + _weapon("Coil").turn(x=-14).scale(0.95).move(0, -0.2, -0.8)


def soap_used():
    return _weapon("Soap").turn(y=-25).turn(x=-32) + join(bead(radius, SKY_LIGHT, 16).move(x, y, -0.6) for x, y, radius in ((0.5, 0.95, 0.2), (-0.45, 0.85, 0.15), (0.95, 0.7, 0.12)))


def beaten_ghost():
    """One's own best time."""
    outline = [(radius, y) for radius, y in ((0.74, -0.85), (0.72, -0.2), (0.7, 0.2), (0.56, 0.56), (0.3, 0.78), (0, 0.86))]
    body = spun(outline, GHOST, 28).warp(lambda p: Vector((p.x, p.y + (0.13 * math.cos(6 * math.atan2(p.x, p.z)) if p.y < -0.5 else 0), p.z)))
    face = bead(0.13, INDIGO).scale(1, 1.5, 0.6).move(0.22, 0.24, -0.66).paired() + bead(0.12, INDIGO).scale(1.1, 0.9, 0.5).move(0, -0.1, -0.72)
    return (body + face).turn(y=-12).turn(z=8) + stopwatch().scale(0.56).move(0.74, -0.58, -1.2)


def event_finds():
    sun = enamelled(pickups.sun()).scale(0.92).move(-0.42, 0.34, 0.2)
    return sun + enamelled(pickups.snowflake()).scale(0.88).move(0.45, -0.36, -0.5)


DESIGNS = {
    "FINISH_X_RACES": finished_races,
    "BEAT_X": beaten_rivals,
    "COLLECT_X_LIGHTNINGS": bolts,
    "COLLECT_X_EVENT_COLLECTABLES": event_finds,
    "DRIFT_X_METERS": drift,
    "DRIVE_X_METERS": distance,
    "EARN_X_TROPHIES": trophies,
    "HIT_X_PLAYERS": hits,
    "X_BOOST_PADS": boost_pads,
    "X_BUMPS": bumps,
    "X_DRIFT_BOOSTS": drift_boosts,
    "X_EMOTE_USES": emotes,
    "X_FASTEST_LAPS": fastest_laps,
    "X_GRENADE": bomb_hits,
    "X_ITEMS_USED": items_used,
    "X_JUMP_BOOSTS": jumps,
    "X_LAPS": laps,
    "X_MINE_USE": soap_used,
    "X_PERFECT_START_BOOSTS": perfect_start,
    "X_PODIUM": podiums,
    "X_PODIUMS_WITHOUT_ITEMS": podiums_without_items,
    "X_PURPLE_BOOSTS": violet_boosts,
    "X_ROCKET": rocket_hits,
    "X_ROCKET_USE": rockets_used,
    "X_TESLA": coil_hits,
    "X_TIME_TRIAL_IMPROVEMENT": beaten_ghost,
    "X_TNT": tnt_hits,
    "X_WINS": wins,
}
