"""Clans, and the parts that their members give each other."""

# The goal of a team's quest: for one who races alone, and more for each who joins in. Three get there who race twice
# an evening. The first race brings as much as it asks, so that nobody moves the goal away by joining in.
QUEST_TARGET, QUEST_GROWTH = 4, 1


def clans():
    def quest(name):
        return {"Id": name, "TargetProgress": QUEST_TARGET}

    switches = ["ClansEnabled", "CreatingClansEnabled", "ChatEnabled", "CustomRaceInvitesEnabled", "FullSearchEnabled",
                "ScrollSearchEnabled"]
    # A player has about 60 gems when teams open.
    return {**dict.fromkeys(switches, True), "CreatePrice": 30, "DefaultLevel": 1, "SeniorLevel": 5,
            "LeaderLevel": 10, "MaxMembers": 30, "ScoreInterval": 5, "requiredTrophies": 100, "SearchResultCount": 20,
            "SearchesPerSession": 50, "SearchCooldown": 2, "DailyReward": "clanDailyChest",
            "WeeklyReward": "clanWeeklyChest", "DailyQuests": [quest("CLAN_FINISH_X_RACES")],
            "WeeklyQuests": [quest("CLAN_X_WINS")], "ScoreScalars": [1, 0.8, 0.6, 0.4, 0.2, 0.1]}


def part_requests():
    # Two friends can fill a request.
    return {"PartRequestsEnabled": True, "RequestCooldownMinutes": 480, "Constraints": [
        {"MaxRank": rank, "DonateLimits": {"COMMON": 5 * scale, "RARE": scale},
         "RequestLimits": {"COMMON": 10 * scale, "RARE": 2 * scale}}
        for scale, rank in enumerate([1000, 2800, 1000000], 1)]}
