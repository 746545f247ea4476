"""The badges of the leagues. Their lower third stays plain, for the numeral that the game writes there."""

from drawing import *

SHIELD = "M32 9 L49 14 V33 Q49 48 32 57 Q15 48 15 33 V14 Z"
FIELD = "M32 13.5 L45 17.5 V33 Q45 45.5 32 52.5 Q19 45.5 19 33 V17.5 Z"


def wings(feathers, colour):
    """The higher the league, the more feathers."""
    wing = "".join(shape(f"M16 {20 + 8 * i} L{5.5 + 2.2 * i} {15 + 9 * i} Q{6 + 2.2 * i} {25 + 8 * i} 16 {27 + 8 * i} Z",
                         colour, rounding=0.7) for i in range(feathers))
    return wing + element("g", wing, transform="translate(64 0) scale(-1 1)")


def badge(light, deep, dark, feathers, sign):
    return (gradient("rim", mix(light, WHITE, 0.5), deep) + gradient("field", deep, dark) + wings(feathers, light)
            + shape(SHIELD, dark, rounding=2) + shape(SHIELD, "url(#rim)", rounding=1) + shape(FIELD, "url(#field)", rounding=0.5)
            + element("path", d="M32 13.5 L19 17.5 V33 Q19 45.5 32 52.5 Z", fill=WHITE, opacity=0.14)
            + element("g", sign(dark), transform="translate(0 1.5)") + sign(WHITE))


def chevrons(colour):
    return line("M25 29 L32 23 L39 29 M25 38 L32 32 L39 38", 4.2, colour)


def star(colour):
    return shape(star_path(32, 29, 9.5, 4.4, 5), colour, rounding=1)


def brilliant(colour):
    return shape("M27 22 H37 L41 27 L32 38 L23 27 Z", colour, rounding=1)


def crown(colour):
    return shape("M24 37 L22.5 25 L28 30 L32 22 L36 30 L41.5 25 L40 37 Z", colour, rounding=1)


def bolt(colour):
    return shape("M35 19 L24 33 H31 L29 44 L40 29 H33 Z", colour, rounding=1)


RIMMED = {
    "LeagueRookie": badge(GREEN_LIGHT, GREEN_DEEP, GREEN_DARK, 0, chevrons),
    "LeagueBronze": badge(mix(BRONZE, WHITE, 0.35), BRONZE, mix(BRONZE, NIGHT, 0.45), 1, star),
    "LeagueSilver": badge(mix(SILVER, WHITE, 0.5), mix(SILVER, GREY, 0.4), GREY_DARK, 2, star),
    "LeagueGold": badge(YELLOW_LIGHT, YELLOW_DEEP, YELLOW_DARK, 2, star),
    "LeagueDiamond": badge(SKY_LIGHT, SKY_DEEP, SKY_DARK, 3, brilliant),
    "LeagueMaster": badge(VIOLET_LIGHT, VIOLET_DEEP, VIOLET_DARK, 3, crown),
    "LeagueElite": badge(YELLOW_LIGHT, CORAL_DEEP, CORAL_DARK, 3, bolt),
}
