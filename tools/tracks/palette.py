"""The colours of the toy world, as red, green and blue from 0 to 1."""

import numpy as np


def rgb(code):
    return np.array([int(code[i : i + 2], 16) for i in (1, 3, 5)]) / 255


def mix(a, b, weight):
    return a + (b - a) * weight


INDIGO, YELLOW, CORAL = rgb("#1B1F4B"), rgb("#FFC928"), rgb("#FF5A4E")
TEAL, SKY, WHITE = rgb("#19C8C0"), rgb("#3AA8FF"), rgb("#FFFFFF")
NAVY, ORANGE, PINK = rgb("#34408C"), rgb("#FF9330"), rgb("#FF8FC0")
VIOLET, LIME, RED = rgb("#9A6BFF"), rgb("#9BDC3C"), rgb("#F03A3E")
CREAM, STONE, CONCRETE = rgb("#FFF2D8"), rgb("#EBD2A8"), rgb("#D9DCE8")
STEEL, SLATE, TILE = rgb("#8C98B8"), rgb("#5A6FB0"), rgb("#E8603C")
WOOD, BARK, GLASS = rgb("#D9A05E"), rgb("#A06A42"), rgb("#7FD4FF")
GRASS, LEAF, PINE = rgb("#7CCF45"), rgb("#52BE45"), rgb("#23A066")
SAND, GRAVEL, PAVING = rgb("#FBE3A1"), rgb("#E2B583"), rgb("#E9DFD6")
ASPHALT, WATER = rgb("#737A99"), rgb("#1FB4EA")
CLAY, DUNE, RUST = rgb("#B9705A"), rgb("#F7C27E"), rgb("#D9633F")
SNOW, ICE, REGOLITH = rgb("#F6FAFF"), rgb("#62C4F2"), rgb("#B7AEDC")
LANTERN, NEON = rgb("#FFB050"), rgb("#3CF5FF")
HAZE, ZENITH = rgb("#CDEBFF"), rgb("#2488F5")

BRIGHTS = (CORAL, YELLOW, TEAL, SKY, ORANGE, PINK, VIOLET, LIME)
SKINS = (rgb("#FFD2AC"), rgb("#E8A977"), rgb("#A8704A"))
FACADES = {
    "coral": rgb("#FF8672"),
    "butter": rgb("#FFD95E"),
    "mint": rgb("#86E6BC"),
    "sky": rgb("#74C2FF"),
    "lilac": rgb("#C3A6FF"),
    "cream": rgb("#FFF0D4"),
    "peach": rgb("#FFB672"),
    "rose": rgb("#FFA8C8"),
}
