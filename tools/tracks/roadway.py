"""Makes the drawn and the collision meshes of a track's roads: surfaces, paint, walls, bridges, boost pads."""

from itertools import groupby

import numpy as np

from model import UP, Model, around
from palette import CONCRETE, INDIGO, SLATE, STEEL, WHITE, YELLOW
from road import Road, held
from source import LEFT, RIGHT

DRAWN_STEP, COLLISION_STEP = 3.0, 5.0
TEXTURE_METRES = 8
LIGHT_MAP_REACH, LIGHT_MAP_GUTTER = 22, 4  # metres to each side; metres between two roads
PAINT_LIFT, SHORTCUT_LIFT = 0.03, 0.04
PAD_SIZE = (5, 8)
GRID_PLACES = [(-11 - 4 * place, 3.5 if place % 2 else -3.5) for place in range(8)]

# Outlines as (metres outwards, height), from the road's side over the top.
WALL_SHAPES = {
    "barrier": [(0, -0.05), (0.08, 0.8), (0.3, 1.05), (0.65, 1.05), (0.85, 0.8), (0.9, -1.3)],
    "hedge": [(0, -0.05), (-0.08, 0.9), (0.35, 1.45), (1.0, 1.45), (1.4, 0.9), (1.3, -1.3)],
    "bank": [(-0.1, -0.05), (0.3, 0.8), (1.0, 1.2), (1.8, 0.9), (2.6, -1.3)],
    "planks": [(0, -0.05), (0, 1.15), (0.35, 1.15), (0.35, -1.3)],
    "rail": [(0, -0.05), (0.25, 0.45), (0.25, 1.1), (0.7, 1.1), (0.9, -1.3)],
}
STRIPE = [(0.17, 0.55), (0.17, 0.95)]
DECK_DEPTH = 1.3
# Unseen walls end below any bridge, but nobody flies over them at a jump.
FENCE_HEIGHT, FENCE_HEIGHT_AT_JUMPS = 5, 14

# What the wheels feel on each drawn surface.
FEELS_LIKE = dict.fromkeys(("Paving", "Cobbles", "Planks", "Clay", "Piste"), "Asphalt") | {
    "Panels": "Plastic",
    "Shallows": "Water",
    "Dunes": "Sand",
    "Snow": "Gravel",
    "Dust": "Gravel",
}
# Those with lines painted on them.
LINED = ("Asphalt", "Panels")
PATCH_LIFT = 0.05


def _runs(stations, key):
    """Splits stations wherever `key` of the piece between two changes; leaves out pieces whose key is None."""
    keys = [key((a + b) / 2) for a, b in zip(stations, stations[1:])]
    first = 0
    for value, pieces in groupby(keys):
        count = len(list(pieces))
        if value is not None:
            yield value, stations[first : first + count + 1]
        first += count


def _where_positive(stations, measure):
    """The runs of stations on which `measure` is above 0, cut exactly where it passes 0."""
    values = measure(stations)
    passes = np.nonzero(values[:-1] * values[1:] < 0)[0]
    cuts = stations[passes] + np.diff(stations)[passes] * values[passes] / (values[passes] - values[passes + 1])
    return [run for _, run in _runs(np.union1d(stations, cuts), lambda at: True if measure(at) > 0 else None)]


class Roadway:
    """The lap and its shortcuts. They share one light map, in which they lie unrolled one after the other."""

    def __init__(self, track):
        self.name = track.name
        self.lap = Road(track.road, closed=True)
        self.shortcuts = [Road(source, closed=False) for source in track.shortcuts]
        self.roads = [self.lap] + self.shortcuts
        self._starts = np.cumsum([LIGHT_MAP_GUTTER] + [road.length + 2 * LIGHT_MAP_GUTTER for road in self.roads])

    def outside_walls(self, points):
        return np.min([road.outside_walls(points) for road in self.roads], axis=0)

    def light_map_points(self, width, height):
        """The point in the world of each texel."""
        unrolled = (np.arange(height) + 0.5) / height * self._starts[-1]
        across = ((np.arange(width) + 0.5) / width * 2 - 1) * LIGHT_MAP_REACH
        points = np.zeros((height, width, 3))
        for road, start in zip(self.roads, self._starts):
            rows = unrolled >= start - LIGHT_MAP_GUTTER
            metres = unrolled[rows, None] - start
            within = np.clip(across, road.edge(metres, LEFT) + 0.2, road.edge(metres, RIGHT) - 0.2)
            points[rows] = road.point(metres, within, 0.1)
        return points

    def wear(self, width, height):
        """A factor for each texel of the light map: rubber in the marked bends, where karts sweep across the road."""
        metres = ((np.arange(height) + 0.5) / height * self._starts[-1] - self._starts[0])[:, None]
        across = ((np.arange(width) + 0.5) / width * 2 - 1) * LIGHT_MAP_REACH
        random, rubber = np.random.default_rng(5), np.zeros((height, width))
        for bend in (bend for bend in self.lap.bends if bend.marked):
            for _ in range(4):
                start, end = bend.start + random.uniform(-15, 25), bend.end + random.uniform(-25, 15)
                swing = np.sin(np.pi * np.clip((metres - start) / (end - start), 0, 1))
                middle = bend.turn * (random.uniform(-6, 0) + random.uniform(3, 7) * swing)
                rubber += swing * np.exp(-(((np.abs(across - middle) - 0.65) / 0.26) ** 2))
        return 1 - 0.15 * np.minimum(rubber, 1.3)[..., None]

    def _lay(self, model, road, metres, across, surface, colour=1, lift=0):
        """A light-mapped sheet on the road through rows x columns places."""
        metres, across = (values.astype(float) for values in np.broadcast_arrays(metres, across))
        unrolled = metres + self._starts[self.roads.index(road)]
        light_uv = np.stack([across / (2 * LIGHT_MAP_REACH) + 0.5, unrolled / self._starts[-1]], axis=-1)
        uv = np.stack([across, metres - metres.min() // TEXTURE_METRES * TEXTURE_METRES], axis=-1) / TEXTURE_METRES
        details = {"material": f"{self.name}/{surface}", "uv": uv.reshape(-1, 2), "light_uv": light_uv.reshape(-1, 2)}
        model.sheet(road.point(metres, across, lift), colour, glow=1, **details)

    def _surfaces(self, step):
        """Each stretch of one surface as (road, surface, metres, across, lift)."""
        lap = self.lap

        def runs(keys):
            return _runs(lap.stations(step), lambda at: None if lap.is_gap(at) else held(keys, at))

        for surface, run in runs(lap.source.surfaces):
            yield lap, surface, run[:, None], lap.half_width(run)[:, None] * np.linspace(-1, 1, 5), 0
        for surface, run in runs(lap.source.verge_surfaces):
            for side in (LEFT, RIGHT):
                across = np.sort(np.stack([side * lap.half_width(run), lap.edge(run, side)], axis=1))
                yield lap, surface, run[:, None], across, 0
        for road in self.shortcuts:
            shares = np.linspace(-1, 1, 5)
            metres = np.stack([self._beside_lap(road, share, step) for share in shares], axis=1)
            yield road, road.source.surfaces[0][1], metres, road.half_width(metres) * shares, SHORTCUT_LIFT

    def _patches(self):
        """Like `_surfaces`. Each is laid as rings round its middle."""
        turns = np.linspace(0, 2 * np.pi, 25)[:, None]
        for patch in self.lap.source.patches:
            wobble = 1 + 0.12 * np.sin(3 * turns + patch.metres) + 0.08 * np.sin(5 * turns)
            reach = patch.radius * wobble * np.array([1, 0.5, 0])
            metres, across = patch.metres + 1.4 * reach * np.cos(turns), patch.across + reach * np.sin(turns)
            yield self.lap, patch.surface, metres, across, PATCH_LIFT

    def _beside_lap(self, shortcut, share, step):
        """Stations of one line along a shortcut, from where it leaves the lap's lanes to where it meets them."""

        def outside(at):
            return self.lap.outside_lanes(shortcut.point(at, share * shortcut.half_width(at)))

        run = max(_where_positive(shortcut.stations(1), outside), key=len)
        return np.linspace(run[0], run[-1], int(shortcut.length / step))

    def wall_runs(self):
        """Each unbroken wall as (road, side, stations): where roads meet, their walls are open."""
        for road in self.roads:
            others = [other for other in self.roads if other is not road]
            for side in (LEFT, RIGHT):

                def clear(at):
                    foot = road.point(at, road.edge(at, side))
                    return np.min([np.ones(np.shape(at))] + [other.outside_walls(foot) for other in others], axis=0)

                for run in _where_positive(road.stations(DRAWN_STEP), clear):
                    yield road, side, run

    def drawn(self):
        model = Model()
        for road, surface, metres, across, lift in (*self._surfaces(DRAWN_STEP), *self._patches()):
            self._lay(model, road, metres, across, surface, lift=lift)
        self._paint_lines(model)
        self._paint_kerbs(model)
        self._paint_start(model)
        self._paint_warnings(model)
        for road, side, stations in self.wall_runs():
            _build_wall(model, road, side, stations)
        for road in self.roads:
            _build_decks(model, road)
            for metres, across in road.source.pads:
                self._paint_pad(model, road, metres, across)
        return model

    def _paint(self, model, start, end, left, right, colour, layer=1, road=None):
        road = road or self.lap
        if start < 0:
            start, end = start + road.length, end + road.length
        metres = road.stations(DRAWN_STEP, start, end)[:, None]
        self._lay(model, road, metres, [left, right], "Paint", colour, PAINT_LIFT * layer)

    def _paint_edge(self, model, stations, side, insets, colour, layer=1):
        across = np.sort(side * (self.lap.half_width(stations)[:, None] - insets))
        self._lay(model, self.lap, stations[:, None], across, "Paint", colour, PAINT_LIFT * layer)

    def _is_lined(self, metres):
        return held(self.lap.source.surfaces, metres) in LINED and not self.lap.is_gap(metres)

    def _is_marked(self, metres):
        return any(bend.marked and bend.start - 8 < metres < bend.end + 8 for bend in self.lap.bends)

    def _paint_lines(self, model):
        lap = self.lap
        for _, run in _runs(
            lap.stations(DRAWN_STEP), lambda at: self._is_lined(at) and not self._is_marked(at) or None
        ):
            for side in (LEFT, RIGHT):
                self._paint_edge(model, run, side, (0.4, 0.8), lap.source.edge_colour)
        for start in np.arange(14, lap.length - 55, 12):
            near_crossing = any(abs(start + 2.5 - at) < 7 for at in lap.source.crossings)
            if self._is_lined(start) and self._is_lined(start + 5) and not near_crossing:
                for lane in np.array([-1, 1]) * lap.half_width(start) / 3:
                    self._paint(model, start, start + 5, lane - 0.16, lane + 0.16, WHITE)
        for at in lap.source.crossings:
            for across in np.arange(1.2 - lap.half_width(at), lap.half_width(at) - 2, 2):
                self._paint(model, at - 2.5, at + 2.5, across, across + 1.1, WHITE)

    def _paint_kerbs(self, model):
        colours = self.lap.source.kerb_colours
        for _, run in _runs(self.lap.stations(DRAWN_STEP), lambda at: self._is_marked(at) or None):
            for index in range(len(run) - 1):
                for side in (LEFT, RIGHT):
                    self._paint_edge(model, run[index : index + 2], side, (0, 1.5), colours[index % 2], 1.5)

    def _paint_start(self, model):
        half, squares = self.lap.half_width(0), 14
        size = 2 * half / squares
        for row, column in np.ndindex(3, squares):
            left = column * size - half
            self._paint(
                model, row * size, (row + 1) * size, left, left + size, (WHITE, INDIGO)[(row + column) % 2], 1.5
            )
        for metres, across in GRID_PLACES:
            self._paint(model, metres + 1.6, metres + 1.9, across - 1.5, across + 1.5, WHITE)
            for left in (across - 1.5, across + 1.3):
                self._paint(model, metres - 0.4, metres + 1.6, left, left + 0.2, WHITE)

    def _paint_warnings(self, model):
        """Chevrons before each marked bend, stripes on the lip of each jump."""
        lap = self.lap
        for bend in lap.bends:
            for tip in bend.start - np.array([12, 19, 26]):
                if bend.marked and not self._is_marked(tip):
                    metres = tip - np.array([[5.5, 2.5, 5.5], [3, 0, 3]])
                    self._lay(model, lap, metres, [-2.2, 0, 2.2], "Paint", WHITE, PAINT_LIFT)
        for jump in lap.source.jumps:
            borders = np.linspace(-1, 1, 13) * lap.half_width(jump.lip)
            for index, (left, right) in enumerate(zip(borders, borders[1:])):
                for start in (jump.lip - 2.5, jump.lip + jump.gap):
                    self._paint(model, start, start + 2.5, left, right, (YELLOW, INDIGO)[index % 2])

    def _paint_pad(self, model, road, metres, across):
        half_width, half_length = np.array(PAD_SIZE) / 2
        rim = (
            metres - half_length - 0.3,
            metres + half_length + 0.3,
            across - half_width - 0.3,
            across + half_width + 0.3,
        )
        self._paint(model, *rim, WHITE, 2, road)
        along, beside = np.meshgrid(np.linspace(-1, 1, 5), [-1, 1], indexing="ij")
        points = road.point(metres + along * half_length, across + beside * half_width, 3 * PAINT_LIFT)
        uv = np.stack([beside / 2 + 0.5, 1 - along], axis=-1).reshape(-1, 2)
        model.sheet(points, 1, material="Track/Boost", uv=uv, glow=1)

    def ground_colliders(self):
        """A model for each surface that the wheels tell apart."""
        models = {}
        for road, surface, metres, across, lift in (*self._surfaces(COLLISION_STEP), *self._patches()):
            # A little beyond the walls, for the wheels of a kart that is pressed against one.
            at_wall = [np.isclose(across, road.edge(metres, side)) * side for side in (LEFT, RIGHT)]
            points = road.point(metres, across + sum(at_wall) * 0.8, lift)
            models.setdefault(FEELS_LIKE.get(surface, surface), Model()).sheet(points, 1)
        for jump in self.lap.source.jumps:
            pit = self.lap.point([[jump.lip - 10], [jump.lip + jump.gap + 25]], [-LIGHT_MAP_REACH, LIGHT_MAP_REACH])
            pit[..., 1] = jump.floor
            models.setdefault("Reset", Model()).sheet(pit, 1)
        for index, table in enumerate(self.lap.source.turntables, 1):
            centre = self.lap.point(table.metres, table.across, PATCH_LIFT)
            models[f"Turntable{index}"] = Model().face([centre + at for _, at in around(24, table.radius)], 1)
        return models

    def wall_collider(self):
        """Upright strips that face the road."""
        model = Model()
        for road, side, stations in self.wall_runs():
            feet = road.point(stations, road.edge(stations, side))
            lower, upper = feet - UP, feet + UP * FENCE_HEIGHT
            for jump in road.source.jumps:
                near = (stations > jump.lip - 30) & (stations < jump.lip + jump.gap + 50)
                lower[near, 1], upper[near, 1] = jump.floor - 1, road.base_height(jump.lip) + FENCE_HEIGHT_AT_JUMPS
            for start, end, share in road.source.gravity:
                upper[(stations > start - 10) & (stations < end + 30), 1] += FENCE_HEIGHT / share
            model.sheet(np.stack([lower, upper][::side], axis=1), 1)
        return model


def _build_wall(model, road, side, stations):
    feet, outwards = road.point(stations, road.edge(stations, side)), side * road.right(stations)
    middles = (stations[:-1] + stations[1:]) / 2
    for index, middle in enumerate(middles):
        if road.is_gap(middle):
            continue
        wall = held(road.source.walls, middle)
        outline = np.array(WALL_SHAPES[wall.shape])[::side]
        ends = slice(index, index + 2)
        points = feet[ends, None] + outwards[ends, None] * outline[:, :1] + UP * outline[:, 1:]
        colour = wall.colours[index % len(wall.colours)]
        model.sheet(points, colour)
        if wall.stripe is not None:
            stripe = np.array(STRIPE)[::side]
            model.sheet(
                feet[ends, None] + outwards[ends, None] * stripe[:, :1] + UP * stripe[:, 1:], wall.stripe, glow=1
            )
        if index == 0 or road.is_gap(middles[index - 1]):
            model.face(points[0], colour)
        if index == len(middles) - 1 or road.is_gap(middles[index + 1]):
            model.face(points[1][::-1], colour)


def _build_decks(model, road):
    """The underside of bridges, closed at both ends."""
    for _, run in _runs(road.stations(DRAWN_STEP), lambda at: road.is_bridge(at) and not road.is_gap(at) or None):
        across = np.linspace(road.edge(run, RIGHT), road.edge(run, LEFT), 4, axis=1)
        above = road.point(run[:, None], across)
        below = road.point(run[:, None], across + (0.9, 0, 0, -0.9), -DECK_DEPTH)
        model.sheet(below, SLATE)
        for girder in below[1:-1:2]:
            model.beam(girder[0], girder[-1], 0.45, CONCRETE)
        model.sheet([above[0], below[0]], STEEL).sheet([below[-1], above[-1]], STEEL)
