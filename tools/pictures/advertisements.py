#!/usr/bin/python3
"""Photographs the game's own advertisements into content/Ui/Ads: one for each track, and one for each kart that a player
can win. Build the target `vantor` first.

    advertisements.py [NAME ...]
"""

import json
import math
import subprocess
import sys
import tempfile
from pathlib import Path

from PIL import Image

ROOT = Path(__file__).resolve().parents[2]
CONTENT = ROOT / "content"
SIZE = "1920x1080"
DUST = {"name": "Dust", "position": [0, 0.15, -1], "rotation": [-4, 180, 0], "components": [
    {"type": "Particles", "material": "Materials/Particles/Smoke", "tiles": [2, 2], "prewarm": True, "rate": 22, "shape": "Box",
     "box": [1.5, 0.1, 0.2], "lifetime": [0.7, 1.1], "speed": [4, 6], "drag": 1.2, "gravity": -0.5, "size": [0.9, 1.4],
     "rotation": [0, 360], "spin": [-50, 50], "sizeOverLife": [[0, 0.3], [0.3, 0.75], [1, 1.15]],
     "colorOverLife": [[0, "#FFFFFF00"], [0.06, "#FFFFFFD0"], [0.5, "#FFFFFF70"], [1, "#FFFFFF00"]]}]}

# Each: track, share of its lap, eye, target, and its riders: kart, paint, driver, metres to the right and ahead, turn, steering.
CLOSE = (1.75, 0.8, 3.5), (0.1, 0.95, 0)
ADVERTISEMENTS = {
    "City_Speedway": ("City_Speedway", 14 / 16, (1.3, 1.4, 6.8), (-0.4, 1.45, 0), [
        ("Kart", "Cherry", "CharacterDefs/Fox", 0.9, 1.6, -6, 12), ("Sport", "Sky", "GeneratedCharacterDefs/Hero", -1.7, -0.6, 8, -8),
        ("Buggy", "Lime", "CharacterDefs/Frog", 2.6, -3.4, -4, 4)]),
    "Sunset_Canyon": ("Sunset_Canyon", 5 / 16, (1.3, 1.4, 6.8), (0.3, 1.45, 0), [
        ("Dirt", "Sun", "GeneratedCharacterDefs/Sheriff", -0.7, 1.7, 10, -12), ("Kart", "Cherry", "CharacterDefs/Fox", 2, -0.8, -8, 8),
        ("Quad", "Tango", "CharacterDefs/Bull", -2.6, -3, 4, 0)]),
    "Aurora_Peak": ("Aurora_Peak", 2 / 16, (1.3, 1.4, 6.8), (-0.2, 1.45, 0), [
        ("Kart", "Sky", "CharacterDefs/Bear", 0.8, 1.6, -8, 14), ("Formula", "Lagoon", "CharacterDefs/Bunny", -1.8, -0.6, 8, -6),
        ("Hotrod", "Grape", "CharacterDefs/Fox", 2.7, -3.2, -4, 4)]),
    "Moon_Base": ("Moon_Base", 9 / 16, (1.3, 1.4, 6.8), (-0.3, 1.45, 0), [
        ("Rocket", "Snow", "CharacterDefs/Robot", 0.8, 1.5, -8, 12), ("Kart", "Cherry", "CharacterDefs/Fox", -1.9, -0.4, 8, -8),
        ("Sport", "Candy", "CharacterDefs/Dragon", 2.8, -3.2, -4, 4)]),
    "KART_HOTROD": ("Sunset_Canyon", 1 / 16, *CLOSE, [("Hotrod", "Grape", "GeneratedCharacterDefs/Sheriff", 0, 0, -4, -14)]),
    "KART_BUGGY": ("Sunset_Canyon", 12 / 16, *CLOSE, [("Buggy", "Lime", "CharacterDefs/Bear", 0, 0, -4, -14)]),
    "KART_SPORT": ("City_Speedway", 3 / 16, *CLOSE, [("Sport", "Sky", "GeneratedCharacterDefs/Hero", 0, 0, -4, -14)]),
    "KART_DIRT": ("City_Speedway", 9 / 16, *CLOSE, [("Dirt", "Sun", "CharacterDefs/Frog", 0, 0, -4, -14)]),
    "KART_QUAD": ("Aurora_Peak", 14 / 16, *CLOSE, [("Quad", "Tango", "CharacterDefs/Bull", 0, 0, -4, -14)]),
    "KART_FORMULA": ("City_Speedway", 1 / 16, *CLOSE, [("Formula", "Lagoon", "CharacterDefs/Shark", 0, 0, -4, -14)]),
    "KART_ROCKET": ("Moon_Base", 14 / 16, *CLOSE, [("Rocket", "Snow", "CharacterDefs/Robot", 0, 0, -4, -14)]),
}


def kart(model, paint, driver, place, yaw, steer=0):
    """A kart with its driver on the road."""
    body = {"type": "Material", "shader": "Standard", "wrap": "Clamp", "properties": {
        "_MainTex": f"Textures/Karts/{paint}.png", "_EffectMap": "Textures/Karts/Finish.png", "_Gloss": 0.9}}
    template = json.loads((CONTENT / f"Karts/{model}.json").read_text())["set"]
    seat = {"name": "Driver", "position": template["Visual/Model/Seat.position"],
            "components": [{"type": "NpcCharacter", "characterDef": f"{driver}", "animation": "character_drive"}]}
    shadow = {"name": "Shadow", "position": [0, 0.03, 0], "rotation": [-90, 0, 0], "scale": [2, 2.6, 1],
              "components": [{"type": "SpriteRenderer", "sprite": "Textures/Effects/KartShadow.png", "color": "#10143AD0", "order": -1}]}
    return {"name": model, "use": f"Models/Karts/{model}.glb", "position": place, "rotation": [0, yaw, 0],
            "set": {"FrontRight.rotation": [0, steer, 0], "FrontLeft.rotation": [0, steer, 0], "Body/MeshRenderer.shared": [body]},
            "children": [seat, shadow, DUST]}


def scene(track, share, eye, target, riders, view=44):
    """`eye`, `target` and the karts' places are metres to the right, up and along the lap from there."""
    layout = json.loads((CONTENT / f"Tracks/{track}/Layout.json").read_text())["children"]
    lap = next(child for child in layout if child["name"] == "Spline")["components"][0]["points"]
    index = int(share * len(lap))
    here, ahead = lap[index], lap[(index + 1) % len(lap)]
    yaw = math.atan2(ahead[0] - here[0], ahead[2] - here[2])

    def world(right, up, forward):
        return [round(here[0] + right * math.cos(yaw) + forward * math.sin(yaw), 3), round(here[1] + up, 3),
                round(here[2] - right * math.sin(yaw) + forward * math.cos(yaw), 3)]

    start, end = world(*eye), world(*target)
    x, y, z = (b - a for a, b in zip(start, end))
    turn = [math.degrees(-math.atan2(y, math.hypot(x, z))), math.degrees(math.atan2(x, z)), 0]
    camera = {"name": "Camera", "tag": "MainCamera", "position": start, "rotation": turn,
              "components": [{"type": "Camera", "fieldOfView": view, "near": 0.3, "far": 1600}]}
    has_sky = (CONTENT / f"Tracks/{track}/Sky.json").exists()
    air = [{"name": "Weather", "use": f"Tracks/{track}/Weather" if has_sky else "TrackKit/SunnyWeather"}]
    if has_sky:
        air.append({"name": "Sky", "use": f"Tracks/{track}/Sky.glb"})
    karts = [kart(model, paint, driver, world(right, 0, forward), math.degrees(yaw) + turned, steer)
             for model, paint, driver, right, forward, turned, steer in riders]
    return [camera, *air, *(child for child in layout if child["name"] in ("Looks", "Sun")), *karts]


def photograph(objects, size=SIZE, program=ROOT / "build/vantor"):
    with tempfile.NamedTemporaryFile("w", dir=CONTENT / "Scenes", suffix=".json") as file, tempfile.TemporaryDirectory() as data:
        json.dump(objects, file)
        file.flush()
        # Drivers only show themselves to players who know the first cup.
        Path(data, "settings.json").write_text(json.dumps({"user": json.dumps({"SkillRating": 3000})}))
        options = ["--offscreen", size, "--scene", Path(file.name).stem, "--step", "0.02", "--frames", "40"]
        subprocess.run([program, *options, "--data", data, "--picture", f"{data}/shot.png"], check=True)
        return Image.open(f"{data}/shot.png").convert("RGB")


if __name__ == "__main__":
    for name in sys.argv[1:] or ADVERTISEMENTS:
        file = CONTENT / f"Ui/Ads/{name}.jpg"
        file.parent.mkdir(exist_ok=True)
        photograph(scene(*ADVERTISEMENTS[name])).reduce(2).save(file, quality=86, optimize=True)
