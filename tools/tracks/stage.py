"""The site of a track while it is decorated: what stands where, and where there is still room."""

from dataclasses import dataclass

import numpy as np

from crowd import person
from light import Lamp, bake_alone
from model import Model, rotation
from source import LEFT, RIGHT

PODIUM_ROOM = 17


@dataclass
class Mover:
    """A model in a file of its own, and the component that animates it."""

    name: str
    model: Model
    component: dict
    position: tuple = (0, 0, 0)
    yaw: float = 0
    is_floor: bool = False  # karts drive over it


class Stage:
    """Handed to each of a track's districts. Props are models whose front faces -z and whose foot is at the origin."""

    def __init__(self, track, roadway, terrain):
        self.roadway, self.terrain, self.lap = roadway, terrain, roadway.lap
        self.random = None
        self.scenery = Model()
        self.climate = track.climate
        self.movers, self.lamps = [], []
        self.fixtures = []  # (template of the kit, position, yaw)
        self._taken = np.zeros((0, 3))  # circles: x, z, radius
        x, z, yaw = track.podium
        for ahead in (0, 14):
            self.reserve(rotation(yaw) @ (0, 0, ahead) + (x, 0, z), PODIUM_ROOM)
        for tunnel in self.lap.source.tunnels:
            for metres in np.arange(tunnel.start + 12, tunnel.end - 11, 8):
                self.reserve(self.lap.point(metres), self.lap.half_width(metres) + tunnel.spread * 0.6)

    def decorate(self, districts):
        """Each has random numbers of its own, so that a change to one leaves the others as they are."""
        for district in districts:
            self.random = np.random.default_rng(list(district.__name__.encode()))
            district(self)

    def pick(self, choices):
        return choices[self.random.integers(len(choices))]

    def reserve(self, position, radius):
        self._taken = np.vstack([self._taken, (position[0], position[2], radius)])

    def is_taken(self, position, radius):
        distances = np.hypot(self._taken[:, 0] - position[0], self._taken[:, 1] - position[2])
        return (distances < self._taken[:, 2] + radius).any()

    def is_free(self, position, radius):
        x, _, z = position
        shore = self.terrain.is_water(x + radius * np.array([1, 1, -1, -1]), z + radius * np.array([1, -1, 1, -1]))
        return (
            not self.is_taken(position, radius)
            and not shore.any()
            and self.roadway.outside_walls(position) > radius + 1
        )

    def ground(self, x, z):
        return np.array([x, float(self.terrain.height(x, z)), z])

    def beside(self, metres, side, distance, road=None):
        """The ground `distance` beyond a wall."""
        road = road or self.lap
        x, _, z = road.point(metres, road.edge(metres, side) + side * distance)
        return self.ground(x, z)

    def put(self, model, position, yaw=0, scale=1, room=0):
        """Whatever is there already. `room` is the radius that others are to keep free."""
        self.scenery.add(model, position, yaw, scale=scale)
        for place, colour, reach in model.lamps:
            self.lamps.append(Lamp(rotation(yaw) @ (np.array(place) * scale) + position, colour, reach))
        if room:
            self.reserve(position, room)

    def put_far(self, model, position, yaw=0):
        """So large that shadows at its few corners would be blots."""
        self.scenery.add(bake_alone(Model().add(model, position, yaw), self.climate))

    def try_put(self, model, position, yaw, room, scale=1):
        free = self.is_free(position, room)
        if free:
            self.put(model, position, yaw, scale, room)
        return free

    def spin(self, name, model, position, yaw, axis, speed, is_floor=False):
        """Something that turns about an axis of its own for ever."""
        turning = {"type": "RotateController", "axis": list(axis), "rotateSpeed": speed}
        self.movers.append(Mover(name, bake_alone(model, self.climate), turning, position, yaw, is_floor))

    def animate(self, name, model, kind, **fields):
        """A model, already in its place, whose material a component of this kind moves: water."""
        self.movers.append(Mover(name, model, {"type": kind} | fields))

    def fix(self, template, position, yaw=0):
        """Something of the kit that lives by itself: a fire, smoke."""
        self.fixtures.append((template, position, yaw))

    def inside(self, metres, side, build, inset=0.0, lift=0.0):
        """At the foot of a wall, facing the road, whatever the land does there: in tunnels and on bridges."""
        across = self.lap.edge(metres, side) - side * inset
        self.put(build(), self.lap.point(metres, across, lift), self.lap.yaw(metres) + side * 90)

    def span(self, metres, build, road=None):
        """Puts up something that reaches over the road; `build` is told how far the walls are from its middle."""
        road = road or self.lap
        left, right = road.edge(metres, LEFT), road.edge(metres, RIGHT)
        self.put(build((right - left) / 2 + 0.9), road.point(metres, (left + right) / 2), road.yaw(metres))
        for side in (LEFT, RIGHT):
            self.reserve(self.beside(metres, side, 2, road), 1.5)

    def face_road(self, model, metres, side, distance, room=0):
        self.put(model, self.beside(metres, side, distance), self.lap.yaw(metres) + side * 90, room=room)

    def row(self, start, end, side, distance, build, gap=0.0):
        """Lines the road with props, front beside front, leaving out those that have no room."""
        metres = start
        while metres < end:
            model = build()
            low, high = model.extent()
            width, depth = high[0] - low[0], high[2]
            # Fronts need more of the centre line inside a bend, and less outside.
            stretch = np.linalg.norm(self.beside(metres + 1, side, distance) - self.beside(metres, side, distance))
            middle = metres + width / 2 / max(stretch, 0.3)
            centre, room = self.beside(middle, side, distance + depth / 2), min(width, depth) * 0.45
            if self.is_free(centre, room):
                self.face_road(model, middle, side, distance)
                self.reserve(centre, room)
                metres += (width + gap) / max(stretch, 0.3)
            else:
                metres += 3

    def every(self, start, end, step, sides, distance, build, room=0.5):
        """Puts props at even steps, facing the road."""
        for metres in np.arange(start, end, step):
            for side in sides:
                self.try_put(build(), self.beside(metres, side, distance), self.lap.yaw(metres) + side * 90, room)

    def on_walls(self, start, end, step, sides, build):
        """Like `every`, on top of the walls: also on bridges."""
        for metres in np.arange(start, end, step):
            for side in sides:
                position = self.lap.point(metres, self.lap.edge(metres, side) + side * 0.5, 0.9)
                if self.roadway.outside_walls(position) > 0.3 or self.lap.is_bridge(metres):
                    self.put(build(), position, self.lap.yaw(metres) + side * 90)

    def scatter(self, area, count, build, room, scale=(0.85, 1.25)):
        """Tries `count` random places in the rectangle west, south, east, north."""
        for x, z in self.random.uniform(area[:2], area[2:], (count, 2)):
            self.try_put(build(), self.ground(x, z), self.random.uniform(0, 360), room, self.random.uniform(*scale))

    def scatter_along(self, start, end, distances, count, build, room, scale=(0.85, 1.25), road=None):
        for metres in self.random.uniform(start, end, count):
            position = self.beside(metres, self.pick((LEFT, RIGHT)), self.random.uniform(*distances), road)
            self.try_put(build(), position, self.random.uniform(0, 360), room, self.random.uniform(*scale))

    def crowd(self, start, end, side):
        """Onlookers on tiptoe right behind a wall."""
        for metres in np.arange(start, end, 1.9):
            across = self.lap.edge(metres, side) + side * self.random.uniform(1.7, 2.3)
            position = self.lap.point(metres, across, 0.1)
            if self.random.random() < 0.8 and not self.is_taken(position, 0.5):
                self.put(person(self.random, 2.9), position)

    def paint_area(self, area, colour):
        west, south, east, north = area
        self.terrain.paint([(west, 0, south), (west, 0, north), (east, 0, north), (east, 0, south)], colour)

    def paint_disc(self, x, z, radius, colour):
        self.terrain.paint([rotation(yaw) @ (0, 0, radius) + (x, 0, z) for yaw in range(0, 360, 8)], colour)

    def paint_along(self, start, end, reach, colour):
        """The ground on both sides, up to `reach` beyond the walls."""
        metres = np.arange(start, end, 2.0)
        left, right = (self.lap.point(metres, self.lap.edge(metres, side) + side * reach) for side in (LEFT, RIGHT))
        self.terrain.paint(np.concatenate([left, right[::-1]]), colour)

    def mark_bends(self, build_board):
        """Arrow boards on the outer wall of each marked bend, turned towards whoever comes."""
        for bend in self.lap.bends:
            if not bend.marked:
                continue
            for metres in np.arange(bend.start + 10, bend.end + 6, 11):
                position = self.lap.point(metres, self.lap.edge(metres, -bend.turn) - bend.turn * 1.3, 0.5)
                if self.roadway.outside_walls(position) > 0:
                    self.put(build_board(bend.turn), position, self.lap.yaw(metres) - bend.turn * 48, room=1.5)
