"""Bakes sun, sky and lamps into vertices and light maps, with rays traced by Embree."""

import ctypes
from dataclasses import dataclass

import numpy as np
from scipy.ndimage import gaussian_filter, zoom
from scipy.spatial import cKDTree

from model import COLOUR, GLOW, NORMAL, POSITION, UP, Mesh, unit

SUN_SPREAD = 0.014
DEEPEST_SHADE = 0.68
SHADE_REACH = 7
SHADE_SATURATION = 0.55
LAMP_CLEARANCE = 1.5  # metres round a lamp in which nothing casts a shadow: its own housing
BRIGHTEST = 1.35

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


def _probe_points(mesh):
    """A little off the surface and into the faces, since corners often lie within other things."""
    positions, corners = mesh.vertices[:, POSITION], mesh.corners()
    inwards = np.zeros(positions.shape)
    np.add.at(inwards, mesh.triangles, corners.mean(axis=1, keepdims=True) - corners)
    step = np.minimum(np.linalg.norm(inwards, axis=1, keepdims=True) * 0.15, 0.4)
    return positions + unit(inwards) * step + mesh.vertices[:, NORMAL] * 0.12


@dataclass
class Lamp:
    position: np.ndarray
    colour: np.ndarray
    reach: float


def daylight(climate, normals, sunlit=1.0, openness=1.0):
    """The light on surfaces, given how much of the sun and of the sky they see."""
    below, above, to_sun = np.array(climate.ground_light), np.array(climate.sky_light), climate.to_sun
    ambient = below + (above - below) * (normals[..., 1:2] * 0.5 + 0.5)
    facing = np.clip((normals @ to_sun + 0.1) / (to_sun[1] + 0.1), 0, 1.1) ** 0.8
    shade = DEEPEST_SHADE + (1 - DEEPEST_SHADE) * np.asarray(openness)
    shaded = ambient * shade[..., None]
    return shaded + (climate.sunlit - shaded) * (facing * sunlit)[..., None] * shade[..., None]


def _bake(model, light_on):
    for mesh in model.meshes().values():
        glow = mesh.vertices[:, GLOW, None]
        if glow.min() == 1:
            continue
        light = light_on(mesh)
        # Shade spares a colour's strongest channels: yellow turns golden, not olive.
        colours = mesh.vertices[:, COLOUR]
        spared = np.maximum(glow, SHADE_SATURATION * (colours - colours.min(axis=1, keepdims=True)) * (light < 1))
        colours *= light + (1 - light) * spared
        mesh.vertices[:, GLOW] = 1
    return model


def bake_alone(model, climate):
    """Lights what isn't lit yet, without any shadow: for things that move or are far away."""
    return _bake(model, lambda mesh: daylight(climate, mesh.vertices[:, NORMAL]))


class Lighting:
    """All light of a decorated track. `gloom` tells for points what their tunnel leaves of the daylight."""

    def __init__(self, climate, models, lamps, gloom):
        self.climate, self.lamps, self.gloom = climate, lamps, gloom
        self.tracer = Tracer(models)

    def _sunlit(self, points, spread):
        rays = self.climate.to_sun + spread * _sphere_directions(5)
        return np.mean([self.tracer.is_open(points, ray, 400) for ray in rays], axis=0)

    def _openness(self, points, normals):
        rays = (unit(normals * 1.05 + offset) for offset in _sphere_directions(24))
        return np.mean([self.tracer.is_open(points, ray, SHADE_REACH) for ray in rays], axis=0)

    def _lamplight(self, points, normals):
        light, normals = np.zeros(points.shape), np.broadcast_to(normals, points.shape)
        finder = cKDTree(points) if self.lamps else None
        for lamp in self.lamps:
            near = np.array(finder.query_ball_point(lamp.position, lamp.reach), int)
            offsets = lamp.position - points[near]
            distances, directions = np.linalg.norm(offsets, axis=1), unit(offsets)
            facing = np.clip(np.sum(normals[near] * directions, axis=1) * 0.6 + 0.5, 0, 1)
            seen = self.tracer.is_open(points[near], directions, np.maximum(distances - LAMP_CLEARANCE, 0.01))
            light[near] += np.outer(seen * facing * (1 - (distances / lamp.reach) ** 2) ** 2, lamp.colour)
        return light

    def _with_lamps(self, day, points, normals):
        flat = points.reshape(-1, 3)
        lamplight = self._lamplight(flat, np.reshape(normals, (-1, 3))).reshape(points.shape)
        return np.minimum(day * self.gloom(flat).reshape(points.shape) + lamplight, BRIGHTEST)

    def bake_vertices(self, model):
        def light_on(mesh):
            points, normals = _probe_points(mesh), mesh.vertices[:, NORMAL]
            day = daylight(self.climate, normals, self._sunlit(points, 8 * SUN_SPREAD), self._openness(points, normals))
            return self._with_lamps(day, points, normals)

        return _bake(model, light_on)

    def bake_map(self, points, normals=UP):
        """The light on the ground at rows x columns points."""
        sunlit = self._sunlit(points.reshape(-1, 3), SUN_SPREAD).reshape(points.shape[:2])
        coarse = points[::2, ::2]
        openness = self._openness(coarse.reshape(-1, 3), UP).reshape(coarse.shape[:2])
        softened = gaussian_filter(sunlit, 0.7), zoom(gaussian_filter(openness, 1), 2, order=1)
        return self._with_lamps(np.clip(daylight(self.climate, normals, *softened), 0, 1), points, normals)

    def local_light(self, points):
        """What tunnels and lamps make of the open sky's light, as a factor."""
        return self.gloom(points) + self._lamplight(points, UP) / np.mean(self.climate.sunlit)
