"""Where the colours lie on the textures of karts and tyres. The model scripts and the picture script share it.

A palette is twice as wide as high: an emblem on the left, plain swatches on the right. Swapping the
texture is all it takes to repaint a kart.
"""

SWATCHES = ["main", "accent", "trim", "skin", "gloss", "matte", "chrome", "lamp"]
SWATCH_COLUMNS, SWATCH_ROWS = 4, 2

TYRE_CELLS = ["star", "dish", "spokes", "gold", "steel", "turbine", "road", "knobbly"]
TYRE_COLUMNS, TYRE_ROWS = 4, 2


def swatch_uv(name):
    row, column = divmod(SWATCHES.index(name), SWATCH_COLUMNS)
    return 0.5 + 0.5 * (column + 0.5) / SWATCH_COLUMNS, 1 - (row + 0.5) / SWATCH_ROWS


def picture_uv(x, y):
    """The point of the palette's picture at x and y in -1..1."""
    return 0.25 + 0.245 * max(-1, min(1, x)), 0.5 + 0.49 * max(-1, min(1, y))


def tyre_uv(cell, x, y):
    """The point of a cell of the tyre texture at x and y in -1..1."""
    row, column = divmod(TYRE_CELLS.index(cell), TYRE_COLUMNS)
    return (column + 0.5 + 0.47 * x) / TYRE_COLUMNS, 1 - (row + 0.5 - 0.47 * y) / TYRE_ROWS
