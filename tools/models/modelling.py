"""Shared helpers of the model scripts: rounded shapes, paints, baked shade and the glTF export.

A script runs inside Blender (`blender -b -t 2 --python-exit-code 1 --python tools/models/karts.py`) and thinks in the
game's axes throughout: x right, y up, z forward, metres and degrees. Only `make_object` and `make_empty` know Blender's.

    sys.path.insert(0, str(Path(__file__).parent))
    from modelling import *

    clear_scene()
    wood = Paint(material("Props"), tint="#C98A4B")
    crate = make_object("Crate", [box((1, 1, 1), wood, bevel=0.08).move(y=0.5)])
    bake_shade([crate], ground=0)
    export("Models/Crate.glb", [crate])
"""

import math
from dataclasses import dataclass
from pathlib import Path

import bmesh
import bpy
from compacting import compact_glb
from mathutils import Euler, Matrix, Vector
from mathutils.bvhtree import BVHTree

CONTENT = Path(__file__).resolve().parents[2] / "content"
TO_BLENDER = Matrix(((-1, 0, 0), (0, 0, -1), (0, 1, 0)))


def clear_scene():
    bpy.ops.wm.read_factory_settings(use_empty=True)


# Paints


def linear(colour):
    """The linear red, green and blue of "#RRGGBB"."""
    channels = (int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5))
    return tuple(c / 12.92 if c <= 0.04045 else ((c + 0.055) / 1.055) ** 2.4 for c in channels)


def material(name, colour="#FFFFFF", emission=None, roughness=0.6):
    """The material of this name, made on first use. The game prefers content/Materials/NAME.json to what is set here."""
    if name in bpy.data.materials:
        return bpy.data.materials[name]
    made = bpy.data.materials.new(name)
    made.use_nodes = True
    made.use_backface_culling = True
    inputs = made.node_tree.nodes["Principled BSDF"].inputs
    inputs["Base Color"].default_value = (*linear(colour), 1)
    inputs["Roughness"].default_value = roughness
    if emission:
        inputs["Emission"].default_value = (*linear(emission), 1)
    return made


@dataclass(frozen=True)
class Paint:
    """What a face looks like. Tints go into the vertex colours, so many colours can share one material and one call.

    `uv` is one point of the material's texture (origin at the lower left), or a function from a corner's position,
    at the time of painting, to such a point. Faces that are not `shaded` stay bright in the bake: lamps, signs.
    """

    material: object
    tint: str = "#FFFFFF"
    uv: object = None
    shaded: bool = True


# Shapes


def rotation(x=0, y=0, z=0):
    """The game's Euler angles as a matrix: about z, then x, then y."""
    return Euler([math.radians(angle) for angle in (x, y, z)], "ZXY").to_matrix()


class Shape:
    """Points and painted faces that are not yet a Blender object. Every change gives a new shape, so they chain."""

    def __init__(self, points, faces, paint=None):
        self.points = [Vector(point) for point in points]
        self.faces = [tuple(face) for face in faces]
        self.paints = [paint] * len(self.faces)
        self.uvs = [self._uvs_of(face, paint) for face in self.faces]
        self.weights = [{}] * len(self.points)

    def _uvs_of(self, face, paint):
        uv = paint.uv if paint else None
        return [uv(self.points[index]) if callable(uv) else uv for index in face]

    def _copy(self):
        copy = Shape([], [])
        copy.__dict__.update({name: list(values) for name, values in self.__dict__.items()})
        return copy

    def inside_out(self):
        copy = self._copy()
        copy.faces = [face[::-1] for face in self.faces]
        copy.uvs = [uvs[::-1] for uvs in self.uvs]
        return copy

    def __add__(self, other):
        both = self._copy()
        both.faces += [tuple(index + len(self.points) for index in face) for face in other.faces]
        for name in ("points", "paints", "uvs", "weights"):
            getattr(both, name).extend(getattr(other, name))
        return both

    def warp(self, function):
        """Sends every point through `function`."""
        copy = self._copy()
        copy.points = [Vector(function(point.copy())) for point in self.points]
        return copy

    def move(self, x=0, y=0, z=0):
        return self.warp(lambda point: point + Vector((x, y, z)))

    def turn(self, x=0, y=0, z=0):
        matrix = rotation(x, y, z)
        return self.warp(lambda point: matrix @ point)

    def scale(self, x, y=None, z=None):
        factors = Vector((x, x, x) if y is None else (x, y, z))
        scaled = self.warp(lambda point: point * factors)
        return scaled.inside_out() if math.prod(factors) < 0 else scaled

    def paired(self):
        """The shape together with its mirror image on the other side of x = 0."""
        return self + self.scale(-1, 1, 1)

    def centre_of(self, face):
        return sum((self.points[index] for index in face), Vector()) / len(face)

    def paint(self, paint, where=lambda centre: True):
        """Repaints the faces whose centre satisfies `where`."""
        copy = self._copy()
        for number, face in enumerate(self.faces):
            if where(self.centre_of(face)):
                copy.paints[number] = paint
                copy.uvs[number] = self._uvs_of(face, paint)
        return copy

    def without(self, where):
        """Leaves out the faces whose centre satisfies `where`: those that nobody will ever see."""
        copy = self._copy()
        kept = [number for number, face in enumerate(self.faces) if not where(self.centre_of(face))]
        for name in ("faces", "paints", "uvs"):
            setattr(copy, name, [getattr(self, name)[number] for number in kept])
        return copy

    def bind(self, bone):
        """Skins the shape to the bone of this name, or by a function from a point to {bone: weight}."""
        copy = self._copy()
        copy.weights = [bone(point) if callable(bone) else {bone: 1} for point in self.points]
        return copy

    def facing_out(self):
        """Turns a closed shape's faces outwards, whichever way round it was made."""
        volume = 0
        for face in self.faces:
            first, *others = (self.points[index] for index in face)
            volume += sum(first.dot(b.cross(c)) for b, c in zip(others, others[1:]))
        return self if volume >= 0 else self.inside_out()


def join(shapes):
    return sum(shapes, Shape([], []))


def bevelled(shape, width, segments=1):
    """Rounds the sharp edges of a closed shape that has one paint."""
    if width <= 0:
        return shape
    mesh = bmesh.new()
    vertices = [mesh.verts.new(point) for point in shape.points]
    for face in shape.faces:
        mesh.faces.new([vertices[index] for index in face])
    mesh.normal_update()
    sharp = [edge for edge in mesh.edges if edge.calc_face_angle(0) > math.radians(35)]
    bmesh.ops.bevel(mesh, geom=sharp, offset=width, segments=segments, profile=0.5, affect="EDGES", clamp_overlap=True)

    # Blender's order of the new elements changes from run to run; ours must not.
    ordered = sorted(mesh.verts, key=lambda vertex: tuple(round(value, 5) for value in vertex.co))
    number = {vertex: index for index, vertex in enumerate(ordered)}
    faces = [[number[vertex] for vertex in face.verts] for face in mesh.faces]
    faces = sorted(face[face.index(min(face)) :] + face[: face.index(min(face))] for face in faces)
    result = Shape([[round(value, 5) for value in vertex.co] for vertex in ordered], faces, shape.paints[0])
    mesh.free()
    return result


def loft(rings, paint, caps=True):
    """A skin over rings of equally many points. A ring of one point closes it to a tip."""
    points, faces, previous = [], [], None
    for ring in rings:
        current = list(range(len(points), len(points) + len(ring)))
        points += ring
        if previous:
            for i in range(max(len(previous), len(current))):
                corners = [row[(i + step) % len(row)] for row, step in ((previous, 0), (previous, 1), (current, 1), (current, 0))]
                faces.append(list(dict.fromkeys(corners)))
        previous = current
    lids = [list(range(len(rings[0])))[::-1], previous]
    closed = Shape(points, faces + [lid for lid in lids if len(lid) > 2], paint).facing_out()
    return closed if caps else Shape(points, closed.faces[: len(faces)], paint)


def box(size, paint, bevel=0.0, segments=1):
    """A box around the origin: 12 triangles plain, 44 with one bevel segment, 108 with two."""
    x, y, z = (side / 2 for side in size)
    return prism([(-x, -y), (x, -y), (x, y), (-x, y)], 2 * z, paint, bevel, segments)


def prism(outline, depth, paint, bevel=0.0, segments=1):
    """An outline of (x, y) points, `depth` thick along z."""
    rings = [[(x, y, z) for x, y in outline] for z in (-depth / 2, depth / 2)]
    return bevelled(loft(rings, paint), bevel, segments)


def lathe(profile, paint, sides=12, caps=True):
    """A profile of (radius, y) points, spun about the y axis."""
    angles = [math.tau * (i + 0.5) / sides for i in range(sides)]
    rings = [[(r * math.sin(a), y, r * math.cos(a)) for a in (angles if r > 0 else [0])] for r, y in profile]
    return loft(rings, paint, caps)


def cylinder(radius, height, paint, sides=12, bevel=0.0):
    """An upright cylinder around the origin."""
    half = height / 2
    if bevel <= 0:
        return lathe([(radius, -half), (radius, half)], paint, sides)
    return lathe([(radius - bevel, -half), (radius, bevel - half), (radius, half - bevel), (radius - bevel, half)], paint, sides)


def ball(radius, paint, sides=12, rings=6):
    angles = [math.pi * i / rings for i in range(rings + 1)]
    return lathe([(round(radius * math.sin(a), 6), -radius * math.cos(a)) for a in angles], paint, sides)


def torus(radius, thickness, paint, sides=12, round_sides=6):
    """A ring that lies flat around the y axis; `thickness` is the radius of its tube."""
    angles = [math.tau * i / round_sides for i in range(round_sides + 1)]
    return lathe([(radius + thickness * math.cos(a), thickness * math.sin(a)) for a in angles], paint, sides, caps=False)


def tube(path, radius, paint, sides=6, caps=True):
    """A pipe along a list of points. `radius` is one number, or one for each point."""
    path = [Vector(point) for point in path]
    radii = radius if isinstance(radius, (list, tuple)) else [radius] * len(path)
    rings, side = [], None
    for i, (point, size) in enumerate(zip(path, radii)):
        before, after = point - path[max(i - 1, 0)], path[min(i + 1, len(path) - 1)] - point
        along = (before.normalized() + after.normalized()).normalized()
        side = (side - along * side.dot(along) if side else along.orthogonal()).normalized()
        angles = [math.tau * k / sides for k in range(sides if size > 0 else 1)]
        rings.append([point + (side * math.cos(a) + along.cross(side) * math.sin(a)) * size for a in angles])
    return loft(rings, paint, caps)


def rounded_path(path, radius, steps=2):
    """The path with each inner corner cut into an arc of `steps` pieces."""
    path = [Vector(point) for point in path]
    result = [path[0]]
    for before, corner, after in zip(path, path[1:], path[2:]):
        start, end = (corner + (other - corner) * min(0.49, radius / (other - corner).length) for other in (before, after))
        result += [start.lerp(corner, i / steps).lerp(corner.lerp(end, i / steps), i / steps) for i in range(steps + 1)]
    return result + [path[-1]]


def panel(width, height, paint):
    """One rectangle around the origin that faces -z, so that it is read by someone who looks forward."""
    x, y = width / 2, height / 2
    return Shape([(-x, -y, 0), (-x, y, 0), (x, y, 0), (x, -y, 0)], [(0, 1, 2, 3)], paint)


# Objects


def make_empty(name, at=(0, 0, 0), parent=None, data=None):
    """A named point of the model, placed relative to its parent."""
    made = bpy.data.objects.new(name, data)
    made.location = TO_BLENDER @ Vector(at)
    made.parent = parent
    bpy.context.scene.collection.objects.link(made)
    return made


def make_object(name, shapes, at=(0, 0, 0), parent=None, smooth_angle=50):
    """One mesh from all shapes. Edges flatter than `smooth_angle` look round, while large faces still look flat."""
    shape = join(shapes).inside_out()  # Going over to Blender's axes mirrors it.
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata([TO_BLENDER @ point for point in shape.points], [], shape.faces)
    _apply_paints(mesh, shape)
    mesh.use_auto_smooth = True
    mesh.auto_smooth_angle = math.radians(smooth_angle)

    made = make_empty(name, at, parent, mesh)
    made.modifiers.new("Flat faces", "WEIGHTED_NORMAL").keep_sharp = True
    for index, weights in enumerate(shape.weights):
        for bone, weight in weights.items():
            group = made.vertex_groups.get(bone) or made.vertex_groups.new(name=bone)
            group.add([index], weight, "REPLACE")
    return made


def _apply_paints(mesh, shape):
    materials = list(dict.fromkeys(paint.material for paint in shape.paints))
    for used in materials:
        mesh.materials.append(used)
    if any(paint.uv for paint in shape.paints):
        mesh.uv_layers.new(name="UV").data.foreach_set("uv", [value for uvs in shape.uvs for uv in uvs for value in uv or (0, 0)])
    mesh.attributes.new("bright", "BOOLEAN", "FACE").data.foreach_set("value", [not paint.shaded for paint in shape.paints])
    colours = mesh.color_attributes.new("Colour", "BYTE_COLOR", "CORNER")
    colours.data.foreach_set("color", [value for face, paint in zip(shape.faces, shape.paints) for value in (*linear(paint.tint), 1) * len(face)])
    mesh.color_attributes.active_color = colours
    mesh.color_attributes.render_color_index = 0
    for polygon, paint in zip(mesh.polygons, shape.paints):
        polygon.material_index = materials.index(paint.material)
        polygon.use_smooth = True


def triangle_count(objects):
    return sum(len(polygon.vertices) - 2 for made in objects if made.type == "MESH" for polygon in made.data.polygons)


# Baked shade


def _hemisphere(count):
    """Directions around +z, spread evenly and as densely as light falls on a face."""
    golden_angle = math.pi * (3 - math.sqrt(5))
    spreads = [math.sqrt((i + 0.5) / count) for i in range(count)]
    return [Vector((r * math.cos(i * golden_angle), r * math.sin(i * golden_angle), math.sqrt(1 - r * r))) for i, r in enumerate(spreads)]


def _search_tree(objects, ground):
    points, faces = [], []
    for made in objects:
        faces += [[index + len(points) for index in polygon.vertices] for polygon in made.data.polygons]
        points += [made.matrix_world @ vertex.co for vertex in made.data.vertices]
    if ground is not None:
        faces.append(list(range(len(points), len(points) + 4)))
        points += [(x * 1000, y * 1000, ground) for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
    return BVHTree.FromPolygons(points, faces)


def bake_shade(objects, others=(), ground=None, reach=0.6, strength=0.7, rays=48, shade="#3A3F78"):
    """Darkens the vertex colours towards `shade` where things within `reach` hide the sky.

    `others` cast shade without taking any; `ground` is the height of an endless floor.
    """
    bpy.context.view_layer.update()
    tree = _search_tree([*objects, *others], ground)
    directions = _hemisphere(rays)
    darkest = linear(shade)

    def hidden_share(point, normal):
        frame = normal.to_track_quat("Z", "Y")
        hits = (tree.ray_cast(point + normal * reach * 0.02, frame @ direction, reach)[3] for direction in directions)
        return sum(1 - (distance / reach) ** 2 for distance in hits if distance is not None) / rays

    for made in objects:
        mesh = made.data
        mesh.calc_normals_split()
        colours, bright = mesh.color_attributes["Colour"].data, mesh.attributes["bright"].data
        for corners in _smooth_corners(mesh):
            samples = [_sample_of(made, polygon, corner) for polygon, corner in corners]
            # A corner may be buried in another shape while its face is in plain view: trust the open samples more.
            shares = sorted(hidden_share(*sample) for sample in samples)
            amount = strength * (shares[0] + sum(shares) / len(shares)) / 2
            for polygon, corner in corners:
                if not bright[polygon.index].value:
                    tint = colours[corner].color
                    colours[corner].color = [tint[i] * (1 + (darkest[i] - 1) * amount) for i in range(3)] + [1]


def _smooth_corners(mesh):
    """The (face, corner) pairs in groups that share a vertex and a normal, and so must share their shade."""
    groups = {}
    for polygon in mesh.polygons:
        for corner in polygon.loop_indices:
            loop = mesh.loops[corner]
            groups.setdefault((loop.vertex_index, *(round(value, 2) for value in loop.normal)), []).append((polygon, corner))
    return groups.values()


def _sample_of(made, polygon, corner):
    """A point of the face a little inside its corner, and the face's normal, in the world."""
    point = made.data.vertices[made.data.loops[corner].vertex_index].co.lerp(polygon.center, 0.25)
    return made.matrix_world @ point, (made.matrix_world.to_3x3() @ polygon.normal).normalized()


# Export


def _export_colours_by_corner():
    """Blender 3.4's exporter looks a corner's colour up by its vertex's number. Its reader of other layers is right."""
    if bpy.app.version[:2] == (3, 4):
        from io_scene_gltf2.blender.exp.gltf2_blender_gather_primitives_extract import PrimitiveCreator

        PrimitiveCreator._PrimitiveCreator__get_color_attribute = PrimitiveCreator._PrimitiveCreator__get_layer_attribute


def export(path, objects, animations=False, textures=False, compact=False):
    """Writes the objects, with all below them, to content/`path` as one .glb without anything the game doesn't read.

    `compact` halves the file, for models whose uvs lie between 0 and 1.
    """
    chosen = [each for made in objects for each in (made, *made.children_recursive)]
    bpy.context.view_layer.update()
    for made in bpy.context.scene.objects:
        made.select_set(made in chosen)
    target = CONTENT / path
    target.parent.mkdir(parents=True, exist_ok=True)
    _export_colours_by_corner()
    bpy.ops.export_scene.gltf(
        filepath=str(target),
        export_format="GLB",
        use_selection=True,
        export_apply=True,
        export_colors=True,
        export_tangents=False,
        export_morph=False,
        export_image_format="AUTO" if textures else "NONE",
        export_animations=animations,
        export_force_sampling=False,
    )
    if compact:
        compact_glb(target)
    print(f"{path}: {triangle_count(chosen)} triangles, {target.stat().st_size // 1024} KB")
