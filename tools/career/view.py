"""Draws lit models from above and in front, without perspective, by a ray for each sample."""

import ctypes

import numpy as np

import atlas
import light
from model import COLOUR, UV, Mesh

HIT = np.dtype([("normal", "3f4"), ("u", "f4"), ("v", "f4"), ("triangle", "u4"), ("rest", "2u4")])
RAY_AND_HIT = np.dtype([("ray", light.RAY), ("hit", HIT)])
SAMPLES = [(-0.125, -0.375), (0.375, -0.125), (0.125, 0.375), (-0.375, 0.125)]
REACH = 400


class _Finder(light.Tracer):
    def first_hits(self, starts, direction):
        """Which rays hit something, and what."""
        found = np.zeros(len(starts), RAY_AND_HIT)
        rays = found["ray"]
        rays["start"], rays["direction"], rays["far"], rays["mask"] = starts, direction, REACH, (0xFFFFFFFF, 0, 0)
        self.embree.rtcIntersect1M(self.scene, ctypes.byref(light._QueryContext(0, None, -1)),
                                   ctypes.c_void_p(found.ctypes.data), len(found), ctypes.c_size_t(found.itemsize))
        return rays["far"] < REACH, found["hit"]


class _Surfaces:
    """The colours of a model's triangles, which are numbered as the tracer has them."""

    def __init__(self, model):
        meshes = model.meshes()
        self.mesh = Mesh.join(list(meshes.values()))
        self.materials = np.repeat(np.arange(len(meshes)), [len(mesh.triangles) for mesh in meshes.values()])
        self.sheets = {list(meshes).index(f"Track/{sheet}"): np.asarray(atlas.picture(sheet)) / 255
                       for sheet in atlas.SHEETS if f"Track/{sheet}" in meshes}

    def colours(self, hits):
        weights = np.stack([1 - hits["u"] - hits["v"], hits["u"], hits["v"]], axis=1)[..., None]
        corners = self.mesh.triangles[hits["triangle"]]
        colours, uv = ((self.mesh.vertices[:, columns][corners] * weights).sum(axis=1) for columns in (COLOUR, UV))
        for material, sheet in self.sheets.items():
            shown = self.materials[hits["triangle"]] == material
            columns, rows = (uv[shown] % 1 * sheet.shape[1::-1]).astype(int).T
            colours[shown] *= sheet[rows, columns]
        return colours.clip(0, 1)


class View:
    """The world's origin lies at the middle of the picture's lower edge. Nothing below the ground is seen."""

    def __init__(self, size, pitch, pixels_per_metre):
        self.size, self.scale = size, pixels_per_metre
        self.direction = np.array([0, -np.sin(np.radians(pitch)), np.cos(np.radians(pitch))])
        # Pixels for a metre of height.
        self.rise = pixels_per_metre * self.direction[2]

    def pixels(self):
        width, height = self.size
        return np.meshgrid(np.arange(width) + 0.5 - width / 2, height - 0.5 - np.arange(height))

    def on_ground(self, x, y):
        return np.stack([x, np.zeros_like(x), y / -self.direction[1]], axis=-1) / self.scale

    def draw(self, model, lift=0):
        """Its colours, already multiplied by how much of each pixel it covers, and that cover."""
        finder, surfaces, (x, y) = _Finder([model]), _Surfaces(model), self.pixels()
        picture = np.zeros((x.size, 4))
        for across, up in SAMPLES:
            ends = self.on_ground(x + across, y + up - lift).reshape(-1, 3)
            is_hit, hits = finder.first_hits(ends - self.direction * REACH, self.direction)
            picture[is_hit] += np.pad(surfaces.colours(hits[is_hit]), ((0, 0), (0, 1)), constant_values=1)
        picture = picture.reshape(*x.shape, 4) / len(SAMPLES)
        return picture[..., :3], picture[..., 3:]
