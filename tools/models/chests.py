"""Makes the chests' models.

blender -b -t 2 --python-exit-code 1 --python tools/models/chests.py
"""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from chest_designs import *

clear_scene()
models = [make_object("Light", [light()])]
for name, style in styles().items():
    pair = [make_object(f"{name}Body", [body(style)]), make_object(f"{name}Lid", [lid(style).move(*-Vector(HINGE))], at=HINGE)]
    for model in pair:
        bake_shade([model], reach=0.25, strength=0.55, rays=24)
    models += pair
export("Models/Chests.glb", models, compact=True)
