"""Makes the weapons' models, their palettes, and their icons in each palette.

blender -b -t 2 --python-exit-code 1 --python tools/models/weapons.py
"""

import sys
from pathlib import Path

import numpy
from PIL import Image

sys.path.insert(0, str(Path(__file__).parent))
from icon_studio import IconStudio
from kart_icons import use_texture
from weapon_designs import *

# A sticker's edge, which shows on any background.
ICON_RIMS = [(2.5, (14, 16, 51)), (7, (255, 255, 255))]


def slanted(missile):
    return join(missile).turn(x=-90).turn(y=75).turn(z=-45)


def three_of(shape, step):
    return join(shape.move(*(Vector(step) * place)) for place in (-1, 0, 1))


def icon_poses():
    """Each icon's shape as seen along +z, and whether events recolour it."""
    bar = join(soap()).turn(y=-25).turn(x=-32)
    bottle = join(nitro()).turn(x=-10)
    return {
        "Rocket": (slanted(rocket()), True),
        "Rocket3": (three_of(slanted(rocket()), (0.58, -0.58, -0.9)), True),
        "Bomb": (join(bomb()).turn(x=-15, z=-22), True),
        "Tnt": (join(tnt()).turn(y=18).turn(x=-14, z=-8), True),
        "Soap": (bar, True),
        "Soap3": (three_of(bar, (-0.22, 0.72, -1.5)), True),
        "BigRocket": (slanted(big_rocket()), False),
        "Nitro": (bottle.turn(z=-25), False),
        "Nitro3": (bottle + bottle.turn(z=-18).move(0.62, -0.08, 0.8).paired(), False),
        "Turbo": (join(turbo()).turn(x=-10, z=-25), False),
        "Gauge": (join(gauge()).turn(y=12, x=-8), False),
        "Chili": (join(chili()).turn(z=-15), False),
        "Battery": (join(battery()).turn(x=-16).turn(z=-18), False),
        "Coil": (join(coil()).turn(x=-14), False),
        "Emp": (join(emp()), False),
        "Detonator": (join(detonator()).turn(y=25).turn(x=-35), False),
    }


def save_palette(name, colours):
    path = CONTENT / f"Textures/Weapons/{name}.png"
    path.parent.mkdir(exist_ok=True)
    swatches = numpy.array([[list(bytes.fromhex(colour[1:])) for colour in colours]], "uint8")
    Image.fromarray(swatches.repeat(8, axis=0).repeat(8, axis=1)).save(path)


def export_models():
    models = [make_object(name, design()) for name, design in DESIGNS.items()]
    for model in models:
        bake_shade([model], reach=0.35, strength=0.5)
    export("Models/Weapons.glb", models)
    for model in models:
        bpy.data.objects.remove(model)


clear_scene()
export_models()
studio = IconStudio(176, ICON_RIMS)
for palette, colours in PALETTES.items():
    save_palette(palette, colours)
    use_texture(material("Weapon"), f"Textures/Weapons/{palette}.png")
    folder = CONTENT / "Ui/Weapons" / ("" if palette == "Default" else palette)
    for name, (shape, has_event_looks) in icon_poses().items():
        if palette == "Default" or has_event_looks:
            studio.render(shape, folder / f"{name}.png")
