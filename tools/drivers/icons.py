"""Renders each item's picture for its card: what belongs on the head is shown on one, the rest by itself.

blender -b -t 2 --python-exit-code 1 --python tools/drivers/icons.py; afterwards tools/drivers/frame_icons.py
"""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from parts import *

from accessories import ACCESSORIES
from clips import JOINTS
from layout import HEAD_CENTRE, PLAIN_SKIN
from pieces import PIECES
from wardrobe import HAIR_COLOURS, ITEMS, SKINS

SIDE = 192
HEAD, EYES, MOUTH, HAIR = "HeadRound", "EyesButtons", "MouthCheerful", "HairShort"
FACE = [HEAD, EYES, MOUTH]
# slot: (what is shown with it, degrees that the camera stands to the side, and above)
VIEWS = {
    "HEAD": ([EYES, MOUTH, HAIR], 14, 0), "EYES": ([HEAD, MOUTH, HAIR], 6, 0), "HAIR": (FACE, 38, 8), "HELMET": (FACE, 26, 8),
    "BEARD": (FACE + [HAIR], 16, 0), "MASK": (FACE + [HAIR], 18, 2), "HAT": (FACE + [HAIR], 30, 12), "HEADWEAR": (FACE + [HAIR], 26, 10),
    "BODY": ([], 14, 8), "LEGS": ([], 20, 10), "FEET": ([], 38, 24), "HANDS": ([], 0, 6), "EXTRA": ([], 156, 10),
}


def look_of(slot, item):
    """The game's way to colour an item, roughly."""
    made = material(item.id)
    nodes, links = made.node_tree.nodes, made.node_tree.links

    def texture(name):
        node = nodes.new("ShaderNodeTexImage")
        node.image = bpy.data.images.load(str(CONTENT / f"Textures/Drivers/{name}.png"), check_existing=True)
        return node.outputs

    def multiplied(colour, other, share=1):
        node = nodes.new("ShaderNodeMixRGB")
        node.blend_type = "MULTIPLY"
        for socket, value in zip(node.inputs, (share, colour, other)):
            if isinstance(value, bpy.types.NodeSocket):
                links.new(value, socket)
            else:
                socket.default_value = value
        return node.outputs[0]

    main, surface = texture(item.texture), nodes["Principled BSDF"].inputs
    colour = main["Color"]
    if slot in ("HAIR", "BEARD"):
        colour = multiplied(colour, (*linear(HAIR_COLOURS["HairBrown"][1]), 1))
    elif slot not in ("EYES", "MOUTH"):
        mask = nodes.new("ShaderNodeSeparateRGB")
        links.new(texture("Mask" + item.finish)["Color"], mask.inputs[0])
        colour = multiplied(colour, (*(channel / PLAIN_SKIN**2.2 for channel in linear(SKINS["SkinTan"][1])), 1), mask.outputs["R"])
    links.new(colour, surface["Base Color"])
    links.new(main["Alpha"], surface["Alpha"])
    surface["Specular"].default_value, surface["Roughness"].default_value = (0.35, 0.3) if item.finish == "Lacquer" else (0.08, 0.6)
    return made


def shape_of(slot, item):
    if item.mesh not in PIECES:
        return (ACCESSORIES[item.mesh] + ACCESSORIES["Crest" + item.crest] if item.crest else ACCESSORIES[item.mesh]).move(*HEAD_CENTRE)
    shape = PIECES[item.mesh]
    if slot == "HANDS":
        right = shape.without(lambda centre: centre.x < 0).move(*-JOINTS["HandRight"][1]).turn(z=114).turn(y=-90)
        return right.turn(z=-14).move(x=0.15).paired()
    if slot == "BODY":
        return shape.warp(lambda point: point - Vector((0.68 * math.copysign(1, point.x), 0.45, 0)) * max(0, abs(point.x) - 0.26))
    return shape


def show(name):
    slot, item = ITEMS[name]
    shape = shape_of(slot, item)
    made = make_object(name, [shape], smooth_angle=75)
    made.modifiers.clear()
    made.data.materials[0] = bpy.data.materials.get(name) or look_of(slot, item)
    if slot not in ("EYES", "MOUTH"):
        tint_by_vertices(made.data.materials[0])
    return made


def tint_by_vertices(look):
    nodes, links = look.node_tree.nodes, look.node_tree.links
    if "Tint" in nodes:
        return
    base, product = nodes["Principled BSDF"].inputs["Base Color"], nodes.new("ShaderNodeMixRGB")
    product.name, product.blend_type, product.inputs[0].default_value = "Tint", "MULTIPLY", 1
    links.new(base.links[0].from_socket, product.inputs[1])
    links.new(nodes.new("ShaderNodeVertexColor").outputs["Color"], product.inputs[2])
    links.new(product.outputs[0], base)


def aim(camera, objects, around, up):
    towards = TO_BLENDER @ (rotation(-up, around) @ Vector((0, 0, 1)))
    turn = towards.to_track_quat("Z", "Y")
    seen = [turn.inverted() @ made.data.vertices[corner.vertex_index].co for made in objects for corner in made.data.loops]
    low, high = (Vector([pick(point[axis] for point in seen) for axis in range(3)]) for pick in (min, max))
    camera.location, camera.rotation_euler = turn @ ((low + high) / 2) + towards * 3, turn.to_euler()
    camera.data.ortho_scale = 1.12 * max((high - low).xy)


def set_stage(scene):
    scene.render.engine = "CYCLES"
    scene.render.resolution_x = scene.render.resolution_y = SIDE
    scene.render.film_transparent = True
    scene.cycles.samples, scene.cycles.use_denoising, scene.cycles.filter_width = 32, False, 1.1
    scene.cycles.max_bounces = 2
    scene.view_settings.view_transform = "Standard"
    scene.world = bpy.data.worlds.new("Sky")
    scene.world.color = (0.68, 0.68, 0.76)
    scene.camera = make_empty("Camera", data=bpy.data.cameras.new("Camera"))
    scene.camera.data.type = "ORTHO"
    sun = make_empty("Sun", parent=scene.camera, data=bpy.data.lights.new("Sun", "SUN"))
    sun.data.energy, sun.rotation_euler = 1.7, (-0.6, -0.45, 0)


def main():
    scene = bpy.context.scene
    set_stage(scene)
    for name, (slot, item) in ITEMS.items():
        if slot not in VIEWS or not item.mesh:
            continue
        company, around, up = VIEWS[slot]
        objects = [show(each) for each in (name, *company)]
        aim(scene.camera, objects, around, up)
        scene.render.filepath = str(CONTENT / f"Ui/Items/{name}.png")
        bpy.ops.render.render(write_still=True)
        for made in objects:
            bpy.data.objects.remove(made)


if __name__ == "__main__":
    main()
