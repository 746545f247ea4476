"""Bakes the warm sun and the cool sky into vertices and light maps, with rays traced by Embree."""

import ctypes

import numpy as np
from scipy.ndimage import gaussian_filter, zoom

from model import COLOUR, GLOW, NORMAL, POSITION, UP, Mesh, rotation, unit

SUN_YAW, SUN_PITCH = 55, 48
TO_SUN = -rotation(SUN_YAW, SUN_PITCH) @ (0, 0, 1)
SUN_SPREAD = 0.014
# Multiplied onto colours as they are stored. Level ground in the open comes out at about 1.
SUNLIT = np.array([1.06, 1.03, 0.98])
SKY_LIGHT = np.array([0.64, 0.69, 0.84])
GROUND_LIGHT = np.array([1.0, 0.86, 0.84])
DEEPEST_SHADE = 0.68
SHADE_REACH = 7
SHADE_SATURATION = 0.55

RAY = np.dtype([("start", "3f4"), ("near", "f4"), ("direction", "3f4"), ("time", "f4"), ("far", "f4"), ("mask", "3u4")])
INDEX_BUFFER, VERTEX_BUFFER, THREE_INDICES, THREE_FLOATS = 0, 1, 0x5003, 0x9003


class _QueryContext(ctypes.Structure):
    _fields_ = [("flags", ctypes.c_int), ("filter", ctypes.c_void_p), ("instance", ctypes.c_int)]


class Tracer:
    """Tells which rays are blocked by the triangles of some models."""

    def __init__(self, models):
        mesh = Mesh.join([mesh for model in models for mesh in model.meshes().values()])
        self.embree = ctypes.CDLL("libembree3.so.3")
        device = self._create("rtcNewDevice", b"threads=2")
        self.scene, geometry = self._create("rtcNewScene", device), self._create("rtcNewGeometry", device, 0)
        self._fill(geometry, VERTEX_BUFFER, THREE_FLOATS, mesh.vertices[:, POSITION].astype("f4"))
        self._fill(geometry, INDEX_BUFFER, THREE_INDICES, mesh.triangles.astype("u4"))
        self.embree.rtcCommitGeometry(geometry)
        self.embree.rtcAttachGeometry(self.scene, geometry)
        self.embree.rtcCommitScene(self.scene)

    def _create(self, name, *arguments):
        function = getattr(self.embree, name)
        function.restype = ctypes.c_void_p
        return ctypes.c_void_p(function(*arguments))

    def _fill(self, geometry, slot, layout, rows):
        sizes = ctypes.c_size_t(12), ctypes.c_size_t(len(rows))
        ctypes.memmove(
            self._create("rtcSetNewGeometryBuffer", geometry, slot, 0, layout, *sizes), rows.tobytes(), rows.nbytes
        )

    def is_open(self, starts, directions, reach):
        rays = np.zeros(len(starts), RAY)
        rays["start"], rays["direction"], rays["far"], rays["mask"] = starts, directions, reach, (0xFFFFFFFF, 0, 0)
        context = ctypes.byref(_QueryContext(0, None, -1))
        self.embree.rtcOccluded1M(
            self.scene, context, ctypes.c_void_p(rays.ctypes.data), len(rays), ctypes.c_size_t(RAY.itemsize)
        )
        return rays["far"] > 0


def _sphere_directions(count):
    """Evenly spread, and the same for every point, so that flat surfaces show no noise."""
    heights = 1 - (2 * np.arange(count) + 1) / count
    angles = np.arange(count) * np.pi * (3 - np.sqrt(5))
    radii = np.sqrt(1 - heights**2)
    return np.stack([radii * np.cos(angles), heights, radii * np.sin(angles)], axis=1)


def _sunlit(tracer, points, spread):
    return np.mean([tracer.is_open(points, TO_SUN + spread * offset, 400) for offset in _sphere_directions(5)], axis=0)


def _openness(tracer, points, normals):
    return np.mean(
        [tracer.is_open(points, unit(normals * 1.05 + offset), SHADE_REACH) for offset in _sphere_directions(24)],
        axis=0,
    )


def shine(normals, sunlit=1.0, openness=1.0):
    """The light on surfaces, given how much of the sun and of the sky they see."""
    ambient = GROUND_LIGHT + (SKY_LIGHT - GROUND_LIGHT) * (normals[..., 1:2] * 0.5 + 0.5)
    facing = np.clip((normals @ TO_SUN + 0.1) / (TO_SUN[1] + 0.1), 0, 1.1) ** 0.8
    shade = DEEPEST_SHADE + (1 - DEEPEST_SHADE) * np.asarray(openness)
    shaded = ambient * shade[..., None]
    return shaded + (SUNLIT - shaded) * (facing * sunlit)[..., None] * shade[..., None]


def _probe_points(mesh):
    """A little off the surface and into the faces, since corners often lie within other things."""
    positions, corners = mesh.vertices[:, POSITION], mesh.corners()
    inwards = np.zeros(positions.shape)
    np.add.at(inwards, mesh.triangles, corners.mean(axis=1, keepdims=True) - corners)
    step = np.minimum(np.linalg.norm(inwards, axis=1, keepdims=True) * 0.15, 0.4)
    return positions + unit(inwards) * step + mesh.vertices[:, NORMAL] * 0.12


def bake_vertices(model, tracer=None):
    """Lights what isn't lit yet. Without a tracer nothing casts a shadow: for things that move or are far away."""
    for mesh in model.meshes().values():
        normals, glow = mesh.vertices[:, NORMAL], mesh.vertices[:, GLOW, None]
        if glow.min() == 1:
            continue
        if tracer:
            points = _probe_points(mesh)
            light = shine(normals, _sunlit(tracer, points, 8 * SUN_SPREAD), _openness(tracer, points, normals))
        else:
            light = shine(normals)
        # Shade spares a colour's strongest channels: yellow turns golden, not olive.
        colours = mesh.vertices[:, COLOUR]
        spared = np.maximum(glow, SHADE_SATURATION * (colours - colours.min(axis=1, keepdims=True)) * (light < 1))
        colours *= light + (1 - light) * spared
        mesh.vertices[:, GLOW] = 1
    return model


def bake_map(tracer, points):
    """The light on level ground at rows x columns points."""
    sunlit = _sunlit(tracer, points.reshape(-1, 3), SUN_SPREAD).reshape(points.shape[:2])
    coarse = points[::2, ::2]
    openness = _openness(tracer, coarse.reshape(-1, 3), UP).reshape(coarse.shape[:2])
    return np.clip(shine(UP, gaussian_filter(sunlit, 0.7), zoom(gaussian_filter(openness, 1), 2, order=1)), 0, 1)
