"""The models of the accessories, around the middle of the head."""

from parts import *

from layout import EYES_AREA, MOUTH_AREA

HELMET_RADIUS = 0.335
# Hats clear all hair but the big kinds, for which the game enlarges them.
HAT_RADIUS = 0.352


def face_patch(area, columns, rows):
    """It lies just above the skin and shows the upper left of the eight cells of its texture."""
    left, bottom, right, top = area
    paint = Paint(SURFACE, uv=lambda p: (0.5 * (right - p.x) / (right - left), 0.75 + 0.25 * (p.y - bottom) / (top - bottom)), shaded=False)
    grid = [[on_face(left + (right - left) * x / columns, bottom + (top - bottom) * y / rows, 0.005) for x in range(columns + 1)] for y in range(rows + 1)]
    return facing_away(sheet(grid, paint))


def helmet():
    """Rings from the opening for the face to the back of the head."""
    def opening(size):
        corners = [(size * math.copysign(abs(x) ** 0.7, x), size * math.copysign(abs(y) ** 0.7, y)) for x, y in circle(20)]
        return [on_head(54 * x, 38 * y - 6, 1) for x, y in corners]

    def towards_back(direction, share):
        flat = Vector((direction.x / HEAD_WIDENING, direction.y))
        angle = math.acos(direction.z) * (1 - share) + math.pi * share
        x, y = flat.normalized() * math.sin(angle)
        return Vector((x * HEAD_WIDENING, y, math.cos(angle))) * HELMET_RADIUS

    rings = [[towards_back(direction, i / 7) for direction in opening(1.1)] for i in range(7)]
    shell = facing_away(loft([*rings, [(0, 0, -HELMET_RADIUS)]], picture(lambda point: (point.x / 0.35, point.y / 0.35)), caps=False))
    rim = facing_away(loft([[point * radius for point in opening(size)] for size, radius in ((1.15, 0.328), (1.1, 0.352), (1.04, 0.335), (1.04, 0.28))], GLOSS, caps=False))
    pad = lathe([(0.115, 0), (0.105, 0.05), (0, 0.068)], ACCENT, 10, caps=False).turn(z=-90).move(0.325, -0.035, -0.02)
    return shell + rim + pad.paired()


def crests():
    """What sticks out of each helmet. It tells drivers apart from behind."""
    pink = swatch("matte", "#FFB3C7")

    def ear(profile, lining, flat):
        outer = lathe(profile, MAIN, 8, caps=False).scale(1, 1, flat)
        inner = lathe(profile, lining, 6, caps=False).scale(0.6, 0.82, 0.6 * flat)
        return outer + inner.move(z=0.5 * flat * max(radius for radius, _ in profile))

    def spike(size):
        return lathe([(0.1, 0), (0.07, 0.1), (0, 0.2)], ACCENT, 6, caps=False).scale(0.6 * size, size, size).move(y=0.3)

    eye = lathe([(0, -0.12), (0.085, -0.085), (0.12, 0), (0.1, 0.07), (0.055, 0.11), (0, 0.12)], MAIN, 10).turn(x=90)
    eye = eye.paint(GLOSS, lambda centre: centre.z > 0.07).paint(BEAD, lambda centre: centre.z > 0.11)
    horn = tube([(0.26, 0.17, 0), (0.38, 0.22, 0), (0.45, 0.33, 0.02), (0.43, 0.48, 0.05)], [0.085, 0.075, 0.05, 0], GLOSS, 7)
    fin = prism([(0.14, 0.28), (0.04, 0.46), (-0.24, 0.6), (-0.19, 0.4), (-0.27, 0.16)], 0.08, ACCENT, 0.03).turn(y=-90)
    aerial = tube([(0, 0.3, 0), (0, 0.55, -0.02)], 0.02, swatch("gloss", "#DDE4F2"), 5) + ball(0.075, swatch("gloss", "#FF5A4E", False), 8, 5).move(y=0.58, z=-0.02)
    return {
        "CrestFox": ear([(0.13, 0), (0.125, 0.08), (0.075, 0.2), (0, 0.3)], GLOSS, 0.55).move(y=0.27).turn(z=-34).paired(),
        "CrestBunny": ear([(0.05, 0), (0.085, 0.14), (0.09, 0.28), (0.06, 0.39), (0, 0.43)], pink, 0.55).move(y=0.28).turn(z=-20, x=-12).paired(),
        "CrestBear": ear([(0.08, 0), (0.12, 0.08), (0.11, 0.15), (0.06, 0.2), (0, 0.215)], ACCENT, 0.55).move(y=0.27).turn(z=-42).paired(),
        "CrestFrog": eye.move(0.17, 0.31, 0.07).paired(),
        "CrestBull": horn.paired(),
        "CrestShark": fin,
        "CrestRobot": aerial,
        "CrestDragon": join(spike(size).turn(x=angle) for size, angle in ((0.9, 18), (1.2, -16), (1.05, -52), (0.8, -86))),
    }


def worn_back(shape):
    """A hat or a band, tipped back to leave the brows free."""
    return shape.scale(HEAD_WIDENING, 1, 1).turn(x=-13)


def dome(start, paint, height=1.0, sides=16):
    angles = [math.radians(start + (90 - start) * i / 4) for i in range(5)]
    return lathe([(round(HAT_RADIUS * math.cos(a), 5), HAT_RADIUS * (math.sin(angles[0]) + height * (math.sin(a) - math.sin(angles[0])))) for a in angles], paint, sides)


def cap():
    rows = [[(0.33 * math.sin(a) * (1 - 0.12 * out), 0.15 - 0.095 * out * math.cos(a) - 0.03 * math.sin(a) ** 2, (0.31 + 0.21 * out * math.cos(a)) * math.cos(a))
             for a in (math.radians(degrees) for degrees in range(-72, 73, 18))] for out in (0, 0.6, 1)]
    peak = facing_away(sheet(rows, MAIN), (0, -1, 0))
    crown = dome(19, MAIN, 1.08).paint(ACCENT, lambda centre: centre.z > abs(centre.x) and 0.12 < centre.y < 0.31)
    badge = prism(star(0.055, 0.025), 0.02, MAIN).turn(x=-36).move(0, 0.228, 0.272)
    return worn_back(crown + peak + peak.inside_out().move(y=-0.012) + badge + ball(0.03, ACCENT, 6, 4).move(y=0.375))


def beanie():
    cuff = lathe([(0.32, 0.09), (0.362, 0.1), (0.358, 0.16), (0.335, 0.2), (0.29, 0.2)], ACCENT, 16, caps=False)
    crown = dome(22, MAIN, 1.25).paint(ACCENT, lambda centre: 0.3 < centre.y < 0.36)
    return worn_back(crown + cuff + ball(0.085, ACCENT, 8, 5).move(y=0.47))


def brim(radius, paint):
    return lathe([(0.3, 0.125), (radius - 0.08, 0.125), (radius, 0.14), (radius - 0.01, 0.16), (radius - 0.08, 0.15), (0.3, 0.155)], paint, 16, caps=False)


def hat_band(paint):
    return lathe([(0.338, 0.15), (0.325, 0.215), (0.3, 0.22)], paint, 16, caps=False)


def cowboy_hat():
    crown = lathe([(0.328, 0.14), (0.295, 0.28), (0.245, 0.43), (0.17, 0.47), (0, 0.42)], MAIN, 16, caps=False)
    curled = brim(0.53, MAIN).warp(lambda p: p + Vector((0, 2.6 * max(0, abs(p.x) - 0.3) ** 2, 0)))
    badge = prism(star(0.05, 0.024), 0.02, swatch("gloss", "#FFC928")).turn(x=-14).move(0, 0.2, 0.33)
    return worn_back(crown + curled + hat_band(ACCENT) + badge)


def wizard_hat():
    cone = lathe([(0.328, 0.14), (0.27, 0.29), (0.17, 0.43), (0.1, 0.56), (0.05, 0.67), (0, 0.76)], MAIN, 16, caps=False)
    stars = join(prism(star(size, 0.45 * size), 0.016, ACCENT).turn(x=-34).move(0, y, radius).turn(y=angle)
                 for size, y, radius, angle in ((0.06, 0.35, 0.228, 10), (0.045, 0.33, 0.243, 100), (0.06, 0.35, 0.228, 180), (0.045, 0.33, 0.243, 270)))
    bent = (cone + stars).warp(lambda p: p + Vector((1.3 * max(0, p.y - 0.42) ** 2, 0, 0)))
    return worn_back(bent + brim(0.5, MAIN) + hat_band(ACCENT))


def crown():
    def ring(radius, low, high):
        return [(x * radius, high if i % 2 else low, z * radius) for i, (x, z) in enumerate(circle(16))]

    band = loft([ring(0.29, 0.16, 0.16), ring(0.325, 0.16, 0.16), ring(0.33, 0.23, 0.23), ring(0.345, 0.28, 0.4), ring(0.3, 0.23, 0.23)], MAIN, caps=False)
    pearls = join(ball(0.028, GLOSS, 5, 3).move(*point) for point in ring(0.345, 0, 0.41)[1::2])
    gems = join(ball(0.034, TRIM if i % 2 else ACCENT, 4, 2).move(*point) for i, point in enumerate(ring(0.325, 0.215, 0)[::2]))
    return worn_back(facing_away(band, (0, 0.25, 0)) + dome(30, ACCENT, 1.1, 12) + pearls + gems)


def headband():
    band = lathe([(0.3, 0.115), (0.335, 0.12), (0.328, 0.148), (0.32, 0.166), (0.305, 0.19), (0.27, 0.19)], MAIN, 18, caps=False)
    ends = blob((0.035, 0.09, 0.018), MAIN, 6, 4).move(y=-0.08).turn(z=32).move(0, 0.15, -0.35).paired()
    return worn_back(band.paint(ACCENT, lambda centre: 0.148 < centre.y < 0.166) + ends + ball(0.038, MAIN, 6, 4).move(0, 0.15, -0.34))


def bow():
    loop = lathe([(0.02, 0), (0.075, 0.08), (0.095, 0.15), (0.06, 0.19), (0, 0.195)], MAIN, 8, caps=False).scale(1, 1, 0.55).turn(z=-80)
    return (loop.paired() + ball(0.048, ACCENT, 8, 4)).move(y=0.37).turn(z=-24, x=16)


def headphones():
    arch = tube([on_head(90, up, 0.355) for up in range(0, 181, 18)], 0.026, ACCENT, 6).scale(1, 1, 1.5)
    cup = lathe([(0.085, 0), (0.115, 0.015), (0.115, 0.045), (0.105, 0.09), (0.06, 0.11), (0, 0.112)], MAIN, 10)
    cup = cup.paint(TRIM, lambda centre: centre.y < 0.04).paint(ACCENT, lambda centre: centre.y > 0.105)
    return arch + cup.turn(z=-90).move(0.3, -0.02, -0.01).paired()


def eye_outline(width, height, count=14, squareness=1.0):
    return [(0.108 + width * math.copysign(abs(x) ** squareness, x), 0.008 + height * math.copysign(abs(y) ** squareness, y)) for x, y in circle(count)]


def frame(outline, paint):
    """One rim with its half of the bridge and its arm."""
    rim = tube([on_face(x, y, 0.024) for x, y in outline + outline[:1]], 0.011, paint, 4, caps=False)
    bridge = tube([on_face(x, y, 0.026) for x, y in ((0, 0.036), (0.03, 0.028))], 0.01, paint, 4, caps=False)
    return rim + bridge + tube([on_head(angle, 4, radius) for angle, radius in ((35, 0.318), (58, 0.312), (86, 0.3))], 0.01, paint, 4)


def shades():
    outline = eye_outline(0.09, 0.074, squareness=0.7)
    rings = [[on_face(0.108 + (x - 0.108) * size, 0.008 + (y - 0.008) * size, 0.026) for x, y in outline] for size in (1, 0.5)]
    lens = facing_away(loft([*rings, [on_face(0.108, 0.008, 0.026)]], MAIN, caps=False))
    return (lens + frame(outline, ACCENT)).paired()


def hero_mask():
    inner = eye_outline(0.066, 0.072, 16)
    outer = [(max(0, x + 0.25 * max(0, x - 0.16) + 0.3 * max(0, y) * (x > 0.17)), y + 0.3 * max(0, x - 0.17)) for x, y in eye_outline(0.118, 0.1, 16, 0.75)]
    rings = [[on_face(x, y, lift) for x, y in outline] for outline, lift in ((outer, 0), (outer, 0.014), (inner, 0.018), (inner, 0))]
    half = facing_away(loft(rings, MAIN, caps=False))
    return half.paired() + prism(star(0.03, 0.014), 0.012, LACQUER).move(*on_face(0, 0.045, 0.02))


def moustache():
    path = [on_face(x, y, 0.018) for x, y in ((0.004, -0.092), (0.045, -0.102), (0.095, -0.108), (0.135, -0.092), (0.148, -0.06))]
    return tube(path, [0.014, 0.027, 0.022, 0.013, 0], MATTE, 6).paired()


def goatee():
    return tube([on_face(0, -0.198, -0.01), (0, -0.222, 0.228), (0, -0.262, 0.245), (0, -0.315, 0.262)], [0.03, 0.048, 0.038, 0], MATTE, 7)


def full_beard():
    tufts = ((0, -54, 0.085), (26, -49, 0.075), (44, -36, 0.062), (56, -21, 0.048))
    return join(ball(size, MATTE, 7, 5).move(*on_head(side * around, up, 0.295)) for around, up, size in tufts for side in ((1, -1) if around else (1,))) + moustache()


# The game knows the face's two meshes by the beginnings of their names.
ACCESSORIES = {
    "Eyes": face_patch(EYES_AREA, 8, 4),
    "Mouth": face_patch(MOUTH_AREA, 5, 3),
    "Helmet": helmet(),
    **crests(),
    "Cap": cap(),
    "Beanie": beanie(),
    "Cowboy": cowboy_hat(),
    "Wizard": wizard_hat(),
    "Crown": crown(),
    "Band": headband(),
    "Bow": bow(),
    "Phones": headphones(),
    "Halo": torus(0.2, 0.032, swatch("main", shaded=False), 16, 6).move(y=0.46).turn(x=-14),
    "Glasses": frame(eye_outline(0.082, 0.082), MAIN).paired(),
    "Shades": shades(),
    "Hero": hero_mask(),
    "Goatee": goatee(),
    "Moustache": moustache(),
    "FullBeard": full_beard(),
}
