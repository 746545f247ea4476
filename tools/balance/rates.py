"""The few rates that prices and rewards follow from, and the form of a reward."""

PRODUCT = "com.orvalis.vantor_"
HOUR = 3600
COINS_PER_GEM = 15
# Coins for a copy, by rarity.
PART_PRICES = {"COMMON": 10, "RARE": 40, "EPIC": 250, "LEGENDARY": 1500}


def reward(kind, what, amount=1):
    return {"max": amount, "min": amount, "type": kind, "typeInfo": what}
