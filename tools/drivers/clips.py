"""The driver's skeleton and clips. A clip says where hips, hands and feet are at a phase from 0 to 1; the limbs follow.

Standing clips have the feet at the origin, seated ones the hips.
"""

import math
from dataclasses import dataclass, replace

from layout import HEAD_CENTRE, NECK
from mathutils import Vector
from modelling import rotation

WHEEL_RADIUS, WHEEL_TILT = 0.15, 28
# A crest slides over its helmet, and so follows only this much of its sway.
CREST_SHARE = 0.5
WHEEL_CENTRE = Vector((0, 0.28, 0.33))


def _joints():
    joints = {"Hips": (None, (0, 0.42, 0)), "Torso": ("Hips", (0, 0.5, 0)), "Head": ("Torso", NECK), "Crest": ("Head", HEAD_CENTRE)}
    joints["Wheel"] = (None, (0, 0.5, 0.8))
    for side, x in (("Right", 1), ("Left", -1)):
        joints["Arm" + side] = ("Torso", (0.19 * x, 0.7, 0))
        joints["Forearm" + side] = ("Arm" + side, (0.37 * x, 0.62, 0))
        joints["Hand" + side] = ("Forearm" + side, (0.55 * x, 0.54, 0))
        joints["Thigh" + side] = ("Hips", (0.1 * x, 0.42, 0))
        joints["Shin" + side] = ("Thigh" + side, (0.11 * x, 0.25, 0))
        joints["Foot" + side] = ("Shin" + side, (0.12 * x, 0.08, 0))
    return {name: (parent, Vector(position)) for name, (parent, position) in joints.items()}


JOINTS = _joints()


@dataclass
class Pose:
    """Places are in the figure's frame before `spin`; turns are Euler angles relative to the bone above."""

    hips: tuple = (0, 0.41, 0)
    sway: tuple = (0, 0, 0)
    torso: tuple = (0, 0, 0)
    head: tuple = (0, 0, 0)
    crest: tuple = (0, 0, 0)
    hands: tuple = ((0.33, 0.38, 0.04), (-0.33, 0.38, 0.04))
    feet: tuple = ((0.14, 0.08, 0), (-0.14, 0.08, 0))
    spin: float = 0
    steering: float = None


def _turn(angles):
    return rotation(*angles).to_quaternion()


def _reach(start, target, bend_towards, upper, lower):
    """The turns of two bones, resting along `upper` and `lower`, that bring their end as near to the target as it gets."""
    to_target = target - start
    distance = min(to_target.length, (upper.length + lower.length) * 0.999)
    along = to_target.normalized()
    forward = (distance**2 + upper.length_squared - lower.length_squared) / (2 * distance)
    aside = (bend_towards - along * bend_towards.dot(along)).normalized()
    joint = along * forward + aside * math.sqrt(max(0, upper.length_squared - forward**2))
    first = upper.rotation_difference(joint)
    return first, (first @ lower).rotation_difference(along * distance - joint) @ first


def solve(pose):
    """Each bone's offset from its rest, its turn relative to its parent, and its scale. No pose is the rest itself."""
    if pose is None:
        return {name: (Vector(), _turn((0, 0, 0)), (1, 1, 1)) for name in JOINTS if not name.startswith("Hand")}
    rest = {name: position for name, (_, position) in JOINTS.items()}
    hips, hips_at = _turn(pose.sway), Vector(pose.hips)
    torso, torso_at = hips @ _turn(pose.torso), hips_at + hips @ (rest["Torso"] - rest["Hips"])
    spin = _turn((0, pose.spin, 0))
    turns = {"Hips": spin @ hips, "Torso": _turn(pose.torso), "Head": _turn(pose.head), "Crest": _turn(Vector(pose.crest) * CREST_SHARE)}
    turns["Wheel"] = _wheel_turn(pose.steering or 0)

    def add_limb(names, parent, parent_name, parent_at, target, bend_towards):
        upper, lower, end = (rest[name] for name in names)
        first, second = _reach(parent_at + parent @ (upper - rest[parent_name]), Vector(target), Vector(bend_towards), lower - upper, end - lower)
        turns[names[0]], turns[names[1]] = parent.inverted() @ first, first.inverted() @ second
        return second

    for side, x, hand, foot in zip(("Right", "Left"), (1, -1), pose.hands, pose.feet):
        add_limb([name + side for name in ("Arm", "Forearm", "Hand")], torso, "Torso", torso_at, hand, (x, -0.5, -0.4))
        shin = add_limb([name + side for name in ("Thigh", "Shin", "Foot")], hips, "Hips", hips_at, foot, (0.2 * x, 0.5, 1))
        turns["Foot" + side] = shin.inverted() @ _turn((0 if pose.steering is None else -60, 12 * x, 0))

    bones = {name: (Vector(), turn, (1, 1, 1)) for name, turn in turns.items()}
    bones["Hips"] = (spin @ hips_at - rest["Hips"], turns["Hips"], (1, 1, 1))
    # Whoever stands has left the steering wheel in the kart: it shrinks away inside the body.
    wheel_at, wheel_size = (hips_at, 0.01) if pose.steering is None else (WHEEL_CENTRE, 1)
    bones["Wheel"] = (wheel_at - rest["Wheel"], turns["Wheel"], (wheel_size,) * 3)
    return bones


def _wheel_turn(steering):
    return _turn((WHEEL_TILT, 0, 0)) @ _turn((0, 0, -48 * steering))


def wave(phase, times=1, offset=0.0):
    return math.sin(math.tau * (phase * times + offset))


def hold(phase, ramp=0.15):
    """Eases from 0 to 1, stays, and eases back at the end."""
    x = max(0, min(1, min(phase, 1 - phase) / ramp))
    return x * x * (3 - 2 * x)


def mix(a, b, weight):
    return Vector(a).lerp(Vector(b), weight)


def both(x, y, z):
    return (x, y, z), (-x, y, z)


def seated(steering=0.0):
    hands = [WHEEL_CENTRE + _wheel_turn(steering) @ Vector((x * WHEEL_RADIUS, 0, -0.02)) for x in (1, -1)]
    return Pose(
        hips=(0.03 * steering, 0.02, 0),
        sway=(0, 0, -9 * steering),
        torso=(4, 6 * steering, -7 * steering),
        head=(-4, 22 * steering, 4 * steering),
        crest=(0, 0, 14 * steering),
        hands=hands,
        feet=both(0.11, 0.02, 0.33),
        steering=steering,
    )


def pressed_back(steering):
    return replace(seated(steering), sway=(-12, 0, -9 * steering), head=(14, 18 * steering, 4 * steering), crest=(-30, 0, 14 * steering))


def on_grid(phase):
    """Sizes up the rivals on both sides, bouncing with impatience."""
    look = max(-1, min(1, 1.8 * wave(phase)))
    pose = seated(0.12 * wave(phase, 3))
    return replace(pose, hips=(0, 0.03 + 0.012 * wave(phase, 8), 0), torso=(4, 10 * look, 0), head=(0, 52 * look, 0), crest=(5 * wave(phase, 8, 0.2), 0, 0))


def warm_up(phase):
    """Rocks the head from shoulder to shoulder."""
    pose = seated(0.25 * wave(phase, 2))
    return replace(pose, head=(4 * wave(phase, 4), 0, 16 * wave(phase, 2)), crest=(0, 0, 16 * wave(phase, 2, -0.15)))


def drum(phase):
    """Drums on the wheel and nods to it."""
    pose = seated()
    hands = [hand + Vector((0, 0.09 * max(0, wave(phase, 4, offset)), 0)) for hand, offset in zip(pose.hands, (0, 0.5))]
    return replace(pose, hands=hands, head=(6 * wave(phase, 4), 10 * wave(phase), 0), crest=(14 * wave(phase, 4, -0.2), 0, 0))


def stretch(phase):
    pose, up = seated(), hold(min(1, phase / 0.6), 0.3)
    hands = [mix(hand, (x * 0.52, 0.56, -0.04), up) for hand, x in zip(pose.hands, (1, -1))]
    return replace(pose, hands=hands, torso=(4 - 10 * up, 0, 7 * up * wave(phase, 2)), head=(-4 - 12 * up, 0, 0), crest=(-20 * up, 0, 0))


def wave_to_crowd(phase):
    pose, up = seated(), hold(min(1, phase / 0.65), 0.22)
    hand = mix(pose.hands[1], (-0.47 + 0.06 * wave(phase, 7), 0.56, 0.1), up)
    return replace(pose, hands=(pose.hands[0], hand), torso=(4, -12 * up, -6 * up), head=(-6, -44 * up, 0))


def fist_pump(phase):
    pose, up = seated(), hold(phase, 0.2)
    fist = mix(pose.hands[0], (0.47, 0.56 + 0.08 * wave(phase, 3), 0.08), up)
    return replace(pose, hands=(fist, pose.hands[1]), torso=(0, 0, 10 * up), head=(-10 * up, 18 * up, 12 * up))


def facing_viewer():
    """Turned to whoever looks at the menu, who stands ahead on the right."""
    return replace(seated(), torso=(2, 12, 0), head=(-4, 28, 0))


def in_menu(phase):
    """Waits for the player's choice, breathes, and tilts the head one way and the other."""
    breath, tilt = wave(phase, 3), wave(phase)
    return replace(facing_viewer(), hips=(0, 0.02 + 0.005 * breath, 0), torso=(2 + breath, 12 + 2 * tilt, 0),
                   head=(-4 - breath, 28 + 5 * wave(phase, 2, 0.1), 7 * tilt), crest=(5 * wave(phase, 3, -0.2), 0, 7 * wave(phase, 1, -0.1)))


def wave_to_viewer(phase):
    pose, up = facing_viewer(), hold(phase, 0.25)
    swing = wave(phase, 4)
    hand = mix(pose.hands[0], (0.44 + 0.08 * swing, 0.61 - 0.03 * swing, -0.02), up)
    return replace(pose, hands=(hand, pose.hands[1]), torso=(2 - 4 * up, 12, 5 * up), head=(-4 - 4 * up, 28, -9 * up), crest=(0, 0, 8 * up * swing))


def race_win(phase):
    pose, up = seated(), hold(phase, 0.1)
    hands = [mix(hand, (x * 0.5, 0.66 + 0.07 * wave(phase, 5), 0.08), up) for hand, x in zip(pose.hands, (1, -1))]
    return replace(pose, hips=(0, 0.02 + up * (0.1 + 0.04 * wave(phase, 5)), 0), hands=hands, torso=(-6 * up, 0, 9 * up * wave(phase, 2.5)), head=(-14 * up, 0, 0))


def race_lose(phase):
    down = hold(phase)
    return replace(seated(), torso=(4 + 5 * down, 0, 0), head=(8 * down, 26 * down * wave(phase, 3), 0), crest=(35 * down, 0, 0))


def idle(phase):
    breath = wave(phase, 2)
    return Pose(hips=(0.012 * wave(phase), 0.405 + 0.006 * breath, 0), head=(2 * breath, 14 * wave(phase), 3 * wave(phase, 1, 0.25)),
                crest=(4 * wave(phase, 2, -0.2), 0, 0), hands=both(0.33, 0.39 + 0.01 * breath, 0.04))


def jump(phase, spin=0):
    flight = max(0, (phase - 0.3) / 0.7)
    height = 1.5 * flight * (1 - flight)
    crouch = 0.11 * math.sin(math.pi * min(1, phase / 0.3))
    up = math.sin(math.pi * flight) ** 0.5 if 0 < flight < 1 else 0
    hand = mix((0.34, 0.5 - crouch, 0.16), (0.52, 0.98 + height, 0.06), up)
    return Pose(hips=(0, 0.41 - crouch + height, 0), torso=(130 * crouch - 8 * up, 0, 0), head=(-14 * up, 0, 0), crest=(22 * wave(phase, 1, 0.1), 0, 0),
                hands=both(*hand), feet=both(0.14 + 0.07 * up, 0.08 + 1.2 * height, -0.08 * up), spin=spin * flight * flight * (3 - 2 * flight))


def greet(phase):
    swing = wave(phase, 3)
    return Pose(hips=(0.02 * wave(phase), 0.4 + 0.008 * wave(phase, 6), 0), torso=(0, 0, 9), head=(-6, 12 * wave(phase), 9), crest=(0, 0, 10 * swing),
                hands=((0.46 + 0.08 * swing, 0.98 - 0.05 * swing, 0.12), (-0.25, 0.47, 0.04)))


def dance(phase):
    side, beat = wave(phase), abs(wave(phase, 1, 0.25))
    hands = [(x * 0.44 + 0.06 * side, 0.72 + 0.26 * x * side, 0.16) for x in (1, -1)]
    feet = [(x * 0.16, 0.08 + 0.1 * max(0, -x * side), 0) for x in (1, -1)]
    return Pose(hips=(0.06 * side, 0.41 - 0.05 * beat, 0), sway=(0, 14 * side, 8 * side), head=(-6, -10 * side, -12 * side), crest=(0, 0, 20 * wave(phase, 1, -0.2)), hands=hands, feet=feet)


def sulk(phase):
    """Hangs the head and scuffs the ground with one boot."""
    scuff = wave(phase, 2)
    return Pose(hips=(-0.02, 0.4, 0), torso=(10, 0, 0), head=(16, 18 * wave(phase), 0), crest=(40, 0, 0), hands=both(0.2, 0.42, -0.18),
                feet=((0.14, 0.1 + 0.02 * scuff, 0.05 + 0.09 * scuff), (-0.13, 0.08, 0)))


def applaud(phase):
    gap = 0.085 + 0.08 * abs(wave(phase, 2))
    return Pose(hips=(0, 0.405 + 0.005 * wave(phase, 4), 0), torso=(4, 0, 0), head=(4, 0, 7 * wave(phase)), crest=(18, 0, 0), hands=both(gap, 0.62, 0.29))


def flex(phase):
    """Shows off the top and the gloves."""
    up, pump = hold(phase, 0.22), 0.03 * wave(phase, 3)
    return Pose(hips=(0, 0.41 - 0.03 * up, 0), torso=(-5 * up, 22 * up * wave(phase), 0), head=(-6 * up, 0, 0), hands=both(*mix((0.33, 0.38, 0.04), (0.44, 0.84 + pump, 0.1), up)))


def admire_hat(phase):
    up = hold(phase, 0.25)
    hand = mix((0.33, 0.38, 0.04), (0.4, 0.98, 0.14), up)
    return Pose(torso=(0, 0, -5 * up), head=(-8 * up, 24 * up * wave(phase), -10 * up), crest=(0, 0, 24 * up * wave(phase, 2)), hands=(hand, (-0.33, 0.38, 0.04)))


def admire_shoes(phase):
    out = hold(phase, 0.25)
    foot = mix((0.14, 0.08, 0), (0.17 + 0.04 * wave(phase, 2), 0.2, 0.24), out)
    return Pose(hips=(-0.04 * out, 0.41, 0), torso=(9 * out, 0, 0), head=(18 * out, 12 * out, 0), crest=(24 * out, 0, 0),
                hands=both(0.33 + 0.14 * out, 0.38 + 0.16 * out, 0.04), feet=(foot, (-0.14, 0.08, 0)))


CLIPS = {
    "Rest": (0.05, lambda phase: None),
    "Drive": (3.0, lambda phase: seated(0.6 * wave(phase))),
    "Steer": (0.6, lambda phase: seated(2 * phase - 1)),
    "Boost": (0.6, lambda phase: pressed_back(2 * phase - 1)),
    "OnGrid": (3.6, on_grid),
    "WarmUp": (2.0, warm_up),
    "Drum": (2.0, drum),
    "Stretch": (3.4, stretch),
    "WaveToCrowd": (3.0, wave_to_crowd),
    "FistPump": (1.2, fist_pump),
    "InMenu": (7.0, in_menu),
    "WaveToViewer": (2.4, wave_to_viewer),
    "RaceWin": (3.0, race_win),
    "RaceLose": (2.4, race_lose),
    "Idle": (4.0, idle),
    "Jump": (0.9, jump),
    "Twirl": (1.1, lambda phase: jump(phase, 360)),
    "Greet": (1.8, greet),
    "Dance": (1.0, dance),
    "Sulk": (3.0, sulk),
    "Applaud": (1.6, applaud),
    "Flex": (1.4, flex),
    "AdmireHat": (1.3, admire_hat),
    "AdmireShoes": (1.4, admire_shoes),
}
