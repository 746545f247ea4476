"""What the shop's prices and its short advertisements need."""

from drawing import *


PLAY = shape("M27 23 L39 30 L27 37 Z", rounding=2.5)


def film(sign=PLAY, light=VIOLET_LIGHT, deep=VIOLET_DEEP, dark=VIOLET_DARK):
    """A screen with a sign on it."""
    return (gradient("film", light, deep) + rect(7, 12, 50, 40, 9, dark) + rect(7, 12, 50, 36, 9, "url(#film)")
            + "".join(rect(12 + 9.2 * i, y, 4.4, 4.4, 1.4, dark, opacity=0.75) for i in range(5) for y in (15.2, 40.4)) + sign)


def no_film():
    """For players who get the same without watching."""
    return (film() + circle(47, 45, 12.5, NIGHT) + circle(47, 45, 9.6, GREEN_DEEP)
            + circle(47, 44.2, 9.2, GREEN) + line("M42.6 44.6 L46 48 L52 41", 3.6))


def crossed_film():
    """For what ends the advertisements."""
    return film(light=SILVER, deep=GREY, dark=GREY_DARK) + line("M50 12 L14 50", 10, NIGHT) + line("M50 12 L14 50", 5, CORAL)


def pocket_money():
    """A coin with the money's own sign: a hairpin bend and its finish line."""
    sign = "M19.5 44.5 H26.5 Q19 37 19 29.5 Q19 17.5 32 17.5 Q45 17.5 45 29.5 Q45 37 37.5 44.5 H44.5 M27 30.5 H37"
    return (gradient("note", GREEN_LIGHT, GREEN_DEEP) + circle(32, 33.5, 26.5, GREEN_DARK) + circle(32, 31, 26, "url(#note)")
            + circle(32, 31, 21.5, GREEN_DARK, opacity=0.3) + line(sign, 8.5, GREEN_DARK) + line(sign, 5, WHITE))


RIMMED = {"Video": film(), "NoVideo": no_film(), "AdsOff": crossed_film(),
          "Money": pocket_money()}
