#!/usr/bin/python3
"""Paints the small pictures that particles, skid marks and kart shadows are made of. Most are white: effects tint them."""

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


def save(name, alpha, grey=1.0):
    grey = np.broadcast_to(grey, alpha.shape)
    pixels = np.clip(np.dstack([grey, grey, grey, alpha]), 0, 1)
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
    save("Burst", ramp(np.hypot(x, y) - reach, 0.02, -0.04))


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
    for paint in (star, burst, ring, bubble, leaf, skid_mark, kart_shadow):
        paint()
