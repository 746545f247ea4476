"""Clans, and the parts that their members give each other."""


def clans():
    switches = ["ClansEnabled", "CreatingClansEnabled", "ChatEnabled", "CustomRaceInvitesEnabled", "FullSearchEnabled",
                "ScrollSearchEnabled"]
    # A player has about 60 gems when teams open. The targets are for each member: half a day's races, a week's wins.
    return {**dict.fromkeys(switches, True), "CreatePrice": 30, "DefaultLevel": 1, "SeniorLevel": 5,
            "LeaderLevel": 10, "MaxMembers": 30, "ScoreInterval": 5, "requiredTrophies": 100, "SearchResultCount": 20,
            "SearchesPerSession": 50, "SearchCooldown": 2, "DailyReward": "clanDailyChest",
            "WeeklyReward": "clanWeeklyChest", "DailyQuests": [{"Id": "CLAN_FINISH_X_RACES", "TargetProgress": 5}],
            "WeeklyQuests": [{"Id": "CLAN_X_WINS", "TargetProgress": 4}], "ScoreScalars": [1, 0.8, 0.6, 0.4, 0.2, 0.1]}


def part_requests():
    # Two friends can fill a request.
    return {"PartRequestsEnabled": True, "RequestCooldownMinutes": 480, "Constraints": [
        {"MaxRank": rank, "DonateLimits": {"COMMON": 5 * scale, "RARE": scale},
         "RequestLimits": {"COMMON": 10 * scale, "RARE": 2 * scale}}
        for scale, rank in enumerate([1000, 2800, 1000000], 1)]}
