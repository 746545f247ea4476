"""The chests. One stands on y = 0 with its lock towards -z; its lid turns about `HINGE`."""

from trinkets import *

WIDTH, DEPTH, HEIGHT, LID_HEIGHT = 1.7, 1.16, 0.82, 0.52
HINGE = (0, HEIGHT, DEPTH / 2)
FRONT = -DEPTH / 2


@dataclass(frozen=True)
class ChestStyle:
    """`boards` are two colours that take turns. `emblem` lies on the lock; the other two give shapes to add."""

    boards: tuple
    metal: str
    studs: str
    emblem: object
    body_trim: object = Shape([], [])
    lid_trim: object = Shape([], [])


def _frame(y, height, style):
    """A band round the chest, open in its middle."""
    long_side = block((WIDTH + 0.16, height, 0.17), style.metal, 0.04).move(z=FRONT)
    short_side = block((0.17, height, DEPTH + 0.1), style.metal, 0.04).move(x=WIDTH / 2)
    return (all_round(long_side, 2) + short_side.paired()).move(y=y)


def _stud(style):
    return ball(0.05, enamel(style.studs), 8, 4)


def body(style):
    boards = join(block((WIDTH, 0.22, DEPTH), style.boards[row % 2], 0.025).move(y=0.22 + 0.215 * row) for row in range(3))
    post = block((0.24, HEIGHT - 0.1, 0.24), style.metal).move(y=HEIGHT / 2) + block((0.34, 0.2, 0.34), style.metal, 0.06).move(y=0.1)
    post = (post + join(_stud(style).move(0, y, -0.12) for y in (0.33, 0.56))).move(WIDTH / 2 - 0.06, 0, FRONT + 0.06).paired()
    handle = (hoop(0.16, 0.04, style.metal, 12).move(y=-0.12) + bead(0.08, style.metal, 8)).turn(y=90).move(WIDTH / 2 + 0.05, 0.54)
    shapes = boards + all_round(post, 2) + _frame(0.12, 0.14, style) + _frame(HEIGHT - 0.07, 0.14, style) + handle.paired() + style.body_trim
    return shapes.warp(lambda point: point * Vector((flare := 0.9 + 0.1 * point.y / HEIGHT, 1, flare)))


def _on_arch(degrees, beyond=0.0):
    """The y and z of the lid's arch, from -90 at the front to 90 at the back."""
    z, y = on_circle(1, degrees)
    return HEIGHT + 0.12 + y * (LID_HEIGHT - 0.12 + beyond), z * (DEPTH / 2 + beyond)


def _arch(start, end, width, colour, beyond=0.0, steps=2):
    """A slice of the lid, solid to its axis."""
    outline = [_on_arch(start + (end - start) * i / steps, beyond) for i in range(steps + 1)] + [(HEIGHT + 0.1, 0)]
    return bevelled(loft([[(x, y, z) for y, z in outline] for x in (-width / 2, width / 2)], enamel(colour)), 0.022)


def lid(style):
    """In its place on the body."""
    boards = join(_arch(-90 + 30 * i, -60 + 30 * i, WIDTH, style.boards[i % 2]) for i in range(6))
    strap = _arch(-90, 90, 0.25, style.metal, 0.07, 12) + join(_stud(style).move(0, *_on_arch(angle, 0.07)) for angle in range(-66, 90, 33))
    shield = [(-0.27, 0.27), (0.27, 0.27), (0.27, -0.12), (0, -0.36), (-0.27, -0.12)]
    lock = plaque(shield, 0.14, style.metal, 0.04) + plaque(shield, 0.14, INDIGO).scale(0.76).move(z=-0.03) + style.emblem.move(z=-0.1)
    return boards + strap.move(x=WIDTH / 2 - 0.2).paired() + _frame(HEIGHT + 0.085, 0.14, style) + lock.move(0, HEIGHT - 0.02, FRONT - 0.13) + style.lid_trim


def light():
    """What fills the body, and shines when the lid opens."""
    return box((WIDTH - 0.1, 0.06, DEPTH - 0.1), Paint(material("ChestLight"), shaded=False)).move(y=HEIGHT - 0.03)


def _cut_stone(radius, light_colour, deep_colour):
    """Set with its table towards -z."""
    return jewel(radius, light_colour, deep_colour).turn(x=-90).turn(z=30)


def crown(colour, stone):
    tooth = (spun([(0.12, 0), (0.02, 0.26)], colour, 6) + bead(0.055, stone, 8).move(y=0.28)).turn(x=14).move(0, 0.06, 0.22)
    return (drum(0.3, 0.15, colour, 12).move(y=0.03) + all_round(tooth, 5, start=180)).move(y=HEIGHT + LID_HEIGHT)


def _crystals():
    def crystal(height, tilt, x):
        return spun([(0.07, -0.1), (0.12, 0.7 * height), (0, height)], TEAL_LIGHT, 5).turn(z=tilt).move(x, HEIGHT + LID_HEIGHT - 0.04, -0.05)

    return crystal(0.46, 0, 0) + crystal(0.32, -32, 0.13).paired()


def _racing_stripes():
    return _arch(-90, 90, 0.15, WHITE, 0.015, 12).move(x=0.13).paired()


def _keyhole():
    return disc(0.075, 0.04, YELLOW, 10).move(y=0.05) + plaque([(-0.03, 0.03), (0.03, 0.03), (0.06, -0.15), (-0.06, -0.15)], 0.04, YELLOW, 0)


def _wings(colour):
    return wing(colour).turn(z=38).move(WIDTH / 2 - 0.02, 0.5, 0.1).paired()


def _star_on_lid(size, x=0.0):
    return star(size, YELLOW).move(x, HEIGHT + LID_HEIGHT + 0.625 * size)


def styles():
    """By the names of their meshes and pictures. The first five rise in worth, and so do the last three."""
    chequered_band = chequers(10, 2, 0.14).move(0, 0.4, FRONT - 0.01)
    return {
        "Wood": ChestStyle(("#C9793A", "#B0622A"), "#7C86B0", STEEL, _keyhole()),
        "Silver": ChestStyle((SKY_DEEP, "#2278DC"), "#DCE3FA", SKY_LIGHT, bolt(0.34, WHITE)),
        "Gold": ChestStyle(("#FF9A1E", "#F07F10"), "#FFD83A", WHITE, star(0.19, YELLOW_LIGHT)),
        "Magic": ChestStyle((VIOLET_DEEP, "#7A2FD8"), YELLOW, TEAL_LIGHT, _cut_stone(0.17, TEAL_LIGHT, TEAL), lid_trim=_crystals()),
        "Legend": ChestStyle(("#F0304E", "#CE1E44"), YELLOW, WHITE, _cut_stone(0.17, SKY_LIGHT, SKY_DEEP), _wings(WHITE), crown(YELLOW, SKY_LIGHT)),
        "Career": ChestStyle((CORAL_DEEP, CORAL_DEEP), "#DCE3FA", YELLOW, star(0.19, YELLOW), chequered_band, _racing_stripes()),
        "Season": ChestStyle((TEAL_DEEP, "#0B9CA4"), YELLOW, WHITE, flame(0.34), lid_trim=_star_on_lid(0.32)),
        "SeasonStars": ChestStyle(("#3CC23E", "#22A02E"), YELLOW, WHITE, flame(0.34),
                                  lid_trim=_star_on_lid(0.4) + _star_on_lid(0.26, 0.42).paired()),
        "SeasonCrown": ChestStyle((WHITE, "#D3DCF8"), YELLOW, CORAL, flame(0.34), _wings(YELLOW), crown(YELLOW, CORAL)),
    }
