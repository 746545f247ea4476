"""The land that a track lies in, and its waters. Nobody drives here: it is only drawn."""

import numpy as np
from PIL import Image, ImageDraw
from scipy.interpolate import RectBivariateSpline, RegularGridInterpolator
from scipy.ndimage import gaussian_filter
from scipy.spatial.distance import cdist

from model import UP, Model, grid_triangles, smoothstep, unit
from palette import GRASS, STONE
from source import WATER_LEVEL

CELL = 8
BELOW_ROAD = 0.35
HORIZON = 960
PICTURE_SIZE, SOIL_SIZE = 2048, 1024


class Terrain:
    """A grid of heights that follows the roads and takes its own relief away from them, with a picture to paint on."""

    def __init__(self, track, roadway):
        self.name, self.roadway, self.waters = track.name, roadway, track.waters
        self.relief, self.soil = track.relief, track.soil
        self.west, self.south, self.east, self.north = track.land
        self.centre = np.array([self.west + self.east, 0, self.south + self.north]) / 2
        xs, zs = np.arange(self.west, self.east + 1, CELL), np.arange(self.south, self.north + 1, CELL)
        self._points = _level_points(xs, zs)
        heights, self._under_road = self._follow_roads(self._points.reshape(-1, 3))
        self._points[..., 1] = heights.reshape(len(zs), len(xs))
        self._heights = RegularGridInterpolator(
            (zs, xs), self._points[..., 1], bounds_error=False, fill_value=-BELOW_ROAD
        )
        self._smooth = RectBivariateSpline(zs, xs, self._points[..., 1])
        self._picture = self._painted_soil() if self.soil else _meadow()
        self._brush = ImageDraw.Draw(self._picture)

    def _follow_roads(self, points):
        """The height at each point, and whether a road hides it."""
        samples = [(road, road.stations(1)) for road in self.roadway.roads]
        samples = [(road, metres[~road.is_bridge(metres)]) for road, metres in samples]
        centres = np.concatenate([road.point(metres) for road, metres in samples])
        distances = cdist(points[:, ::2], centres[:, ::2])
        pull = (distances + 4) ** -4.0
        heights = pull @ centres[:, 1] / (pull.sum(axis=1) + 2e-6)
        if self.relief:
            heights = self._into_relief(points, heights, distances.min(axis=1))
        hidden = np.zeros(len(points), bool)
        for road, metres in samples:
            nearest = metres[cdist(points[:, ::2], road.point(metres)[:, ::2]).argmin(axis=1)]
            offset = points - road.point(nearest)
            across = np.sum(offset * road.right(nearest), axis=1)
            outside = np.hypot(offset[:, 0], offset[:, 2]) - road.half_width(nearest)
            heights += (road.point(nearest, across)[:, 1] - heights) * (1 - smoothstep(9, 26, outside))
            hidden |= outside < 0
        lowest = -np.inf if self.relief else 0
        for road in self.roadway.roads:
            metres, _ = road.locate(points)
            headroom = road.height(metres) - 0.6 + np.maximum(road.outside_walls(points) - CELL, 0)
            heights = np.where(road.is_bridge(metres), np.minimum(heights, np.maximum(headroom, lowest)), heights)
        return heights - BELOW_ROAD, hidden

    def _into_relief(self, points, heights, from_road):
        """The relief dies away at the rim of the land, where the plain begins."""
        x, z = points[:, 0], points[:, 2]
        from_rim = np.min([x - self.west, self.east - x, z - self.south, self.north - z], axis=0)
        relief = self.relief(x, z) * smoothstep(0, 50, from_rim)
        return heights + (relief - heights) * smoothstep(14, 42, from_road)

    def _texel_lines(self, size):
        shares = (np.arange(size) + 0.5) / size
        return self.west + shares * (self.east - self.west), self.south + shares * (self.north - self.south)

    def normals(self, size):
        """For each texel of a picture of the land."""
        if not self.relief:
            return UP
        xs, zs = self._texel_lines(size)
        along_z, along_x = np.gradient(self._smooth(zs, xs), zs, xs)
        return unit(np.stack([-along_x, np.ones(along_x.shape), -along_z], axis=-1))

    def _painted_soil(self):
        xs, zs = self._texel_lines(SOIL_SIZE)
        points = _level_points(xs, zs)
        points[..., 1] = self._smooth(zs, xs)
        colours = np.clip(self.soil(points, self.normals(SOIL_SIZE)), 0, 1)
        return Image.fromarray(np.uint8(colours * 255)).resize((PICTURE_SIZE,) * 2, Image.BICUBIC)

    def height(self, x, z):
        return self._heights(np.stack(np.broadcast_arrays(z, x), axis=-1)).reshape(np.shape(x))

    def is_water(self, x, z):
        within = ((x > west) & (x < east) & (z > south) & (z < north) for west, south, east, north in self.waters)
        return sum(within, np.zeros(np.shape(x))) > 0

    def _uv(self, points):
        corner, size = np.array([self.west, self.south]), np.array([self.east - self.west, self.north - self.south])
        return (np.asarray(points)[..., ::2] - corner) / size

    def paint(self, points, colour, width=None):
        """Fills the polygon through the points or, given a width in metres, draws the line through them."""
        pixels = [tuple(pixel) for pixel in self._uv(points) * PICTURE_SIZE]
        ink = tuple(int(channel * 255) for channel in colour)
        if width is None:
            self._brush.polygon(pixels, ink)
        else:
            self._brush.line(pixels, ink, max(round(width * PICTURE_SIZE / (self.east - self.west)), 1), "curve")

    def picture(self):
        return gaussian_filter(np.asarray(self._picture) / 255, (0.7, 0.7, 0))

    def light_map_points(self, size):
        points = _level_points(*self._texel_lines(size))
        points[..., 1] = self.height(points[..., 0], points[..., 2]) + 0.25
        # On steep ground the drawn triangles stand well above the heights between their corners.
        points[..., 1] += 8 * (1 - self.normals(size)[..., 1])
        return points

    def drawn(self):
        points, triangles = self._points.reshape(-1, 3), grid_triangles(*self._points.shape[:2])
        middles = points[triangles].mean(axis=1)
        kept = ~self.is_water(middles[:, 0], middles[:, 2]) & ~self._under_road[triangles].all(axis=1)
        model = Model().surface(points, triangles[kept], 1, f"{self.name}/Land", self._uv(points), glow=1)
        self._build_quays(model)
        return model

    def _build_quays(self, model):
        for row, column in np.ndindex(self._points.shape[0] - 1, self._points.shape[1] - 1):
            corners = self._points[[row, row + 1, row + 1, row], [column, column, column + 1, column + 1]]
            middle = corners.mean(axis=0)
            if not self.is_water(middle[0], middle[2]):
                continue
            for a, b in zip(corners, np.roll(corners, -1, axis=0)):
                beyond = a + b - middle
                if not self.is_water(beyond[0], beyond[2]):
                    feet = np.array([a, b]) * (1, 0, 1) + (0, WATER_LEVEL, 0)
                    model.face([feet[0], a, b, feet[1]], STONE)

    def surroundings(self, plain):
        """All water, and a plain of one colour from the edge of the land to the horizon."""
        borders = np.array([(self.west, self.south, self.east, self.north), *self.waters])
        reach = np.linspace(-HORIZON, HORIZON, 9)
        xs, zs = (
            np.union1d(middle + reach, np.clip(borders[:, axis::2], middle - HORIZON, middle + HORIZON))
            for axis, middle in enumerate(self.centre[::2])
        )
        model, points = Model(), _level_points(xs, zs)
        for row, column in np.ndindex(len(zs) - 1, len(xs) - 1):
            tile = points[row : row + 2, column : column + 2]
            x, _, z = tile.mean(axis=(0, 1))
            if self.is_water(x, z):
                model.sheet(
                    tile + (0, WATER_LEVEL, 0), 1, material="Track/Water", uv=tile[..., ::2].reshape(-1, 2) / 40, glow=1
                )
            elif not (self.west < x < self.east and self.south < z < self.north):
                model.sheet(tile - (0, BELOW_ROAD, 0), plain, glow=1)
        return model


def swell(x, z, size, seed=0):
    """Rolling noise between about -1 and 1 whose humps are `size` across."""
    random = np.random.default_rng(seed)
    waves = zip(np.arange(7) * 2.4, random.uniform(2, 4.5, 7) / size, random.uniform(0, 6.3, 7))
    return sum(np.sin((x * np.cos(turn) + z * np.sin(turn)) * rate + phase) for turn, rate, phase in waves) / 3.5


def mound(x, z, centre, radius):
    """1 at the centre, falling softly to 0 at the radius."""
    return smoothstep(radius, 0, np.hypot(x - centre[0], z - centre[1]))


def _level_points(xs, zs):
    x, z = np.meshgrid(xs, zs)
    return np.stack([x, np.zeros(x.shape), z], axis=-1).astype(float)


def _meadow():
    patches = gaussian_filter(np.random.default_rng(1).normal(size=(256, 256)), 3)
    colours = GRASS + (patches / patches.std())[..., None] * (0.03, 0.015, 0.0)
    return Image.fromarray(np.uint8(np.clip(colours, 0, 1) * 255)).resize((PICTURE_SIZE,) * 2, Image.BICUBIC)
