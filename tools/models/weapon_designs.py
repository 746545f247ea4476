"""The shapes of the weapons. Each design gives a list of shapes around the origin; what flies points along +z, and
what lies on the road stands on y = 0.

Surfaces that special events recolour take a swatch of the weapons' palette; all others are tinted.
"""

from modelling import *

# A palette is one row of swatches. Where two are alike by default, an event can paint a pattern.
SWATCHES = ["plain", "rocket", "fins", "bomb", "bombStripe", "bombBand", "tnt", "soap"]
PALETTES = {
    "Default": ["#FFFFFF", "#F23A30", "#FFC928", "#2B3070", "#2B3070", "#FF5A4E", "#E8322A", "#3DE6C8"],
    "Summer": ["#FFFFFF", "#FF8A1E", "#4BE35A", "#1E8A3A", "#9BE35A", "#FF6A7A", "#FF8A1E", "#FFE23A"],
    "Winter": ["#FFFFFF", "#3AA8FF", "#C8F0FF", "#F4FAFF", "#D6E8FA", "#3AA8FF", "#2F7FE8", "#BFE9FF"],
}
NAVY, STEEL, GOLD, WHITE, RED = "#1B1F4B", "#B8C0DC", "#FFC928", "#FFFFFF", "#F23A30"
BOLT = [(0.20, 0.54), (-0.32, -0.08), (-0.04, -0.08), (-0.20, -0.54), (0.32, 0.10), (0.04, 0.10)]
FLAME = [(0, -0.5), (0.3, -0.38), (0.38, -0.1), (0.25, 0.25), (0.14, 0.08), (-0.02, 0.55), (-0.3, 0.12), (-0.38, -0.14), (-0.28, -0.4)]


def swatch(name):
    return Paint(material("Weapon"), uv=((SWATCHES.index(name) + 0.5) / len(SWATCHES), 0.5))


def tinted(colour):
    return Paint(material("Weapon"), colour, swatch("plain").uv)


def all_round(shape, count, axis="y", start=0):
    return join(shape.turn(**{axis: start + 360 * step / count}) for step in range(count))


def on_both_sides(shape, depth):
    """A flat emblem on the front and the back of something."""
    return all_round(shape.move(z=-depth), 2)


def _missile(hull, nose, fins):
    """Upright, from -0.9 to 1.1."""
    profile = [(0.22, -0.75), (0.36, -0.4), (0.4, 0), (0.38, 0.35), (0.3, 0.66), (0.16, 0.94), (0, 1.1)]
    fin = prism([(0.25, -0.7), (0.72, -0.98), (0.72, -0.52), (0.36, -0.05)], 0.09, fins, bevel=0.025)
    nozzle = lathe([(0.26, -0.92), (0.18, -0.72)], tinted(NAVY), sides=10)
    body = lathe(profile, hull).paint(nose, where=lambda centre: centre.y > 0.35 or centre.y < -0.4)
    return body + nozzle + all_round(fin, 4, start=45)


def rocket():
    port = cylinder(0.15, 0.84, tinted("#3AA8FF"), sides=8).turn(z=90).move(y=0.05)
    return [(_missile(tinted(WHITE), swatch("rocket"), swatch("fins")) + port).turn(x=90)]


def big_rocket():
    """It wears a crown, since it is meant for the leader."""
    gold = tinted(GOLD)
    crown = cylinder(0.43, 0.16, gold).move(y=0.2) + all_round(lathe([(0.12, 0.26), (0, 0.66)], gold, sides=4).turn(x=6).move(z=0.33), 8)
    hull = _missile(tinted("#7A35E8"), tinted("#4A1FA8"), gold) + crown
    return [hull.scale(1.9, 1.5, 1.9).turn(x=90)]


def _fuse(x, y, z=0):
    cord = tube([(0, 0, 0), (0.02, 0.16, 0), (0.14, 0.28, 0)], 0.05, tinted("#F2D9A6"), sides=5)
    return (cord + all_round(lathe([(0.06, 0), (0, 0.19)], tinted("#FFD83A"), sides=4), 6, "z").move(0.17, 0.31)).move(x, y, z)


def bomb():
    def is_stripe(centre):
        return math.floor(math.atan2(centre.x, centre.z) / math.tau * 16 + 0.5) % 2

    shell = ball(0.72, swatch("bomb"), sides=16, rings=8).paint(swatch("bombStripe"), where=is_stripe)
    band = torus(0.7, 0.08, swatch("bombBand"), sides=16, round_sides=4).scale(1, 1.8, 1)
    return [shell, band, cylinder(0.23, 0.24, tinted(STEEL), sides=8, bevel=0.04).move(y=0.76), _fuse(0, 0.86)]


def _tnt_letters():
    ink = tinted(NAVY)
    stem = box((0.085, 0.36, 0.04), ink)
    letter_t = stem + box((0.3, 0.09, 0.04), ink).move(y=0.14)
    letter_n = stem.move(x=0.11).paired() + stem.scale(1, 1.08, 1).turn(z=32)
    return letter_t.move(x=0.37).paired() + letter_n


def tnt():
    stick = cylinder(0.26, 1.4, swatch("tnt"), sides=8, bevel=0.06).move(y=0.7)
    sticks = [stick.move(x=x, z=z) for x in (-0.48, 0, 0.48) for z in (-0.25, 0.25)]
    label = box((1.52, 0.52, 1.06), tinted("#FFF3D6"), bevel=0.08) + on_both_sides(_tnt_letters(), 0.53)
    return [*sticks, label.move(y=0.7), _fuse(0, 1.36)]


def soap():
    foam = [(-0.62, 0.66, 0.2, 0.26), (-0.3, 0.76, -0.12, 0.32), (0.08, 0.72, 0.22, 0.2), (0.9, 0.2, -0.52, 0.24), (-0.95, 0.2, 0.5, 0.22), (0.62, 0.14, -0.72, 0.16)]
    bar = box((1.8, 0.62, 1.15), swatch("soap"), bevel=0.24, segments=2).move(y=0.33)
    return [bar, *(ball(radius, tinted(WHITE), sides=8, rings=4).move(x, y, z) for x, y, z, radius in foam)]


def _bottle(colour):
    profile = [(0.28, -0.8), (0.38, -0.7), (0.38, -0.38), (0.38, 0.2), (0.36, 0.34), (0.26, 0.52), (0.12, 0.62)]
    body = lathe(profile, tinted(colour), sides=14).paint(tinted(WHITE), where=lambda centre: -0.3 < centre.y < 0.1)
    valve = cylinder(0.11, 0.22, tinted(STEEL), sides=8).move(y=0.7) + cylinder(0.22, 0.11, tinted(RED), sides=8, bevel=0.03).move(y=0.85)
    return body + valve


def nitro():
    return [_bottle("#1F8BFF"), on_both_sides(prism(FLAME, 0.2, tinted("#FF8419")).scale(0.5).move(y=-0.1), 0.35)]


def gauge():
    """A dial with a green window, as on the race display."""
    face = lathe([(0.5, -0.09), (0.58, -0.13), (0.66, -0.05), (0.66, 0.05), (0.58, 0.13), (0.5, 0.09)], tinted(GOLD), sides=16)
    arc = [(0.46 * math.sin(math.radians(angle)), 0.46 * math.cos(math.radians(angle))) for angle in range(10, 101, 15)]
    needle = prism([(-0.08, -0.08), (0.08, -0.08), (0, 0.46)], 0.3, tinted(RED)).turn(z=-50)
    dial = face.turn(x=90).paint(tinted(WHITE), where=lambda centre: centre.xy.length < 0.1)
    return [dial, prism([(0, 0), *arc], 0.22, tinted("#2FD04A")), needle, cylinder(0.1, 0.34, tinted(NAVY), sides=8).turn(x=90)]


def turbo():
    return [_bottle("#FF7A14"), join(gauge()).scale(0.72).move(0.1, -0.12, -0.42)]


def chili():
    path = [(0.2, 0.62, 0), (0.2, 0.5, 0), (0.2, 0.2, 0), (0.12, -0.15, 0), (-0.08, -0.48, 0), (-0.4, -0.7, 0), (-0.78, -0.72, 0)]
    green = tinted("#35B83A")
    leaves = all_round(ball(0.17, green, sides=6, rings=3).scale(0.9, 0.6, 1.3).turn(x=30).move(z=0.17), 5).move(0.2, 0.6)
    stalk = tube([(0.2, 0.6, 0), (0.22, 0.84, 0), (0.42, 0.98, 0)], [0.1, 0.07, 0.08], green)
    return [tube(path, [0.18, 0.31, 0.35, 0.31, 0.24, 0.14, 0], tinted("#F0201A"), sides=10), leaves, stalk]


def battery():
    cell = lathe([(0.42, -0.75), (0.5, -0.67), (0.5, -0.5), (0.5, 0.42), (0.5, 0.6), (0.42, 0.68)], tinted("#2FD04A"), sides=14)
    cell = cell.paint(tinted(NAVY), where=lambda centre: not -0.5 < centre.y < 0.42)
    pole = cylinder(0.2, 0.2, tinted(STEEL), sides=10, bevel=0.04).move(y=0.76)
    return [cell, pole, on_both_sides(prism(BOLT, 0.24, tinted("#FFE23A")).scale(0.8).move(y=-0.04), 0.46)]


def coil():
    rings = [torus(0.42 - 0.07 * step, 0.1, tinted("#FF9A2E"), round_sides=5).move(y=-0.42 + 0.24 * step) for step in range(3)]
    spark = prism(BOLT, 0.14, tinted("#FFE23A")).scale(0.68).turn(z=-50).move(0.74, 0.68)
    foot = lathe([(0.6, -0.82), (0.6, -0.68), (0.2, -0.52), (0.14, 0.3)], tinted("#4A52A8"))
    return [foot, *rings, ball(0.38, tinted("#E4EAFF")).move(y=0.5), spark.paired()]


def emp():
    orbit = torus(0.8, 0.065, tinted("#6FE3FF"), sides=20, round_sides=5).turn(x=22)
    core = ball(0.56, tinted("#2446E0"), sides=14, rings=8)
    return [core, orbit.turn(z=35).paired(), on_both_sides(prism(BOLT, 0.3, tinted(WHITE)).scale(0.66), 0.5)]


def detonator():
    dome = lathe([(0.52, 0), (0.52, 0.2), (0.44, 0.36), (0.25, 0.45), (0, 0.48)], tinted(RED), sides=16)
    case = box((1.5, 0.5, 1.5), tinted(GOLD), bevel=0.12, segments=2).move(y=-0.25)
    return [case, cylinder(0.62, 0.14, tinted(NAVY), sides=16), dome]


DESIGNS = {
    "Rocket": rocket,
    "BigRocket": big_rocket,
    "Bomb": bomb,
    "Tnt": tnt,
    "Soap": soap,
    "Nitro": nitro,
    "Turbo": turbo,
    "Chili": chili,
    "Battery": battery,
    "Coil": coil,
    "Emp": emp,
}
