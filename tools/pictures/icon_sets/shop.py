"""What the shop's prices and its short advertisements need."""

from drawing import *


def film(sign, face="url(#film)"):
    """A screen with a sign on it."""
    return (gradient("film", VIOLET_LIGHT, VIOLET_DEEP) + rect(7, 12, 50, 40, 9, VIOLET_DARK) + rect(7, 12, 50, 36, 9, face)
            + "".join(rect(12 + 9.2 * i, y, 4.4, 4.4, 1.4, VIOLET_DARK, opacity=0.75) for i in range(5) for y in (15.2, 40.4)) + sign)


def no_film():
    """For players who get the same without watching."""
    return (film(shape("M27 23 L39 30 L27 37 Z", rounding=2.5)) + circle(47, 45, 12.5, NIGHT) + circle(47, 45, 9.6, GREEN_DEEP)
            + circle(47, 44.2, 9.2, GREEN) + line("M42.6 44.6 L46 48 L52 41", 3.6))


def horn():
    return (gradient("horn", YELLOW_LIGHT, YELLOW_DEEP) + shape("M10 27 H20 L40 13 V49 L20 38 H10 Z", "url(#horn)", rounding=3)
            + shape("M10 27 H17 V38 H10 Z", CORAL, rounding=3) + line("M18 41 L21 53", 7, CORAL_DEEP)
            + line("M27 26 L35 20.5", 2.6, WHITE, opacity=0.8) + line("M48 23 L55 18 M50 31 H57 M48 39 L55 44", 4.5, WHITE))


def silent_horn():
    horn_alone = (gradient("horn", SILVER, GREY) + shape("M10 27 H20 L40 13 V49 L20 38 H10 Z", "url(#horn)", rounding=3)
                  + shape("M10 27 H17 V38 H10 Z", GREY_DARK, rounding=3) + line("M18 41 L21 53", 7, GREY_DARK))
    return horn_alone + line("M48 17 L14 51", 10, NIGHT) + line("M48 17 L14 51", 5, CORAL)


def pocket_money():
    """A coin with the money's own sign: a hairpin bend and its finish line."""
    sign = "M19.5 44.5 H26.5 Q19 37 19 29.5 Q19 17.5 32 17.5 Q45 17.5 45 29.5 Q45 37 37.5 44.5 H44.5 M27 30.5 H37"
    return (gradient("note", GREEN_LIGHT, GREEN_DEEP) + circle(32, 33.5, 26.5, GREEN_DARK) + circle(32, 31, 26, "url(#note)")
            + circle(32, 31, 21.5, GREEN_DARK, opacity=0.3) + line(sign, 8.5, GREEN_DARK) + line(sign, 5, WHITE))


def sale_tag():
    tag = "M29 9 H51 Q55 9 55 13 V35 L32 57 L7 32 Z"
    percent = circle(24, 29, 4.2, "none", stroke=WHITE, stroke_width=3.6) + circle(37, 39, 4.2, "none", stroke=WHITE, stroke_width=3.6) + line("M35 25.5 L27 42.5", 4)
    return (gradient("tag", CORAL_LIGHT, CORAL_DEEP) + shape(tag, CORAL_DARK, rounding=1.5) + element("g", shape(tag, "url(#tag)", rounding=1), transform="translate(0 -1.8)")
            + circle(46.5, 16.5, 4.6, NIGHT) + circle(46.5, 16.5, 2.2, WHITE) + percent)


RIMMED = {"Video": film(shape("M27 23 L39 30 L27 37 Z", rounding=2.5)), "NoVideo": no_film(), "AdsOn": horn(), "AdsOff": silent_horn(),
          "Money": pocket_money(), "SaleTag": sale_tag()}
