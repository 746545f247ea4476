"""The medals of the time trials."""

from drawing import *


def medal(light, deep, dark, ribbon, ribbon_dark, points=5):
    return (gradient("rim", mix(light, WHITE, 0.5), deep) + gradient("face", deep, light)
            + shape("M38 7 H50 L38 28 H28 Z", ribbon_dark, rounding=1) + shape("M14 7 H26 L36 28 H26 Z", ribbon, rounding=1)
            + circle(32, 39.5, 18.5, dark) + circle(32, 38.5, 17.5, "url(#rim)") + circle(32, 38.5, 13.5, "url(#face)")
            + shape(star_path(32, 40.5, 9, 4.2, points), dark, rounding=1)
            + shape(star_path(32, 39, 9, 4.2, points), WHITE, rounding=1))


RIMMED = {
    "MedalChampion": medal(VIOLET_LIGHT, VIOLET_DEEP, VIOLET_DARK, YELLOW_LIGHT, YELLOW_DEEP, points=4),
    "MedalGold": medal(YELLOW_LIGHT, YELLOW_DEEP, YELLOW_DARK, CORAL_LIGHT, CORAL_DEEP),
    "MedalSilver": medal(mix(SILVER, WHITE, 0.5), mix(SILVER, GREY, 0.4), GREY_DARK, SKY_LIGHT, SKY_DEEP),
    "MedalBronze": medal(mix(BRONZE, WHITE, 0.35), BRONZE, mix(BRONZE, NIGHT, 0.45), GREEN_LIGHT, GREEN_DEEP),
}
