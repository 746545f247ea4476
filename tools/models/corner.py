"""The standard corner: one bend of road in a park, and the light map of its ground.

The kart stands at the origin and looks along +z; the road bends to its left.
"""

import random
import sys
from pathlib import Path

import numpy as np

sys.path.insert(0, str(Path(__file__).parent))
from modelling import *
from modelling import _hemisphere, _search_tree

CENTRE = Vector((-15, 0, 0))
RADIUS, HALF_WIDTH = 14, 4.5
SUN = rotation(44, 125, 0) @ Vector((0, 0, -1))  # Towards the sun, as the scene's Light has it.
MAP_CORNER, MAP_SIDE, MAP_PIXELS = (-36, -46), 64, 512

chance = random.Random(7)


def beside(along, offset, y=0):
    """The point `along` metres from the kart on the road, `offset` metres outside its middle."""
    angle = max(-1.25, min(1.25, along / RADIUS))
    outward = Vector((math.cos(angle), 0, math.sin(angle)))
    ahead = Vector((-outward.z, 0, outward.x))
    return CENTRE + outward * (RADIUS + offset) + ahead * (along - angle * RADIUS) + Vector((0, y, 0))


def place(shape, along, offset):
    """Stands a shape by the road, its -x side towards the inside of the bend."""
    return shape.turn(y=-math.degrees(max(-1.25, min(1.25, along / RADIUS)))).move(*beside(along, offset))


def ribbon(start, end, profile, paint, step=1.25):
    """A profile of (offset, y) points drawn along the road."""
    count = max(1, round((end - start) / step))
    points = [beside(start + (end - start) * i / count, offset, y) for i in range(count + 1) for offset, y in profile]
    width = len(profile)
    corners = [i * width + k for i in range(count) for k in range(width - 1)]
    return Shape(points, [(c, c + width, c + width + 1, c + 1) for c in corners], paint)


def ground():
    def from_above(metres):
        return lambda point: (point.x / metres, point.z / metres)

    asphalt, lawn, plain = material("CornerRoad"), material("CornerLawn"), material("CornerPaint")
    edge = HALF_WIDTH
    shapes = [ribbon(-70, 30, [(-edge, 0), (0, 0), (edge, 0)], Paint(asphalt, uv=from_above(3.5)))]
    for side in (-1, 1):
        line = sorted(side * (edge - inset) for inset in (0.3, 0.48))
        shapes.append(ribbon(-70, 30, [(offset, 0.012) for offset in line], Paint(plain, "#F4F4F0")))
        for number in range(-32, 20):
            kerb = [(side * (edge + out), y) for out, y in ((0, 0), (0.25, 0.07), (0.85, 0.07), (1.0, 0))][::side]
            shapes.append(ribbon(number * 1.25, number * 1.25 + 1.25, kerb, Paint(plain, ("#FF5A4E", "#FAFAF5")[number % 2])))
    shapes += [ribbon(at, at + 2.5, [(-0.75, 0.012), (-0.6, 0.012)], Paint(plain, "#FFC928"), 0.5) for at in range(-68, 30, 5)]
    grass = Paint(lawn, uv=from_above(7))
    shapes.append(ribbon(-70, 30, [(edge, -0.01), (9, -0.01), (20, -0.01), (60, -0.01), (400, -0.01)], grass, 2.5))
    shapes.append(ribbon(-70, 30, [(-RADIUS, -0.01), (-edge, -0.01)], grass, 2.5))
    made = make_object("Ground", shapes)
    spots = made.data.uv_layers.new(name="Light").data
    for loop in made.data.loops:
        point = TO_BLENDER.inverted() @ made.data.vertices[loop.vertex_index].co
        spots[loop.index].uv = ((point.x - MAP_CORNER[0]) / MAP_SIDE, (point.z - MAP_CORNER[1]) / MAP_SIDE)
    return made


def prop(tint):
    return Paint(material("CornerProps"), tint)


def lamp(tint):
    return Paint(material("CornerProps"), tint, shaded=False)


def tree(height):
    leaves = prop(chance.choice(("#58BE4A", "#79CE45", "#3FAE58", "#FFA9C4")))
    shapes = [lathe([(0.075, 0), (0.05, 0.1), (0.04, 0.5)], prop("#9A6A44"), 6, caps=False), ball(0.29, leaves, 10, 6).move(y=0.7)]
    for angle in (0, 120, 240):
        shapes.append(ball(chance.uniform(0.18, 0.22), leaves, 8, 5).move(x=0.19, y=chance.uniform(0.48, 0.58)).turn(y=angle))
    return join(shapes).turn(y=chance.uniform(0, 360)).scale(height)


def house(wall, roof, floors):
    height = 0.8 + 2.6 * floors
    shapes = [box((6, height, 6.4), prop(wall), 0.15).move(y=height / 2), box((6.2, 0.6, 6.6), prop("#F3EBDD")).move(y=0.3)]
    shapes.append(prism([(-3.2, 0), (3.2, 0), (3.2, 0.2), (0, 2.5), (-3.2, 0.2)], 6.1, prop("#FFF8EA")).turn(y=90).move(y=height - 0.3))
    shapes.append(box((6.9, 0.35, 4.7), prop(roof), 0.12).turn(x=35.5).move(y=height + 1.05, z=1.8))
    shapes.append(box((6.9, 0.35, 4.7), prop(roof), 0.12).turn(x=-35.5).move(y=height + 1.05, z=-1.8))
    window = panel(1.3, 1.6, lamp("#FFFFFF")).move(z=-0.04) + panel(1.0, 1.3, lamp("#4C9BE8")).move(z=-0.07)
    for floor in range(floors):
        for side in (-1.9, 0, 1.9):
            shapes.append(window.move(side, 2 + 2.6 * floor, -3.02).turn(y=90))
        shapes += [window.move(side, 2 + 2.6 * floor, -3.22).turn(y=180) for side in (-1.4, 1.4)]
    return join(shapes)


def arrow_board():
    arrow = prism([(-0.3, 0.36), (0.02, 0.36), (0.34, 0), (0.02, -0.36), (-0.3, -0.36), (0.02, 0)], 0.04, prop("#1B1F4B"))
    board = box((1.3, 1.1, 0.12), prop("#FFC928"), 0.05) + arrow.scale(-1, 1, 1).move(z=-0.07)
    return (board.move(y=1.75) + cylinder(0.06, 1.4, prop("#E8ECF4"), 6).move(y=0.7)).turn(y=90)


def bunting(start, end):
    def cord(t):
        return beside(start, 9.3, 4.2).lerp(beside(end, 9.3, 4.2), t) - Vector((0, 3 * t * (1 - t), 0))

    shapes = [tube([cord(i / 8) for i in range(9)], 0.018, prop("#FFFFFF"), 3, caps=False)]
    for i in range(12):
        left, right = cord((i + 0.12) / 12), cord((i + 0.88) / 12)
        tip = (left + right) / 2 - Vector((0, 0.6, 0))
        shapes.append(Shape([left, right, tip] * 2, [(0, 1, 2), (5, 4, 3)], prop(("#FF5A4E", "#FFC928", "#19C8C0", "#FFFFFF")[i % 4])))
    pole = cylinder(0.07, 4.3, prop("#F4F4F0"), 6).move(y=2.15) + ball(0.15, prop("#FFC928"), 8, 4).move(y=4.4)
    return join(shapes) + place(pole, start, 9.3) + place(pole, end, 9.3)


def props():
    shapes = []
    block = [(-0.36, 0), (0.36, 0), (0.36, 0.2), (0.2, 0.78), (-0.2, 0.78), (-0.36, 0.2)]
    for number in range(-30, 8):
        along = number * 1.25 if number > -14 else -17.5 + (number + 14) * 1.9
        shapes.append(place(prism(block, 1.8, prop(("#3AA8FF", "#FAFAF5")[number % 2]), 0.07), along, 7.4))
    shapes += [place(arrow_board(), along, 8.3) for along in (-9.5, -7, -4.5, -2)]
    shapes += [bunting(start, start + 5) for start in range(-21, 2, 5)]
    for along, offset, height in ((1, 13, 6), (-2.5, 15, 6), (-7.5, 12.5, 4.6), (-11.5, 17, 6.5), (-15.5, 12, 6), (-22, 12, 6.5), (-31, 11, 6),
                                  (-41, 12, 7), (-55, 11, 6), (7.4, -6.1, 7.0), (-11, -7.4, 6), (-24, -8, 5.5), (-36, -9, 6.5), (-50, -8, 6)):
        shapes.append(place(tree(height), along, offset))
    homes = (("#FFD98A", "#E8604C", 2), ("#8FDAD2", "#3D5AA8", 3), ("#FFB3A0", "#7A4FA8", 2), ("#FFF3DC", "#E8604C", 3), ("#A9CCFF", "#F09A3E", 2))
    for number, along in enumerate((0, -2.2, -4.4, -6.6, -8.8, -11, -13.2, -15.4, -17.5, -25)):
        shapes.append(place(house(*homes[number % len(homes)]), along, 36 + 2 * (number % 2)))
    for along in np.arange(-17, 4, 1.3):
        bush = ball(chance.uniform(0.6, 1.0), prop(chance.choice(("#3FAE58", "#58BE4A"))), 8, 5).scale(1.1, 0.85, 1.2)
        shapes.append(place(bush.move(y=0.35), along, chance.uniform(10.2, 11.5)))
    return make_object("Props", shapes)


def hills():
    shapes = []
    for along in np.arange(-17, 8, 3.4):
        hill = ball(1, prop(chance.choice(("#6CC068", "#58B274"))), 14, 8).without(lambda centre: centre.y < 0)
        shapes.append(place(hill.scale(60, chance.uniform(22, 42), 60), along, chance.uniform(170, 260)))
    return make_object("Hills", shapes)


def clouds():
    white = Paint(material("CornerCloud", "#6C6A66", emission="#9AA4B4"))
    shapes = []
    for along in np.arange(-17, 17, 2.6):
        puffs = [ball(size, white, 10, 6).move(z=z, y=size * 0.3) for z, size in ((-1.25, 0.55), (-0.5, 0.9), (0.45, 0.75), (1.2, 0.5))]
        cloud = join(puffs).warp(lambda point: (point.x, max(point.y, point.y * 0.2), point.z)).scale(chance.uniform(7, 12))
        shapes.append(place(cloud.move(y=chance.uniform(30, 48)), along, chance.uniform(140, 180)))
    return make_object("Clouds", shapes, smooth_angle=80)


def save_picture(path, rgb):
    picture = bpy.data.images.new(path, rgb.shape[1], rgb.shape[0])
    picture.pixels = np.dstack([np.clip(rgb, 0, 1), np.ones(rgb.shape[:2])]).ravel()
    picture.filepath_raw, picture.file_format = str(CONTENT / path), "JPEG"
    (CONTENT / path).parent.mkdir(parents=True, exist_ok=True)
    picture.save()


def blurred(values, pixels):
    """A Gaussian blur that wraps round the edges."""
    frequencies = np.fft.fftfreq(len(values))
    weights = np.exp(-2 * (math.pi * pixels) ** 2 * np.add.outer(frequencies**2, frequencies**2))
    return np.fft.ifft2(np.fft.fft2(values) * weights).real


def bake_light(casters):
    bpy.context.view_layer.update()
    tree = _search_tree(casters, None)
    to_sun, to_sky = TO_BLENDER @ SUN, _hemisphere(64)
    sun, sky = np.ones((2, MAP_PIXELS, MAP_PIXELS))
    for row, column in np.ndindex(MAP_PIXELS, MAP_PIXELS):
        x, z = (corner + (pixel + 0.5) / MAP_PIXELS * MAP_SIDE for corner, pixel in zip(MAP_CORNER, (column, row)))
        point = TO_BLENDER @ Vector((x, 0.1, z))
        sun[row, column] = tree.ray_cast(point, to_sun)[0] is None
        rays = to_sky[row % 4 * 4 + column % 4 :: 16]  # Neighbours share the directions out; the blur adds them up.
        sky[row, column] = sum(tree.ray_cast(point, ray, 5)[0] is None for ray in rays) / len(rays)
    # What lies outside the map takes its rim, which must therefore be in plain sun.
    rim = np.clip(np.minimum(np.arange(MAP_PIXELS), np.arange(MAP_PIXELS)[::-1]) / 16 - 0.3, 0, 1)
    inside = np.minimum.outer(rim, rim)
    sun, sky = (1 - (1 - blurred(values, pixels)) * inside for values, pixels in ((sun, 0.9), (sky, 2.2)))
    light = np.multiply.outer(0.45 + 0.55 * sky, (96, 102, 118)) + np.multiply.outer(sun, (44, 35, 13))
    save_picture("Textures/Corner/Light.jpg", light / 255)


def paint_ground():
    noise = np.random.RandomState(3)

    def grain(pixels):
        values = blurred(noise.normal(size=(256, 256)), pixels)
        return values / values.std()

    asphalt = 1 + 0.025 * grain(0.6) + 0.012 * grain(2) + 0.008 * grain(14)
    save_picture("Textures/Corner/Road.jpg", np.multiply.outer(asphalt, (0.40, 0.425, 0.51)))
    patches = np.tanh(2 * grain(14))[..., None] * (0.03, 0.02, 0)
    save_picture("Textures/Corner/Lawn.jpg", np.multiply.outer(1 + 0.035 * grain(0.9), (0.42, 0.72, 0.27)) + patches)


clear_scene()
standing = props()
bake_shade([standing], ground=0, reach=0.9, strength=0.4, rays=24)
bake_light([standing])
paint_ground()
export("Models/Corner.glb", [ground(), standing, hills(), clouds()])
