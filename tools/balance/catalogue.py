"""What the balance is about: the karts, leagues and tracks, and what is read from the rest of the content."""
import json
from collections import namedtuple
from pathlib import Path

CONTENT = Path(__file__).resolve().parents[2] / "content"
RARITIES = ["COMMON", "RARE", "EPIC", "LEGENDARY"]

# `stat` is what the kart levels by, `per_race` how much of it a fair race brings; `word` names it in offers. One that
# lies on the trophy road at `trophies` gets all its blueprints there: more than one, or the garage would sell the last.
Kart = namedtuple("Kart", "id word stat per_race blueprints trophies")
KARTS = [
    Kart("KART_KART", "kart", "FINISH_RACE_ANY", 1, 0, None),
    Kart("KART_HOTROD", "hotrod", "DRIVE_METERS", 3500, 10, 300),
    Kart("KART_BUGGY", "offroader", "COLLECT_LIGHTNING", 20, 10, 700),
    Kart("KART_SPORT", "drifter", "DRIFT_METERS", 700, 10, 1300),
    Kart("KART_DIRT", "buggy", "COLLECT_POWERUP", 6, 10, 80),
    Kart("KART_QUAD", "muscle", "OVERTAKE_PLAYERS", 6, 10, 2100),
    Kart("KART_FORMULA", "formula", "DRIFT_BOOSTS", 10, 40, None),
    Kart("KART_ROCKET", "rocket", "DRIVE_METERS_NO_STEER", 1200, 80, None),
]

LEAGUES = [("Rookie", 0), ("Bronze I", 100), ("Bronze II", 300), ("Silver I", 600), ("Silver II", 1000),
           ("Gold I", 1500), ("Gold II", 2100), ("Diamond I", 2800), ("Master", 3600), ("Elite", 4500)]
END_RANK = 5500
# The trophies with which each track opens.
TRACKS = {"City_Speedway": 0, "Sunset_Canyon": 0, "Aurora_Peak": 200, "Moon_Base": 600}
TIME_TRIAL_RANK = 100
MIRRORED_RANK = 1500


def rounded(value):
    """Two significant digits: prices that read well."""
    return int(float(f"{value:.2g}"))


def paint_job(kart, number):
    return f"{kart.id}_SKIN_{number}"


def read(path):
    return json.loads((CONTENT / path).read_text())


def definitions(*folders):
    """Name and content of each definition in the folders."""
    files = [file for folder in folders for file in sorted((CONTENT / folder).glob("*.json"))]
    return [(file.stem, content) for file in files if isinstance(content := read(file), dict)]


def parts():
    return [{"Name": name, "Rarity": part.get("Rarity", "COMMON")} for name, part in definitions("Parts")]


def driver_items():
    """Those that have to be won."""
    items = definitions("AccessoryDefs", "CharacterHairColorDefs", "CharacterPieceDefs", "CharacterSkinDefs")
    return [{"Name": name, "Rarity": item.get("rarity", "COMMON")} for name, item in items
            if not item.get("alwaysUnlocked")]


def emotes():
    """Those that have to be won."""
    return [emote["Id"] for _, emote in definitions("Emotes")
            if emote.get("type") == "VanityAction" and not emote.get("AlwaysUnlocked")]


def career_cups():
    """In the game's order, without the first cup, which comes after them."""
    manager = next(each for each in read("Managers.json")["components"] if "CareerCups" in each)
    return [cup for path in manager["CareerCups"] if not (cup := read(path + ".json")).get("secret")]


def ghosts(track):
    """The chest and the time, as the game lists it, of each of a track's ghosts from the slowest on."""
    trial = read(f"Ghosts/{track}/TimeTrial.json")
    return [(ghost["RewardChest"], round(read(ghost["GhostData"])["Metadata"]["Time"], 2))
            for ghost in trial["RegularBotEntries"] + [trial["HiddenBotEntry"]]]
