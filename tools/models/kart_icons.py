"""Renders the small pictures of each kart, one in each of its paints, for lists and menus.

blender -b -t 2 --python-exit-code 1 --python tools/models/kart_icons.py
"""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from karts import *
from PIL import Image


def use_texture(target, path):
    """Gives a material the game's look: this texture times the vertex colours."""
    nodes, links = target.node_tree.nodes, target.node_tree.links
    texture, colours, product = (nodes.new(kind) for kind in ("ShaderNodeTexImage", "ShaderNodeVertexColor", "ShaderNodeMixRGB"))
    texture.image = bpy.data.images.load(str(CONTENT / path))
    product.blend_type = "MULTIPLY"
    product.inputs["Fac"].default_value = 1
    links.new(texture.outputs["Color"], product.inputs["Color1"])
    links.new(colours.outputs["Color"], product.inputs["Color2"])
    links.new(product.outputs["Color"], nodes["Principled BSDF"].inputs["Base Color"])
    nodes["Principled BSDF"].inputs["Specular"].default_value = 0.15


def set_stage(scene):
    scene.render.engine = "CYCLES"
    scene.render.resolution_x, scene.render.resolution_y = 384, 256
    scene.render.film_transparent = True
    scene.cycles.samples, scene.cycles.use_denoising, scene.cycles.filter_width = 64, False, 1.1
    scene.view_settings.view_transform = "Standard"
    scene.world = bpy.data.worlds.new("Sky")
    scene.world.color = (0.7, 0.75, 0.85)

    sun = make_empty("Sun", data=bpy.data.lights.new("Sun", "SUN"))
    sun.data.energy = 2.4
    sun.rotation_euler = (0.5, -0.5, 0)

    scene.camera = make_empty("Camera", (5, 2.7, 4.4), data=bpy.data.cameras.new("Camera"))
    scene.camera.data.lens = 84
    scene.camera.rotation_euler = (Vector((0, 0, 0.48)) - scene.camera.location).to_track_quat("-Z", "Y").to_euler()


if __name__ == "__main__":
    set_stage(bpy.context.scene)
    use_texture(TYRE, "Textures/Karts/TyreSlow.png")
    for name, designer in DESIGNS.items():
        model = make_model(designer())
        for paint in KART_PAINTS[name]:
            use_texture(BODY, f"Textures/Karts/{paint}.png")
            path = str(CONTENT / picture(name, paint))
            bpy.context.scene.render.filepath = path
            bpy.ops.render.render(write_still=True)
            Image.open(path).quantize(255, Image.Quantize.LIBIMAGEQUANT, dither=Image.Dither.NONE).save(path, optimize=True)
        remove(model)
