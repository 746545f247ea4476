"""What the models of pieces and accessories share: their paints, and places on the head."""

import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "models"))
from layout import picture_uv, swatch_uv
from modelling import *

HEAD_RADIUS, HEAD_WIDENING = 0.295, 1.06

clear_scene()
SURFACE = material("Driver")


def swatch(name, tint="#FFFFFF", shaded=True):
    return Paint(SURFACE, tint, swatch_uv(name), shaded)


def picture(place, shaded=True):
    """`place` leads from a point to the picture's x and y."""
    return Paint(SURFACE, uv=lambda point: picture_uv(*place(point)), shaded=shaded)


MAIN, ACCENT, TRIM, SKIN, FLUSH, MATTE, GLOSS, LACQUER = (swatch(name) for name in ("main", "accent", "trim", "skin", "flush", "matte", "gloss", "lacquer"))
BEAD = swatch("gloss", "#1B1F4B")


def on_head(around, up, radius=HEAD_RADIUS):
    """A point around the middle of the head, by degrees to the right of the nose and above it."""
    around, up = math.radians(around), math.radians(up)
    return Vector((HEAD_WIDENING * math.sin(around) * math.cos(up), math.sin(up), math.cos(around) * math.cos(up))) * radius


def on_face(x, y, lift=0.0):
    radius = HEAD_RADIUS + lift
    return Vector((x, y, math.sqrt(max(0, radius**2 - (x / HEAD_WIDENING) ** 2 - y**2))))


def standing_on_head(shape, around, up, radius=HEAD_RADIUS):
    """The shape with its y axis pointing away from the head."""
    return shape.turn(x=90 - up, y=around).move(*on_head(around, up, radius))


def blob(size, paint, sides=8, rings=5):
    return ball(1, paint, sides, rings).scale(*size)


def circle(count):
    return [(math.cos(math.tau * i / count), math.sin(math.tau * i / count)) for i in range(count)]


def star(outer, inner, points=5):
    return [(y * (inner if i % 2 else outer), x * (inner if i % 2 else outer)) for i, (x, y) in enumerate(circle(2 * points))]


def facing_away(shape, centre=(0, 0, 0)):
    """Turns an open surface's faces away from a point."""
    outwards = 0
    for face in shape.faces:
        first, second, third = (shape.points[index] for index in face[:3])
        outwards += (second - first).cross(third - first).dot(first - Vector(centre))
    return shape if outwards >= 0 else shape.inside_out()


def sheet(rows, paint):
    """An open surface over rows of equally many points."""
    width = len(rows[0])
    corners = [row * width + column for row in range(len(rows) - 1) for column in range(width - 1)]
    return Shape([point for row in rows for point in row], [(i, i + 1, i + 1 + width, i + width) for i in corners], paint)
