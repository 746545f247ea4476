"""What calls players back: quests, seasons and their pass, special events and parties."""
from datetime import date, timedelta

from catalogue import TRACKS
from rates import COINS_PER_GEM, HOUR, reward

# A party's challenges, in the order in which they come: about 3, 6 and 15 races.
PARTY_QUESTS = [("PARTY_FINISH_X_RACES", 3, "EASY"), ("PARTY_X_PODIUM", 3, "MEDIUM"), ("PARTY_X_WINS", 3, "HARD")]


def quests():
    targets = {"FINISH_X_RACES": 3, "HIT_X_PLAYERS": 8, "BEAT_X": 10, "DRIVE_X_METERS": 10000, "DRIFT_X_METERS": 2000,
               "COLLECT_X_LIGHTNINGS": 60, "X_DRIFT_BOOSTS": 25, "X_BOOST_PADS": 20, "X_LAPS": 9, "X_ITEMS_USED": 15}
    medium = {"X_PODIUM": 4, "X_PERFECT_START_BOOSTS": 4, "X_PURPLE_BOOSTS": 12, "EARN_X_TROPHIES": 100}
    hard = {"X_WINS": 4, "X_FASTEST_LAPS": 5, "X_PODIUMS_WITHOUT_ITEMS": 2}

    def definitions(table, difficulty):
        return [{"QuestId": name, "TargetProgress": target, "Variable": "NONE", "Difficulty": difficulty}
                for name, target in table.items()]
    return {"Reward": {"chance": 1, **reward("CHEST", "questChest")},
            "SponsorQuestReward": {"chance": 1, **reward("CHEST", "sponsorChest")},
            "DailyWaitTimeSeconds": 8 * HOUR, "ZestPassQuestIntervalDays": 7,
            "QuestDefs": definitions(targets, "EASY") + definitions(medium, "MEDIUM") + definitions(hard, "HARD"),
            "PartyQuestDefs": [{"QuestId": name, "TargetProgress": target, "GameModes": ["PARTY"], "Variable": "NONE",
                                "Difficulty": difficulty} for name, target, difficulty in PARTY_QUESTS],
            "RewardTokens": {"EASY": 50, "MEDIUM": 100, "HARD": 200}}


def seasons():
    return {"ShowSeasonEndPopupInsteadOfMenu": False, "SeasonInterval": 28,
            "SeasonData": [{"Season": 1, "Rewards": [
                {"MinimunSkillRating": rank, "RewardChest": f"seasonChest{tier}"}
                for tier, rank in enumerate([1000, 2800, 4500], 1)]}],
            "SeasonTeamRewards": [{"MinimumTrophies": rank, "RewardChest": f"seasonChest{tier}"}
                                  for tier, rank in enumerate([0, 3000, 10000], 1)]}


def season_pass():
    tiers = [{"FreeRewardChest": "zestPassChest1" if tier % 2 else "zestPassCoins",
              "PremiumRewardChest": "zestPassChest2" if tier % 3 else "zestPassGems",
              "TokensRequired": 60 * tier + 4 * tier * tier} for tier in range(30)]
    return {"ZestPassEnabled": True, "TokensPerPlacement": [20, 16, 12, 8, 6, 4],
            "Passes": [{"Season": 1, "Name": "City Lights", "PopupAccentColor": "#FFC928", "PromoGlowColor": "#19C8C0",
                        "MaxTokens": tiers[-1]["TokensRequired"], "Rewards": tiers}]}


def dates(start, days):
    first = date.fromisoformat(start)
    return {"StartDate": f"{first}T00:00:00Z", "EndDate": f"{first + timedelta(days)}T00:00:00Z"}


def special_events():
    return {"SpecialEventsEnabled": True, "Events": [
        {"Id": name, **dates(start, 14), "QuestDefs": quest_ids, "LoginChest": "eventLoginChest"}
        for name, start, quest_ids in [("Summer", "2027-07-05", ["X_BOOST_PADS", "X_DRIFT_BOOSTS"]),
                                       ("Winter", "2027-12-20", ["DRIFT_X_METERS", "X_PODIUM"])]]}


def parties():
    """A weekend each. A place in the upper half costs no life, and new lives cost what four races earn."""
    usual = {"Tracks": list(TRACKS), "LapCount": 2, "PlayerCount": 6, "ItemMode": None, "PartyKart": "",
             "ForcedMirrorMode": None, "ExtraItemBoxes": False, "MaxLives": 3, "LowestWinPlacement": 3,
             "GainLivesOnWin": False, "LivesResetGems": 10, "LivesResetCoins": 10 * COINS_PER_GEM}

    def party(name, start, **rules):
        return {"Id": name, "LocalizedName": f"PARTY_{name}_TITLE", "LocalizedDescription": f"PARTY_{name}_DESC",
                **dates(start, 3), "MatchmakingSettings": usual | rules, "MaxTries": 10,
                "Challenges": [{"Quest": quest, "Reward": f"partyChest{number}"}
                               for number, (quest, _, _) in enumerate(PARTY_QUESTS, 1)]}
    return {"PartyMainMenuButtonEnabled": True, "Parties": [
        party("ROCKET_RUSH", "2027-01-08", PartyKart="KART_ROCKET", LapCount=3),
        party("BOX_FRENZY", "2027-01-22", ExtraItemBoxes=True, PlayerCount=8, LowestWinPlacement=4),
        party("MIRROR_SPRINT", "2027-02-05", ForcedMirrorMode=True, LapCount=1, GainLivesOnWin=True)]}
