#!/usr/bin/python3
"""Draws what the menu's tutorials show: the guide, who is the pit crew's badger, the pointing hand and the light."""

from drawing import *

STRIPE, CHEEK, TONGUE = "#2C3060", "#FFB3B8", "#FF6F86"
# The lowest part shows only on phones, whose safe area ends above the screen's edge.
WIDTH, HEIGHT = 280, 300
MIDDLE = 118


def outlined(path, fill, rounding=0):
    return shape(path, NIGHT, rounding + 4) + shape(path, fill, rounding)


def limb(path, width, colour):
    return line(path, width + 8, NIGHT) + line(path, width, colour)


def ellipse(x, y, across, up, fill, **more):
    return element("ellipse", cx=x, cy=y, rx=across, ry=up, fill=fill, **more)


def moved(drawing, x, y, turn=0, scale=1):
    return element("g", drawing, transform=f"translate({x} {y}) rotate({turn}) scale({scale})")


def mirrored_pair(drawing):
    """Drawn right of x = 0."""
    return drawing + element("g", drawing, transform="scale(-1 1)")


def glove(fingers, palm=19):
    """Its wrist is at the origin, and it points up."""
    return (line(fingers, 21, NIGHT) + circle(0, -18, palm + 4, NIGHT) + line(fingers, 13, WHITE) + circle(0, -18, palm, WHITE)
            + limb("M-13 2 H13", 10, YELLOW))


OPEN_HAND = glove("M-8 -26 L-13 -50 M2 -28 L4 -54 M11 -24 L20 -46 M-12 -14 L-29 -26")
THUMB_UP = glove("M-8 -26 L-11 -54 M4 -29 H14 M4 -19 H17 M4 -9 H14") + line("M7 -24 H20 M7 -14 H20", 2.2, SILVER)
SPANNER = (limb("M0 -10 V-62", 11, SILVER)
           + outlined("M-7 -96 V-78 H7 V-96 A19 19 0 1 1 -7 -96 Z", SILVER) + line("M-2 -44 V-60", 3, WHITE)
           + glove("M-4 -28 H10 M-4 -18 H12 M-4 -9 H10", palm=17) + line("M0 -23 H16 M0 -13 H16", 2.2, SILVER))

HEAD = "M0 -66 C44 -66 72 -40 76 -6 L88 8 L76 12 L82 26 L68 28 C54 52 28 62 0 62 C-28 62 -54 52 -68 28 L-82 26 L-76 12 L-88 8 L-76 -6 C-72 -40 -44 -66 0 -66 Z"
OPEN_EYE = ellipse(34, -2, 14, 17, WHITE) + ellipse(33, 0, 9.5, 12.5, NIGHT) + circle(36.5, -6, 4.2, WHITE) + circle(29.5, 6, 1.9, WHITE)
LAUGHING_EYE = line("M22 4 Q34 -15 46 4", 6.5, WHITE)
SMILE = line("M-17 34 Q-8 42 0 33 Q8 42 17 34 M0 26 V33", 3.6, NIGHT)
OPEN_MOUTH = (shape("M-16 35 Q-7 40 0 34 Q7 40 16 35 Q13 55 0 55 Q-13 55 -16 35 Z", NIGHT, rounding=1.2)
              + shape("M-8 49 Q0 43 8 49 Q4 53 0 53 Q-4 53 -8 49 Z", TONGUE) + SMILE)


def head(left_eye, right_eye, mouth):
    ears = mirrored_pair(circle(62, -50, 25, NIGHT) + circle(62, -50, 21, WHITE) + circle(61, -48, 14, STRIPE))
    face = (shape(HEAD, NIGHT, 5) + shape(HEAD, WHITE, 1)
            + shape("M-66 28 Q0 74 66 28 C54 52 28 62 0 62 C-28 62 -54 52 -66 28 Z", MIST)
            + mirrored_pair(shape("M20 -62 Q44 -58 57 -42 Q64 2 46 20 Q30 30 19 20 Q12 -10 20 -62 Z", STRIPE, 1) + ellipse(60, 22, 9, 6, CHEEK)))
    cap = (outlined("M-56 -42 C-56 -104 56 -104 56 -42 Z", YELLOW) + line("M-38 -62 Q-30 -78 -14 -81", 5, CREAM)
           + shape("M10 -82 L-5 -64 H4 L0 -53 L16 -71 H7 Z", CORAL, 1.5)
           + outlined("M-58 -42 Q10 -58 78 -38 Q82 -26 66 -27 Q8 -42 -56 -35 Z", YELLOW_DARK))
    nose = outlined("M-8 17 Q0 13 8 17 Q6 23 0 24 Q-6 23 -8 17 Z", NIGHT) + ellipse(-3, 16, 4.5, 2, HAZE)
    headset = (limb("M-76 10 Q-66 48 -36 48", 3, GREY) + limb("M-38 48 H-32", 9, YELLOW)
               + rect(-94, -26, 28, 48, 13, NIGHT) + rect(-90, -22, 20, 40, 10, CORAL) + line("M-84 -12 V0", 4, CORAL_LIGHT))
    return ears + face + element("g", left_eye, transform="scale(-1 1)") + right_eye + mouth + nose + cap + headset


CHEQUERS = "".join(rect(-60 + 10 * column, 56 + 10 * (column % 2), 10, 10, 0, NIGHT) for column in range(12))
BODY = (outlined("M-66 120 V100 C-68 30 -50 -6 0 -6 C50 -6 68 30 66 100 V120 Z", TEAL)
        + rect(-62, 56, 124, 20, 0, WHITE) + CHEQUERS + line("M-64 55 H64 M-66 77 H66", 3, NIGHT)
        + limb("M0 20 V120", 3, SILVER) + mirrored_pair(outlined("M3 26 L30 38 L44 6 L6 0 Z", YELLOW)))


def guide(face, hand, hand_turn, tilt):
    resting_arm = limb("M-50 26 Q-84 52 -80 104 V120", 28, TEAL_DEEP)
    raised_arm = limb("M48 30 Q100 62 114 10", 28, TEAL_DEEP)
    return (moved(resting_arm + raised_arm + BODY + moved(hand, 116, -2, hand_turn), MIDDLE - 6, 184)
            + moved(face, MIDDLE - 10, 118, tilt, 1.04))


GUIDES = {
    "Talking": guide(head(OPEN_EYE, OPEN_EYE, OPEN_MOUTH), OPEN_HAND, 14, -4),
    "Cheering": guide(head(LAUGHING_EYE, LAUGHING_EYE, OPEN_MOUTH), THUMB_UP, 8, -7),
    "Working": guide(head(OPEN_EYE, LAUGHING_EYE, SMILE), SPANNER, 12, 3),
}

POINTING = glove("M-9 -26 V-62 M2 -34 V-24 M12 -30 V-20 M-12 -12 L-25 -24", palm=18) + line("M-2 -34 V-26 M8 -32 V-24", 2, SILVER)
# Where the finger's tip is in the picture of 128 units; the template's pivot is there.
TIP = 32


def hand(is_pressing):
    ripple = circle(TIP, TIP, 24, "none", stroke=NIGHT, stroke_width=10) + circle(TIP, TIP, 24, "none", stroke=YELLOW, stroke_width=5)
    away = 0 if is_pressing else 8
    finger = moved(moved(POINTING, 9, 64), TIP + away, TIP + away, -36, 1.02 if is_pressing else 1.08)
    return (ripple if is_pressing else "") + finger


def shade():
    """Dark at its rim, and clear from the border inwards."""
    hole = element("mask", rect(0, 0, 96, 96, 0, WHITE) + blurred(rect(18, 18, 60, 60, 20, BLACK), 4.5), id="hole")
    return hole + rect(0, 0, 96, 96, 0, WHITE, mask="url(#hole)")


def halo():
    outline = dict(x=20, y=20, width=56, height=56, radius=20, fill="none", stroke=WHITE)
    return blurred(rect(**outline, stroke_width=8), 4) + rect(**outline, stroke_width=4)


BUBBLE = rect(0, 4, 72, 68, 28, NIGHT) + rect(0, 0, 72, 68, 28, NIGHT) + rect(4, 4, 64, 60, 24, MIST) + rect(4, 4, 64, 55, 24, WHITE)
TAIL = shape("M8 10 H38 L10 36 Z", NIGHT, 4.5) + shape("M8 0 H48 L10 34 Z", WHITE)

if __name__ == "__main__":
    for name, body in GUIDES.items():
        save(f"Ui/Tutorial/{name}", WIDTH, HEIGHT, body, colours=128)
    save("Ui/Tutorial/Hand", 128, 128, hand(False), colours=64)
    save("Ui/Tutorial/HandPressing", 128, 128, hand(True), colours=64)
    save("Ui/Tutorial/Shade", 96, 96, shade(), border=(40, 40, 40, 40))
    save("Ui/Tutorial/Halo", 96, 96, halo(), border=(44, 44, 44, 44))
    save("Ui/Tutorial/Bubble", 72, 72, BUBBLE, border=(32, 34, 32, 32))
    save("Ui/Tutorial/Tail", 52, 44, TAIL)
