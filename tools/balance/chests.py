"""Every chest: what it holds, where it is won, and the trophy road."""
from collections import namedtuple

import catalogue
from catalogue import END_RANK, KARTS, RARITIES, TRACKS, paint_job

# Of the driver's items and kart looks that chests hold, by rarity.
LOOK_SHARES = [0.5, 0.3, 0.15, 0.05]


def drop(kind, least=1, most=None, chance=1, **what):
    return {"chance": round(chance, 4), "max": most or least, "min": least, "type": kind, **what}


def currency(name, least, most=None, chance=1):
    return drop("CURRENCY", least, most, chance, typeInfo=name)


def part_drop(rarity, mean):
    if mean < 1:
        return drop("PART", chance=mean, typeInfo=rarity)
    return drop("PART", round(mean * 0.8), round(mean * 1.2), typeInfo=rarity)


def look_group(chance):
    """Something to wear or to show. The server takes one that the player still lacks."""
    return [drop(kind, chance=chance * weight * share, typeInfo=rarity)
            for kind, weight in [("SKIN", 0.55), ("CAR_SKIN", 0.37)]
            for rarity, share in zip(RARITIES, LOOK_SHARES)] + [drop("EMOTE", chance=chance * 0.08)]


def mixed_groups(size):
    """The contents of a chest that is `size` times the smallest one. A group gives at most one of its drops."""
    common_stacks = 1 if size < 3 else 2
    blueprints = [drop("BLUEPRINT", 1, 1 + size // 4, min(0.5, 0.06 * size), carName=kart.id)
                  for kart in KARTS if kart.blueprints and not kart.trophies]
    return [[currency("coins", 80 * size, 120 * size)],
            *[[part_drop("COMMON", 3 * size / common_stacks)]] * common_stacks,
            *[[part_drop(rarity, size / share)] for rarity, share in zip(RARITIES[1:], [1, 8, 80])],
            [currency("powerpoints", 2 * size, 3 * size)],
            [currency("diamonds", 1 + size // 3, 2 + size // 2, min(1, 0.12 * size))],
            blueprints, look_group(min(1, 0.1 * size))]


def chest(name, look, groups, seconds=0, **more):
    return {"Name": name, "ChestVisuals": look, "WaitSeconds": int(seconds), **more, "Drops": groups}


def once(name, look, groups, **more):
    return chest(name, look, groups, CanClaimOnce=True, **more)


def look_of(size):
    return next(look for least, look in [(25, "legend"), (12, "magic"), (6, "gold"), (3, "silver"), (0, "wood")]
                if size >= least)


def mixed_chest(name, size, look=None, **more):
    return chest(name, look or look_of(size), mixed_groups(size), **more)


# League races

RaceChest = namedtuple("RaceChest", "name size minutes in_twenty")
# The smallest is ready two races later, the largest the next morning.
RACE_CHESTS = [RaceChest("raceChestSmall", 1, 5, 11), RaceChest("raceChestLarge", 3, 30, 6),
               RaceChest("raceChestHuge", 8, 180, 2), RaceChest("raceChestMagic", 14, 480, 1)]


def race_draw():
    """The server draws one of these names."""
    return [each.name for each in RACE_CHESTS for _ in range(each.in_twenty)]


# The first cup

# Seconds to wait and contents. The lessons in the menus upgrade the first chest's part and put on the second's hat.
FIRST_CUP = [(3, [[currency("coins", 50)], [drop("PART", 2, partName="PART_ENGINE")]]),
             (5, [[currency("coins", 100)], [drop("SKIN", skinName="HatBeanie")]]),
             (10, [[currency("coins", 150)], [drop("PART", 3, partName="PART_STEERING")],
                   [drop("PART", 3, partName="PART_GEARBOX")]]),
             (60, [[currency("coins", 200)], [currency("diamonds", 10)], [drop("PART", 5, partName="PART_ENGINE")],
                   [part_drop("RARE", 2)]])]


def first_cup_chests():
    return [once(f"ftueLeagueChest{number}", "career", groups, seconds=seconds)
            for number, (seconds, groups) in enumerate(FIRST_CUP, 1)]


# The trophy road, which pictures a step by the first drop of its chest

Prize = namedtuple("Prize", "look drop")


def purse(name, amount):
    return Prize({"diamonds": "gems"}.get(name, name), currency(name, amount))


def stack(rarity, amount):
    return Prize("part" + rarity.capitalize(), drop("PART", amount, typeInfo=rarity))


def box(name):
    return Prize(look_of(next(each.size for each in RACE_CHESTS if each.name == name)), drop("CHEST", typeInfo=name))


def outfit(rarity):
    return Prize("skin", drop("SKIN", typeInfo=rarity))


def wear(name):
    return Prize("skin", drop("SKIN", skinName=name))


def paint(kart_id, number):
    kart = next(each for each in KARTS if each.id == kart_id)
    return Prize("paint", drop("CAR_SKIN", carSkinName=paint_job(kart, number)))


def trail(name):
    return Prize("trail", drop("CAR_SKIN", carSkinName="TRAIL_" + name))


def emote(name):
    return Prize("emote", drop("EMOTE", emoteName=name))


ROAD_KARTS = sorted((kart for kart in KARTS if kart.trophies), key=lambda kart: kart.trophies)
# A track, and the mirrored races, show on the road only beside a step at the very trophies that open them.
ROAD = {
    150: purse("coins", 300), 200: stack("COMMON", 15), 250: emote("Laugh"),
    400: box("raceChestLarge"), 500: trail("PETALS"), 600: purse("diamonds", 30),
    800: stack("RARE", 10), 900: outfit("RARE"), 1000: box("raceChestHuge"),
    1100: purse("coins", 1000), 1200: paint("KART_DIRT", 3), 1400: stack("EPIC", 4), 1500: purse("diamonds", 60),
    1650: box("raceChestHuge"), 1800: outfit("EPIC"), 1950: purse("coins", 2000),
    2300: stack("EPIC", 8), 2450: trail("RAINBOW"), 2600: purse("coins", 3000), 2800: box("raceChestMagic"),
    3000: stack("LEGENDARY", 2), 3200: purse("diamonds", 100), 3400: paint("KART_HOTROD", 4),
    3600: emote("Champion"), 3900: box("raceChestMagic"), 4200: purse("coins", 6000), 4500: trail("COMET"),
    4800: stack("LEGENDARY", 4), 5100: purse("diamonds", 200),
    END_RANK: wear("HeadwearHalo"),
}


def road_chests():
    """With their trophies. The game looks for a kart's step among the chests that have "league" in their name."""
    karts = [(kart.trophies, once(f"leagueChest{number}", "kart",
                                  [[drop("CAR", carName=kart.id)], [currency("coins", 200 + 300 * number)]]))
             for number, kart in enumerate(ROAD_KARTS)]
    return karts + [(rank, once(f"roadChest{rank}", prize.look, [[prize.drop]])) for rank, prize in ROAD.items()]


def road_steps():
    def picture(each):
        return "chest" if each["Drops"][0][0]["type"] == "CHEST" else each["ChestVisuals"]
    steps = [{"ItemID": each["Name"], "Sprite": picture(each), "TrophyCount": rank} for rank, each in road_chests()]
    steps.append({"ItemID": "", "Sprite": "timetrial", "TrophyCount": catalogue.TIME_TRIAL_RANK})
    return sorted(steps, key=lambda step: step["TrophyCount"])


# The season pass

# Each season's own: one for everybody, and three for who has the pass. With luck they come out of other chests, too.
PASS_PRIZES = [
    (wear("HeadwearPhones"), emote("Cheeky"), paint("KART_KART", 4), wear("TopArmour")),
    (wear("HatCowboy"), emote("Dizzy"), paint("KART_DIRT", 4), wear("ExtraJetpack")),
    (wear("CrestShark"), emote("Starstruck"), paint("KART_HOTROD", 3), wear("ExtraWings")),
    (wear("MaskShades"), emote("Love"), paint("KART_BUGGY", 4), wear("HatCrown")),
    (wear("HeadTiger"), emote("Sleepy"), paint("KART_SPORT", 3), wear("CrestDragon")),
    (wear("HatWizard"), emote("Cry"), paint("KART_QUAD", 4), wear("EyesStars")),
]


def pass_chest(prize):
    """Named after what it holds."""
    item = next(value for member, value in prize.drop.items() if member.endswith("Name"))
    return chest(f"zestPass{prize.look.capitalize()}{item}", prize.look, [[prize.drop]])


# The career and the time trials

def career_claims():
    """Each chest on a cup's map, with the levels and locks on the way to it."""
    def behind(cup, nodes, index, levels, medals):
        node = nodes[index]
        if node["type"] == "LEVEL":
            levels = levels + [node["levelNodeIndex"]]
        medals = max(medals, node.get("lockRequiredMedals", 0))
        if node["type"] == "REWARD":
            yield {"Chest": node["rewardID"], "Source": "career", "Cup": cup, "Levels": levels, "Medals": medals}
        for child in node.get("childNodeIndices", []):
            yield from behind(cup, nodes, child, levels, medals)
    return [claim for cup, content in enumerate(catalogue.career_cups())
            for claim in behind(cup, content["nodeDatas"], 0, [], 0)]


def career_chests():
    """The last number of the name tells which of its cup's three it is; the third lies behind the boss."""
    def made(claim):
        size = [2, 4, 8][int(claim["Chest"][-1]) - 1] * (2 + claim["Cup"]) // 2
        return mixed_chest(claim["Chest"], size, "career", CanClaimOnce=True)
    return [made(claim) for claim in career_claims()]


def time_trial_chests():
    return [mixed_chest(name, size, CanClaimOnce=True)
            for track in TRACKS for (name, _), size in zip(catalogue.ghosts(track), [1, 3, 6, 12])]


def claims():
    """What earns each one-time chest that is not on the trophy road."""
    first_cup = len(catalogue.career_cups())
    return ([{"Chest": each["Name"], "Source": "ftue", "Cup": first_cup, "Levels": [level]}
             for level, each in enumerate(first_cup_chests())]
            + career_claims()
            + [{"Chest": name, "Source": "timetrial", "Track": track, "Seconds": seconds}
               for track in TRACKS for name, seconds in catalogue.ghosts(track)]
            + [{"Chest": "deeplinkReward", "Source": "deeplink"}, {"Chest": "discordJoin", "Source": "discord"}])


def login_chests():
    """A week of them; the last day brings the best one."""
    days = [("coins", [[currency("coins", 150)]]), ("wood", mixed_groups(1)), ("gems", [[currency("diamonds", 5)]]),
            ("wood", mixed_groups(1)), ("partRare", [[part_drop("RARE", 2)]]), ("wood", mixed_groups(1)),
            ("silver", mixed_groups(4))]
    return [chest(f"loginChest{day}", look, groups) for day, (look, groups) in enumerate(days, 1)]


def types():
    races = [mixed_chest(each.name, each.size, seconds=each.minutes * 60) for each in RACE_CHESTS]
    # The sponsor's is earned with twenty videos.
    videos = [mixed_chest(name, size, VideoCurrency=token) for name, size, token in
              [("shopVideoChest", 1, "shopVideoChestToken"), ("sponsorChest", 14, "sponsorChestToken"),
               ("extraChest", 1, "extraChestToken")]]
    seasons = [mixed_chest(f"seasonChest{tier}", size, look) for tier, (size, look) in
               enumerate([(2, "season"), (6, "season"), (14, "seasonStars"), (30, "seasonCrown")])]
    others = [mixed_chest(name, size) for name, size in
              [("testChest", 1), ("questChest", 1), ("shopChestSmall", 4), ("shopChestLarge", 12), ("shopChestHuge", 32),
               ("zestPassChest1", 2), ("zestPassChest2", 6), ("zestPassBonus", 4), ("clanDailyChest", 2),
               ("clanWeeklyChest", 10), ("discordJoin", 3), ("partyChest1", 2), ("partyChest2", 4),
               ("partyChest3", 10), ("eventLoginChest", 4)]]
    singles = [*[pass_chest(prize) for prizes in PASS_PRIZES for prize in prizes],
               *login_chests(), chest("welcomeBack", "coins", [[currency("coins", 500)]]),
               chest("eventExtraCoins", "coins", [[currency("coins", 30)]]),
               chest("rewardedInterstitialRewardChest", "coins", [[currency("coins", 60)]],
                     VideoCurrency="rewardedInterstitialToken"),
               chest("zestPassCoins", "coins", [[currency("coins", 300)]]),
               chest("zestPassGems", "gems", [[currency("diamonds", 30)]]),
               once("deeplinkReward", "paint", [[paint("KART_KART", 3).drop]])]
    offers = [chest(f"kartpartoffer{amount}_{kart.word}", "gold",
                    [[drop("PART", amount, typeInfo="RARE", carName=kart.id)],
                     [drop("PART", amount // 5, typeInfo="EPIC", carName=kart.id)]])
              for kart in KARTS for amount in (5, 10, 20, 30, 50, 80)]
    return (races + first_cup_chests() + [each for _, each in road_chests()] + career_chests() + time_trial_chests()
            + seasons + videos + others + singles + offers)
