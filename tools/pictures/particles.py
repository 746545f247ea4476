"""Paints the white shapes that particles are tinted from, into content/Textures/Particles."""

from pathlib import Path

import numpy as np
from PIL import Image

FOLDER = Path(__file__).resolve().parents[2] / "content" / "Textures" / "Particles"


def grid(size):
    """x and y of each pixel, from -1 to 1, y upwards."""
    steps = (np.arange(size) + 0.5) / size * 2 - 1
    return np.meshgrid(steps, -steps)


def smooth(edge0, edge1, value):
    t = np.clip((value - edge0) / (edge1 - edge0), 0, 1)
    return t * t * (3 - 2 * t)


def save(name, alpha, light=1.0):
    channels = np.stack([np.broadcast_to(light, alpha.shape), alpha], axis=-1)
    pixels = np.round(np.clip(channels, 0, 1) * 255).astype(np.uint8)
    Image.fromarray(pixels, "LA").save(FOLDER / f"{name}.png", optimize=True)


def puff(seed):
    """A heap of soft balls, lighter in the middle, so that it looks round however it is turned."""
    random = np.random.RandomState(seed)
    x, y = grid(64)
    balls = [(0, 0, 0.58)]
    for angle in np.arange(6) / 6 * 2 * np.pi + random.uniform(-0.3, 0.3, 6):
        radius = random.uniform(0.32, 0.46)
        reach = random.uniform(0.84, 0.96) - radius
        balls.append((reach * np.cos(angle), reach * np.sin(angle), radius))
    depth = np.max([radius - np.hypot(x - cx, y - cy) for cx, cy, radius in balls], axis=0)
    return smooth(0, 0.24, depth), 0.88 + 0.12 * smooth(1.0, 0.2, np.hypot(x, y))


def main():
    FOLDER.mkdir(parents=True, exist_ok=True)
    puffs = [puff(seed) for seed in range(4)]
    save("Smoke", *(np.block([[puffs[0][i], puffs[1][i]], [puffs[2][i], puffs[3][i]]]) for i in range(2)))

    x, y = grid(64)
    distance = np.hypot(x, y)
    save("Glow", smooth(1, 0, distance) ** 2)
    save("Spark", smooth(1, 0.3, np.hypot(x / (0.62 + 0.3 * y), y)))
    save("Flame", smooth(0.98, 0.45, np.hypot(x / (0.74 + 0.22 * y), y)))
    rays = smooth(1.0, 0.72, np.abs(x) ** 0.55 + np.abs(y) ** 0.55)
    save("Star", np.maximum(rays, 0.6 * smooth(0.7, 0, distance) ** 2))
    outside = np.hypot(np.maximum(np.abs(x) - 0.32, 0), np.maximum(np.abs(y) - 0.72, 0))
    save("Confetti", smooth(0.2, 0.14, outside))


main()
