"""What is for sale, and how players are grouped by what they have bought."""
from catalogue import LEAGUES, rounded
from rates import COINS_PER_GEM, PRODUCT, reward


def item(name, amount, paid_in, *rewards, **more):
    return {"Name": name, "prices": [{"amount": amount, "currency": paid_in}], "rewards": list(rewards), **more}


def product(name, cents, *rewards, **more):
    return item(PRODUCT + name, cents, "iap", *rewards, **more)


def bundle(name, cents, chest_name, **more):
    return product(name, cents, reward("CURRENCY", "diamonds", rounded(cents * 0.8)),
                   reward("CURRENCY", "coins", rounded(cents * 8)), reward("CHEST", chest_name), **more)


def shop_shelves():
    """What has a tile in the shop, by category. Each larger pack is a tenth better than the one before."""
    return {
        "special": [bundle("bundle_starter", 299, "shopChestSmall", IsNonConsumable=True),
                    bundle("bundle_starter_1", 499, "shopChestLarge", IsNonConsumable=True)]
        + [bundle(f"bundle_league{league}", 199 + 100 * league, "shopChestLarge",
                  minimumRecordSkillRating=LEAGUES[league][1]) for league in (2, 4, 6, 8)]
        + [product(f"bundle_kart_{segment}", cents, reward("DYNAMIC_CHEST", f"KARTOFFER{segment}"))
           for segment, cents in enumerate([99, 199, 349, 499, 799, 1199])],
        "chests": [item("shopVideoChest", 1, "shopVideoChestToken", reward("CHEST", "shopVideoChest"))]
        + [item(name, gems, "diamonds", reward("CHEST", name))
           for name, gems in [("shopChestSmall", 50), ("shopChestLarge", 135), ("shopChestHuge", 320)]],
        "diamonds": [product(f"gems{step + 1}", cents,
                             reward("CURRENCY", "diamonds", rounded(cents * 0.81 * 1.1 ** step)))
                     for step, cents in enumerate([99, 499, 999, 1999])],
        "coins": [item(f"coins{step + 1}", gems, "diamonds",
                       reward("CURRENCY", "coins", rounded(gems * COINS_PER_GEM * 1.1 ** step)))
                  for step, gems in enumerate([40, 200, 800])],
    }


def purchasable_items():
    passes = [product(name, cents) for name, cents in
              [("zestpass", 499), ("zestpass10", 999), ("zestpass_discount", 299), ("zestpass10_discount", 699)]]
    return [entry for shelf in shop_shelves().values() for entry in shelf] + passes + [
        product("noads", 399, IsNonConsumable=True, IsNonConsumableIOS=True),
        product("prereg", 0, reward("CURRENCY", "diamonds", 100), IsNonConsumable=True),
        item("blueprint", 10, "diamonds", reward("BLUEPRINT", "")), item("zestpassTierSkip", 25, "diamonds"),
        item("dailypurchasable", 0, "diamonds", reward("SKIN", ""))]


def shop_items():
    entries = [(category, entry["Name"]) for category, shelf in shop_shelves().items() for entry in shelf]
    return [{"Category": category, "Header": f"SHOP_HEADER_{category.upper()}", "ItemID": name,
             "Sprite": name.removeprefix(PRODUCT)} for category, name in entries + [("dailydeals", "dailyshopitem")]]


def purchaser_segmentation():
    rules = [{"Segment": f"Segment{index}", "PricePoint": point, "RequiredLTVRevenue": 2 * point * min(index, 1),
              "RequiredBiggestPurchase": point * min(index, 1), "RequiredPurchaseCount": index,
              "AveragePurchaseMultiplierToLowerSegment": 2.5} for index, point in enumerate([1, 2, 3, 5, 8, 12])]
    return {"ProductInRelationToMultipliers": PRODUCT + "gems1", "ProductPriceNormalizationDivisor": 1,
            "DaysSincePurchaseToLowerSegment": 21, "SegmentationRules": rules}
