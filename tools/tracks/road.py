"""The shape of a road: where any place on it lies in the world, and what lies where."""

from dataclasses import dataclass

import numpy as np
from scipy.interpolate import PchipInterpolator
from scipy.ndimage import gaussian_filter1d
from scipy.spatial import cKDTree

from model import UP, smoothstep, unit
from source import LEFT, RIGHT

FINE_STEP = 0.25
EASING = 5  # metres over which a straight turns into an arc


@dataclass
class Bend:
    start: float
    end: float
    turn: int  # LEFT or RIGHT
    bank: float
    marked: bool


def held(keys, metres):
    """The value of the last key at or before a place."""
    return [value for at, value in keys if at <= max(metres, 0)][-1]


def _lengths(points):
    return np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(points, axis=0), axis=1))])


def _along(points, lengths, at):
    return np.stack([np.interp(at, lengths, column) for column in points.T], axis=-1)


def _arc(before, corner, after):
    """The points of the arc that rounds a corner off, and the side it turns to."""
    tip = np.array([corner.x, corner.z], float)
    into, out = unit(tip - (before.x, before.z)), unit((after.x, after.z) - tip)
    angle = np.arctan2(into[1] * out[0] - into[0] * out[1], into @ out)
    turn = RIGHT if angle > 0 else LEFT
    inward = turn * np.array([into[1], -into[0]])
    start = tip - into * corner.radius * np.tan(abs(angle) / 2)
    swept = np.linspace(0, abs(angle), 60)[:, None]
    return start + corner.radius * (into * np.sin(swept) + inward * (1 - np.cos(swept))), turn


def _centre_line(corners, closed):
    """Evenly spaced points on the ground, the end included, and the bends between them."""
    corners = list(corners) + ([corners[0]] if closed else [])
    points, bends = np.array([[corners[0].x, corners[0].z]], float), []
    for before, corner, after in zip(corners, corners[1:], corners[2:]):
        arc, turn = _arc(before, corner, after)
        if (arc[0] - points[-1]) @ (arc[1] - arc[0]) < -1e-6:
            raise ValueError(f"the corner at {corner.x}, {corner.z} has no room for its radius")
        points = np.concatenate([points, arc])
        lengths = _lengths(points)
        bends.append(Bend(lengths[-len(arc)], lengths[-1], turn, corner.bank, corner.marked))
    points = np.concatenate([points, [[corners[-1].x, corners[-1].z]]])
    lengths = _lengths(points)
    even = _along(points, lengths, np.linspace(0, lengths[-1], int(lengths[-1] / FINE_STEP)))
    # Going on straight beyond both ends keeps them in place while the line is eased.
    margin = int(4 * EASING / FINE_STEP)
    longer = np.pad(even, ((margin, margin), (0, 0)), mode="reflect", reflect_type="odd")
    eased = gaussian_filter1d(longer, EASING / FINE_STEP, axis=0)[margin:-margin]
    for bend in bends:
        bend.start, bend.end = np.interp(
            [bend.start, bend.end], np.linspace(0, lengths[-1], len(eased)), _lengths(eased)
        )
    return eased, bends


class Road:
    """Takes single places or arrays of them. A closed road goes on round the lap before 0 and after its length."""

    def __init__(self, source, closed):
        self.source, self.closed = source, closed
        self._line, self.bends = _centre_line(source.corners, closed)
        self._metres = _lengths(self._line)
        self._headings = unit(np.gradient(self._line, axis=0))
        self._finder = cKDTree(self._line)
        self.length = self._metres[-1]
        self._driven = _lengths(self.point(self._metres[:-1]))

    def wrap(self, metres):
        return np.mod(metres, self.length) if self.closed else np.clip(metres, 0, self.length)

    def _blended(self, keys, metres):
        keys = list(keys) + [(self.length + 1, keys[0 if self.closed else -1][1])]
        return PchipInterpolator(*zip(*keys))(self.wrap(metres))

    def half_width(self, metres):
        return self._blended(self.source.widths, metres) / 2

    def edge(self, metres, side):
        """How far across the wall of a side stands."""
        return side * (self.half_width(metres) + self._blended(self.source.verge_widths[side], metres))

    def in_bend(self, bend, metres, easing):
        """1 within a bend, 0 away from it."""
        metres = self.wrap(metres)
        entered, left = (smoothstep(at - easing, at + easing, metres) for at in (bend.start, bend.end))
        return entered - left

    def cross_slope(self, metres):
        """How much the road rises with each metre to the right."""
        slopes = (-bend.turn * np.tan(np.radians(bend.bank)) * self.in_bend(bend, metres, 22) for bend in self.bends)
        return sum(slopes, np.zeros(np.shape(metres)))

    def base_height(self, metres):
        return self._blended(self.source.heights, metres)

    def height(self, metres):
        height = self.base_height(metres)
        for jump in self.source.jumps:
            beyond_lip = self.wrap(metres) - jump.lip
            climbed = np.clip(1 + beyond_lip / jump.ramp, 0, 1) ** 1.6
            height = height + jump.rise * climbed * np.clip(1 - beyond_lip / jump.gap, 0, 1)
        return height

    def forward(self, metres):
        """Level, whatever the slope."""
        heading = unit(_along(self._headings, self._metres, self.wrap(metres)))
        return np.insert(heading, 1, 0, axis=-1)

    def right(self, metres):
        return np.cross(UP, self.forward(metres))

    def yaw(self, metres):
        forward = self.forward(metres)
        return np.degrees(np.arctan2(forward[..., 0], forward[..., 2]))

    def point(self, metres, across=0, lift=0):
        """On the surface. Verges are level, also beside a banked road."""
        metres, across = np.broadcast_arrays(np.asarray(metres, float), np.asarray(across, float))
        half = self.half_width(metres)
        height = self.height(metres) + np.clip(across, -half, half) * self.cross_slope(metres) + lift
        centre = np.insert(_along(self._line, self._metres, self.wrap(metres)), 1, 0, axis=-1)
        return centre + self.right(metres) * across[..., None] + UP * height[..., None]

    def normal(self, metres):
        along = self.point(np.add(metres, 1)) - self.point(np.subtract(metres, 1))
        return unit(np.cross(along, self.point(metres, 1) - self.point(metres, -1)))

    def fraction(self, metres):
        """The share of the driven length, slopes included, as the game's splines count."""
        return np.interp(metres, self._metres[:-1], self._driven / self._driven[-1])

    def metres_at(self, fraction):
        return np.interp(fraction, self._driven / self._driven[-1], self._metres[:-1])

    def locate(self, points):
        """Metres and across of the nearest place, seen from above."""
        points = np.asarray(points, float)
        distance, index = self._finder.query(points[..., ::2])
        metres = self._metres[index]
        side = np.sum((points - self.point(metres)) * self.right(metres), axis=-1)
        return metres, np.copysign(distance, side)

    def outside_walls(self, points):
        """How far; negative between them."""
        metres, across = self.locate(points)
        return np.maximum(across - self.edge(metres, RIGHT), self.edge(metres, LEFT) - across)

    def outside_lanes(self, points):
        metres, across = self.locate(points)
        return np.abs(across) - self.half_width(metres)

    def is_bridge(self, metres):
        within = ((metres > start) & (metres < end) for start, end in self.source.bridges)
        return sum(within, np.zeros(np.shape(metres))) > 0

    def is_gap(self, metres):
        return any(jump.lip < metres < jump.lip + jump.gap for jump in self.source.jumps)

    def stations(self, step, start=0, end=None):
        """Places at most `step` apart to cut the road at, with one wherever something about it changes."""
        end, source = self.length if end is None else end, self.source
        changes = [at for keys in (source.surfaces, source.verge_surfaces, source.walls) for at, _ in keys]
        changes += [at for bridge in source.bridges for at in bridge]
        changes += [at for tunnel in source.tunnels for at in (tunnel.start, tunnel.end)]
        for jump in source.jumps:
            changes += [*np.linspace(jump.lip - jump.ramp, jump.lip, 9), jump.lip + jump.gap]
        cuts = np.unique([start, end] + [at for at in changes if start < at < end])
        pieces = [np.linspace(a, b, int(np.ceil((b - a) / step)) + 1)[:-1] for a, b in zip(cuts, cuts[1:])]
        return np.concatenate(pieces + [[end]])
