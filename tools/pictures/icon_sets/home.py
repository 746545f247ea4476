"""The places that the home screen leads to, and the rewards of the trophy road."""

from drawing import *


def person(x, y, size):
    body = circle(0, -12, 10, WHITE) + shape("M-16 20 Q-16 4 0 4 Q16 4 16 20 Z", rounding=2)
    return element("g", body, transform=f"translate({x} {y}) scale({size})")


def shop():
    scallops = "".join(circle(14 + 12 * i, 25, 6, WHITE) for i in range(4))
    return (shape("M14 10 H50 L55 24 H9 Z", rounding=1) + scallops + line("M14 37 V53 H50 V37", 6)
            + rect(22, 38, 11, 15, 2, WHITE))


def wheel(x, y, radius):
    return circle(x, y, radius, GREY_DARK) + circle(x, y, radius * 0.55, WHITE) + circle(x, y, radius * 0.25, YELLOW_DEEP)


def kart():
    return (gradient("paint", CORAL_LIGHT, CORAL_DEEP) + shape("M6 19 H16 L15 23 H7 Z", YELLOW, rounding=1)
            + line("M12 23 L15 32", 3, SILVER) + circle(28, 22, 9, SKY) + rect(28, 18, 10, 7, 3, NIGHT)
            + shape("M9 31 H22 L26 35 H36 L39 29 L56 37 V44 H9 Z", "url(#paint)", rounding=2)
            + line("M42 33 L51 37", 2, WHITE, opacity=0.75) + wheel(17, 44, 10) + wheel(47, 46, 8))


def part():
    teeth = "".join(rect(26, 6, 12, 14, 3, SKY, transform=f"rotate({45 * i} 32 32)") for i in range(8))
    return (gradient("steel", SKY_LIGHT, SKY_DEEP) + teeth + circle(32, 32, 20, "url(#steel)") + circle(32, 32, 11, SKY_DARK)
            + circle(32, 32, 7, YELLOW) + line("M18 27 Q20 20 27 18", 2.5, WHITE, opacity=0.8))


def chest():
    return (gradient("lid", SKY_LIGHT, SKY_DEEP) + rect(9, 30, 46, 24, 4, SKY_DARK)
            + shape("M8 31 V24 Q8 12 20 12 H44 Q56 12 56 24 V31 Z", "url(#lid)", rounding=0.5)
            + rect(15, 11, 7, 44, 2, YELLOW) + rect(42, 11, 7, 44, 2, YELLOW) + rect(7, 29, 50, 5, 2, YELLOW_DARK)
            + rect(26, 25, 12, 16, 4, YELLOW_LIGHT) + line("M32 31 V36", 3, NIGHT) + line("M27 17 H36", 2.5, WHITE, opacity=0.8))


def power_points():
    return (gradient("cell", VIOLET_LIGHT, VIOLET_DEEP) + shape("M32 8 L53 20 V44 L32 56 L11 44 V20 Z", "url(#cell)", rounding=2)
            + shape("M36 16 L22 35 H31 L28 48 L42 29 H33 Z", rounding=1))


PLAIN = {
    "Quests": "".join(line(f"M9 {y} L14 {y + 5} L22 {y - 5}", 5) + line(f"M32 {y} H55", 7) for y in (15, 32, 49)),
    "Ranking": rect(6, 34, 15, 22, 3, WHITE) + rect(24.5, 26, 15, 30, 3, WHITE) + rect(43, 40, 15, 16, 3, WHITE)
               + shape(star_path(32, 14, 8.5, 4, 5), rounding=1),
    "Friends": person(22, 33, 0.95) + person(49, 38, 0.66),
    "Team": line("M32 8 L53 14 V32 Q53 48 32 57 Q11 48 11 32 V14 Z", 6) + shape(star_path(32, 31, 11, 5, 5), rounding=1),
    "Shop": shop(),
}
RIMMED = {"Kart": kart(), "Part": part(), "Chest": chest(), "PowerPoints": power_points()}
