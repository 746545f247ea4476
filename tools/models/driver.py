"""Makes the driver: a skinned figure under a big helmet, a crest for each character, and all its clips.

blender -b -t 2 --python-exit-code 1 --python tools/models/driver.py
"""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from driver_clips import CLIPS, JOINTS, WHEEL_RADIUS, solve
from mathutils import Quaternion
from modelling import *
from palette import picture_uv, swatch_uv

KEYS_A_SECOND = 20
HEAD_CENTRE, HEAD_RADIUS = Vector((0, 1.1, 0.01)), 0.33


def swatch(name, tint="#FFFFFF", shaded=True):
    return Paint(material("Driver"), tint, swatch_uv(name), shaded)


def at(joint):
    return JOINTS[joint][1]


def mirrored(shape):
    """The right limb together with the left one, which follows the bones of its own side."""
    other = shape.scale(-1, 1, 1)
    other.weights = [{bone.replace("Right", "Left"): weight for bone, weight in each.items()} for each in shape.weights]
    return shape + other


def limb(upper, lower, end, radii, paint):
    """A soft tube over two bones that bends at the joint between them."""
    start, middle = at(upper), at(lower)
    path = [start, start.lerp(middle, 0.6), middle, middle.lerp(end, 0.4), end]
    along = (end - start).normalized()

    def weights(point):
        share = max(0, min(1, 0.5 + (point - middle).dot(along) / 0.1))
        return {upper: 1 - share, lower: share}

    return tube(path, radii, paint, 7, caps=False).bind(weights)


def helmet():
    """A ball spun about the ear-to-ear axis, so that its rings give the stripes; the face bulges out of its front."""
    shell, stripe = swatch("main"), swatch("accent")
    spans = [-1, -0.9, -0.68, -0.4, -0.17, 0.17, 0.4, 0.68, 0.9, 1]
    dome = lathe([(HEAD_RADIUS * math.sqrt(1 - s * s), HEAD_RADIUS * 1.05 * s) for s in spans], shell, 16).turn(z=90)
    dome = dome.paint(stripe, lambda centre: abs(centre.x) < 0.04)

    def on_face(x, y, lift):
        direction = Vector((math.sin(x * 0.92) * math.cos(y * 0.6 - 0.16), math.sin(y * 0.6 - 0.16), math.cos(x * 0.92) * math.cos(y * 0.6 - 0.16)))
        return direction * Vector((1.05, 1, 1)) * (HEAD_RADIUS + lift)

    def squircle(size, count=16):
        turns = [(math.cos(math.tau * i / count), math.sin(math.tau * i / count)) for i in range(count)]
        return [(size * math.copysign(abs(x) ** 0.7, x), size * math.copysign(abs(y) ** 0.7, y)) for x, y in turns]

    picture = Paint(material("Driver"), uv=lambda point: picture_uv(-point.x / 0.28, (point.y + 0.045) / 0.28), shaded=False)
    rings = [[on_face(x, y, 0.008) for x, y in squircle(size)] for size in (1, 0.68, 0.34)]
    face = loft([*rings, [on_face(0, 0, 0.008)]], picture, caps=False)
    edge = loft([[on_face(x, y, lift) for x, y in squircle(size)] for size, lift in ((1.14, -0.012), (1.06, 0.035), (0.96, 0))], swatch("gloss"), caps=False)
    pad = lathe([(0.105, 0), (0.095, 0.045), (0, 0.06)], stripe, 8, caps=False).turn(z=-90).move(0.32, -0.04, -0.02)
    return join([dome, face, edge, pad.paired()]).move(*HEAD_CENTRE).bind("Head")


def figure():
    suit, accent, white, dark = swatch("trim"), swatch("accent"), swatch("matte"), swatch("matte", "#3B3F5C")
    profile = [(0, 0.33), (0.14, 0.35), (0.195, 0.44), (0.2, 0.47), (0.2, 0.52), (0.195, 0.62), (0.17, 0.74), (0.1, 0.82)]
    torso = lathe(profile, suit, 10, caps=False).scale(1.05, 1, 0.85).paint(white, lambda centre: 0.47 < centre.y < 0.52)
    torso = torso.bind(lambda point: {"Hips": 1} if point.y < 0.45 else {"Hips": 0.5, "Torso": 0.5} if point.y < 0.55 else {"Torso": 1})
    scarf = torus(0.135, 0.055, accent, 10, 4).move(y=0.79).bind("Torso")

    hand = at("HandRight")
    arm = limb("ArmRight", "ForearmRight", hand, [0.075, 0.068, 0.062, 0.06, 0.06], suit)
    arm += ball(0.085, suit, 7, 4).move(*at("ArmRight")).bind("ArmRight")
    arm += ball(0.092, white, 8, 5).move(*hand).bind("ForearmRight")

    foot = at("FootRight")
    leg = limb("ThighRight", "ShinRight", foot, [0.092, 0.085, 0.078, 0.072, 0.07], suit)
    boot = ball(0.1, swatch("main"), 8, 5).scale(0.95, 0.9, 1.4).warp(lambda p: (p.x, max(p.y, -0.055), p.z))
    leg += boot.paint(white, lambda centre: centre.y < -0.03).move(foot.x, 0.055, 0.04).bind("FootRight")

    spoke = box((2 * WHEEL_RADIUS, 0.025, 0.06), accent)
    wheel = (torus(WHEEL_RADIUS, 0.028, dark, 10, 4) + spoke).turn(x=90).move(*at("Wheel")).bind("Wheel")
    return [torso, scarf, mirrored(arm), mirrored(leg), wheel, helmet()]


def crests():
    """What sticks out of each character's helmet, around the middle of the head. It tells them apart from behind."""
    shell, accent, white, pink = swatch("main"), swatch("accent"), swatch("gloss"), swatch("matte", "#FFB3C7")

    def ear(profile, lining, flat):
        outer = lathe(profile, shell, 8, caps=False).scale(1, 1, flat)
        inner = lathe(profile, lining, 6, caps=False).scale(0.6, 0.82, 0.6 * flat)
        return outer + inner.move(z=0.5 * flat * max(radius for radius, _ in profile))

    def spike(size):
        return lathe([(0.1, 0), (0.07, 0.1), (0, 0.2)], accent, 6, caps=False).scale(0.6 * size, size, size).move(y=0.3)

    eye = lathe([(0, -0.12), (0.085, -0.085), (0.12, 0), (0.1, 0.07), (0.055, 0.11), (0, 0.12)], shell, 10).turn(x=90)
    eye = eye.paint(white, lambda centre: centre.z > 0.07).paint(swatch("gloss", "#1B1F4B"), lambda centre: centre.z > 0.11)
    horn = tube([(0.24, 0.16, 0), (0.38, 0.22, 0), (0.45, 0.33, 0.02), (0.43, 0.48, 0.05)], [0.085, 0.075, 0.05, 0], white, 7)
    fin = prism([(0.16, 0.26), (0.04, 0.46), (-0.24, 0.6), (-0.19, 0.4), (-0.27, 0.16)], 0.08, accent, 0.03).turn(y=-90)
    aerial = tube([(0, 0.3, 0), (0, 0.55, -0.02)], 0.02, swatch("chrome"), 5) + ball(0.075, swatch("lamp", "#FF5A4E", False), 8, 5).move(y=0.58, z=-0.02)
    return {
        "Fox": ear([(0.13, 0), (0.125, 0.08), (0.075, 0.2), (0, 0.3)], white, 0.55).move(y=0.26).turn(z=-34).paired(),
        "Bunny": ear([(0.05, 0), (0.085, 0.14), (0.09, 0.28), (0.06, 0.39), (0, 0.43)], pink, 0.55).move(y=0.28).turn(z=-20, x=-12).paired(),
        "Bear": ear([(0.08, 0), (0.12, 0.08), (0.11, 0.15), (0.06, 0.2), (0, 0.215)], accent, 0.55).move(y=0.26).turn(z=-42).paired(),
        "Frog": eye.move(0.17, 0.3, 0.07).paired(),
        "Bull": horn.paired(),
        "Shark": fin,
        "Robot": aerial,
        "Dragon": join(spike(size).turn(x=angle) for size, angle in ((0.9, 18), (1.2, -16), (1.05, -52), (0.8, -86))),
    }


def crest_weights(point):
    """The higher a point, the more it follows the bone that flutters."""
    share = max(0, min(1, (point.y - at("Crest").y) / 0.3))
    return {"Head": 1 - share, "Crest": share}


def make_rig():
    """All bones point straight up, so that in the game every bone rests unturned and has the figure's own axes."""
    rig = make_empty("Rig", data=bpy.data.armatures.new("Rig"))
    bpy.context.view_layer.objects.active = rig
    bpy.ops.object.mode_set(mode="EDIT")
    for name, (parent, position) in JOINTS.items():
        bone = rig.data.edit_bones.new(name)
        bone.head = TO_BLENDER @ position
        bone.tail = bone.head + Vector((0, 0, 0.1))
        bone.parent = rig.data.edit_bones[parent] if parent else None
    bpy.ops.object.mode_set(mode="OBJECT")
    return rig


def add_clip(rig, name, seconds, pose_at):
    count = max(1, round(seconds * KEYS_A_SECOND))
    channels = {}
    for frame in range(count + 1):
        for bone, (offset, turn, size) in solve(pose_at(frame / count)).items():
            keys = channels.setdefault((bone, "rotation_quaternion"), [])
            turn = Quaternion((turn.w, turn.x, -turn.y, -turn.z))
            keys.append(-turn if keys and turn.dot(keys[-1]) < 0 else turn)
            if bone in ("Hips", "Wheel"):
                channels.setdefault((bone, "location"), []).append((-offset.x, offset.y, offset.z))
                channels.setdefault((bone, "scale"), []).append(size)

    action = bpy.data.actions.new(name)
    for (bone, channel), keys in channels.items():
        for index in range(len(keys[0])):
            curve = action.fcurves.new(f'pose.bones["{bone}"].{channel}', index=index, action_group=bone)
            for frame, key in enumerate(keys):
                curve.keyframe_points.insert(frame, key[index]).interpolation = "LINEAR"
    track = rig.animation_data_create().nla_tracks.new()
    track.name = name
    track.strips.new(name, 0, action)


def make_driver():
    """The rig, with the figure and every crest below it."""
    bpy.context.scene.render.fps = KEYS_A_SECOND
    rig = make_rig()
    body = make_object("Figure", figure(), parent=rig, smooth_angle=75)
    bake_shade([body], reach=0.2, strength=0.5)
    for name, crest in crests().items():
        make_object("Crest" + name, [crest.move(*HEAD_CENTRE).bind(crest_weights)], parent=rig, smooth_angle=75)
    for skinned in rig.children:
        skinned.modifiers.new("Rig", "ARMATURE").object = rig
    return rig


if __name__ == "__main__":
    clear_scene()
    driver = make_driver()
    for clip, (length, pose) in CLIPS.items():
        add_clip(driver, clip, length, pose)
    export("Models/Driver.glb", [driver], animations=True)
