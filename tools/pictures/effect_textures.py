#!/usr/bin/python3
"""Paints the small pictures that particles, skid marks and kart shadows are made of. Most are white: effects tint them.

In those for the shader Glowing, grey is heat: black takes the effect's colour and white stays white.
"""

from pathlib import Path

import numpy as np
from PIL import Image

FOLDER = Path(__file__).resolve().parents[2] / "content" / "Textures" / "Effects"


def grid(size=64):
    """x and y of every pixel, from -1 to 1 with y up."""
    steps = (np.arange(size) + 0.5) / size * 2 - 1
    return np.meshgrid(steps, -steps)


def ramp(value, start, end):
    """0 at `start`, 1 at `end`, smooth in between."""
    t = np.clip((value - start) / (end - start), 0, 1)
    return t * t * (3 - 2 * t)


def save(name, alpha, color=1.0):
    """`color` is a grey or has red, green and blue as its last axis."""
    pixels = np.clip(np.dstack([np.broadcast_to(np.atleast_3d(color), (*alpha.shape, 3)), alpha]), 0, 1)
    FOLDER.mkdir(parents=True, exist_ok=True)
    Image.fromarray(np.round(pixels * 255).astype(np.uint8)).save(FOLDER / f"{name}.png", optimize=True)


def star():
    x, y = grid()
    angle = np.abs((np.arctan2(x, y) + np.pi / 5) % (2 * np.pi / 5) - np.pi / 5)
    edge = np.hypot(x, y) * (np.cos(angle) + 1.75 * np.sin(angle))
    save("Star", ramp(edge, 0.97, 0.87), 0.82 + 0.18 * ramp(edge, 0.75, 0.6))


def burst():
    """The jagged flash of a hit."""
    x, y = grid(128)
    turn = np.arctan2(x, y) / (2 * np.pi) * 10
    spike = 1 - 2 * np.abs(turn - np.round(turn))
    reach = 0.42 + spike**1.5 * np.where(np.round(turn) % 2 == 0, 0.55, 0.32)
    share = np.hypot(x, y) / reach
    save("Burst", ramp(np.hypot(x, y) - reach, 0.02, -0.04), ramp(share, 0.72, 0.3))


def flare():
    """Four long and four short rays in a halo."""
    x, y = grid(128)

    def rays(along, across, length):
        return ramp((np.abs(along) ** 0.6 + np.abs(across) ** 0.6) / length**0.6, 1.0, 0.86)

    def star_of(length):
        return np.maximum(rays(x, y, length), rays((x + y) / 2**0.5, (x - y) / 2**0.5, 0.72 * length))

    radius = np.hypot(x, y)
    alpha = np.maximum(star_of(1), 0.9 * ramp(radius, 0.8, 0.1) ** 1.5)
    save("Flare", alpha, np.maximum(0.8 * star_of(0.55), ramp(radius, 0.24, 0.06)))


def streak():
    """A spark in flight, head up."""
    x, y = grid()
    share = np.hypot(x / (0.6 + 0.38 * y), y)
    save("Streak", ramp(share, 1, 0.6), 0.9 * ramp(share, 0.55, 0.1))


def lightning():
    """Two columns and eight rows of bolts, each of which begins and ends in the middle of its cell."""
    x, y = grid(32)
    random = np.random.default_rng(2)

    def away_from_bolt():
        return np.abs(y - np.interp(x, np.linspace(-1, 1, 9), np.pad(random.uniform(-0.5, 0.5, 7), 1)))

    away = np.block([[away_from_bolt() for _ in range(2)] for _ in range(8)])
    save("Lightning", ramp(away, 0.48, 0.1), ramp(away, 0.2, 0.07))


def splash():
    """A handful of drops, each with a glint."""
    x, y = grid()
    drops = [(0, 0, 0.3), (0.55, 0.3, 0.2), (-0.5, 0.45, 0.24), (-0.35, -0.55, 0.17), (0.4, -0.6, 0.22), (0.1, 0.75, 0.13)]
    share = np.min([np.hypot(x - cx, y - cy) / radius for cx, cy, radius in drops], axis=0)
    save("Splash", np.maximum(ramp(share, 1.05, 0.85), 0.35 * ramp(np.hypot(x, y), 0.9, 0.2)), ramp(share, 0.9, 0.2))


def rainbow():
    """Stripes that run along a trail."""
    _, y = grid()
    stripes = np.array([(255, 90, 78), (255, 150, 40), (255, 220, 50), (111, 214, 42), (58, 168, 255), (143, 75, 242)])
    save("Rainbow", ramp(np.abs(y), 1, 0.92), stripes[((y + 1) / 2 * len(stripes)).astype(int)] / 255)


def ring():
    x, y = grid(128)
    radius = np.hypot(x, y)
    save("Ring", ramp(radius, 0.98, 0.92) * ramp(radius, 0.6, 0.92) ** 2)


def bubble():
    x, y = grid()
    radius = np.hypot(x, y)
    shine = ramp(np.hypot(x + 0.35, y - 0.4), 0.24, 0.14)
    save("Bubble", ramp(radius, 0.98, 0.9) * np.maximum(0.18 + 0.8 * ramp(radius, 0.6, 0.92), shine))


def leaf():
    x, y = grid(32)
    save("Leaf", ramp(np.abs(x) - 0.45 * (1 - y * y), 0.02, -0.1), np.where(x > 0, 1, 0.8))


def skid_mark():
    """Two soft ribs, the same all along the mark."""
    _, y = grid(32)
    save("SkidMark", ramp(np.abs(y), 1, 0.7) * (0.6 + 0.4 * ramp(np.abs(y), 0.05, 0.25)))


def kart_shadow():
    """The body's soft patch, darker under the four tyres."""
    x, y = grid(128)
    body = ramp((np.abs(x) ** 3.5 + np.abs(y) ** 3.5) ** (1 / 3.5), 0.98, 0.5)
    tyres = ramp(np.hypot((np.abs(x) - 0.54) / 0.34, (np.abs(y) - 0.45) / 0.3), 1, 0.3)
    save("KartShadow", 1 - (1 - 0.62 * body) * (1 - 0.55 * tyres))


if __name__ == "__main__":
    for paint in (star, burst, flare, streak, lightning, splash, rainbow, ring, bubble, leaf, skid_mark, kart_shadow):
        paint()
