"""The signs before the rows of the options."""

from drawing import *


def frame(x, y, width, height, radius=6, **more):
    return rect(x, y, width, height, radius, "none", stroke=WHITE, stroke_width=6, **more)


def ring(radius, width=6):
    return circle(32, 32, radius, "none", stroke=WHITE, stroke_width=width)


PLAIN = {
    "Arrows": line("M23 17 L8 32 L23 47 M41 17 L56 32 L41 47", 9),
    "Camera": rect(6, 17, 36, 30, 8, WHITE) + shape("M46 29 L57 21 V43 L46 35 Z", rounding=2),
    "Edges": shape("M10 54 Q12 12 54 10 V54 Z", rounding=2),
    "Globe": ring(24) + line("M32 8 Q13 32 32 56 Q51 32 32 8 M9 32 H55", 5),
    "Letter": frame(8, 15, 48, 35) + line("M11 20 L32 36 L53 20", 6),
    "Map": shape("M8 15 L19 11 V49 L8 53 Z M26 11 L38 15 V53 L26 49 Z M45 15 L56 11 V49 L45 53 Z", rounding=1.5),
    "Monitor": frame(8, 11, 48, 33) + line("M32 45 V54 M21 55 H43", 6),
    "Picture": frame(8, 12, 48, 40) + shape("M11 49 L25 31 L35 42 L42 36 L53 49 Z", rounding=1) + circle(42, 25, 4.5, WHITE),
    "Smile": ring(24) + line("M22 38 Q32 49 42 38 M24 24 V27 M40 24 V27", 6),
    "Tilt": frame(9, 19, 46, 26, transform="rotate(-20 32 32)") + circle(46, 27, 3, WHITE),
    "Vibration": frame(21, 10, 22, 44) + line("M10 22 V42 M54 22 V42", 6),
    "Wheel": ring(23, 8) + line("M11 30 H53 M32 32 V53", 7) + circle(32, 32, 8, WHITE),
}
