"""What is for sale, and how players are grouped by what they have bought."""
import math

from catalogue import LEAGUES, rounded
from chests import chest, currency, drop
from rates import COINS_PER_GEM, PART_PRICES, PRODUCT, reward

# The first gem pack gives this many for a cent of pocket money. Each larger pack is a tenth better than the one before.
GEMS_PER_CENT = 0.81
GEM_PACKS = [99, 499, 999, 1999]
COIN_PACKS = [40, 200, 800]
# Cents, for players who have bought nothing or little, something, and much.
OFFER_SIZES = [99, 299, 799]
# What an offer's chest holds beside coins and gems. The parts are named, so that a player knows what they pay for.
OFFERS = {
    "speed": ["PART_ENGINE", "PART_TURBO", "PART_LONGER_NITRO"],
    "drift": ["PART_STEERING", "PART_BLUE_BOOST_GENERATION", "PART_PURPLE_BOOST_WINDOW"],
    "tricks": ["PART_BATTERY_AMOUNT", "PART_BOMB_RADIUS", "PART_QUICKER_HIT_RECOVERY"],
    "treasure": [],
}
# Each lasts two days. The player chooses one of a pair.
OFFER_ROTATION = [["speed"], ["drift", "tricks"], ["treasure"], ["tricks", "speed"]]
# The names that the game gives them, from the lowest on, and the multiple of the smallest price that each buys for.
SEGMENTS = {"Segment5": 1, "Segment10": 2, "Segment20": 3, "Segment30": 5, "Segment50": 8, "Segment80": 12}
# Parts for the kart on offer, for as many cents.
KART_BUNDLES = {"handful": 99, "box": 199, "crate": 349, "trolley": 499, "van": 799, "warehouse": 1199}
LEAGUE_BUNDLES = {"bronze": 2, "silver": 4, "gold": 6, "master": 8}


class Goods:
    """One thing for sale: what is sold, how the shop shows it, what the store takes for it, and the chest in it."""

    def __init__(self, category, name, price, *rewards, cents=None, header=None, sprite=None, bonus=None, box=None,
                 **more):
        amount, paid_in = price
        self.category, self.cents, self.chest = category, cents, box
        self.item = {"Name": name, "prices": [{"amount": amount, "currency": paid_in}], "rewards": list(rewards), **more}
        self.look = {"Category": category, "Header": header or f"SHOP_HEADER_{category.upper()}", "ItemID": name,
                     "Sprite": sprite or name.removeprefix(PRODUCT), **(bonus or {})}


def product(category, name, cents, *rewards, **more):
    """For pocket money: the store knows its price."""
    return Goods(category, PRODUCT + name, (0, "iap"), *rewards, cents=cents, **more)


def packs(category, what, prices, amount_for, make):
    """The bubble tells how much more a pack gives for its price than the first."""
    amounts = [rounded(amount_for(price) * 1.1 ** step) for step, price in enumerate(prices)]
    for step, (price, amount) in enumerate(zip(prices, amounts)):
        more = int(100 * (amount / price) / (amounts[0] / prices[0]) - 100)
        value = {"ValueBubbleText": "SHOP_VALUE_MORE", "ValueBubbleNumber": str(more)} if step else {}
        yield make(category, step + 1, price, reward("CURRENCY", what, amount), **value)


def bundle(name, cents, times, parts, rarities, title, **more):
    """Worth `times` the gems that its price buys: a part of it in gems, a part in kart parts, and the rest in coins."""
    worth = cents * GEMS_PER_CENT * times * COINS_PER_GEM
    gems = rounded(worth * 0.4 / COINS_PER_GEM)
    stacks = {part: rounded(max(worth * 0.15 / len(parts) / PART_PRICES[rarities[part]], 1)) for part in parts}
    coins = worth - gems * COINS_PER_GEM - sum(count * PART_PRICES[rarities[part]] for part, count in stacks.items())
    drops = [currency("diamonds", gems), currency("coins", 50 * math.ceil(coins / 50))]
    drops += [drop("PART", count, partName=part) for part, count in stacks.items()]
    return product("special", name, cents, reward("CHEST", name), box=chest(name, "gold", [[each] for each in drops]),
                   header=f"SHOP_BUNDLE_{title.upper()}", sprite=f"bundle_{title}",
                   bonus={"bonusContent": ["ROAD_REWARD_PARTS"], "bonusContentParam": [str(sum(stacks.values()))]}
                   if parts else None,
                   ValueBubbleText="SHOP_VALUE_TIMES", ValueBubbleNumber=str(times), **more)


def bundles(rarities):
    yield bundle("bundle_starter", 299, 4, ["PART_ENGINE", "PART_STEERING"], rarities, "starter", IsNonConsumable=True)
    yield bundle("bundle_starter_1", 499, 4, ["PART_ENGINE", "PART_STEERING"], rarities, "starter",
                 IsNonConsumable=True)
    for title, league in LEAGUE_BUNDLES.items():
        yield bundle(f"bundle_league{league}", 199 + 100 * league, 3, OFFERS["speed"] + OFFERS["drift"], rarities, title,
                     minimumRecordSkillRating=LEAGUES[league][1], IsNonConsumable=True)
    for title, parts in OFFERS.items():
        for size, cents in enumerate(OFFER_SIZES, 1):
            yield bundle(f"bundle_{title}{size}", cents, 2, parts, rarities, title)


def gift():
    """For who wanted the game before it was out. Its card is shown once."""
    contents = chest("prereg", "gold", [[currency("diamonds", 100)], [currency("coins", 1000)]])
    return product("special", "prereg", 0, reward("CHEST", "prereg"), box=contents, header="SHOP_BUNDLE_FANS",
                   sprite="bundle_treasure", IsNonConsumable=True)


def goods(parts):
    """All that has a tile or a card, in the shop's order."""
    yield gift()
    yield from bundles({part["Name"]: part["Rarity"] for part in parts})
    for segment, (size, cents) in enumerate(KART_BUNDLES.items()):
        # Two neighbours are offered together.
        yield product("special", f"bundle_kart_{segment}", cents, reward("DYNAMIC_CHEST", f"KARTOFFER{segment}"),
                      header=f"SHOP_BUNDLE_KART_{size.upper()}", sprite=["bundle_speed", "bundle_drift"][segment % 2])
    yield Goods("chests", "shopVideoChest", (0, "video"), reward("CHEST", "shopVideoChest"), header="SHOP_CHEST_FREE")
    for size, gems in [("Small", 50), ("Large", 135), ("Huge", 320)]:
        yield Goods("chests", f"shopChest{size}", (gems, "diamonds"), reward("CHEST", f"shopChest{size}"),
                    header=f"SHOP_CHEST_{size.upper()}")
    yield from packs("diamonds", "diamonds", GEM_PACKS, lambda cents: cents * GEMS_PER_CENT,
                     lambda category, step, cents, *rewards, **value:
                     product(category, f"gems{step}", cents, *rewards, **value))
    yield from packs("coins", "coins", COIN_PACKS, lambda gems: gems * COINS_PER_GEM,
                     lambda category, step, gems, *rewards, **value:
                     Goods(category, f"coins{step}", (gems, "diamonds"), *rewards, **value))


def hidden_goods():
    """Sold elsewhere, or given away."""
    for name, cents in [("zestpass", 499), ("zestpass10", 999), ("zestpass_discount", 299),
                        ("zestpass10_discount", 699)]:
        yield product("special", name, cents)
    yield product("special", "noads", 399, IsNonConsumable=True, IsNonConsumableIOS=True)
    yield Goods("special", "blueprint", (10, "diamonds"), reward("BLUEPRINT", ""))
    yield Goods("special", "zestpassTierSkip", (60, "diamonds"))
    # What the game copies for each deal of the day.
    yield Goods("dailydeals", "dailypurchasable", (0, "diamonds"), reward("SKIN", ""))


def purchasable_items(parts):
    return [each.item for each in [*goods(parts), *hidden_goods()]]


def shop_items(parts):
    deal = {"Category": "dailydeals", "Header": "SHOP_HEADER_DAILYDEALS", "ItemID": "dailyshopitem", "Sprite": ""}
    return [each.look for each in goods(parts)] + [deal]


def bundle_chests(parts):
    return [each.chest for each in goods(parts) if each.chest]


def store_prices(parts):
    """Of the products that the local store sells for pocket money."""
    return {each.item["Name"]: each.cents / 100 for each in [*goods(parts), *hidden_goods()] if each.cents is not None}


def deals():
    """Of the day: how many of each kind, on Sundays too, and how many copies of a part one deal gives."""
    return {"Count": 3, "SundayCount": 6, "Copies": {"COMMON": 10, "RARE": 4, "EPIC": 1}}


def live_offers():
    """Those of a purchaser segment take turns."""
    return [{"Segment": segment, "Name": f"offer_{'_'.join(titles)}", "Sprite": f"bundle_{titles[0]}",
             "Header": f"SHOP_BUNDLE_{titles[0].upper()}" if len(titles) == 1 else "SHOP_OFFER_PAIR",
             "Products": [f"{PRODUCT}bundle_{title}{1 + index // 2}" for title in titles],
             "Subtitle": "SHOP_OFFER_SHORT", "Repurchasable": True}
            for index, segment in enumerate(SEGMENTS) for titles in OFFER_ROTATION]


def purchaser_segmentation():
    rules = [{"Segment": name, "PricePoint": point, "RequiredLTVRevenue": 2 * point * min(index, 1),
              "RequiredBiggestPurchase": point * min(index, 1), "RequiredPurchaseCount": index,
              "AveragePurchaseMultiplierToLowerSegment": 2.5} for index, (name, point) in enumerate(SEGMENTS.items())]
    return {"ProductInRelationToMultipliers": PRODUCT + "gems1", "ProductPriceNormalizationDivisor": 1,
            "DaysSincePurchaseToLowerSegment": 21, "SegmentationRules": rules}
