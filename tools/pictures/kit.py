#!/usr/bin/python3
"""Draws the interface's kit: plates, buttons and panels in content/Ui/Kit, icons in content/Ui/Icons."""

from drawing import (CORAL, INDIGO, NIGHT, TEAL, WHITE, YELLOW, blurred, circle, element, gradient, line, mix, rect,
                     save, shape, star_path)

# The face of a button from top to bottom, and the lip that it stands on.
BUTTON_COLOURS = {
    "Yellow": ("#FFE45C", "#FFB617", "#D97A06"),
    "Coral": ("#FF8570", "#F94A45", "#B8263A"),
    "Teal": ("#45EBD6", "#10B8B6", "#087C8C"),
    "Sky": ("#6CC8FF", "#2A94F8", "#1B5CC4"),
    "Indigo": ("#555EC4", "#3A4099", "#23276B"),
}


def buttons():
    for name, (top, bottom, lip) in BUTTON_COLOURS.items():
        body = (gradient("face", top, bottom)
                + rect(1, 4, 62, 67, 17, NIGHT, opacity=0.3)
                + rect(1, 1, 62, 67, 17, NIGHT)
                + rect(4, 4, 56, 61, 14, lip)
                + rect(4, 4, 56, 54, 14, mix(top, WHITE, 0.6))
                + rect(4, 6.5, 56, 51.5, 14, "url(#face)"))
        save(f"Ui/Kit/Button{name}", 64, 72, body, border=(22, 28, 22, 22))


def plates():
    """White shapes that take their colour from the image that shows them."""
    save("Ui/Kit/Plate", 32, 32, rect(1, 1, 30, 30, 10, WHITE), border=(13,) * 4)
    save("Ui/Kit/Pill", 64, 64, rect(1, 1, 62, 62, 31, WHITE), border=(31.5,) * 4)
    save("Ui/Kit/Frame", 32, 32, rect(2.5, 2.5, 27, 27, 8.5, "none", stroke=WHITE, stroke_width=3), border=(13,) * 4)
    save("Ui/Kit/Disc", 96, 96, circle(48, 48, 47, WHITE))
    save("Ui/Kit/Ring", 96, 96, circle(48, 48, 43, "none", stroke=WHITE, stroke_width=8))
    save("Ui/Kit/Glow", 96, 96, blurred(rect(22, 22, 52, 52, 14, WHITE), 7), border=(44,) * 4)
    squares = [rect(8 * x, 8 * y, 8, 8, 0, WHITE, opacity=round((x + 1) / 12, 2))
               for x in range(12) for y in range(4) if (x + y) % 2]
    save("Ui/Kit/Chequers", 96, 32, "".join(squares))


def panel():
    body = (gradient("face", "#2B3178", INDIGO)
            + rect(1, 7, 78, 120, 25, NIGHT, opacity=0.35)
            + rect(1, 1, 78, 120, 25, NIGHT)
            + rect(4, 4, 72, 114, 22, "#4D56BE")
            + rect(6, 7, 68, 110, 20, "url(#face)"))
    save("Ui/Kit/Panel", 80, 128, body, border=(30, 36, 30, 30))


def well():
    """The hollow that fields, lists and the tracks of sliders lie in."""
    body = rect(1, 1, 38, 38, 13, "#3D449E") + rect(1, 1, 38, 36, 13, "#090A24") + rect(2, 4, 36, 33, 12, "#12143C")
    save("Ui/Kit/Well", 40, 40, body, border=(16,) * 4)


def knob():
    body = (gradient("face", WHITE, "#DCE2FF") + circle(20, 20, 19, NIGHT) + circle(20, 20, 16, "#98A2DE")
            + element("ellipse", cx=20, cy=18.5, rx=15.6, ry=14.5, fill="url(#face)"))
    save("Ui/Kit/Knob", 40, 40, body)


def gear():
    teeth = "".join(rect(26, 5, 12, 14, 3, WHITE, transform=f"rotate({45 * i} 32 32)") for i in range(8))
    return teeth + circle(32, 32, 14, "none", stroke=WHITE, stroke_width=12)


def flag():
    squares = [rect(15 + 10 * x, 10 + 9.5 * y, 10, 9.5, 0, WHITE) for x in range(4) for y in range(3) if (x + y) % 2 == 0]
    return line("M13 9 V57", 6) + line("M15 10 H55 V38.5 H15", 3) + "".join(squares)


def white_icons():
    icons = {
        "Pause": rect(15, 11, 13, 42, 4, WHITE) + rect(36, 11, 13, 42, 4, WHITE),
        "Play": shape("M21 14 L51 32 L21 50 Z", rounding=4),
        "Close": line("M17 17 L47 47 M47 17 L17 47", 11),
        "Check": line("M13 34 L26 47 L51 19", 11),
        "Plus": line("M32 14 V50 M14 32 H50", 11),
        "Left": line("M40 13 L21 32 L40 51", 11),
        "Right": line("M24 13 L43 32 L24 51", 11),
        "Restart": line("M50 39 A19 19 0 1 1 44 19", 9) + shape("M54 9 V27 H36 Z", rounding=2),
        "Home": shape("M32 10 L56 32 H49 V53 H39 V38 H25 V53 H15 V32 H8 Z", rounding=2.5),
        "Gear": gear(),
        "Flag": flag(),
        "Clock": circle(32, 36, 20, "none", stroke=WHITE, stroke_width=7) + line("M26 7 H38 M32 8 V14 M32 26 V37 L39 41", 6),
        "Bolt": shape("M38 7 L15 36 H29 L26 57 L49 27 H35 Z", rounding=2),
        "Star": shape(star_path(32, 34, 24, 12, 5), rounding=3),
        "Lock": line("M21 29 V21 A11 11 0 0 1 43 21 V29", 7) + rect(12, 27, 40, 30, 7, WHITE),
        "Sound": shape("M9 25 H18 L31 14 V50 L18 39 H9 Z", rounding=2) + line("M41 24 Q47 32 41 40 M49 16 Q61 32 49 48", 5),
        "Music": (line("M25 46 V16 L51 10 V41", 6) + shape("M25 16 L51 10 V19 L25 25 Z")
                  + circle(19, 47, 9, WHITE) + circle(45, 42, 9, WHITE)),
        "Driver": shape("M8 36 A24 25 0 0 1 55 27 H32 Q27 27 28 32 Q30 41 38 41 H56 V47 Q56 53 50 53 H19 Q8 50 8 36 Z", rounding=1),
    }
    for name, body in icons.items():
        save(f"Ui/Icons/{name}", 64, 64, body)


def coin():
    return (gradient("rim", "#FFF08A", "#FFB617") + circle(32, 32, 30, NIGHT) + circle(32, 32, 26.5, "#D97A06")
            + element("ellipse", cx=32, cy=30.3, rx=26, ry=24.8, fill="url(#rim)")
            + circle(32, 30.5, 18.5, "#E8930C") + circle(32, 31.5, 17.5, YELLOW)
            + shape("M23 22 H29 L32 33 L38 22 H44 L33 42 H28 Z", "#C96A04", rounding=1))


def gem():
    outline = "M18 11 H46 L58 26 L32 56 L6 26 Z"
    facets = [("M18 11 L23 26 H6 Z", "#7DF5E6"), ("M18 11 H32 L23 26 Z", "#C9FFF8"), ("M32 11 L41 26 H23 Z", "#8CF8EC"),
              ("M32 11 H46 L41 26 Z", "#5BE8DC"), ("M46 11 L58 26 H41 Z", "#2FD3CE"), ("M6 26 H23 L32 56 Z", TEAL),
              ("M23 26 H41 L32 56 Z", "#3FE0D4"), ("M41 26 H58 L32 56 Z", "#0B93A3")]
    return (shape(outline, NIGHT, rounding=4) + "".join(shape(path, colour, rounding=0.3) for path, colour in facets)
            + shape(star_path(20, 19, 7, 1.8, 4)))


def trophy():
    cup = "M18 8 H46 V23 Q46 36 35 39 V47 H29 V39 Q18 36 18 23 Z"
    handles = "M18 14 H9 Q8 29 21 31 M46 14 H55 Q56 29 43 31"
    foot = "M22 48 H42 L44 57 H20 Z"
    return (gradient("gold", "#FFE96E", "#FFA812") + line(handles, 11, NIGHT) + shape(cup, NIGHT, rounding=4.5)
            + shape(foot, NIGHT, rounding=4.5) + line(handles, 4.5, "#F2A00F") + shape(cup, "url(#gold)", rounding=1)
            + shape(foot, CORAL, rounding=1) + line("M23 13 V23 Q23 28 25 30", 3, WHITE, opacity=0.75)
            + shape(star_path(34, 21, 7, 3.2, 5), "#D97A06", rounding=0.6))


def coloured_icons():
    for name, body in {"Coin": coin(), "Gem": gem(), "Trophy": trophy()}.items():
        save(f"Ui/Icons/{name}", 64, 64, body)


if __name__ == "__main__":
    for draw in (buttons, plates, panel, well, knob, white_icons, coloured_icons):
        draw()
