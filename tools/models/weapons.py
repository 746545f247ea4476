"""Makes the weapons' models, their palettes, and their icons in each palette.

blender -b -t 2 --python-exit-code 1 --python tools/models/weapons.py
"""

import sys
import tempfile
from pathlib import Path

import numpy
from PIL import Image
from scipy import ndimage

sys.path.insert(0, str(Path(__file__).parent))
from kart_icons import set_stage, use_texture
from weapon_designs import *

ICON_SIZE, OVERSAMPLING = 176, 2
# From the inside out, as (pixels, colour): a sticker's edge, which shows on any background.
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


def centred(shape):
    """In the middle of the picture, and just within the unit circle."""
    points = numpy.array(shape.points)
    shape = shape.move(*-(points.min(axis=0) + points.max(axis=0)) / 2)
    reach = numpy.abs(numpy.array(shape.points)[:, :2])
    return shape.scale(1 / max(reach.max(), numpy.hypot(*reach.T).max() / 1.2))


def look_from_front(scene):
    scene.render.resolution_x = scene.render.resolution_y = ICON_SIZE * OVERSAMPLING
    scene.cycles.samples = 40
    scene.camera.location, scene.camera.rotation_euler = TO_BLENDER @ Vector((0, 0, -8)), (math.pi / 2, 0, math.pi)
    scene.camera.data.type, scene.camera.data.ortho_scale = "ORTHO", 2.22
    sun = scene.objects["Sun"]
    sun.rotation_euler = (TO_BLENDER @ Vector((0.5, -0.7, 0.7))).to_track_quat("-Z", "Y").to_euler()


def with_rims(picture):
    distance = ndimage.distance_transform_edt(numpy.asarray(picture)[..., 3] < 128)
    for width, colour in ICON_RIMS:
        rim = Image.new("RGBA", picture.size, colour)
        rim.putalpha(Image.fromarray((numpy.clip(width * OVERSAMPLING - distance, 0, 1) * 255).astype("uint8")))
        picture = Image.alpha_composite(rim, picture)
    return picture


def render_icon(shape, path):
    model = make_object("Icon", [centred(shape)])
    with tempfile.TemporaryDirectory() as scratch:
        bpy.context.scene.render.filepath = f"{scratch}/icon.png"
        bpy.ops.render.render(write_still=True)
        icon = with_rims(Image.open(f"{scratch}/icon.png")).reduce(OVERSAMPLING)
    bpy.data.objects.remove(model)
    path.parent.mkdir(parents=True, exist_ok=True)
    icon.quantize(255, dither=Image.Dither.NONE).save(path, optimize=True)


def export_models():
    models = [make_object(name, design()) for name, design in DESIGNS.items()]
    for model in models:
        bake_shade([model], reach=0.35, strength=0.5)
    export("Models/Weapons.glb", models)
    for model in models:
        bpy.data.objects.remove(model)


clear_scene()
export_models()
set_stage(bpy.context.scene)
look_from_front(bpy.context.scene)
for palette, colours in PALETTES.items():
    save_palette(palette, colours)
    use_texture(material("Weapon"), f"Textures/Weapons/{palette}.png")
    folder = CONTENT / "Ui/Weapons" / ("" if palette == "Default" else palette)
    for name, (shape, has_event_looks) in icon_poses().items():
        if palette == "Default" or has_event_looks:
            render_icon(shape, folder / f"{name}.png")
