"""Makes the driver's rig with all its clips, a file for each piece, and one for all accessories.

blender -b -t 2 --python-exit-code 1 --python tools/drivers/models.py
"""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from parts import *

from accessories import ACCESSORIES
from clips import CLIPS, JOINTS, solve
from mathutils import Quaternion
from pieces import PIECES

KEYS_A_SECOND = 20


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


def make_item(name, shape, parent=None):
    """It shades only itself, since anything may be worn beside it."""
    made = make_object(name, [shape], parent=parent, smooth_angle=75)
    made.modifiers.clear()  # Nothing on a driver is flat.
    bake_shade([made], reach=0.15, strength=0.45)
    return made


def main():
    bpy.context.scene.render.fps = KEYS_A_SECOND
    rig = make_rig()
    for name, shape in PIECES.items():
        piece = make_item(name, shape, rig)
        piece.modifiers.new("Rig", "ARMATURE").object = rig
        export(f"Models/Drivers/{name}.glb", [rig], compact=True)
        bpy.data.objects.remove(piece)
    export("Models/Drivers/Accessories.glb", [make_item(name, shape) for name, shape in ACCESSORIES.items()], compact=True)
    for clip, (length, pose) in CLIPS.items():
        add_clip(rig, clip, length, pose)
    export("Models/Drivers/Rig.glb", [rig], animations=True, compact=True)


if __name__ == "__main__":
    main()
