#!/usr/bin/python3
"""Writes the definitions of the wardrobe's items and of the looks that are made of them."""

import json
import re
from pathlib import Path

from layout import DARKEST_SKIN, HEAD_CENTRE, NECK, PLAIN_SKIN
from wardrobe import *

CONTENT = Path(__file__).resolve().parents[2] / "content"
ON_HEAD = [round(centre - neck, 3) for centre, neck in zip(HEAD_CENTRE, NECK)]
WEIGHTS = {FREE: 8, COMMON: 8, RARE: 4, EPIC: 2, LEGENDARY: 1, SOLD: 0}
NOT_IN_MENUS = ("CHAR", "MOUTH")
KINDS = {"EYES": "FACE", "BEARD": "BEARDS", "MASK": "MASKS", "HANDS": "GLOVES"}


def write_folder(folder, definitions, ordered=False):
    """One file each, and nothing else."""
    path = CONTENT / folder
    path.mkdir(exist_ok=True)
    for old in path.glob("*.json"):
        old.unlink()
    for name, definition in definitions.items():
        members = (f"{json.dumps(key)}: {json.dumps(value)}" for key, value in definition.items())
        (path / f"{name}.json").write_text("{" + ",\n ".join(members) + "}\n")
    if ordered:
        (path / "Order.json").write_text(json.dumps(list(definitions), indent=0) + "\n")


def on_card(name, kind, icon, rarity, number):
    key = "ITEM_NONE" if name.endswith("None") else "ITEM_" + re.sub("(?<=.)(?=[A-Z])", "_", name).upper()
    card = {"friendlyName": key, "localization": f"GARAGE_HEADER_{kind}", "menuIcon": f"Ui/Items/{icon}.png", "orderNumber": number}
    return {**card, **({"alwaysUnlocked": True} if rarity == FREE else {"rarity": rarity}), "probabilityCount": WEIGHTS[rarity]}


def in_slot(slot, item):
    if slot in NOT_IN_MENUS:
        return {"slot": slot, "alwaysUnlocked": True}
    return {"slot": slot, **on_card(item.id, KINDS.get(slot, slot), item.id if item.mesh else "None", item.rarity, SLOTS[slot].index(item))}


def textures(slot, item):
    texture = {"textureName": f"Textures/Drivers/{item.texture}"}
    return texture if slot in ("EYES", "MOUTH") else {**texture, "maskTextureName": f"Textures/Drivers/Mask{item.finish}"}


def piece(slot, item):
    art = {"characterPieceData": {"skinnedMesh": f"@Models/Drivers/{item.mesh}.glb", **textures(slot, item)}} if item.mesh else {}
    return {"type": "CharacterPieceDef", **in_slot(slot, item), **art}


def worn(slot, item, mesh, bone="Head"):
    data = {"mesh": f"Models/Drivers/Accessories.glb#{mesh}", **textures(slot, item)}
    return {"accessoryData": data, "location": bone, "tPosition": ON_HEAD if bone == "Head" else [0, 0, 0], "tScale": [1, 1, 1]}


def grown(slot, piece_id, size):
    return {"pieceType": slot, "pieceID": piece_id, "tPosition": ON_HEAD, "tScale": size}


def accessory(slot, item):
    definition = {"type": "AccessoryDef", **in_slot(slot, item)}
    if not item.mesh:
        return definition
    definition.update(worn(slot, item, item.mesh))
    if slot == "HELMET":
        crest = worn(slot, item, "Crest" + item.crest, "Crest" if item.crest in SOFT_CRESTS else "Head")
        definition.update(forcedAccessory={"slot": "SPECIAL", **crest}, hidePieceTypes=["HAIR"], hideAccessoryTypes=["HAT", "HEADWEAR"])
        definition["overrideSettings"] = [grown("HEAD", head, size) for head, size in BIG_EARS.items()]
    if slot in ("HAT", "HEADWEAR"):
        # Putting it on takes the helmet off, which would hide it.
        definition["forcedAccessory"] = "AccessoryDefs/HelmetNone"
        definition["overrideSettings"] = [grown("HAIR", hair, [size] * 3) for hair, size in BIG_HAIR.get(item.id, BIG_HAIR[slot]).items()]
    if slot == "HAT":
        definition["hideAccessoryTypes"] = ["HEADWEAR"]
    return definition


def skin(number, name, rarity, light, dark):
    tones = {"skinColor": light, "darkTonesColor": dark, "lightness": 1, "saturation": 1, "minValue": DARKEST_SKIN, "maxValue": PLAIN_SKIN}
    return {"type": "CharacterSkinDef", **on_card(name, "SKINCOLOR", "Skin", rarity, number), **tones}


def hair_colour(number, name, rarity, colour):
    return {"type": "CharacterHairColorDef", **on_card(name, "HAIRCOLOR", "HairColour", rarity, number), "hairColor": colour}


def character(look):
    names = look.split()
    chosen = {slot: items[0].id for slot, items in SLOTS.items()}
    chosen.update({ITEMS[name][0]: name for name in names if name not in SKINS and name not in HAIR_COLOURS})
    skin_name, hair_name = (next((name for name in names if name in kind), next(iter(kind))) for kind in (SKINS, HAIR_COLOURS))
    return {"type": "CharacterDef", "characterRig": "@DriverFigure/Driver",
            "characterSkinDef": f"CharacterSkinDefs/{skin_name}", "characterHairColor": f"CharacterHairColorDefs/{hair_name}",
            "characterPieceDefs": [f"CharacterPieceDefs/{name}" for slot, name in chosen.items() if slot in PIECE_SLOTS],
            "accessoryDefs": [f"AccessoryDefs/{name}" for slot, name in chosen.items() if slot not in PIECE_SLOTS]}


def main():
    write_folder("CharacterPieceDefs", {name: piece(*entry) for name, entry in ITEMS.items() if entry[0] in PIECE_SLOTS}, ordered=True)
    write_folder("AccessoryDefs", {name: accessory(*entry) for name, entry in ITEMS.items() if entry[0] not in PIECE_SLOTS}, ordered=True)
    write_folder("CharacterSkinDefs", {name: skin(number, name, *SKINS[name]) for number, name in enumerate(SKINS)}, ordered=True)
    write_folder("CharacterHairColorDefs", {name: hair_colour(number, name, *HAIR_COLOURS[name]) for number, name in enumerate(HAIR_COLOURS)}, ordered=True)
    write_folder("CharacterDefs", {name: character(look) for name, look in RACERS.items()})
    write_folder("FirstDrivers", {name: character(look) for name, look in FIRST_DRIVERS.items()})
    write_folder("FTUECharacterDefs", {name: character(look) for name, look in RIVALS.items() if name in RACERS})
    write_folder("GeneratedCharacterDefs", {name: character(look) for name, look in RIVALS.items()})


if __name__ == "__main__":
    main()
