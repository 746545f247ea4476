"""Meshes and the shapes that they are built from.

Everything is in the game's axes: x right, y up, z forward; a face is seen from where its corners run
clockwise. The front of a prop faces -z, so that it is modelled as its beholder sees it.
"""

from dataclasses import dataclass

import numpy as np

POSITION, NORMAL, COLOUR = slice(0, 3), slice(3, 6), slice(6, 9)
UV, LIGHT_UV, GLOW = slice(9, 11), slice(11, 13), 13
COLUMNS = 14

PLAIN, PICTURES = "Track/Plain", "Track/Pictures"
UP = np.array([0.0, 1.0, 0.0])


def unit(vectors):
    return vectors / np.maximum(np.linalg.norm(vectors, axis=-1, keepdims=True), 1e-9)


def smoothstep(low, high, x):
    t = np.clip((x - low) / (high - low), 0, 1)
    return t * t * (3 - 2 * t)


def rotation(yaw=0, pitch=0, roll=0):
    """The matrix of the game's Euler angles: about z, then x, then y."""
    angles = np.radians([yaw, pitch, roll])
    (cy, cx, cz), (sy, sx, sz) = np.cos(angles), np.sin(angles)
    about_y = np.array([[cy, 0, sy], [0, 1, 0], [-sy, 0, cy]])
    about_x = np.array([[1, 0, 0], [0, cx, -sx], [0, sx, cx]])
    about_z = np.array([[cz, -sz, 0], [sz, cz, 0], [0, 0, 1]])
    return about_y @ about_x @ about_z


def around(count, radius, start=0):
    """Yaw and position of `count` places on a level circle."""
    for yaw in start + np.arange(count) * 360 / count:
        yield yaw, rotation(yaw) @ (0, 0, radius)


@dataclass
class Mesh:
    """Vertices (a row each, columns as named above) and triangles of one material."""

    vertices: np.ndarray
    triangles: np.ndarray

    @staticmethod
    def join(meshes):
        starts = np.cumsum([0] + [len(mesh.vertices) for mesh in meshes])
        return Mesh(
            np.concatenate([mesh.vertices for mesh in meshes]),
            np.concatenate([mesh.triangles + start for mesh, start in zip(meshes, starts)]),
        )

    def corners(self):
        return self.vertices[:, POSITION][self.triangles]

    def face_normals(self):
        """Not normalised: twice as long as the face is large."""
        a, b, c = self.corners().transpose(1, 0, 2)
        return np.cross(b - a, c - a)

    def only(self, kept):
        used, triangles = np.unique(self.triangles[kept], return_inverse=True)
        return Mesh(self.vertices[used], triangles.reshape(-1, 3))


def grid_triangles(rows, columns):
    """Faces up where rows follow each other forward and columns to the right."""
    first = (np.arange(rows - 1)[:, None] * columns + np.arange(columns - 1)).ravel()
    quads = np.stack([first, first + columns, first + columns + 1, first + 1], axis=1)
    return quads[:, [0, 1, 2, 0, 2, 3]].reshape(-1, 3)


class Model:
    """Meshes by material. Shapes are added in place; whole models can be added to others."""

    def __init__(self):
        self._meshes = {}
        self.lamps = []  # (position, colour, reach)

    def meshes(self):
        for parts in self._meshes.values():
            if len(parts) > 1:
                parts[:] = [Mesh.join(parts)]
        return {material: parts[0] for material, parts in self._meshes.items()}

    def put(self, material, mesh):
        if len(mesh.triangles):
            self._meshes.setdefault(material, []).append(mesh)
        return self

    def add(self, other, at=(0, 0, 0), yaw=0, pitch=0, roll=0, scale=1):
        turn = rotation(yaw, pitch, roll)
        for material, mesh in other.meshes().items():
            vertices = mesh.vertices.copy()
            vertices[:, POSITION] = (vertices[:, POSITION] * scale) @ turn.T + at
            vertices[:, NORMAL] = unit(vertices[:, NORMAL] / scale) @ turn.T
            self.put(material, Mesh(vertices, mesh.triangles))
        self.lamps += [(turn @ (np.array(place) * scale) + at, *light) for place, *light in other.lamps]
        return self

    def lamp(self, position, colour, reach):
        """Light that is baked onto everything near."""
        self.lamps.append((position, colour, reach))
        return self

    def facets(self, points, colours):
        """Like `sheet`, but each triangle is flat, as on cut rock. One colour, or one for each rows x columns cell."""
        rows, columns, _ = np.shape(points)
        corners = np.reshape(points, (-1, 3))[grid_triangles(rows, columns)].reshape(-1, 3)
        colours = np.broadcast_to(colours, (rows - 1, columns - 1, 3)).reshape(-1, 3).repeat(6, axis=0)
        return self.surface(corners, np.arange(len(corners)).reshape(-1, 3), colours)

    def glowing(self, share=1):
        for mesh in self.meshes().values():
            mesh.vertices[:, GLOW] = share
        return self

    def tinted(self, colour):
        for mesh in self.meshes().values():
            mesh.vertices[:, COLOUR] *= colour
        return self

    def extent(self):
        """The lowest and the highest corner of the box round it."""
        points = np.concatenate([mesh.vertices[:, POSITION] for mesh in self.meshes().values()])
        return points.min(axis=0), points.max(axis=0)

    def surface(self, points, triangles, colour, material=PLAIN, uv=0, light_uv=0, glow=0, normals=None):
        """Any mesh; it is smooth wherever triangles share a vertex. What glows ignores the light."""
        vertices = np.zeros((len(points), COLUMNS))
        vertices[:, POSITION], vertices[:, COLOUR], vertices[:, GLOW] = points, colour, glow
        vertices[:, UV], vertices[:, LIGHT_UV] = uv, light_uv
        mesh = Mesh(vertices, np.asarray(triangles))
        faces = mesh.face_normals()
        if normals is None:
            normals = np.zeros((len(points), 3))
            np.add.at(normals, mesh.triangles, faces[:, None])
        vertices[:, NORMAL] = unit(normals)
        has_area = np.abs(faces).sum(axis=1) > 1e-6
        return self.put(material, mesh if has_area.all() else mesh.only(has_area))

    def sheet(self, points, colour, **details):
        """A smooth surface through rows x columns points."""
        rows, columns, _ = np.shape(points)
        return self.surface(np.reshape(points, (-1, 3)), grid_triangles(rows, columns), colour, **details)

    def face(self, corners, colour, both_sides=False, **details):
        """A flat convex polygon."""
        fan = [(0, i, i + 1) for i in range(1, len(corners) - 1)]
        self.surface(corners, fan, colour, **details)
        return self.face(corners[::-1], colour, **details) if both_sides else self

    def picture(self, centre, size, area, glow=0, material=PICTURES):
        """An upright rectangle that faces the front and shows `area`: left, top, right, bottom."""
        corners = np.array([(-1, -1, 0), (-1, 1, 0), (1, 1, 0), (1, -1, 0)]) * (*size, 0) / 2 + centre
        left, top, right, bottom = area
        uv = [(left, bottom), (left, top), (right, top), (right, bottom)]
        return self.face(corners, 1, material=material, uv=uv, glow=glow)

    def loft(self, rings, colour, top=None):
        """Flat faces between closed outlines that run clockwise seen from the last, which gets a lid."""
        for lower, upper in zip(rings, rings[1:]):
            for i in range(len(lower)):
                self.face([lower[i], upper[i], upper[i - 1], lower[i - 1]], colour)
        return self.face(rings[-1], colour if top is None else top)

    def box(self, foot, size, colour, top=None, bevel=0, taper=1, floor=False):
        """Stands on `foot`. The bevel breaks the top edges; `taper` scales the top in x and z."""
        half = np.array([size[0], 0, size[2]]) / 2
        signs = np.array([(-1, 0, -1), (-1, 0, 1), (1, 0, 1), (1, 0, -1)])
        top_half = half * (np.array([taper[0], 0, taper[1]]) if np.ndim(taper) else taper)
        rings = [signs * half + foot, signs * top_half + foot + UP * (size[1] - bevel)]
        if bevel:
            rings.append(signs * (top_half - bevel) + foot + UP * size[1])
        if floor:
            self.face(rings[0][::-1], colour)
        return self.loft(rings, colour, top)

    def slab(self, outline, front, back, colour):
        """A convex outline in x and y, clockwise seen from the front, drawn out from z = front to back."""
        near, far = ([(x, y, z) for x, y in outline] for z in (front, back))
        return self.loft([far, near], colour).face(far[::-1], colour)

    def lathe(self, profile, colour, at=(0, 0, 0), sides=10, stripes=None, bands=None, glow=0):
        """Turns (radius, height) pairs, lowest first, about y. Sharp corners of the profile stay sharp.

        `stripes` are colours that take turns round it, `bands` colours that take turns up it.
        """
        profile = np.array(profile, float)
        facing = unit(np.diff(profile, axis=0)[:, ::-1] * (1, -1))
        angles = np.linspace(0, 2 * np.pi, sides + 1)
        sectors = [angles[i : i + 2] for i in range(sides)] if stripes else [angles]
        for band, normal in enumerate(facing):
            neighbours = facing[[max(band - 1, 0), min(band + 1, len(facing) - 1)]]
            normals = normal + neighbours * (neighbours @ normal > 0.55)[:, None]
            for index, sector in enumerate(sectors):
                paint = stripes[index % len(stripes)] if stripes else bands[band % len(bands)] if bands else colour
                points = _turned(profile[band : band + 2], sector) + at
                self.sheet(points, paint, normals=_turned(normals, sector).reshape(-1, 3), glow=glow)
        return self

    def ball(self, centre, radius, colour=None, sides=8, rings=5, **details):
        """`radius` may be three numbers."""
        angles = np.linspace(0, np.pi, rings + 1)
        profile = np.stack([np.sin(angles), -np.cos(angles)], axis=1)
        return self.add(Model().lathe(profile, colour, sides=sides, **details), centre, scale=np.array(radius))

    def beam(self, start, end, radius, colour, sides=4):
        """An open tube between two points."""
        start, along = np.array(start, float), np.subtract(end, start)
        yaw = np.degrees(np.arctan2(along[0], along[2]))
        pitch = np.degrees(np.arctan2(np.hypot(along[0], along[2]), along[1]))
        tube = Model().lathe([(radius, 0), (radius, np.linalg.norm(along))], colour, sides=sides)
        return self.add(tube, start, yaw, pitch)

    def ring(self, centre, radius, thickness, colour, sides=20, rounds=6, **details):
        """An upright ring that faces the front."""
        angles = np.linspace(0, 2 * np.pi, rounds + 1)
        profile = np.stack([radius + thickness * np.sin(angles), -thickness * np.cos(angles)], axis=1)
        return self.add(Model().lathe(profile, colour, sides=sides, **details), centre, pitch=-90)


def _turned(profile, angles):
    radius, height = profile[:, :1], profile[:, 1:]
    return np.stack([radius * np.cos(angles), height + 0 * angles, radius * np.sin(angles)], axis=2)
