"""Where things lie on an item's texture and on the head. The model scripts and the picture script share it.

A texture is a picture over one row of swatches, so one mesh can be many items. Its mask has the same layout.
"""

SWATCHES = ["main", "accent", "trim", "skin", "flush", "matte", "gloss", "lacquer"]
SWATCH_HEIGHT = 1 / len(SWATCHES)

# Brightness between these two leads from a skin's dark tone to its light one; above it, on to white.
DARKEST_SKIN, PLAIN_SKIN = 0.4, 0.8

HEAD_CENTRE, NECK = (0, 1.1, 0.01), (0, 0.82, 0)
# Left, bottom, right and top around the middle of the head, seen from the front.
EYES_AREA = (-0.22, -0.075, 0.22, 0.145)
MOUTH_AREA = (-0.12, -0.2, 0.12, -0.08)


def swatch_uv(name):
    return (SWATCHES.index(name) + 0.5) / len(SWATCHES), SWATCH_HEIGHT / 2


def picture_uv(x, y):
    """The point of the picture at x and y in -1..1."""
    x, y = (0.5 + 0.48 * max(-1, min(1, value)) for value in (x, y))
    return x, SWATCH_HEIGHT + (1 - SWATCH_HEIGHT) * y
