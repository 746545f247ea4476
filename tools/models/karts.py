"""Makes the kart models, and the templates that put the game's components at the right places on them.

blender -b -t 2 --python-exit-code 1 --python tools/models/karts.py
"""

import json
import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from kart_designs import *
from liveries import KART_PAINTS

EXHAUST_GROUPS = ["Exhausts", "BlueBoost", "YellowBoost", "VioletBoost"]


def wheel_places(design):
    """Name, axle and side of each wheel, in the game's order."""
    axles = (("Front", design.front), ("Rear", design.rear))
    return [(name + side, axle, sign) for name, axle in axles for side, sign in (("Right", 1), ("Left", -1))]


def make_model(design):
    body = make_object("Body", design.shapes, smooth_angle=64)
    wheels = [
        make_object(name, [wheel(axle, design.rim, design.tread)], at=(sign * axle.x, axle.radius, axle.z))
        for name, axle, sign in wheel_places(design)
    ]
    bake_shade([body], wheels, ground=0, reach=0.45, strength=0.75)
    return [body, *wheels]


def remove(objects):
    for made in objects:
        mesh = made.data
        bpy.data.objects.remove(made)
        bpy.data.meshes.remove(mesh)


def picture(name, paint):
    """Of the kart in this paint. Its own paint needs no word in the name."""
    return f"Ui/Karts/{name}{'' if paint == KART_PAINTS[name][0] else paint}.png"


def definition(name, kart_id):
    skins = [
        {"type": "KartSkinDef", "skinID": f"{kart_id}_SKIN_{index}", "IncludedInFtue": True,
         "friendlyNameTranslationKey": f"PAINT_{paint.upper()}", "icon": f"Ui/Cosmetics/Paint{paint}.png", "kartIcon": picture(name, paint),
         "TextureName": f"Textures/Karts/{paint}", "EffectMapName": "Textures/Karts/Finish"}
        for index, paint in enumerate(KART_PAINTS[name])
    ]
    fields = {"kartID": kart_id, "friendlyName": f"{kart_id}_NAME", "description": f"{kart_id}_DESCRIPTION", "kartIcon": f"Ui/Karts/{name}.png",
              "kartStats": f"Karts/Stats/{name}", "engineSound": f"Sounds/Engines/{name}", "DefaultMesh": f"Models/Karts/{name}.glb#Body", "kartSkins": skins}
    return {f"KartDef.{field}": value for field, value in fields.items()}


def placements(name, design):
    values = {"Visual/Model/Body/MeshRenderer.mesh": f"Models/Karts/{name}.glb#Body", "Visual/Model/Seat.position": design.seat}
    for tyre, axle, sign in wheel_places(design):
        values[f"Visual/{tyre}.position"] = (sign * axle.x, 0, axle.z)
        values[f"Visual/{tyre}/TireVisualController.tireRadius"] = axle.radius
        values[f"Visual/{tyre}/Tyre.position"] = (0, axle.radius, 0)
        values[f"Visual/{tyre}/Tyre/MeshRenderer.mesh"] = f"Models/Karts/{name}.glb#{tyre}"
    for group in EXHAUST_GROUPS:
        for side, exhaust in zip(("Right", "Left"), design.exhausts):
            values[f"Visual/Model/{group}/{side}.position"] = exhaust.at
            values[f"Visual/Model/{group}/{side}.rotation"] = (exhaust.up, -exhaust.out, 0)
        if len(design.exhausts) == 1:
            values[f"Visual/Model/{group}/Right.scale"] = (1.9, 1.9, 1.2)
            values[f"Visual/Model/{group}/Left.active"] = False
    return values


def struts(design):
    """A spring from the body down to the hub of each tyre."""
    objects = []
    for tyre, axle, sign in wheel_places(design):
        top = (sign * 0.2, 0.56, axle.z) if axle is design.front else (sign * 0.36, 0.86, axle.z - 0.02)
        points = {"SuspensionVisualController.startPoint": f"../{tyre}Mount", "SuspensionVisualController.endPoint": f"/Visual/{tyre}/Tyre"}
        objects += [{"name": f"{tyre}Mount", "position": top}, {"name": f"{tyre}Strut", "use": "Karts/Pieces/Strut", "set": points}]
    return objects


def write_template(name, design):
    changes = {**definition(name, f"KART_{name.upper()}"), **placements(name, design)}
    if design.sprung:
        changes["Visual/Model.children"] = struts(design)

    def text(value):
        is_records = isinstance(value, list) and isinstance(value[0], dict)
        return "[\n" + ",\n".join("   " + json.dumps(record) for record in value) + "]" if is_records else json.dumps(value)

    lines = ",\n".join(f'  "{key}": {text(value)}' for key, value in changes.items())
    (CONTENT / "Karts" / f"{name}.json").write_text(f'{{"name": "{name}", "use": "Karts/Pieces/KartModel", "set": {{\n{lines}}}}}\n')


if __name__ == "__main__":
    for kart_name, designer in DESIGNS.items():
        kart_design = designer()
        model = make_model(kart_design)
        export(f"Models/Karts/{kart_name}.glb", model)
        remove(model)
        write_template(kart_name, kart_design)
    export("Models/Karts/Pieces.glb", [make_object("Flame", [flame()]), make_object("Spring", [spring()])])
