#!/usr/bin/python3
"""Writes the career's cups and their rivals into content/Career."""

import json
import pathlib

from cups import CUPS, STARS
from terms import GRADES, MODES, QUARRY, Node, Star, quarry, rival

FOLDER = pathlib.Path(__file__).resolve().parents[2] / "content/Career"
# The game joins nodes by straight lines: so many of those make the curve between two that are given.
PIECES = 3
# The colour of a card, by that of its header.
SHADES = {"Sky": "SkyDark", "Coral": "CoralDark", "Teal": "TealDark", "Indigo": "VioletDark"}


def rival_path(who):
    if isinstance(who, Star):
        return f"Rivals/{who.name.replace(' ', '')}"
    return f"Rivals/{QUARRY}" if who == QUARRY else f"Rivals/Grade{who}"


def level_record(level):
    icon, game_type = MODES[level.mode]
    record = {
        "type": "CareerLevelDef", "friendlyName": f"CAREER_LEVEL_{level.name}",
        "friendlyGameModeText": f"CAREER_MODE_{level.mode}", "careerType": icon, "gameType": game_type,
        "trackID": level.track, "mirroredTrack": level.mirrored, "lapCount": level.laps, "startTime": level.seconds,
        "disableStartBoost": level.no_start_boost,
        "opponents": [f"Career/{rival_path(who)}" for who in level.rivals],
        "ghosts": level.ghost and [f"Ghosts/{level.track}/{level.ghost}.bytes"],
        "itemDrops": level.drops, "bannedItemsBots": [f"Weapons/{weapon}" for weapon in level.unarmed_rivals],
        **dict(zip(["raceGoal", "extraGoal1", "extraGoal2"], level.goals)),
    }
    return {name: value for name, value in record.items() if value}


def on_curve(points, t):
    """Between the middle two of four points, on their Catmull-Rom spline."""
    return tuple(round((2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t**2 + (3 * b - a - 3 * c + d) * t**3) / 2)
                 for a, b, c, d in zip(*points))


def rounded(node, before=None):
    """A copy of the map from this node on, with corners added so that its roads run in curves."""
    copy = Node(node.type, node.position, node.details)
    for child in node.children:
        beyond = child.children[-1] if child.children else child
        points = [before or node.position, node.position, child.position, beyond.position]
        following = rounded(child, node.position)
        for piece in reversed(range(1, PIECES)):
            following = Node("CORNER", on_curve(points, piece / PIECES), children=[following])
        copy.children.append(following)
    return copy


def node_records(root):
    records = []

    def add(node):
        index, children = len(records), []
        records.append({"type": node.type, "position": node.position, **node.details, "childNodeIndices": children})
        children += [add(child) for child in node.children]
        return index

    add(rounded(root))
    return records


def cup_record(cup):
    return {
        "type": "CareerCupDef", "cupName": f"CAREER_CUP_{cup.name.upper()}", "requiredTrophies": cup.trophies,
        "cupHeader": f"Ui/Kit/Button{cup.colour}", "cupImage": f"Career/Pictures/{cup.name}Card.jpg",
        "trophySprite": f"Career/Pictures/{cup.name}Trophy.png", "bgLevelID": cup.name, "ExtendColor": SHADES[cup.colour],
        "careerLevelDefs": [level_record(level) for level in cup.levels], "nodeDatas": node_records(cup.map),
    }


def write(path, record):
    """A line for each member, and for each level or node."""
    def text(value):
        is_table = isinstance(value, list) and isinstance(value[0], dict)
        return "[\n  " + ",\n  ".join(map(json.dumps, value)) + "]" if is_table else json.dumps(value)

    file = FOLDER / f"{path}.json"
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text("{" + ",\n ".join(f'"{name}": {text(value)}' for name, value in record.items()) + "}\n")


def main():
    for grade in GRADES[:-1]:
        write(rival_path(grade), rival(grade))
    write(rival_path(QUARRY), quarry())
    for star in STARS:
        write(rival_path(star), star.definition())
    for cup in CUPS:
        write(f"{cup.name}Cup", cup_record(cup))


if __name__ == "__main__":
    main()
