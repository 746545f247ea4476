"""Makes the kart models: blender -b -t 2 --python-exit-code 1 --python tools/models/karts.py"""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from kart_designs import *


def make_model(design):
    """The body, then the wheels in the game's order: front right, front left, rear right, rear left."""
    body = make_object("Body", design.shapes)
    wheels = [
        make_object(name + side, [wheel(axle, design.rim, design.tread)], at=(sign * axle.x, axle.radius, axle.z))
        for name, axle in (("Front", design.front), ("Rear", design.rear))
        for side, sign in (("Right", 1), ("Left", -1))
    ]
    bake_shade([body], wheels, ground=0, reach=0.45, strength=0.75)
    return [body, *wheels]


def remove(objects):
    for made in objects:
        mesh = made.data
        bpy.data.objects.remove(made)
        bpy.data.meshes.remove(mesh)


if __name__ == "__main__":
    for name, designer in DESIGNS.items():
        model = make_model(designer())
        export(f"Models/Karts/{name}.glb", model)
        remove(model)
