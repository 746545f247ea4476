"""Clans, and the parts that their members give each other."""


def clans():
    switches = ["ClansEnabled", "CreatingClansEnabled", "ChatEnabled", "CustomRaceInvitesEnabled", "FullSearchEnabled",
                "ScrollSearchEnabled"]
    return {**dict.fromkeys(switches, True), "CreatePrice": 1000, "DefaultLevel": 1, "SeniorLevel": 5,
            "LeaderLevel": 10, "MaxMembers": 30, "ScoreInterval": 5, "requiredTrophies": 300, "SearchResultCount": 20,
            "SearchesPerSession": 50, "SearchCooldown": 2, "DailyReward": "clanDailyChest",
            "WeeklyReward": "clanWeeklyChest", "DailyQuests": [{"Id": "CLAN_FINISH_X_RACES", "TargetProgress": 40}],
            "WeeklyQuests": [{"Id": "CLAN_X_WINS", "TargetProgress": 80}], "ScoreScalars": [1, 0.8, 0.6, 0.4, 0.2, 0.1]}


def part_requests():
    return {"PartRequestsEnabled": True, "RequestCooldownMinutes": 480, "Constraints": [
        {"MaxRank": rank, "DonateLimits": {"COMMON": 2 * scale, "RARE": scale},
         "RequestLimits": {"COMMON": 10 * scale, "RARE": 2 * scale}}
        for scale, rank in enumerate([1000, 2800, 1000000], 1)]}
