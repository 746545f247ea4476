"""The models of the pieces, skinned to the rig as it stands with its arms spread."""

from parts import *

from clips import JOINTS, WHEEL_RADIUS
from layout import HEAD_CENTRE

HAIR_RADIUS = 0.325


def at(joint):
    return JOINTS[joint][1]


def mirrored(shape):
    """The right limb together with the left one, which follows the bones of its own side."""
    other = shape.scale(-1, 1, 1)
    other.weights = [{bone.replace("Right", "Left"): weight for bone, weight in each.items()} for each in shape.weights]
    return shape + other


def limb(upper, lower, end, rings, paint, caps=False):
    """A soft tube over two bones. `rings` are (place, radius), where the joint is at 1 and the end at 2."""
    start, middle = at(upper), at(lower)
    along = (at(end) - start).normalized()

    def weights(point):
        share = max(0, min(1, 0.5 + (point - middle).dot(along) / 0.1))
        return {upper: 1 - share, lower: share}

    path = [start.lerp(middle, place) if place < 1 else middle.lerp(at(end), place - 1) for place, _ in rings]
    return tube(path, [radius for _, radius in rings], paint, 8, caps).bind(weights)


def arm(rings, paint):
    return limb("ArmRight", "ForearmRight", "HandRight", rings, paint)


def leg(rings, paint):
    return limb("ThighRight", "ShinRight", "FootRight", rings, paint)


def basics():
    """What every driver has: a neck, and the steering wheel, which stays in the hands whatever the kart."""
    spoke = box((2 * WHEEL_RADIUS, 0.025, 0.06), GLOSS)
    wheel = (torus(WHEEL_RADIUS, 0.028, swatch("matte", "#3B3F5C"), 10, 4) + spoke).turn(x=90).move(*at("Wheel"))
    return wheel.bind("Wheel") + lathe([(0.08, 0.78), (0.08, 0.88)], SKIN, 8, caps=False).bind("Torso")


# Heads and hair are modelled around the middle of the head.


def head(nose, ear):
    """All are the same ball, so that every face, mask and helmet fits."""
    skull = ball(HEAD_RADIUS, SKIN, 18, 12).scale(HEAD_WIDENING, 1, 1)
    skull = skull.paint(picture(lambda point: (-point.x / 0.31, point.y / 0.31), shaded=False), lambda centre: centre.z > 0)
    return skull + nose.move(*on_face(0, -0.068)) + ear.move(0.305, -0.035, -0.01).paired()


def round_ear():
    return blob((0.04, 0.062, 0.05), SKIN, 6, 4).paint(FLUSH, lambda centre: centre.z > 0.02 and abs(centre.y) < 0.03).turn(y=20)


def pointed_ear():
    return lathe([(0, -0.05), (0.055, 0), (0.045, 0.055), (0, 0.16)], SKIN, 6).scale(1, 1, 0.5).turn(z=-55, y=25).move(y=-0.02)


def hair_cap(hairline, radius=HAIR_RADIUS, count=24):
    """`hairline` gives the degrees above the nose at which it ends, for those from the nose round to the nape."""
    angles = [360 * i / count for i in range(count)]
    edges = [hairline(min(angle, 360 - angle)) for angle in angles]
    rings = [[on_head(angle, edge + (90 - edge) * share, size) for angle, edge in zip(angles, edges)]
             for share, size in ((0, 0.28), (0.02, radius), (0.2, radius + 0.004), (0.4, radius), (0.6, radius), (0.8, radius))]
    cap = facing_away(loft([*rings, [on_head(0, 90, radius)]], MATTE, caps=False))
    return cap.paint(swatch("matte", "#EEEEEE"), lambda centre: math.degrees(math.atan2(centre.x, centre.z)) // (360 / count) % 3 == 0)


def between(x, points):
    for (x0, y0), (x1, y1) in zip(points, points[1:]):
        if x <= x1:
            return y0 + (y1 - y0) * (x - x0) / (x1 - x0)
    return points[-1][1]


def above_ears(angle):
    return between(angle, [(0, 38), (45, 32), (62, 10), (75, -8), (90, 8), (105, 2), (120, -24), (180, -38)])


def lock(start, end, width, tint="#FFFFFF"):
    """A flat strand that lies on the head and ends in a tip."""
    path = [on_head(*(a + (b - a) * share for a, b in zip(start, end))) for share in (0, 0.4, 0.75, 1)]
    strand = tube(path, [0.6 * width, width, 0.75 * width, 0], swatch("matte", tint), 6, caps=False)

    def flattened(point):
        ground = point / (point * Vector((1 / HEAD_WIDENING, 1, 1))).length
        return ground * (0.316 + 0.42 * (point.length / ground.length - HEAD_RADIUS))

    return strand.warp(flattened)


def short_hair():
    fringe = [lock((start, 62), (end, tip), 0.062) for start, end, tip in ((-50, -48, 16), (-18, -20, 24), (14, 8, 22), (44, 34, 24), (74, 56, 12))]
    nape = [lock((angle, 10), (angle + 6, -48), 0.07, "#EDEDED") for angle in (135, 162, 190, 217)]
    return join([hair_cap(above_ears), *fringe, *nape])


def parted_hair():
    return hair_cap(above_ears) + (lock((4, 60), (58, 6), 0.075) + lock((0, 52), (30, 24), 0.05, "#F0F0F0")).paired()


def bob():
    def flared(point):
        low = max(0, -point.y / 0.2)
        return point * Vector((1 + 0.26 * low, 1, 1 + 0.22 * low)) if point.length > 0.31 else point

    fringe = [lock((angle, 64), (angle, 22), 0.066) for angle in (-36, -12, 12, 36)]
    return join([hair_cap(lambda angle: between(angle, [(0, 34), (45, 28), (60, -36), (180, -42)]), 0.33).warp(flared), *fringe])


def tail(path, size):
    radii = [size * share for share in (0.45, 0.9, 1, 0.7, 0)]
    tie = ball(size * 0.62, swatch("gloss", "#55506E"), 7, 4).move(*Vector(path[0]).lerp(Vector(path[1]), 0.3))
    return tube(path, radii, MATTE, 7, caps=False) + tie


def ponytail():
    return parted_hair() + tail([(0, 0.02, -0.31), (0, 0.06, -0.43), (0, -0.02, -0.52), (0.02, -0.15, -0.53), (0.05, -0.27, -0.46)], 0.095)


def pigtails():
    return parted_hair() + tail([(0.29, 0, -0.14), (0.41, 0.02, -0.19), (0.49, -0.06, -0.2), (0.5, -0.17, -0.2), (0.44, -0.27, -0.17)], 0.085).paired()


def spiky_hair():
    """Only the spikes below a hat's brim are long."""
    def spike(around, up, length):
        cone = lathe([(0.105, -0.02), (0.045, 0.5 * length), (0, length)], MATTE, 5, caps=False)
        return standing_on_head(cone.warp(lambda p: p - Vector((0, 0, 3 * max(0, p.y) ** 2))), around, up, 0.3)

    rows = ((90, 1, 0.12), (58, 6, 0.12), (30, 8, 0.1))
    crown = [spike(360 * (i + 0.5) / count, up, length) for up, count, length in rows for i in range(count) if up > 30 or 0 < i < count - 1]
    nape = [spike(angle, up, 0.17) for angle, up in ((112, -6), (146, -14), (180, -15), (214, -14), (248, -6), (162, -34), (198, -34))]
    fringe = [lock((start, 58), (end, tip), 0.055) for start, end, tip in ((-30, -42, 20), (0, 0, 17), (30, 42, 20))]
    return join([hair_cap(above_ears), *crown, *nape, *fringe])


def curls():
    rows = ((90, 1, 0), (62, 6, 0), (38, 10, 0), (12, 11, 62), (-16, 10, 100))
    places = [(360 * (i + 0.5) / count, up) for up, count, _ in rows for i in range(count)]
    bare = {up: face for up, _, face in rows}
    puffs = [ball(0.105, MATTE, 7, 4).turn(x=90 - up, y=around).move(*on_head(around, up, 0.305)) for around, up in places if bare[up] < around < 360 - bare[up]]
    return join([hair_cap(above_ears, count=16), *puffs]).without(lambda centre: centre.length < 0.265)


# Bodies


def by_waist(point):
    return {"Hips": 1} if point.y < 0.48 else {"Hips": 0.5, "Torso": 0.5} if point.y < 0.55 else {"Torso": 1}


def torso():
    """The picture's left half is the chest, its right half the back."""
    profile = [(0.16, 0.455), (0.204, 0.45), (0.206, 0.52), (0.198, 0.62), (0.172, 0.74), (0.11, 0.81), (0.06, 0.825)]
    shape = lathe(profile, MAIN, 12, caps=False).scale(1.05, 1, 0.85)
    for side in (1, -1):
        half = picture(lambda point: (side * (-0.52 - point.x / 0.43), (point.y - 0.63) / 0.2))
        shape = shape.paint(half, lambda centre: centre.z * side > 0)
    return shape.bind(by_waist)


def shoulder(paint, radius=0.085):
    return ball(radius, paint, 8, 4).move(*at("ArmRight")).bind("ArmRight")


def sleeves(paint=MAIN, cuff=ACCENT):
    sleeve = arm([(0, 0.075), (0.6, 0.068), (1, 0.063), (1.35, 0.061), (2, 0.055)], paint)
    return mirrored(shoulder(paint) + sleeve + arm([(1.34, 0.06), (1.36, 0.07), (1.6, 0.07), (1.62, 0.055)], cuff))


def collar(radius, thickness, paint, height=0.79):
    return torus(radius, thickness, paint, 12, 5).move(y=height).bind("Torso")


def suit():
    return torso() + sleeves() + collar(0.135, 0.05, ACCENT)


def tee():
    bare = arm([(0.5, 0.056), (1, 0.054), (1.4, 0.052), (2, 0.048)], SKIN)
    return torso() + mirrored(shoulder(MAIN) + arm([(0, 0.078), (0.55, 0.075)], MAIN) + arm([(0.55, 0.075), (0.8, 0.074), (0.82, 0.05)], ACCENT) + bare) + collar(0.1, 0.025, ACCENT, 0.81)


def hoodie():
    hood = blob((0.17, 0.1, 0.09), MAIN).move(0, 0.76, -0.15).bind("Torso")
    return torso() + sleeves(cuff=MAIN) + collar(0.135, 0.055, MAIN) + hood


def jacket():
    bow = lathe([(0.012, 0), (0.04, 0.07), (0, 0.075)], ACCENT, 6).scale(1, 1, 0.5).turn(z=-90).paired() + ball(0.022, ACCENT, 6, 4)
    return torso() + sleeves(cuff=MATTE) + collar(0.105, 0.03, MATTE, 0.805) + bow.move(0, 0.755, 0.152).bind("Torso")


def armour():
    plate = lathe([(0.1, -0.02), (0.125, -0.02), (0.118, 0.01), (0.085, 0.06), (0, 0.085)], MAIN, 8).paint(ACCENT, lambda centre: centre.y < 0)
    return torso() + sleeves(TRIM, MAIN) + collar(0.125, 0.04, TRIM) + mirrored(plate.turn(z=-30).move(0.24, 0.715, 0).bind("ArmRight"))


# Legs


def hips(paint=MAIN):
    return lathe([(0, 0.33), (0.14, 0.35), (0.19, 0.43), (0.19, 0.5)], paint, 12, caps=False).scale(1.05, 1, 0.85).bind("Hips")


def trouser_leg(paint=MAIN):
    return leg([(0, 0.092), (0.6, 0.085), (1, 0.078), (1.4, 0.072), (1.95, 0.068), (2, 0)], paint)


def thin_leg(paint):
    return leg([(0.2, 0.07), (0.7, 0.064), (1, 0.06), (1.4, 0.058), (1.95, 0.054), (2, 0)], paint)


def trousers():
    return hips() + mirrored(trouser_leg().paint(ACCENT, lambda centre: centre.x > 0.17 and centre.z > 0))


def shorts():
    return hips() + mirrored(leg([(0, 0.095), (0.62, 0.094)], MAIN) + leg([(0.62, 0.094), (0.8, 0.093), (0.82, 0.055)], ACCENT) + thin_leg(SKIN))


def tutu():
    def frill(radius, height, paint):
        hem = [(x * (radius + 0.015 * (i % 2)), height + 0.025 * (i % 2), 0.88 * z * (radius + 0.015 * (i % 2))) for i, (x, z) in enumerate(circle(20))]
        waist = [[(0.19 * x, y, 0.16 * z) for x, z in circle(20)] for y in (height + 0.01, 0.47)]
        return loft([waist[0], hem, waist[1]], paint, caps=False)

    return hips() + (frill(0.27, 0.39, MAIN) + frill(0.285, 0.345, ACCENT)).bind("Hips") + mirrored(thin_leg(TRIM))


def guards():
    knee = blob((0.068, 0.062, 0.045), ACCENT, 8, 4).move(*at("ShinRight")).move(z=0.062).bind("ShinRight")
    return hips() + mirrored(trouser_leg() + knee + leg([(0.2, 0.09), (0.22, 0.102), (0.6, 0.098), (0.62, 0.08)], ACCENT))


# Feet are modelled around the ankle's foot on the ground.


def shoe(upper, sole, size=1.0):
    shape = ball(0.1, upper, 10, 6).scale(0.95 * size, 0.9, 1.4 * size).warp(lambda p: (p.x, max(p.y, -0.055), p.z))
    return shape.paint(sole, lambda centre: centre.y < -0.02).move(0, 0.055, 0.04)


def shaft(paint, rim):
    """A boot's upper part follows the shin."""
    shape = lathe([(0.074, 0.07), (0.083, 0.15)], paint, 8, caps=False) + lathe([(0.083, 0.15), (0.093, 0.16), (0.09, 0.18), (0.06, 0.185)], rim, 8, caps=False)
    return mirrored(shape.move(x=at("FootRight").x - 0.004).bind("ShinRight"))


def feet(shape):
    return mirrored(shape.move(x=at("FootRight").x).bind("FootRight"))


def sneakers():
    laces = join(box((0.08, 0.014, 0.016), MATTE).move(0, y, z) for y, z in ((0.14, 0.085), (0.126, 0.118)))
    return feet(shoe(MAIN, ACCENT, 1.05).paint(ACCENT, lambda centre: centre.z > 0.14) + laces)


def slippers():
    ear = blob((0.024, 0.065, 0.016), ACCENT, 6, 4).move(y=0.05).turn(z=-16, x=12).move(0.035, 0.125, 0.11)
    face = ball(0.013, BEAD, 5, 3).move(0.04, 0.102, 0.166).paired() + ball(0.018, ACCENT, 5, 3).move(0, 0.078, 0.19)
    return feet(shoe(MAIN, ACCENT, 1.1) + ear.paired() + face)


def feathers(lengths, spread, width, paints):
    """A fan from the origin in the plane of x and y, the first feather steepest."""
    return join(blob((width, length / 2, 0.3 * width), paints[i % len(paints)], 6, 4).move(y=length / 2, z=0.1 * width * i).turn(z=-spread[0] - spread[1] * i)
                for i, length in enumerate(lengths))


def winged_boots():
    wing = feathers((0.19, 0.16, 0.12), (30, 26), 0.032, [MATTE]).turn(y=50).move(0.07, 0.12, -0.01)
    return feet(shoe(MAIN, ACCENT) + wing) + shaft(MAIN, ACCENT)


# Hands are modelled around their middle, with x along the arm.


def hands(shape):
    return mirrored(shape.turn(z=-24).move(*at("HandRight")).bind("ForearmRight"))


def fist(radius, paint):
    thumb = blob((0.6, 0.36, 0.36), paint, 6, 4).turn(y=-55).move(0, 0, 0.85)
    return (ball(1, paint, 8, 5).turn(z=90) + thumb).scale(radius)


def hand(radius, paint):
    fingers = join(blob((0.55, 0.5, 0.33), paint, 6, 4).move(0.8 - 0.25 * abs(z), 0, z) for z in (-0.52, 0, 0.52))
    return fist(radius, paint).scale(1, 0.85, 1) + fingers.scale(radius)


def wrist(paint, radius, back):
    return torus(radius, 0.022, paint, 8, 4).turn(z=90).move(x=-back)


def paws():
    claws = join(lathe([(0.022, 0), (0, 0.05)], ACCENT, 5, caps=False).move(y=0.09).turn(z=-90).turn(y=angle) for angle in (-30, 0, 30))
    return hands(ball(0.1, MAIN, 8, 6).turn(z=90).paint(ACCENT, lambda centre: centre.y < -0.06) + claws + wrist(MAIN, 0.065, 0.08))


# What is worn on the back stays above the hips and close to the shoulders, where the seats leave room.


def straps(paint):
    return tube(rounded_path([(0.11, 0.74, -0.15), (0.13, 0.83, -0.02), (0.125, 0.74, 0.125), (0.15, 0.58, 0.135), (0.2, 0.54, 0.03)], 0.05), 0.017, paint, 4).paired()


def backpack():
    bag = box((0.3, 0.28, 0.14), MAIN, 0.05, 2).move(0, 0.66, -0.21) + box((0.2, 0.12, 0.06), ACCENT, 0.022).move(0, 0.62, -0.285)
    return (bag + straps(ACCENT)).bind("Torso")


def cape():
    def row(y, width, depth, ripple):
        return [(width * math.sin(angle), y, -depth * math.cos(angle) - ripple * (i % 2)) for i, angle in enumerate(math.radians(a) for a in range(-72, 73, 18))]

    rows = [row(0.82, 0.13, 0.13, 0), row(0.76, 0.22, 0.2, 0.005), row(0.58, 0.27, 0.24, 0.015), row(0.36, 0.32, 0.29, 0.03), row(0.32, 0.33, 0.3, 0.03)]
    outside = facing_away(sheet(rows, MAIN), (0, 0.5, 0)).paint(ACCENT, lambda centre: centre.y < 0.36)
    clasp = ball(0.035, LACQUER, 6, 4).move(0.13, 0.775, 0.09).paired()
    return (outside + outside.paint(ACCENT).inside_out().scale(0.95, 1, 0.94) + clasp).bind("Torso")


def jetpack():
    tank = lathe([(0.06, 0.45), (0.04, 0.5), (0.078, 0.53), (0.078, 0.6), (0.078, 0.74), (0.055, 0.81), (0, 0.86)], MAIN, 10)
    tank = tank.paint(ACCENT, lambda centre: centre.y > 0.74).paint(swatch("gloss", "#3B3F5C"), lambda centre: centre.y < 0.52)
    fin = prism([(0.06, 0.68), (0.17, 0.56), (0.17, 0.48), (0.06, 0.54)], 0.02, ACCENT)
    return ((tank + fin).move(0.095, 0, -0.23).paired() + straps(ACCENT)).bind("Torso")


def wings():
    return feathers((0.56, 0.52, 0.44, 0.34), (42, 17), 0.07, [MAIN, MAIN, ACCENT, ACCENT]).turn(y=18).move(0.04, 0.68, -0.16).paired().bind("Torso")


def on_neck(shape):
    return shape.move(*HEAD_CENTRE).bind("Head")


PIECES = {
    "Basics": basics(),
    "Snout": on_neck(head(blob((0.03, 0.021, 0.022), BEAD, 8, 4), round_ear())),
    "Round": on_neck(head(blob((0.028, 0.022, 0.024), FLUSH, 8, 4), round_ear())),
    "Elf": on_neck(head(blob((0.02, 0.018, 0.034), FLUSH, 8, 4), pointed_ear())),
    "Short": on_neck(short_hair()),
    "Bob": on_neck(bob()),
    "Ponytail": on_neck(ponytail()),
    "Pigtails": on_neck(pigtails()),
    "Spiky": on_neck(spiky_hair()),
    "Curls": on_neck(curls()),
    "Suit": suit(),
    "Tee": tee(),
    "Hoodie": hoodie(),
    "Jacket": jacket(),
    "Armour": armour(),
    "Trousers": trousers(),
    "Shorts": shorts(),
    "Tutu": tutu(),
    "Guards": guards(),
    "Boots": feet(shoe(MAIN, ACCENT)) + shaft(MAIN, MAIN),
    "Sneakers": sneakers(),
    "Slippers": slippers(),
    "Winged": winged_boots(),
    "Gloves": hands(hand(0.084, MAIN)),
    "Bare": hands(hand(0.074, SKIN)),
    "Paws": paws(),
    "Boxing": hands(fist(0.115, MAIN).move(x=0.01) + wrist(ACCENT, 0.068, 0.09)),
    "Backpack": backpack(),
    "Cape": cape(),
    "Jetpack": jetpack(),
    "Wings": wings(),
}
