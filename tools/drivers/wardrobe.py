"""All that a driver can wear. Ids are stored with players' looks and never change; the order is the menu's."""

from dataclasses import dataclass

FREE, COMMON, RARE, EPIC, LEGENDARY, SOLD = "FREE", "COMMON", "RARE", "EPIC", "LEGENDARY", "IAPONLY"
WHITE, INK, GOLD, RED, PINK, TEAL, BLUE = "#FFFFFF", "#2A2E57", "#FFC928", "#E8332E", "#FF62B0", "#19C8C0", "#2F6BE8"

PIECE_SLOTS = ["CHAR", "HEAD", "HAIR", "BODY", "LEGS", "FEET", "HANDS", "EXTRA"]


@dataclass(frozen=True)
class Item:
    """One without a mesh stands for an empty slot. `colours` are main, accent and trim; `finish` names the mask."""

    id: str
    rarity: str
    mesh: str = None
    colours: tuple = ()
    picture: str = None
    finish: str = "Cloth"
    crest: str = None

    @property
    def texture(self):
        return self.id if self.colours or self.picture else "Plain"


def helmet(animal, rarity, shell, accent, picture="stripe"):
    return Item("Crest" + animal, rarity, "Helmet", (shell, accent), picture, "Lacquer", crest=animal)


def suit(animal, rarity, cloth, accent, picture):
    return Item("Suit" + animal, rarity, "Suit", (cloth, accent), picture, "Satin")


# The first free piece of a slot is what a driver wears whose look names none.
SLOTS = {
    "CHAR": [Item("Basics", FREE, "Basics")],
    "HEAD": [
        Item("HeadSnout", FREE, "Snout", picture="muzzle", finish="Skin"),
        Item("HeadRound", FREE, "Round", picture="blush", finish="Skin"),
        Item("HeadFreckles", COMMON, "Round", picture="freckles", finish="Skin"),
        Item("HeadTiger", RARE, "Snout", picture="tiger", finish="Skin"),
        Item("HeadElf", EPIC, "Elf", picture="glitter", finish="Skin"),
    ],
    "HAIR": [
        Item("HairShort", FREE, "Short"),
        Item("HairBob", FREE, "Bob"),
        Item("HairPonytail", COMMON, "Ponytail"),
        Item("HairPigtails", RARE, "Pigtails"),
        Item("HairSpiky", RARE, "Spiky"),
        Item("HairCurls", EPIC, "Curls"),
    ],
    "BODY": [
        suit("Fox", FREE, BLUE, WHITE, "bolt"),
        Item("TopSailor", FREE, "Tee", (WHITE, BLUE), "hoops"),
        suit("Bear", COMMON, "#1FB5A8", GOLD, "paw"),
        suit("Bunny", COMMON, "#FF8CC6", WHITE, "heart"),
        suit("Frog", COMMON, GOLD, "#3FA51F", "spots"),
        Item("TopHoodie", COMMON, "Hoodie", ("#FF7A2F", WHITE), "pocket"),
        suit("Bull", RARE, "#F4F6FF", RED, "chequers"),
        suit("Shark", RARE, "#FF5A4E", WHITE, "waves"),
        suit("Robot", EPIC, "#8D97B3", "#2F3580", "dials"),
        suit("Dragon", EPIC, "#2F3580", "#B6F23A", "flames"),
        Item("TopTuxedo", EPIC, "Jacket", (INK, RED), "lapels", "Satin"),
        Item("TopArmour", LEGENDARY, "Armour", ("#F5B52B", RED, "#DDE4F2"), "star", "Lacquer"),
    ],
    "LEGS": [
        Item("LegsRacer", FREE, "Trousers", (BLUE, WHITE), finish="Satin"),
        Item("LegsShorts", FREE, "Shorts", ("#FF5A4E", WHITE)),
        Item("LegsNight", COMMON, "Trousers", (INK, GOLD)),
        Item("LegsTutu", RARE, "Tutu", (PINK, "#FFD3EA", WHITE)),
        Item("LegsGuards", EPIC, "Guards", ("#5A6285", "#F5B52B"), finish="Lacquer"),
    ],
    "FEET": [
        Item("FeetBoots", FREE, "Boots", ("#FF8A24", WHITE), finish="Lacquer"),
        Item("FeetSneakers", COMMON, "Sneakers", (TEAL, WHITE)),
        Item("FeetSlippers", RARE, "Slippers", ("#FBF7FF", "#FFB3C7")),
        Item("FeetWinged", LEGENDARY, "Winged", ("#F5B52B", WHITE), finish="Lacquer"),
    ],
    "HANDS": [
        Item("HandsGloves", FREE, "Gloves", (WHITE, WHITE)),
        Item("HandsBare", FREE, "Bare"),
        Item("HandsPaws", RARE, "Paws", ("#B9713B", "#FFE2BD")),
        Item("HandsBoxing", EPIC, "Boxing", (RED, WHITE), finish="Lacquer"),
    ],
    "EXTRA": [
        Item("ExtraNone", FREE),
        Item("ExtraBackpack", FREE, "Backpack", ("#62D134", GOLD)),
        Item("ExtraCape", RARE, "Cape", (RED, GOLD), finish="Satin"),
        Item("ExtraJetpack", EPIC, "Jetpack", ("#DDE4F2", "#FF5A4E"), finish="Lacquer"),
        Item("ExtraWings", LEGENDARY, "Wings", (WHITE, "#9FE4FF")),
    ],
    "HEADWEAR": [
        Item("HeadwearNone", FREE),
        Item("HeadwearBand", FREE, "Band", (RED, WHITE)),
        Item("HeadwearBow", COMMON, "Bow", (PINK, WHITE), finish="Satin"),
        Item("HeadwearPhones", RARE, "Phones", (TEAL, WHITE, INK), finish="Lacquer"),
        Item("HeadwearHalo", SOLD, "Halo", ("#FFE45C", WHITE), finish="Lacquer"),
    ],
    "EYES": [
        Item("EyesBold", FREE, "Eyes", picture="bold"),
        Item("EyesBright", FREE, "Eyes", picture="bright"),
        Item("EyesButtons", COMMON, "Eyes", picture="buttons"),
        Item("EyesCat", RARE, "Eyes", picture="cat"),
        Item("EyesStars", LEGENDARY, "Eyes", picture="stars"),
    ],
    "MOUTH": [Item("MouthCheerful", FREE, "Mouth", picture="cheerful")],
    "HELMET": [
        Item("HelmetNone", FREE),
        helmet("Fox", FREE, "#FF8A24", WHITE),
        helmet("Bear", COMMON, "#B9713B", GOLD),
        helmet("Bunny", COMMON, "#FBF7FF", PINK),
        helmet("Frog", RARE, "#62D134", "#FFF06A", "spotted"),
        helmet("Bull", RARE, RED, GOLD, "twin"),
        helmet("Shark", EPIC, "#2B9BFF", WHITE, "surf"),
        helmet("Robot", EPIC, "#FFD22E", "#2F3580", "hazard"),
        helmet("Dragon", LEGENDARY, "#8F4BF2", "#B6F23A", "scales"),
    ],
    "MASK": [
        Item("MaskNone", FREE),
        Item("MaskGlasses", FREE, "Glasses", (RED,), finish="Lacquer"),
        Item("MaskShades", RARE, "Shades", ("#191B3D", GOLD), finish="Lacquer"),
        Item("MaskHero", EPIC, "Hero", ("#7A3DF0", GOLD), finish="Satin"),
    ],
    "BEARD": [
        Item("BeardNone", FREE),
        Item("BeardGoatee", FREE, "Goatee"),
        Item("BeardMoustache", COMMON, "Moustache"),
        Item("BeardFull", RARE, "FullBeard"),
    ],
    "HAT": [
        Item("HatNone", FREE),
        Item("HatCap", FREE, "Cap", (RED, WHITE)),
        Item("HatBeanie", COMMON, "Beanie", (TEAL, WHITE)),
        Item("HatCowboy", RARE, "Cowboy", ("#C98A4B", "#6B3A1E")),
        Item("HatWizard", EPIC, "Wizard", ("#5B3FD6", GOLD)),
        Item("HatCrown", LEGENDARY, "Crown", ("#FFC21F", "#D92B4B", "#3AA8FF"), finish="Lacquer"),
    ],
}
ITEMS = {item.id: (slot, item) for slot, items in SLOTS.items() for item in items}

# Hats and headwear grow by this much on such hair, and headphones by more, since spikes would reach through their arch.
BIG_HAIR = {"HAT": {"HairCurls": 1.2, "HairSpiky": 1.2}, "HEADWEAR": {"HairCurls": 1.16, "HairSpiky": 1.1},
            "HeadwearPhones": {"HairCurls": 1.16, "HairSpiky": 1.18}}
# Helmets are this much wider, higher and deeper on such a head, so that its ears stay inside their pads.
BIG_EARS = {"HeadElf": [1.13, 1.05, 1.05]}
# These crests sway in the wind.
SOFT_CRESTS = {"Fox", "Bunny", "Robot"}

# id: (rarity, light tone, dark tone)
SKINS = {
    "SkinTan": (FREE, "#FFC08A", "#E07A55"),
    "SkinFair": (FREE, "#FFDFCB", "#F2927F"),
    "SkinBrown": (FREE, "#CF8D5C", "#9A4E33"),
    "SkinDeep": (FREE, "#96603F", "#5E3123"),
    "SkinLime": (EPIC, "#B4EC7A", "#4FA845"),
    "SkinLilac": (LEGENDARY, "#D2B4FF", "#9561E0"),
}
HAIR_COLOURS = {
    "HairBrown": (FREE, "#8A5230"),
    "HairBlack": (FREE, "#3A3550"),
    "HairBlond": (FREE, "#FFD45E"),
    "HairGinger": (FREE, "#F2702B"),
    "HairSilver": (RARE, "#E4E8F7"),
    "HairPink": (RARE, "#FF77BC"),
    "HairBlue": (EPIC, "#3F8CFF"),
    "HairMint": (LEGENDARY, "#4DEBC0"),
}

# A look is what it changes of the first free item of every slot.
RACERS = {
    "Fox": "CrestFox",
    "Bear": "CrestBear SuitBear LegsNight FeetSneakers HandsPaws EyesButtons SkinBrown",
    "Bunny": "CrestBunny SuitBunny LegsTutu FeetSlippers EyesBright SkinFair",
    "Frog": "CrestFrog SuitFrog LegsShorts FeetSneakers HeadRound EyesButtons SkinLime",
    "Bull": "CrestBull SuitBull LegsNight HandsBoxing HeadRound BeardGoatee HairBlack SkinDeep",
    "Shark": "CrestShark SuitShark FeetSneakers HeadFreckles SkinFair",
    "Robot": "CrestRobot SuitRobot LegsGuards HeadRound MaskShades ExtraJetpack",
    "Dragon": "CrestDragon SuitDragon LegsNight HeadTiger EyesCat SkinLilac",
}
# What a new player chooses between; all of it is free.
FIRST_DRIVERS = {
    "Boy": "HairShort HeadRound",
    "Girl": "HairBob HairGinger HeadRound EyesBright",
}
RIVALS = {
    **{name: look for name, look in RACERS.items() if name != "Fox"},
    "Captain": "HatCap TopSailor LegsShorts FeetSneakers HandsBare HeadRound BeardFull HairSilver EyesButtons",
    "Sheriff": "HatCowboy TopHoodie LegsNight HeadRound BeardMoustache HairBlack SkinBrown",
    "Dancer": "HairPigtails HairPink HeadwearBow SuitBunny LegsTutu FeetSneakers HandsBare HeadFreckles EyesBright SkinFair",
    "Deejay": "HairCurls HairBlack HeadwearPhones MaskShades TopHoodie LegsNight FeetSneakers HandsBare HeadRound SkinDeep",
    "Hero": "HairSpiky HairBlond MaskHero ExtraCape SuitFox HeadRound",
    "Wizard": "HatWizard BeardFull HairBob HairSilver SuitDragon LegsNight FeetSlippers HandsBare HeadElf MaskGlasses SkinFair",
    "Runner": "HairPonytail HairGinger HeadwearBand SuitBear LegsShorts FeetSneakers HeadFreckles EyesBright SkinFair",
    "Queen": "HatCrown HairBob HairBlack TopArmour LegsGuards FeetWinged HeadRound EyesBright SkinBrown",
    "Skater": "HatBeanie HairPigtails HairBlue SuitFrog LegsNight FeetSneakers ExtraBackpack HeadRound EyesBright SkinDeep",
    "Fairy": "HairPonytail HairMint ExtraWings SuitShark LegsTutu HandsBare HeadElf EyesStars SkinLilac",
    "Boxer": "HairSpiky HairGinger HeadwearBand HandsBoxing SuitBull LegsShorts HeadTiger EyesCat",
}
