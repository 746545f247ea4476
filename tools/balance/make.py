#!/usr/bin/python3
"""Writes the game's balance into content/Backend: DefaultShared.json, DefaultUser.json, ServerBalance.json and
StorePrices.json.

Prices and rewards follow from a few rates, so that they stay in proportion when one of them is tuned:

- A league race takes two minutes. A place on the podium gives a chest, a lower one stars towards the next.
- The smallest chest holds about 100 coins and three common parts; a gem is worth 15 coins or ten minutes of waiting.
- A kart's ten levels take about 5 races at first and 60 at the end, whichever statistic the kart grows by.
- A common part is at its maximum after two or three months of daily play. Rarer ones have fewer, dearer steps.
- About as many parts wait for copies as for coins, in the first week and in the third month.
- Five karts lie on the trophy road. The last two are collected as blueprints.

Parts, driver's items, emotes, the career's maps and the ghosts' times are read from the content, so run this after a
change to them. How karts and parts drive is in their definitions.
"""
import json

import catalogue
import chests
import clans
import progress
import shop
from catalogue import CONTENT, END_RANK, KARTS, LEAGUES, RARITIES, TRACKS, paint_job, parts, rounded
from rates import COINS_PER_GEM, PART_PRICES, PRODUCT

RACES_PER_LEVEL = [5, 8, 12, 17, 23, 30, 39, 49, 60]
TROPHIES_PER_FIRST_RACE = 10
# Reached with the first cup's last chest.
FIRST_CUP_END = TROPHIES_PER_FIRST_RACE * len(chests.FIRST_CUP)

# name: (start amount, cap or 0, hours until the next grant or 0, amount of a grant)
CURRENCIES = {
    "coins": (500, 0, 0, 0), "diamonds": (50, 0, 0, 0), "powerpoints": (20, 0, 0, 0), "chestTokens": (0, 3, 0, 0),
    "chestHalveToken": (2, 2, 6, 1), "zestPassToken": (0, 0, 0, 0), "zestPassFreeToken": (300, 300, 3, 30),
    "sponsorChestToken": (1, 1, 8, 1), "shopVideoChestToken": (3, 3, 4, 1), "extraChestToken": (3, 3, 6, 1),
    "questRerollToken": (1, 1, 24, 1), "questTimerSkipToken": (1, 1, 24, 1), "kartOfferToken": (1, 1, 48, 1),
    "leagueEventToken": (10, 10, 24, 10), "rewardedInterstitialToken": (3, 3, 8, 1),
}


# Karts and parts

def cosmetic(name, rarity):
    """Without a rarity it is everybody's."""
    prices = {None: 0, "COMMON": 40, "RARE": 100, "EPIC": 250, "LEGENDARY": 600}
    return {"AlwaysUnlocked": rarity is None, "Name": name, "Price": prices[rarity], "Rarity": rarity or "COMMON"}


# By rarity; None is free.
TRAILS = {None: "NONE SPARKS", "COMMON": "PETALS", "RARE": "BUBBLES CONFETTI", "EPIC": "RAINBOW", "LEGENDARY": "COMET"}
DECALS = {None: "NO_DECAL STAR", "COMMON": "HEART SMILE CHEQUERS PAW", "RARE": "BOLT BLOSSOM TARGET",
          "EPIC": "FLAME GHOST WINGS", "LEGENDARY": "CROWN"}


def cosmetics(prefix, names_by_rarity):
    return [cosmetic(prefix + name, rarity) for rarity, names in names_by_rarity.items() for name in names.split()]


def part_upgrade_prices():
    copies = [1, 2, 4, 8, 15, 25, 40, 60, 90, 130]
    coins = [20, 40, 80, 150, 300, 550, 900, 1500, 2500, 4000]
    # A rarer part skips the cheap first steps, but needs as few copies at its start as a common one.
    return {rarity: [{"coins": price, "parts": count, "xp": price // 6} for price, count in zip(coins[skip:], copies)]
            for rarity, skip in zip(RARITIES, [0, 2, 4, 6])}


def cars():
    entries = [{
        "BlueprintCount": kart.blueprints, "IsEnabled": True, "Name": kart.id, "OrderNumber": index,
        "Parts": parts()[index::len(KARTS)], "ScratchCount": 0 if kart.trophies else kart.blueprints,
        "Skins": [cosmetic(paint_job(kart, number), rarity) for number, rarity in enumerate([None, None] + RARITIES[1:])],
        "LevelRequirements": [rounded(races * kart.per_race) for races in RACES_PER_LEVEL],
        "LevelRequirementStat": kart.stat,
        # Part upgrades give experience to the first kart only, a sixth of their price.
        "LevelXps": [rounded(races * (10 + 5 * level)) for level, races in enumerate(RACES_PER_LEVEL)],
    } for index, kart in enumerate(KARTS)]
    entries[0]["PartUpgradePrices"] = part_upgrade_prices()
    return entries


def car_settings():
    # The races that earn a level also earn its price, and more of them as the levels rise.
    return {"SkipCurrency": "powerpoints", "LevelPointCosts": [races * 4 for races in RACES_PER_LEVEL],
            "LevelCoinCosts": [rounded(races * (30 + 8 * level)) for level, races in enumerate(RACES_PER_LEVEL)]}


# Progression

def league_end(league):
    return LEAGUES[league + 1][1] if league + 1 < len(LEAGUES) else END_RANK


def leagues():
    def entry(league, name, start):
        # Rookies can't lose trophies; at the top the last place loses what the first one wins.
        loss = (league / (len(LEAGUES) - 1)) ** 1.5
        deltas = [round(gain - loss * share) for gain, share in zip([30, 22, 14, 8, 4, 0], [0, 4, 8, 14, 22, 30])]
        skill = {"atStartRank": round(0.1 + 0.09 * league, 2), "atEndRank": round(0.19 + 0.09 * league, 2),
                 "variance": 0.1}
        identifier = name.upper().replace(" ", "_")
        return {"FriendlyName": name, "ID": identifier, "Icon": name.split()[0], "StartRank": start,
                "Rank": {"DeltaRanks": deltas, "EloPerPlayer": 2, "EloRange": 400},
                "Bots": [{"Difficulty": skill, "ID": identifier + "_BOT", "Kart": KARTS[min(league, 7)].id,
                          "speedMultiplier": round(0.85 + 0.15 * league / (len(LEAGUES) - 1), 2),
                          "averageRank": (start + league_end(league)) // 2}]}
    return [entry(league, name, start) for league, (name, start) in enumerate(LEAGUES)]


# Races and switches

def weapons():
    """The further behind the leader, the more an item helps to catch up; the leader only gets to defend."""
    leading = {"COIN": 40, "MINE": 25, "HORN": 20, "TNT": 15}
    close = {"ROCKET": 25, "BOMB": 20, "BOOST": 20, "COIN": 10, "HORN": 10, "TNT": 9, "MINEX3": 6}
    behind = {"BOOST": 30, "ROCKET": 18, "EXP_BOOST": 15, "BOOSTX3": 15, "ROCKETX3": 10, "BOMB": 7, "OVERCHARGE": 5}
    far = {"BOOSTX3": 30, "OVERCHARGE": 25, "EXP_BOOST": 15, "BIG_ROCKET": 15, "EMP": 10, "ROCKETX3": 5}

    def row(*areas):
        return [{"length": length, "possibleItems": items} for length, items in areas]
    # The field stays within about a hundred metres, so the place counts for more than the distance.
    chasers = [row((near, close), (middle, behind), (1000, far))
               for near, middle in [(60, 90), (45, 65), (30, 50), (15, 45), (0, 45), (0, 35), (0, 25)]]
    return {"itemDrops": [row((1000, leading))] + chasers,
            "limits": {"EMP": {"GlobalCooldown": 60, "LimitPerPlayer": 0},
                       "BIG_ROCKET": {"GlobalCooldown": 30, "LimitPerPlayer": 0}},
            "maxConsecutiveWeaponCount": 2,
            "configurations": {
                "EMP": {"maxDurationPerPosition": [6, 5.5, 5, 4.5, 4, 3.5], "instantMultiplier": 0.9,
                        "maxMultiplier": 0.26},
                "OVERCHARGE": {"length": 7, "decayRatePerPosition": [2.0, 1.5, 1.2, 1.0, 0.9, 0.8, 0.7]}}}


def settings():
    normal = {"SegmentName": "Normal", "IsSegmentEnabled": True}
    return {
        "EarlyChestPurchase": {"Max": 60, "Min": 1, "Rounder": 1, "MinutesPerGem": 10},
        # The intro is two flights of 2.5 s and an orbit of 2 s.
        "Race": {"CountdownTime": 3, "IntroTime": 7, "AllowSceneLoadTime": 15},
        "Matchmaking": {"ChestNames": chests.race_draw(),
                        "MinRankRange": 100, "PlayerCount": 6, "RankRange": 0.25, "TokenAmounts": [3, 3, 3, 2, 1, 1],
                        "WaitForPlayersTime": 8, "WaitTime": 10},
        # "None" is the name of the running test while there is none.
        "ABSettings": [{**normal, "SegmentName": name, "FeatureFlags": []} for name in ("Normal", "None")],
        "EconomyABSettings": [{**normal, "CoinMultiplier": 1, "GemMultiplier": 1}],
        "OfferABSettings": [{**normal, "ProductId": PRODUCT + "bundle_starter"}],
        "MultiplayerExtrapolation": True, "TrophiesPerFtueRace": TROPHIES_PER_FIRST_RACE, "TokensPerChest": 3,
        "CoinsToGemRatio": COINS_PER_GEM, "UseTestAds": True, "VideoRewardChest": "extraChest",
        "FallbackChest": "raceChestSmall", "FinishTimeLimit": 25, "DisableIapAndroid": False, "DisableIapIOS": False,
        "DisableFtueGates": False, "DisableFtueGatesIOS": False, "EnableFtueRecording": False,
        "EnableKartSegmentOffer": True, "HighscoresIncludePositions": True, "KeepPreviousLevels": 8,
        "ForceMaintenance": False,
        "Maintenance": {"ScheduledMaintenance": False, "MaintenanceStartTime": "",
                        "MaintenanceNotifyMinutesBeforeStart": 30, "MaintenanceLengthMinutes": 60},
        "CustomMaintenanceText": "", "Parts": {"RarityPrices": PART_PRICES}, "PreRegRewardId": PRODUCT + "prereg",
        "PreRegRewardDate": "2026-01-01T00:00:00Z", "UseSyncedTime": True, "CurrentEulaVersion": 1}


BOT_NAMES = ["Pip", "Marlo", "Zuzu", "Bram", "Nyla", "Otto", "Juniper", "Tavi", "Kiko", "Rusty", "Wren", "Dash",
             "Sprocket", "Mika", "Fennel", "Lio", "Bolt Betty", "Gearhart", "Noor", "Skid Sid", "Yara", "Pistachio",
             "Hubcap", "Tilda", "Zephyr", "Momo", "Axel", "Clover", "Ravi", "Turbo Tess"]


def shared():
    return {
        "AdSettings": {"UseRewardedInterstitials": True, "InterstitialRacesRequired": 2, "EnableBidstackAds": True,
                       "EnableAdvertyAds": False},
        "BotNames": {"Regions": {"EU": BOT_NAMES}},
        "Settings": settings(),
        "Weapons": weapons(),
        "Cars": cars(),
        "CarSettings": car_settings(),
        "ChestTypes": chests.types() + shop.bundle_chests(parts()),
        "Rank": {"EndGameRank": END_RANK, "SeasonResetRank": 3600, "StartRank": 0, "FtueEndRank": FIRST_CUP_END,
                 "ChestOpenToGarageTutorial": 50, "TrophyRoadTutorial": chests.ROAD_KARTS[0].trophies,
                 "ShopTutorial": 200, "InterstitialAdsMinRank": 300, "MirroredLeagueRaces": catalogue.MIRRORED_RANK,
                 "Teams": 100, "TimeTrial": catalogue.TIME_TRIAL_RANK, "DiscordPopup": 600},
        "Quests": progress.quests(),
        "Leagues": leagues(),
        "Levels": [{"LevelName": name, "MinRank": rank} for name, rank in TRACKS.items()],
        # The addresses of support, terms and community are the operators' to give. A missing link is not offered.
        "Links": {},
        "LoginRewards": progress.login_rewards(),
        "News": {"Enabled": False, "Id": "none", "HeaderText": "", "DescriptionText": "", "AlwaysOnStartup": False},
        "PlayerSkinRarities": [{"Chance": chance, "Name": name, "Price": price, "DailyPrice": price and price * 3 // 4}
                               for name, chance, price in zip(RARITIES + ["IAPONLY"], [0.6, 0.28, 0.1, 0.02, 0],
                                                              [40, 80, 200, 480, None])],
        "PurchasableItems": shop.purchasable_items(parts()),
        "ShopItems": shop.shop_items(parts()),
        "LeagueRewards": chests.road_steps(),
        "Currencies": [{"DefaultAmount": amount, "HoursPerUnit": hours, "DebugSecondsPerUnit": 0, "MaxAmount": cap,
                        "Name": name} for name, (amount, cap, hours, _) in CURRENCIES.items()],
        "PurchaserSegmentation": shop.purchaser_segmentation(),
        "Clans": clans.clans(),
        "Seasons": progress.seasons(),
        "ZestPassData": progress.season_pass(),
        "SpecialEvents": progress.special_events(),
        "Events": {"CurrencyOverrides": {"ExtraTokens": {"zestPassFreeToken": {"ChangeMultiplier": 2}}}},
        # The garage shows the value without the multiplier.
        "PartBalance": {"LOSER_SPEED_BOOST": {"DefaultValue": 0.012, "MaxValue": 0.03, "CountMultiplier": 1}},
        "Parts": parts(),
        "PartRequestSettings": clans.part_requests(),
        "PartySettings": progress.parties(),
        "CarCustomizationDefs": {
            "Trails": cosmetics("TRAIL_", TRAILS),
            "Decals": cosmetics("DECAL_", DECALS)},
        "DailyRewards": {"StartRank": 50},
    }


def user():
    return {
        "UserData": {}, "Id": 0, "Username": "Player", "Country": "GLO", "Region": "EU", "SkillRating": 0,
        "VersionResult": "UP_TO_DATE",
        "Cars": [{"CarId": number, "Name": kart.id, "BlueprintCount": 0, "IsUnlocked": kart.blueprints == 0,
                  "Skins": [paint_job(kart, 0)], "Level": 1} for number, kart in enumerate(KARTS, 1)],
        "Balances": [{"Amount": amount, "Name": name, "HoursPerUnit": hours, "AmountPerUnit": grant, "MaxAmount": cap}
                     for name, (amount, cap, hours, grant) in CURRENCIES.items()],
        "Parts": [], "QuestData": {"Quests": [[], [], []]}, "BotDifficulty": 0.2}


def server_balance():
    return {"DriverItems": catalogue.driver_items(), "Emotes": catalogue.emotes(),
            "CoinsForSpare": {"PART": 10, "BLUEPRINT": 20, "SKIN": 100, "CAR_SKIN": 100, "EMOTE": 100, "CAR": 500},
            "CupSizes": [len(cup["careerLevelDefs"]) for cup in catalogue.career_cups()] + [len(chests.FIRST_CUP)],
            "Claims": chests.claims(), "LoginChests": [each["Name"] for each in chests.login_chests()],
            "Deals": shop.deals(), "LiveOffers": shop.live_offers(),
            "TeamQuestGrowth": clans.QUEST_GROWTH}


def layout(value, depth=0):
    """JSON with a record on each line, so that a change of balance reads well as a difference."""
    flat = json.dumps(value, ensure_ascii=False)
    if len(flat) < 400 or depth > 2 or (depth == 2 and len(flat) < 1000):
        return flat
    indent = "\n" + " " * (depth + 1)
    if isinstance(value, dict):
        return "{" + ",".join(f'{indent}"{key}": {layout(item, depth + 1)}' for key, item in value.items()) + "}"
    return "[" + ",".join(indent + layout(item, depth + 1) for item in value) + "]"


if __name__ == "__main__":
    for name, document in [("DefaultShared", shared()), ("DefaultUser", user()), ("ServerBalance", server_balance()),
                           ("StorePrices", shop.store_prices(parts()))]:
        (CONTENT / "Backend" / f"{name}.json").write_text(layout(document) + "\n")
