"""Tunnels: their vaults, the ridges that they run through, and the gloom inside."""

import numpy as np

from model import UP, Model, smoothstep
from source import LEFT, RIGHT

STEP, ARCH_POINTS = 6, 15
CLEARANCE = 1.8  # metres between a wall and the vault
DUSK = 16  # metres from a mouth to full gloom


def _arches(lap, metres, spread, height, squareness, random, roughness):
    """Rows of points from the left foot over the top to the right foot."""
    turns = np.linspace(np.pi, 0, ARCH_POINTS)
    sideways, upwards = (
        np.sign(np.cos(turns)) * np.abs(np.cos(turns)) ** squareness,
        np.sin(turns).clip(0) ** squareness,
    )
    left, right = lap.edge(metres, LEFT)[:, None] - spread, lap.edge(metres, RIGHT)[:, None] + spread
    across = (left + right) / 2 + (right - left) / 2 * sideways
    points = lap.point(metres[:, None], across) + UP * (upwards * (height + 2) - 2)[..., None]
    return points + random.uniform(-roughness, roughness, points.shape)


def build(lap, tunnel):
    random = np.random.default_rng(int(tunnel.start))
    metres = np.linspace(tunnel.start, tunnel.end, round((tunnel.end - tunnel.start) / STEP) + 1)
    vault = _arches(lap, metres, CLEARANCE, tunnel.height, 0.6, random, tunnel.roughness)
    lining = np.array(tunnel.lining)[np.arange(len(metres) - 1) % len(tunnel.lining)]
    model = Model().facets(vault[:, ::-1], lining[:, None])

    # The ridge begins a little behind each mouth, so that its face leans back.
    metres = np.linspace(tunnel.start + STEP, tunnel.end - STEP, len(metres) // 2)
    ridge = _arches(lap, metres, tunnel.spread, tunnel.ridge_height, 0.9, random, 3 * tunnel.roughness)
    faces = [vault[end] + (ridge[end] - vault[end]) * np.array([0, 0.12, 0.55])[:, None, None] for end in (0, -1)]
    shell = np.concatenate([faces[0], ridge, faces[1][::-1]])
    heights = (shell[:-1, :-1, 1] + shell[1:, 1:, 1]) / 2 - lap.height(metres).mean()
    strata = np.array(tunnel.strata)
    return model.facets(
        shell, strata[(heights / tunnel.ridge_height * len(strata)).astype(int).clip(0, len(strata) - 1)]
    )


def gloom(lap, points):
    """For each point, the factor on the daylight."""
    factors = np.ones(points.shape)
    if not lap.source.tunnels:
        return factors
    metres, across = lap.locate(points)
    outside, above = np.abs(across) - np.abs(lap.edge(metres, RIGHT)), points[:, 1] - lap.height(metres)
    for tunnel in lap.source.tunnels:
        depth = smoothstep(0, DUSK, np.minimum(metres - tunnel.start, tunnel.end - metres))
        depth *= (outside < CLEARANCE + 3) & (above < tunnel.height + 3)
        factors += depth[:, None] * (tunnel.gloom - factors)
    return factors
