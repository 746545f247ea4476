"""The signs that every screen may need."""

from drawing import *


def gear():
    teeth = "".join(rect(26, 5, 12, 14, 3, WHITE, transform=f"rotate({45 * i} 32 32)") for i in range(8))
    return teeth + circle(32, 32, 14, "none", stroke=WHITE, stroke_width=12)


def flag():
    squares = [rect(15 + 10 * x, 10 + 9.5 * y, 10, 9.5, 0, WHITE) for x in range(4) for y in range(3) if (x + y) % 2 == 0]
    return line("M13 9 V57", 6) + line("M15 10 H55 V38.5 H15", 3) + "".join(squares)


PIPS = ((-1, -1), (1, -1), (0, 0), (-1, 1), (1, 1))

PLAIN = {
    "Pause": rect(15, 11, 13, 42, 4, WHITE) + rect(36, 11, 13, 42, 4, WHITE),
    "Play": shape("M21 14 L51 32 L21 50 Z", rounding=4),
    "Close": line("M17 17 L47 47 M47 17 L17 47", 11),
    "Check": line("M13 34 L26 47 L51 19", 11),
    "Plus": line("M32 14 V50 M14 32 H50", 11),
    "Minus": line("M14 32 H50", 11),
    "Left": line("M40 13 L21 32 L40 51", 11),
    "Right": line("M24 13 L43 32 L24 51", 11),
    "Restart": line("M50 39 A19 19 0 1 1 44 19", 9) + shape("M54 9 V27 H36 Z", rounding=2),
    "Home": shape("M32 10 L56 32 H49 V53 H39 V38 H25 V53 H15 V32 H8 Z", rounding=2.5),
    "Gear": gear(),
    "Flag": flag(),
    "Clock": circle(32, 36, 20, "none", stroke=WHITE, stroke_width=7) + line("M26 7 H38 M32 8 V14 M32 26 V37 L39 41", 6),
    "Bolt": shape("M38 7 L15 36 H29 L26 57 L49 27 H35 Z", rounding=2),
    "Heart": shape("M32 55 L10 32 A13.5 13.5 0 0 1 32 18 A13.5 13.5 0 0 1 54 32 Z", rounding=2),
    "Dice": (element("mask", rect(0, 0, 64, 64, 0, WHITE) + "".join(circle(32 + 11 * x, 32 + 11 * y, 4.8, BLACK) for x, y in PIPS), id="pips")
             + element("g", rect(9, 9, 46, 46, 11, WHITE, mask="url(#pips)"), transform="rotate(12 32 32)")),
    "Star": shape(star_path(32, 34, 24, 12, 5), rounding=3),
    "Lock": line("M21 29 V21 A11 11 0 0 1 43 21 V29", 7) + rect(12, 27, 40, 30, 7, WHITE),
    "Sound": shape("M9 25 H18 L31 14 V50 L18 39 H9 Z", rounding=2) + line("M41 24 Q47 32 41 40 M49 16 Q61 32 49 48", 5),
    "Music": (line("M25 46 V16 L51 10 V41", 6) + shape("M25 16 L51 10 V19 L25 25 Z")
              + circle(19, 47, 9, WHITE) + circle(45, 42, 9, WHITE)),
    "Driver": shape("M8 36 A24 25 0 0 1 55 27 H32 Q27 27 28 32 Q30 41 38 41 H56 V47 Q56 53 50 53 H19 Q8 50 8 36 Z", rounding=1),
}
