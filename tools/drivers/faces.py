"""The eight shapes of each kind of eyes and of the mouth, in millimetres from the middle of the head, y down."""

from drawing import *
from layout import EYES_AREA, MOUTH_AREA

EYE_SHAPES = ["plain", "alert", "bored", "thinking", "closed", "happy", "shut", "aside"]
EYE_X, EYE_Y, EYE_WIDTH, EYE_HEIGHT = 104, -8, 60, 70
THROAT, TONGUE = "#7A1F3D", "#FF7A8A"


def sheet(cells, area, side):
    """Down the left column, then down the right one."""
    left, bottom, right, top = (1000 * value for value in area)
    view = f"{left} {-top} {right - left} {top - bottom}"
    return "".join(element("svg", cell, x=number // 4 * side / 2, y=number % 4 * side / 4, width=side / 2, height=side / 4, viewBox=view)
                   for number, cell in enumerate(cells))


def oval(x, y, width, height, fill, **more):
    return element("ellipse", cx=x, cy=y, rx=width, ry=height, fill=fill, **more)


def clipped(drawing, outline, name):
    return element("clipPath", outline, id=name) + element("g", drawing, clip_path=f"url(#{name})")


def pupil(style, side):
    """Both eyes' highlights lie towards the same light, though the second eye is mirrored."""
    lights = circle(-14 * side, -23, 16, WHITE) + circle(15 * side, 23, 8, WHITE)
    return {
        "bold": oval(0, 0, 42, 55, INDIGO) + lights,
        "bright": oval(0, 0, 45, 57, INDIGO) + oval(0, 10, 36, 42, "#2B9BFF") + oval(0, -2, 25, 33, INDIGO) + lights,
        "buttons": oval(0, 0, 34, 46, INDIGO) + circle(-11 * side, -18, 12, WHITE),
        "cat": oval(0, 0, 47, 58, INDIGO) + oval(0, 0, 41, 52, "#9BE02F") + oval(0, 0, 13, 44, INDIGO) + circle(-17 * side, -22, 12, WHITE),
        "stars": oval(0, 0, 47, 58, INDIGO) + oval(0, 7, 39, 46, "#8F4BF2") + shape(star_path(0, 0, 37, 16, 5), "#FFE45C", 2),
    }[style]


def open_eye(style, side, name, look=(0, 0), size=1, lid=None):
    white = oval(0, 0, EYE_WIDTH, EYE_HEIGHT - 5, WHITE)
    inside = element("g", pupil(style, side), transform=f"translate({look[0] * side - 7} {look[1] + 2}) scale({size})")
    eye = inside if style == "buttons" else white + clipped(inside, white, name + "white")
    has_lashes = style in ("bright", "stars", "cat")
    if lid is not None:
        reach = 40 if style == "buttons" else 58
        return clipped(eye, rect(-80, lid, 160, 160, 0, WHITE), name) + line(f"M{-reach} {lid} H{reach}" + " l16 -12" * has_lashes, 13, INDIGO)
    return eye + (line("M-50 -36 C-26 -76 36 -74 56 -26 L78 -38 M46 -44 L64 -62", 11, INDIGO) if has_lashes else "")


def brow(style, inner, outer):
    """By the heights of its ends."""
    if style == "bold":
        return line(f"M-50 {-80 - inner} L42 {-102 - outer}", 17, INDIGO)
    return line(f"M-36 {-92 - inner} Q0 {-112 - (inner + outer) / 2} 36 {-94 - outer}", 11, INDIGO)


def eye(style, expression, side):
    name = f"{expression}{side + 1}"
    return {
        "plain": open_eye(style, side, name) + brow(style, 0, 0),
        "alert": open_eye(style, side, name, size=0.55) + brow(style, 24, -8),
        "bored": open_eye(style, side, name, (0, 8), lid=-12) + brow(style, -14, -28),
        "thinking": open_eye(style, side, name, (16, -16), 0.9) + brow(style, 8 + 10 * side, -4 + 10 * side),
        "closed": line("M-50 8 Q0 42 50 8", 14, INDIGO) + brow(style, -8, -10),
        "happy": line("M-48 18 Q0 -52 48 18", 16, INDIGO) + brow(style, 8, -6),
        "shut": line("M44 -32 L-40 4 L44 34", 16, INDIGO) + brow(style, -18, -10),
        "aside": open_eye(style, side, name, (-24, 8), 0.9, lid=-30) + brow(style, 8, -34),
    }[expression]


def eye_sheet(style):
    def pair(expression):
        return "".join(element("g", eye(style, expression, side), transform=f"scale({side} 1) translate({EYE_X} {EYE_Y})") for side in (-1, 1))

    return sheet([pair(expression) for expression in EYE_SHAPES], EYES_AREA, 256)


def open_mouth(name, outline, tongue_y, teeth_to=None):
    teeth = rect(-110, 80, 220, teeth_to - 80, 0, WHITE) if teeth_to else ""
    return shape(outline, THROAT, 5) + clipped(oval(0, tongue_y, 36, 24, TONGUE) + teeth, shape(outline), name)


def mouth_sheet():
    grin = "M-92 98 Q0 122 92 98 Q74 172 0 172 Q-74 172 -92 98 Z"
    return sheet([
        open_mouth("plain", "M-54 108 Q0 120 54 108 Q38 164 0 164 Q-38 164 -54 108 Z", 166),
        open_mouth("open", "M-74 100 Q0 112 74 100 Q62 186 0 186 Q-62 186 -74 100 Z", 180, 122),
        shape(grin, THROAT, 6) + shape(grin, WHITE) + line("M-78 128 Q0 154 78 128", 5, "#C9B8CF"),
        open_mouth("shock", "M0 104 C38 104 38 178 0 178 C-38 178 -38 104 0 104 Z", 186),
        open_mouth("yell", "M-70 178 Q-66 100 0 100 Q66 100 70 178 Q0 164 -70 178 Z", 172, 117),
        line("M-38 132 L38 128", 13, THROAT),
        line("M-42 148 Q0 108 42 148", 13, THROAT),
        line("M-62 114 Q0 172 62 114", 13, THROAT),
    ], MOUTH_AREA, 160)
