"""What stands on the career's maps, and the kinds of its levels."""

from drawing import *


def stone(light, deep, dark):
    return (gradient("face", light, deep) + circle(32, 34.5, 25, dark) + circle(32, 30, 25, "url(#face)")
            + line("M15 23 A18.5 18.5 0 0 1 25 13", 3, WHITE, opacity=0.7))


def padlock(light, deep, dark, shackle):
    return (gradient("body", light, deep) + line(shackle, 6.5, SILVER) + rect(12, 29, 40, 29, 7, dark)
            + rect(12, 27, 40, 27, 7, "url(#body)") + circle(32, 38, 4.5, dark) + line("M32 40 V46", 4.5, dark))


def sword(angle):
    blade = shape("M32 3 L36 9 V41 H28 V9 Z", rounding=1) + line("M23 44 H41 M32 45 V58", 6)
    return element("g", blade, transform=f"rotate({angle} 32 32)")


PLAIN = {
    "Duel": sword(45) + sword(-45),
    "Boost": line("M13 15 L29 32 L13 49 M34 15 L50 32 L34 49", 10),
}

RIMMED = {
    "StoneOpen": stone(YELLOW_LIGHT, YELLOW_DEEP, YELLOW_DARK),
    "StonePassed": stone(TEAL_LIGHT, TEAL_DEEP, TEAL_DARK),
    "StoneLocked": stone(HAZE, LAVENDER, ROYAL),
    "GateShut": padlock(CORAL_LIGHT, CORAL_DEEP, CORAL_DARK, "M22 29 V19 A10 10 0 0 1 42 19 V29"),
    "GateOpen": padlock(GREEN_LIGHT, GREEN_DEEP, GREEN_DARK, "M22 29 V17 A10 10 0 0 1 41 14"),
    "Crown": (gradient("gold", YELLOW_LIGHT, YELLOW_DEEP) + shape("M8 20 L21 32 L32 13 L43 32 L56 20 L50 49 H14 Z", "url(#gold)", 2)
              + rect(12, 45, 40, 8, 3, YELLOW_DARK) + circle(32, 36, 4.5, CORAL)),
    "Pin": (gradient("pin", CORAL_LIGHT, CORAL_DEEP) + shape("M32 57 L16 34 A19 19 0 1 1 48 34 Z", "url(#pin)", 1)
            + circle(32, 24, 8, WHITE)),
}
