"""What calls players back: quests, seasons and their pass, special events, parties and the login calendar."""
from datetime import date, timedelta

from catalogue import TRACKS
from chests import PASS_PRIZES, pass_chest
from rates import COINS_PER_GEM, HOUR, reward

# Three daily quests keep a driver in the middle of the field busy for an evening of ten races. A HARD one counts only
# where the rivals are real: one lap against a single bot would do for it.
EASY = {"FINISH_X_RACES": 3, "HIT_X_PLAYERS": 8, "BEAT_X": 10, "DRIVE_X_METERS": 10000, "DRIFT_X_METERS": 2000,
        "COLLECT_X_LIGHTNINGS": 60, "X_DRIFT_BOOSTS": 25, "X_BOOST_PADS": 20, "X_LAPS": 9, "X_ITEMS_USED": 15,
        "X_JUMP_BOOSTS": 6, "X_BUMPS": 10, "X_ROCKET_USE": 4, "X_MINE_USE": 4, "X_EMOTE_USES": 5}
MEDIUM = {"X_PODIUM": 4, "X_PERFECT_START_BOOSTS": 4, "X_PURPLE_BOOSTS": 12, "EARN_X_TROPHIES": 100, "X_ROCKET": 3,
          "X_GRENADE": 2, "X_TNT": 2, "X_TESLA": 2}
HARD = {"X_WINS": 2, "X_FASTEST_LAPS": 2, "X_PODIUMS_WITHOUT_ITEMS": 2}
# The season pass asks for these, about 25 races in a week. Its targets are ids of their own.
WEEKLY = {"FINISH_X_RACES": 25, "HIT_X_PLAYERS": 70, "BEAT_X": 60, "DRIVE_X_METERS": 80000, "DRIFT_X_METERS": 16000,
          "COLLECT_X_LIGHTNINGS": 500, "X_DRIFT_BOOSTS": 200, "X_BOOST_PADS": 160, "X_LAPS": 70, "X_ITEMS_USED": 150,
          "X_PODIUM": 12, "EARN_X_TROPHIES": 250}
# A party's challenges, in the order in which they come: about 3, 6 and 6 races. During a special event the first one
# is the last of these.
PARTY = {"PARTY_FINISH_X_RACES": (3, "EASY"), "PARTY_X_PODIUM": (3, "MEDIUM"), "PARTY_X_WINS": (1, "HARD"),
         "PARTY_COLLECT_X_EVENT_COLLECTABLES": (20, "EASY")}


def quest(name, target, difficulty, modes=None, variable="NONE"):
    limit = {"GameModes": modes} if modes else {}
    return {"QuestId": name, "TargetProgress": target, **limit, "Variable": variable, "Difficulty": difficulty}


def quests():
    definitions = [quest(name, target, difficulty, modes)
                   for table, difficulty, modes in [(EASY, "EASY", None), (MEDIUM, "MEDIUM", None),
                                                    (HARD, "HARD", ["LEAGUE", "PARTY"])]
                   for name, target in table.items()]
    definitions += [quest("FINISH_X_RACES_KART", 3, "EASY", variable="KART"),
                    quest("HIT_X_PLAYERS_KART", 6, "EASY", variable="KART"),
                    quest("FINISH_X_RACES_TRACK", 2, "MEDIUM", variable="TRACK"),
                    quest("X_TIME_TRIAL_IMPROVEMENT", 1, "MEDIUM", ["TIMETRIAL"])]
    definitions += [quest("WEEKLY_" + name, target, "MEDIUM") for name, target in WEEKLY.items()]
    return {"Reward": {"chance": 1, **reward("CHEST", "questChest")},
            "SponsorQuestReward": {"chance": 1, **reward("CHEST", "sponsorChest")},
            "DailyWaitTimeSeconds": 8 * HOUR, "ZestPassQuestIntervalDays": 7, "QuestDefs": definitions,
            "PartyQuestDefs": [quest(name, target, difficulty, ["PARTY"])
                               for name, (target, difficulty) in PARTY.items()],
            "RewardTokens": {"EASY": 20, "MEDIUM": 40, "HARD": 80}}


def seasons():
    return {"ShowSeasonEndPopupInsteadOfMenu": False, "SeasonInterval": 28,
            "SeasonData": [{"Season": 1, "Rewards": [
                {"MinimunSkillRating": rank, "RewardChest": f"seasonChest{tier}"}
                for tier, rank in enumerate([40, 1000, 2800, 4500])]}],
            "SeasonTeamRewards": [{"MinimumTrophies": rank, "RewardChest": f"seasonChest{tier}"}
                                  for tier, rank in enumerate([0, 3000, 10000], 1)]}


def season_pass():
    """Half a year of seasons, which the server gives out in turn: one list of tiers with prizes of their own, in three
    looks."""
    def tiers(prizes):
        rewards = [{"FreeRewardChest": "zestPassChest1" if tier % 2 else "zestPassCoins",
                    "PremiumRewardChest": "zestPassChest2" if tier % 3 else "zestPassGems",
                    "TokensRequired": 70 * tier + 4 * tier * tier} for tier in range(30)]
        for tier, side, prize in zip([15, 10, 20, 30], ["Free", "Premium", "Premium", "Premium"], prizes):
            rewards[tier - 1][side + "RewardChest"] = pass_chest(prize)["Name"]
        return rewards

    def season_of(season, name, title, accent, glow):
        rewards = tiers(PASS_PRIZES[season - 1])
        sprites = {"PromoSprite": "Promo", "BackgroundSprite": "Background", "PopupBackgroundSprite": "Popup",
                   "PopupExtraSprite": "Extra"}
        return {"Season": season, "Name": title, **{member: name + part for member, part in sprites.items()},
                "PopupAccentColor": accent, "PromoGlowColor": glow,
                "MaxTokens": rewards[-1]["TokensRequired"] + 400, "Rewards": rewards}
    looks = [("CityLights", "PASS_CITY_LIGHTS", "#FFC928", "#A85CFF"),
             ("CanyonGold", "PASS_CANYON_GOLD", "#FF8A1E", "#FFE45C"),
             ("PolarStars", "PASS_POLAR_STARS", "#45EBD6", "#6CC8FF")]
    return {"ZestPassEnabled": True, "TokensPerPlacement": [20, 16, 12, 8, 6, 4],
            "Passes": [season_of(season, *looks[(season - 1) % len(looks)])
                       for season in range(1, len(PASS_PRIZES) + 1)]}


def dates(start, days):
    first = date.fromisoformat(start)
    return {"StartDate": f"{first}T00:00:00Z", "EndDate": f"{first + timedelta(days)}T00:00:00Z"}


def special_events():
    """By month and day: the server repeats them every year."""
    return {"SpecialEventsEnabled": True, "Events": [
        {"Id": name, **dates(start, 14), "QuestDefs": quest_ids, "LoginChest": "eventLoginChest"}
        for name, start, quest_ids in [("Summer", "2027-07-05", ["X_BOOST_PADS", "X_DRIFT_BOOSTS"]),
                                       ("Winter", "2027-12-20", ["DRIFT_X_METERS", "X_PODIUM"])]]}


def parties():
    """A weekend each, every other week, in turn. A place in the upper half costs no life, and new lives cost what four
    races earn."""
    usual = {"Tracks": list(TRACKS), "LapCount": 2, "PlayerCount": 6, "ItemMode": None, "PartyKart": "",
             "ForcedMirrorMode": None, "ExtraItemBoxes": False, "MaxLives": 3, "LowestWinPlacement": 3,
             "GainLivesOnWin": False, "LivesResetCoins": 10 * COINS_PER_GEM}

    def party(name, start, **rules):
        return {"Id": name, "LocalizedName": f"PARTY_{name}_TITLE", "LocalizedDescription": f"PARTY_{name}_DESC",
                **dates(start, 3), "MatchmakingSettings": usual | rules, "MaxTries": 10,
                "Challenges": [{"Quest": challenge, "Reward": f"partyChest{number}"}
                               for number, challenge in enumerate(list(PARTY)[:3], 1)]}
    return {"PartyMainMenuButtonEnabled": True, "Parties": [
        party("ROCKET_RUSH", "2024-01-12", PartyKart="KART_ROCKET", LapCount=3),
        party("BOX_FRENZY", "2024-01-26", ExtraItemBoxes=True, PlayerCount=8, LowestWinPlacement=4),
        party("MIRROR_SPRINT", "2024-02-09", ForcedMirrorMode=True, LapCount=1, GainLivesOnWin=True)]}


def login_rewards():
    """What the server gives by itself when somebody comes back, and how the game announces it."""
    return [{"Id": name, "HeaderLocalization": key, "SubHeaderLocalization": key + "_DESC", "Sprite": sprite}
            for name, key, sprite in [("welcomeBack", "LOGIN_REWARD_WELCOME_BACK", "coins"),
                                      ("seasonPass", "LOGIN_REWARD_SEASON_PASS", "Token"),
                                      ("party", "LOGIN_REWARD_PARTY", "chest")]]
