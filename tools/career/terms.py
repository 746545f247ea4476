"""What the cups are written in: goals, rivals, kinds of level, and the nodes of a map."""

from dataclasses import dataclass, field

CITY, CANYON, PEAK, MOON = "City_Speedway", "Sunset_Canyon", "Aurora_Peak", "Moon_Base"
GRADES = range(1, 11)


# Goals

def _goal(kind, value=0, text=None):
    return {"type": "CareerGoalDef", "goalType": kind, "requiredValue": value,
            "localization": f"CAREER_GOAL_{text or kind}"}


def _counted(kind):
    return lambda value: _goal(kind, value, f"{kind}_ONCE" if value == 1 else kind)


top, bolts, drift, drift_boosts, jumps, hits, purple_boosts = map(
    _counted, ["PLACEMENT", "BOLTS", "DRIFT", "DRIFTBOOST", "JUMPBOOST", "HITENEMY", "PURPLEBOOST"])
WIN, IN_TIME = _goal("PLACEMENT", 1, "WIN"), _goal("FINISH", text="IN_TIME")
FINISH, FASTEST_LAP, GHOST = _goal("FINISH"), _goal("FASTESTLAP"), _goal("GHOST")


# Rivals

def _between(low, high, grade):
    return round(low + (high - low) * (grade - GRADES[0]) / (GRADES[-1] - GRADES[0]), 3)


def rival(grade):
    """A driver without a name. The low grades wait for a player who falls behind; the high ones fight back."""
    skill = _between(0.1, 0.9, grade)
    # Whoever meets the high grades has had many upgrades.
    speed = round(_between(0.94, 1.02, grade) + 0.006 * max(grade - 5, 0), 3)
    return {
        "type": "AIDef", "randomizedCharacter": True,
        "difficulty": skill, "driftDifficulty": skill, "driftBoostDifficulty": skill, "itemDifficulty": skill,
        "shortcutDifficulty": skill, "shortcutStartWindow": 10,
        "kartUpgrades": _between(0, 0.7, grade), "speedMultiplier": speed,
        "maxSlowDownMultiplier": _between(0.8, 0.97, grade), "maxSpeedUpMultiplier": _between(1.06, 1.25, grade),
        "targetDistanceA": _between(-20, -80, grade), "targetDistanceB": _between(50, -10, grade),
        "nostartBoostChance": _between(0.6, 0, grade), "startBoost1Chance": 0.3, "startBoost2Chance": 0.3,
        "startBoost3Chance": _between(0, 0.8, grade),
        "boostPadChance": _between(0.2, 0.55, grade), "itemBoxChance": 0.1, "coinChance": 0.3,
    }


QUARRY = "Quarry"


def quarry():
    """A clumsy driver who keeps just ahead of the player, to be shot at, and tires towards the end."""
    return rival(3) | {"itemDifficulty": 0, "maxSpeedUpMultiplier": 1.45, "maxSlowDownMultiplier": 0.7,
                       "targetDistanceA": -85, "targetDistanceB": 15}


@dataclass
class Star:
    """A rival with a name, a face and a kart, who likes to lead early and stays close to the end."""

    name: str
    character: str
    kart: str
    paint: int
    grade: float
    is_boss: bool = False

    def definition(self):
        return rival(self.grade) | {
            "randomizedCharacter": False, "playerName": self.name, "character": f"CharacterDefs/{self.character}",
            "kartID": self.kart, "kartSkinID": f"{self.kart}_SKIN_{self.paint}", "isBoss": self.is_boss,
            "maxSpeedUpMultiplier": 1.22, "targetDistanceA": -60, "targetDistanceB": _between(45, 15, self.grade)}


# Levels

def _drops(leader, others=None):
    return [[{"length": 1000, "possibleItems": items}] for items in (leader, others or leader)]


BOOSTS = _drops({"BOOST": 70, "COIN": 30}, {"BOOST": 50, "BOOSTX3": 30, "EXP_BOOST": 20})
ROCKETS = _drops({"ROCKET": 70, "HORN": 30}, {"ROCKET": 60, "ROCKETX3": 30, "HORN": 10})
EXPLOSIVES = _drops({"TNT": 50, "MINE": 30, "BOMB": 20}, {"BOMB": 65, "TNT": 35})
MINES = _drops({"MINE": 50, "MINEX3": 50}, {"MINEX3": 50, "MINE": 30, "BOOST": 20})
# Each row needs two items that all may have: nobody draws the same three times running.
ONLY_BOLTS = _drops({"COIN": 90, "BOOST": 10})
MAYHEM = _drops(dict.fromkeys(["BOOSTX3", "EXP_BOOST", "OVERCHARGE", "ROCKETX3", "BOMB", "TNT", "MINEX3", "HORN"], 1))


@dataclass
class Level:
    """`rivals` are grades, stars and `QUARRY`, from the back of the grid; `ghost` is one of the track's."""

    name: str
    mode: str
    track: str
    goals: tuple
    rivals: tuple = ()
    laps: int = 2
    mirrored: bool = False
    drops: list = None
    ghost: str = None
    seconds: float = None
    unarmed_rivals: tuple = ()
    no_start_boost: bool = False


# mode: (icon, game type)
MODES = {
    "RACE": ("RACE", "CAREER"), "PURE": ("RACE", "CAREER"), "BATTLE": ("RACE", "CAREER"),
    "ONLINE": ("RACE", "MULTIPLAYER"), "BOOST": ("BOOST_RACE", "CAREER"),
    "DUEL": ("DUEL", "CAREER"), "BOSS": ("DUEL", "CAREER"),
    "CLOCKS": ("TIMEATTACK", "CHALLENGE"), "GHOST": ("TIMEATTACK", "CAREER"),
    "DRIFT": ("TIMEATTACK", "DRIFT_CHALLENGE"),
}


# Maps

@dataclass
class Node:
    """A point of a map. A road that branches off here comes before the road that goes on."""

    type: str
    position: tuple
    details: dict = field(default_factory=dict)
    children: list = field(default_factory=list)


def road(*nodes):
    for node, following in zip(nodes, nodes[1:]):
        node.children.append(following)
    return nodes[0]


def level(number, x, y, branch=None):
    return Node("LEVEL", (x, y), {"levelNodeIndex": number - 1}, [branch] if branch else [])


def chest(name, x, y):
    return Node("REWARD", (x, y), {"rewardID": f"careerChest{name}"})


def lock(medals, x, y):
    return Node("LOCK", (x, y), {"lockRequiredMedals": medals})


def bend(x, y):
    return Node("CORNER", (x, y))


@dataclass
class Cup:
    name: str
    colour: str
    trophies: int
    levels: list
    map: Node
