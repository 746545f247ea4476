"""The land that a map lies in: level ground that is painted, with the tracks' props standing on it.

Places are given as the map's nodes are: x from the middle, y from the lower edge, a pixel each.
"""

from dataclasses import replace

import numpy as np
from scipy.ndimage import gaussian_filter, zoom
from scipy.spatial import cKDTree

import light
from make import node_records, on_curve
from model import Model, smoothstep
from palette import WHITE, mix
from view import View

WIDTH, HEADROOM = 1520, 200
PITCH, PIXELS_PER_METRE = 42, 5.6
HALF_ROAD, KERB, KERB_STRIPE = 25, 7, 22
# The radius of the open space round each kind of node.
SQUARES = {"LEVEL": 58, "REWARD": 50, "LOCK": 36}
FAR = 400


def _along(points):
    """A point for each pixel of a line's length."""
    points = np.array(points, float)
    lengths = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(points, axis=0), axis=1))])
    return np.stack([np.interp(np.arange(lengths[-1]), lengths, axis) for axis in points.T], axis=1)


class Land:
    """Shapes on it are fields of the distance to their edge, negative within."""

    def __init__(self, cup, climate, soil):
        self.nodes = node_records(cup.map)
        height = max(node["position"][1] for node in self.nodes) + HEADROOM
        self.view = View((WIDTH, height), PITCH, PIXELS_PER_METRE)
        # The sun stands behind the beholder's left shoulder, so that fronts are lit.
        self.climate = replace(climate, sun_yaw=55, sun_pitch=50)
        self.x, self.y = self.view.pixels()
        self.random = np.random.default_rng(7)
        self.ground = np.tile(soil, (height, WIDTH, 1))
        self.scenery = Model()
        self.wet = np.full(self.x.shape, float(FAR))
        self.taken = []  # (place, radius) in the world
        self.road, self.kerb_stripes = self._road_fields()

    # Shapes

    def _distances(self, points):
        pixels = np.stack([self.x, self.y], axis=-1)
        distances, nearest = cKDTree(points).query(pixels, distance_upper_bound=FAR / 2)
        return np.minimum(distances, FAR / 2), np.minimum(nearest, len(points) - 1)

    def _road_fields(self):
        pieces = [_along([node["position"], self.nodes[child]["position"]])
                  for node in self.nodes for child in node["childNodeIndices"]]
        distances, nearest = self._distances(np.concatenate(pieces))
        road, stripes = distances - HALF_ROAD, smoothstep(-0.1, 0.1, np.sin(nearest * np.pi / KERB_STRIPE))
        for node in self.nodes:
            if radius := SQUARES.get(node["type"]):
                x, y = node["position"]
                square = self.disc(x, y - 10, radius)
                spokes = np.sin(np.arctan2(self.y - y + 10, self.x - x) * 8)
                stripes = np.where(square < road, smoothstep(-0.1, 0.1, spokes), stripes)
                road = np.minimum(road, square)
        return road, stripes

    def noise(self, size):
        """Between about -1 and 1, with features of about this many pixels."""
        height, step = len(self.x), max(size // 4, 1)
        coarse = gaussian_filter(self.random.normal(size=(height // step + 2, WIDTH // step + 2)), (1.4, 2))
        return zoom(coarse / coarse.std() / 2, step, order=2)[:height, :WIDTH]

    def disc(self, x, y, radius):
        return np.hypot(self.x - x, (self.y - y) / 0.8) - radius

    def blob(self, x, y, radius):
        return self.disc(x, y, radius) + self.noise(70) * radius * 0.14

    def stream(self, half_width, *points):
        points = [points[0], *points, points[-1]]
        curve = [on_curve(points[i : i + 4], t) for i in range(len(points) - 3) for t in np.arange(8) / 8]
        return self._distances(_along(curve))[0] - half_width + self.noise(60) * 7

    # Painting

    def paint(self, shape, colour, softness=1, opacity=1):
        self.ground = mix(self.ground, colour, opacity * smoothstep(softness, -softness, shape)[..., None])

    def mottle(self, colour, size, opacity=0.5):
        self.paint((0.25 - self.noise(size)) * size / 2, colour, opacity=opacity)

    def flood(self, shape, colour, bank, shore):
        """The water lies lower than the land, whose far bank is seen."""
        surface = np.maximum(shape, np.roll(shape, 11, axis=0))
        self.paint(shape - 14, shore)
        self.paint(shape, bank)
        self.paint(surface, mix(colour, WHITE, 0.75))
        self.paint(surface + 4, mix(colour, WHITE, 0.25))
        self.paint(surface + 18, colour)
        self.paint(surface + 60, colour * 0.88, softness=25)
        ripples = np.abs(np.sin((self.y + 4 * np.sin(self.x / 9)) / 9)) * 9 - 1.2
        self.paint(np.maximum.reduce([surface + 16, ripples, (0.45 - self.noise(24)) * 20]), WHITE, opacity=0.5)
        self.wet = np.minimum(self.wet, shape)

    def pave(self, colour, kerb, planks):
        """The road, which crosses water on bridges."""
        edge = self.road - KERB
        self.paint(np.maximum(np.roll(edge, 16, axis=0), self.wet), self.ground * 0.65, softness=2)
        self.paint(np.roll(edge, 5, axis=0), kerb * 0.55)
        self.paint(edge, mix(WHITE, kerb, self.kerb_stripes[..., None]))
        self.paint(self.road, colour * 0.86)
        self.paint(self.road + 4, colour * (1 + 0.025 * self.noise(4)[..., None]))
        grooves = smoothstep(0.8, 1, np.sin((self.x + self.y) / 2.2))[..., None]
        self.paint(np.maximum(self.road, self.wet - 16), planks * (1 - 0.2 * grooves))

    # Props

    def _at(self, field, x, y):
        rows = np.clip(len(field) - np.asarray(y, int), 0, len(field) - 1)
        return field[rows, np.clip(np.asarray(x, int) + WIDTH // 2, 0, WIDTH - 1)]

    def put(self, model, x, y, yaw=0, scale=1, height=0):
        """A landmark, in front of which nothing will be scattered."""
        place, radius = self.view.on_ground(x, y), self._measure(model, scale)[0]
        self.scenery.add(model, place + (0, height, 0), yaw, scale=scale)
        if height <= 0:
            self.taken += [(place, radius), (place - (0, 0, 10), min(radius, 7))]

    @staticmethod
    def _measure(model, scale):
        low, high = model.extent()
        return max(high[0] - low[0], high[2] - low[2]) / 2 * scale, high[1] * scale

    def _is_free(self, x, y, radius, height):
        """Neither in the water nor in another's place, and hiding nothing of the road."""
        room = radius * PIXELS_PER_METRE
        hidden = self._at(self.road, x, y + np.linspace(0, height * self.view.rise, 5))
        if self._at(self.wet, x, y) < room + 8 or hidden.min() < room * 0.85 + KERB + 6:
            return False
        place = self.view.on_ground(x, y)
        return all(np.hypot(*(place - other)[::2]) > (radius + reach) * 0.92 for other, reach in self.taken)

    def scatter(self, models, count, within=None, scale=(0.9, 1.2), yaws=(-180, 180)):
        """Up to `count` of these, wherever there is room `within` a shape."""
        sizes = [self._measure(model, 1) for model in models]
        for _ in range(count * 40):
            x, y = self.random.uniform((-WIDTH / 2, -40), (WIDTH / 2, len(self.x)))
            which, factor = self.random.integers(len(models)), self.random.uniform(*scale)
            if (within is None or self._at(within, x, y) < 0) and self._is_free(x, y, *np.multiply(sizes[which], factor)):
                place = self.view.on_ground(x, y)
                self.scenery.add(models[which], place, self.random.uniform(*yaws), scale=factor)
                self.taken.append((place, sizes[which][0] * factor))
                if (count := count - 1) == 0:
                    return

    def picture(self):
        floor = Model().face([(-500, 0, -100), (-500, 0, 900), (500, 0, 900), (500, 0, -100)], WHITE)
        lamps = [light.Lamp(*lamp) for lamp in self.scenery.lamps]
        lighting = light.Lighting(self.climate, [self.scenery, floor], lamps, lambda points: np.ones(points.shape))
        coarse = self.view.on_ground(self.x[::2, ::2], self.y[::2, ::2]) + (0, 0.1, 0)
        ground = self.ground * zoom(lighting.bake_map(coarse), (2, 2, 1), order=1)
        colours, cover = self.view.draw(lighting.bake_vertices(self.scenery))
        return colours + ground * (1 - cover)
